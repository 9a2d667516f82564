/*
 * Passes text to the set logger, copying it into a string only when there is one, and turns a
 * failed assertion into an exception.
 */
#include "core/board/runtime/debug_util.h"

#include "core/meta/meta_game_logger.h"

namespace Core::GameShared {

void DebugUtil::Print(std::string_view text) {
    if (s_logger) s_logger->Log(std::string(text));
}

void DebugUtil::Warning(std::string_view text) {
    if (s_logger) s_logger->LogWarning(std::string(text));
}

void DebugUtil::Error(std::string_view text) {
    if (s_logger) s_logger->LogError(std::string(text));
}

void DebugUtil::Fail(std::string_view message) { throw Exception(std::string(message)); }

} // namespace Core::GameShared
