#pragma once

#include "core/rules/goals/objective_value_modifier.h"

#include <cstdint>

namespace Core::GameShared {

// Multiplies the objective value of what a tile holds, and leaves the tile's own alone.
class ChildObjectiveValueModifier final : public ObjectiveValueModifier {
public:
    using ObjectiveValueModifier::ObjectiveValueModifier;

    int32_t ModifyObjectiveValue(int32_t value) const override { return value; }
    int32_t ModifyChildObjectiveValue(int32_t value) const override { return value * m_effect; }
    void NotifyValueChanged(Gamelogic* gamelogic, GridObjectInstance* instance) override;
};

} // namespace Core::GameShared
