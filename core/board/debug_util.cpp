/*
 * Raises a failure as an Exception that carries the message.
 */
#include "core/board/debug_util.h"

namespace Core::GameShared {

void DebugUtil::Fail(std::string_view message) { throw Exception(std::string(message)); }

} // namespace Core::GameShared
