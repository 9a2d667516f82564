#pragma once

#include <cstdint>
#include <memory>

namespace Core::GameShared {

class MetaGameLogger;
struct IMetaGameSyncedSaveData;
struct ItemBundle;
struct MasterConfiguration;

// The boxes that open along the way. Both give the new bundle, or none.

// Up to version 5 of the rules a box opened at a level.
std::shared_ptr<ItemBundle> GiveMysteryBoxVersion5(const MasterConfiguration& masterConfig,
                                                   IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger);

// The n-th quest that ends a phase of the story opens the n-th box.
std::shared_ptr<ItemBundle> GiveMysteryBox(const MasterConfiguration& masterConfig, int32_t questId,
                                           IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger);

} // namespace Core::GameShared
