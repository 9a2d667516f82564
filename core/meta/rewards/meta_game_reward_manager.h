#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/meta/rewards/rewards.h"

#include <memory>
#include <string>

namespace Core::GameShared {

class MetaGameLogger;

// Makes the bundles that wait to be claimed.
class MetaGameRewardManager {
public:
    static std::shared_ptr<ItemBundle> GetBundle(const IMetaGameSyncedSaveData& saveData, const std::string& bundleId);
    // None when a bundle of that id waits already, so that nothing is earned twice.
    static std::shared_ptr<ItemBundle> CreateBundle(const MetaGameRewards& rewards, const std::string& bundleId,
                                                    ItemBundle::SourceType source, const std::string& sourceId,
                                                    IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger);

    // The consumables of a new bundle: what there is already, then the rewards. Only together are they merged.
    static GenericList<ConsumableBalance> GiveConsumables(const GenericList<ConsumableBalance>* rewards,
                                                          const GenericList<ConsumableBalance>* existing,
                                                          MetaGameLogger& logger);
    // Each type keeps its first place and gets the sum.
    static void MergeDuplicates(GenericList<ConsumableBalance>& balances);
};

} // namespace Core::GameShared
