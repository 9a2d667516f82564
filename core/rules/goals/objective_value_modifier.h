#pragma once

#include "core/board/model/grid_object_modifier.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>

namespace Core::GameShared {

class Gamelogic;
class GridObjectInstance;

// Lets one board item count several times for its objective. The effect can wear off.
class ObjectiveValueModifier : public GridObjectModifier, public GameEventManager::IEventListener {
public:
    // A duration of 0 never runs out.
    ObjectiveValueModifier(int32_t effect, int32_t decayRate, int32_t duration, bool affectsCombos);

    void Init(Gamelogic* gamelogic, GridObjectInstance* instance) override;
    void Transfer(GridObjectInstance* instance) override;
    void Dispose() override;
    int32_t ModifyObjectiveValue(int32_t value) const override;
    void Remove() override;
    void OnEvent(const GameEventManager::Event& event) override;
    virtual void NotifyValueChanged(Gamelogic* gamelogic, GridObjectInstance* instance);

    void SetEffect(int32_t effect);

protected:
    int32_t m_effect;
    int32_t m_decayRate;
    int32_t m_duration; // in update phases
    bool m_isFirstUpdate = true;
};

} // namespace Core::GameShared
