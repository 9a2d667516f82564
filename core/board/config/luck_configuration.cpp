/*
 * Holds the one explicit instantiation of the LuckConfiguration record that the header declares
 * extern.
 */
#include "core/board/config/luck_configuration.h"

#include "base/fields.h"

template const Base::Record& Base::recordOf<Core::GameShared::LuckConfiguration>();
