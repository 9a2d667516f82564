/*
 * Fills the gaps in a save so that code running later can use its lists and login bonus states
 * without testing for missing ones. Running it again on a completed save changes nothing.
 */
#include "core/meta/meta_game_host.h"

namespace Core::GameShared {

// Saved and delivered states may hold nulls, which nothing else expects.
template<class T> static void RemoveNulls(GenericList<std::shared_ptr<T>>& list) {
    list.KeepAll([](const std::shared_ptr<T>& item) { return item != nullptr; });
}

// Returns a reference into the save, so what RemoveNulls does to it is kept.
template<class T> static T& Existing(std::optional<T>& value) { return value ? *value : value.emplace(); }

void InitSaveData(IMetaGameSyncedSaveData& synced, IMetaGameSaveData&) {
    RemoveNulls(Existing(synced.Consumables));
    RemoveNulls(Existing(synced.GameEventStates));
    RemoveNulls(synced.Bundles);
    RemoveNulls(synced.ActiveQuests);
    RemoveNulls(synced.Secrets.activeQuests);
    Existing(synced.DailyLoginBonusState);
    Existing(synced.LongTermLoginBonusState);
}

} // namespace Core::GameShared
