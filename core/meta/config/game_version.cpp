/*
 * Turns version text into three numbers and back. Parse does the work and throws on bad text,
 * while IsReadable runs the same parse and turns the exception into false, so the two cannot
 * disagree.
 */
#include "core/meta/config/game_version.h"

#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/portable_compatibility.h"

namespace Core::GameShared {

GameVersion GameVersion::Parse(std::string_view text) {
    const size_t firstDot = text.find('.');
    // Without a first dot the second search is skipped, since npos + 1 would wrap to 0 and start
    // again at the front.
    const size_t secondDot = firstDot == text.npos ? text.npos : text.find('.', firstDot + 1);
    if (secondDot == text.npos) throw Exception("Invalid version string");
    std::string_view revision = text.substr(secondDot + 1);
    revision = revision.substr(0, revision.find('.'));
    // Ends with the last digit.
    revision = revision.substr(0, revision.find_last_of("0123456789") + 1);
    if (revision.empty()) throw Exception("Invalid version string");

    const auto number = [](std::string_view part) {
        const auto value = PortableCompatibility::TryParseInt(part);
        if (!value) throw Exception("Not a number in a version: '" + std::string(part) + "'");
        return *value;
    };
    return {number(text.substr(0, firstDot)), number(text.substr(firstDot + 1, secondDot - firstDot - 1)),
            number(revision)};
}

bool GameVersion::IsReadable(std::string_view text) {
    try {
        Parse(text);
        return true;
    } catch (const Exception&) {
        return false;
    }
}

// Writes only the numbers, so "1.12.7b" comes back as "1.12.7".
std::string GameVersion::ToString() const {
    return std::to_string(m_major) + "." + std::to_string(m_minor) + "." + std::to_string(m_revision);
}

} // namespace Core::GameShared
