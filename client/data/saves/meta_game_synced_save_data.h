#pragma once

#include "core/meta/state/synced_save_data.h"

#include <stdexcept>
#include <string>

namespace Core::GameShared {
struct MetaGameOperation;
}

namespace Dunmere {

// The synced part of a player's state by itself: what the game server answers, or a copy to which the same operations
// are applied as to the live state, to see whether they explain it.
struct MetaGameSyncedSaveData : Core::GameShared::IMetaGameSyncedSaveData {
    struct Mismatch : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    MetaGameSyncedSaveData(); // with empty lists and records
    explicit MetaGameSyncedSaveData(const IMetaGameSyncedSaveData& source) : IMetaGameSyncedSaveData(source) {}

    // As the game server spells it.
    static MetaGameSyncedSaveData FromJson(std::string_view text);
    std::string ToJson() const;

    std::int32_t LastWatchedCutsceneId() const; // 0 when none has been watched

    // Throws the first `Mismatch` in what operations alone may change. So energy and times do not count.
    void Validate() const; // against the player's
    void Validate(const IMetaGameSyncedSaveData& live) const;
    void ApplyAndValidate(Core::GameShared::MetaGameOperation& operation); // one that the player's state has just taken
};

} // namespace Dunmere
