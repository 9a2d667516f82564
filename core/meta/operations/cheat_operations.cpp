/*
 * Takes the main parts of one save and writes them over another: the constructor makes the
 * snapshot and Apply puts it in place. List entries are cloned in both directions, so the
 * operation and the save data hold separate objects. Energy is filtered out both times.
 */
#include "core/meta/operations/cheat_operations.h"

#include "core/board/config/consumable_type.h"

namespace Core::GameShared {

using Consumables = GenericList<std::shared_ptr<ConsumableState>>;
using Bundles = GenericList<std::shared_ptr<ItemBundle>>;

// What comes from outside may hold nulls.

static Consumables CopyWithoutEnergy(const Consumables& consumables) {
    Consumables copies;
    for (const auto& state : consumables)
        if (state && state->type != ConsumableType::Energy) copies.Add(std::make_shared<ConsumableState>(*state));
    return copies;
}

static Bundles Copy(const Bundles& bundles) {
    Bundles copies;
    for (const auto& bundle : bundles)
        if (bundle) copies.Add(std::make_shared<ItemBundle>(*bundle));
    return copies;
}

CheatOperation::CheatOperation(const IMetaGameSyncedSaveData& saveData)
    : MetaGameOperation(OperationType::Cheat), sagaProgress(saveData.SagaProgress),
      items(saveData.Consumables ? CopyWithoutEnergy(*saveData.Consumables) : Consumables()),
      bundles(Copy(saveData.Bundles)), dailyLoginState(saveData.DailyLoginBonusState) {}

OperationResult CheatOperation::Apply(const Context& context) {
    IMetaGameSyncedSaveData& saveData = context.saveData;
    saveData.SagaProgress = sagaProgress;
    // The whole list is replaced, so a type that items lacks, energy among them, has no state
    // afterwards.
    saveData.Consumables = CopyWithoutEnergy(items);
    saveData.Bundles = Copy(bundles);
    saveData.DailyLoginBonusState = dailyLoginState;
    return OperationResult::Success;
}

// Both lists replace the old ones whole, so ids that are not listed stop counting.
OperationResult CheatStoryProgressOperation::Apply(const Context& context) {
    context.saveData.WatchedCutscenes = watchedActionIds;
    context.saveData.CollectedItems = leadIds;
    return OperationResult::Success;
}

} // namespace Core::GameShared
