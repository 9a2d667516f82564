#pragma once

#include "base/fields.h"

#include <string>
#include <string_view>

namespace Velcor {

// What the backend's client remembers between runs, a file a key, encrypted like a save. It is kept apart from the
// preferences and the saves, which the game deletes when the account changes.
class Storage {
public:
    static constexpr const char* RefreshToken = "Session.refresh_token";

    static std::string Read(const char* key); // empty when there is nothing that can be read
    static void Write(const char* key, std::string_view text);
    static void Remove(const char* key);

    template<class Record> static Record ReadRecord(const char* key) {
        const std::string text = Read(key);
        try {
            return text.empty() ? Record() : Base::fromJson<Record>(text);
        } catch (const Base::JsonError&) {
            return Record();
        }
    }
};

} // namespace Velcor
