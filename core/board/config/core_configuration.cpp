/*
 * Holds the one explicit instantiation that the header's extern template declaration relies on.
 */
#include "core/board/config/core_configuration.h"

#include "base/fields.h"

template const Base::Record& Base::recordOf<Core::GameShared::CoreConfiguration>();
