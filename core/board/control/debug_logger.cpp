/*
 * Old lines are dropped lazily: the first Print after the processed-command count changes clears
 * them, so until then GetCommandLog still returns the text of an earlier command.
 */
#include "core/board/control/debug_logger.h"

#include "core/board/runtime/debug_util.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

DebugLogger::DebugLogger(const Gamelogic& gamelogic)
    : m_gamelogic(&gamelogic), m_currentCommandIndex(gamelogic.CommandsProcessed()) {}

void DebugLogger::Print(std::string_view text) {
    if (m_gamelogic->CommandsProcessed() != m_currentCommandIndex) {
        m_lines.clear();
        m_currentCommandIndex = m_gamelogic->CommandsProcessed();
    }
    m_lines.append(text).append("\n");
    DebugUtil::Print(text);
}

} // namespace Core::GameShared
