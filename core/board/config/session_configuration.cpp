/*
 * Holds the explicit instantiation that the header's extern template declaration refers to.
 */
#include "core/board/config/session_configuration.h"

#include "base/fields.h"

template const Base::Record& Base::recordOf<Core::GameShared::SessionConfiguration>();
