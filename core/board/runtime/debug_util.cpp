#include "core/board/runtime/debug_util.h"

namespace Core::GameShared {

void DebugUtil::Fail(std::string_view message) { throw Exception(std::string(message)); }

} // namespace Core::GameShared
