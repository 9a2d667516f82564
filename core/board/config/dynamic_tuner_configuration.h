#pragma once

#include "base/describe.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <optional>

namespace Core::GameShared {

class IMetaGameState;
struct IMetaGameSaveData;

// Why a level may be made easier.
enum class DynamicTunerTrigger : int32_t {
    None = 0,
    LevelFail = 1,
    NewDayFirstLevelFail = 2,
    ExtraMoves = 3,
    Purchase = 4,
};
BOOST_DESCRIBE_ENUM(DynamicTunerTrigger, None, LevelFail, NewDayFirstLevelFail, ExtraMoves, Purchase)

// What holds for the player when a level begins. Purchases during the level add triggers.
struct DynamicTunerState {
    int32_t failures = 0;       // failed plays of this level
    int32_t newDayFailures = 0; // those of today
    GenericList<DynamicTunerTrigger> triggers;

    bool HasTrigger(DynamicTunerTrigger trigger) const { return triggers.Contains(trigger); }
};
BOOST_DESCRIBE_STRUCT(DynamicTunerState, (), (failures, newDayFailures, triggers))

// By how much a trigger lowers the weights of colours that no objective wants. Decrements are in steps.
struct DynamicTunerRule {
    struct Effect {
        int32_t primary = 0;
        int32_t secondary = 0;

        int32_t Total() const;
    };

    DynamicTunerTrigger trigger = DynamicTunerTrigger::None;
    int32_t threshold = 0; // failures needed
    int32_t primaryDecrement = 0;
    int32_t secondaryDecrement = 0;
    int32_t durationMinutes = 0; // how long a purchase counts

    bool IsActive(const DynamicTunerState& state) const;
    // For failures only, and only from the threshold on.
    std::optional<Effect> GetGenericDecrementSteps(const DynamicTunerState& state) const;
    bool CanDecreaseLastMatchableToZero() const { return trigger == DynamicTunerTrigger::ExtraMoves; }
};
BOOST_DESCRIBE_STRUCT(DynamicTunerRule, (), (trigger, threshold, primaryDecrement, secondaryDecrement, durationMinutes))

// How far tuning may go, whatever the rules ask for.
struct DynamicTunerLimits {
    int32_t minUntunedMatchables = 0; // colours that stay as they are
    int32_t minMatchableWeight = 0;   // lowest weight of a colour that is not removed
};
BOOST_DESCRIBE_STRUCT(DynamicTunerLimits, (), (minUntunedMatchables, minMatchableWeight))

// When levels are made easier, and by how much.
struct DynamicTunerConfiguration {
    int32_t decrementStep = 0; // weight of one step
    GenericList<DynamicTunerRule> rules;
    DynamicTunerLimits limits;

    // The state for a level that the player enters now.
    DynamicTunerState GetState(const IMetaGameState& state, const IMetaGameSaveData& saveData) const;
    // The first rule of a trigger counts.
    const DynamicTunerRule* FindRule(DynamicTunerTrigger trigger) const;
};
BOOST_DESCRIBE_STRUCT(DynamicTunerConfiguration, (), (decrementStep, rules, limits))

} // namespace Core::GameShared
