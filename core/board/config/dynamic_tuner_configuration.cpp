/*
 * Decides which tuning rules apply to a player and how many steps they take off. GetState gathers
 * failures and triggers once from the save data, and the rules then judge only that state.
 * FindRule links the two: without a Purchase rule there is no duration to compare with, so
 * GetState adds no such trigger.
 */
#include "core/board/config/dynamic_tuner_configuration.h"

#include "core/board/runtime/bounded_math.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/meta/meta_game_state.h"
#include "core/meta/state/local_save_data.h"

namespace Core::GameShared {

int32_t DynamicTunerRule::Effect::Total() const { return BoundedSum(primary, secondary); }

bool DynamicTunerRule::IsActive(const DynamicTunerState& state) const {
    // The threshold counts here for LevelFail alone; other triggers need only be in the list.
    return trigger == DynamicTunerTrigger::LevelFail ? state.failures >= threshold : state.HasTrigger(trigger);
}

std::optional<DynamicTunerRule::Effect>
DynamicTunerRule::GetGenericDecrementSteps(const DynamicTunerState& state) const {
    const bool isNewDay = trigger == DynamicTunerTrigger::NewDayFirstLevelFail;
    if (!isNewDay && trigger != DynamicTunerTrigger::LevelFail) return {};
    const int32_t failures = isNewDay ? state.newDayFailures : state.failures;
    if (failures < threshold) return {};
    // With threshold 3, secondaryDecrement 2 and 5 failures the secondary part is (5 - 3) * 2 = 4;
    // at 3 failures it is 0.
    return Effect{primaryDecrement, BoundedProduct(BoundedDifference(failures, threshold), secondaryDecrement)};
}

DynamicTunerState DynamicTunerConfiguration::GetState(const IMetaGameState& state,
                                                      const IMetaGameSaveData& saveData) const {
    DynamicTunerState result{saveData.CurrentLevelFailures, saveData.NewDayCurrentLevelFailures, {}};
    if (saveData.IsNewDayStartAfterLevelFail) result.triggers.Add(DynamicTunerTrigger::NewDayFirstLevelFail);
    if (const DynamicTunerRule* purchase = FindRule(DynamicTunerTrigger::Purchase)) {
        const int32_t minutes = PortableCompatibility::TimeDifferenceMinutes(saveData.LastPurchaseTime, state.Now());
        // Negative minutes do not count. The duration itself is included, so 60 of 60 minutes
        // still count.
        if (minutes >= 0 && minutes <= purchase->durationMinutes) result.triggers.Add(DynamicTunerTrigger::Purchase);
    }
    return result;
}

const DynamicTunerRule* DynamicTunerConfiguration::FindRule(DynamicTunerTrigger trigger) const {
    const int32_t index = rules.FindIndex([trigger](const DynamicTunerRule& rule) { return rule.trigger == trigger; });
    // Points into rules, so it is valid only while that list stays unchanged.
    return index < 0 ? nullptr : &rules[index];
}

} // namespace Core::GameShared
