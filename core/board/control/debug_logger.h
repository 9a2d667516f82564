#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Core::GameShared {

class Gamelogic;

// Keeps what was logged since the command that is being processed began.
class DebugLogger {
public:
    explicit DebugLogger(const Gamelogic& gamelogic);

    void Print(std::string_view text);
    const std::string& GetCommandLog() const { return m_lines; }

private:
    const Gamelogic* m_gamelogic;
    int32_t m_currentCommandIndex;
    std::string m_lines;
};

} // namespace Core::GameShared
