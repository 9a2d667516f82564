/*
 * Gives log types their printed names and shortens UTF-8 text without splitting a character.
 */
#include "client/devtools/logs/log_text.h"

namespace Dunmere {

const char* LogTypeName(Engine::Log::Type type) {
    // Indexed by the enum's value, so the order must match Engine::Log::Type.
    static constexpr const char* Names[] = {"Error", "Assert", "Warning", "Log", "Exception"};
    return Names[type];
}

std::string_view FirstCharacters(std::string_view text, size_t count) {
    for (size_t i = 0; i < text.size(); ++i) {
        // UTF-8 continuation bytes look like 10xxxxxx and are not counted: "aéb" cut to 2
        // characters keeps 3 bytes.
        const bool beginsCharacter = (text[i] & 0xC0) != 0x80;
        if (beginsCharacter && count-- == 0) return text.substr(0, i);
    }
    return text;
}

} // namespace Dunmere
