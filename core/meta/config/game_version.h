#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace Core::GameShared {

// The version of a client: "1.12.7". Letters may follow the last number and mean nothing.
class GameVersion {
public:
    GameVersion(int32_t major, int32_t minor, int32_t revision)
        : m_major(major), m_minor(minor), m_revision(revision) {}
    // Throws when the text does not begin with three numbers.
    explicit GameVersion(std::string_view text) : GameVersion(Parse(text)) {}
    static GameVersion Parse(std::string_view text);
    static bool IsReadable(std::string_view text);

    int32_t Major() const { return m_major; }
    int32_t Minor() const { return m_minor; }
    int32_t Revision() const { return m_revision; }
    std::string ToString() const;

    auto operator<=>(const GameVersion&) const = default;

private:
    int32_t m_major;
    int32_t m_minor;
    int32_t m_revision;
};

} // namespace Core::GameShared
