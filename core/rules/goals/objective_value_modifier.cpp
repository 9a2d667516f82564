/*
 * Multiplies the objective value of one board object and reports each change to the action
 * handler. Init starts listening to Update events, and OnEvent then wears the effect down until
 * Remove ends it. Dispose stops the listening.
 */
#include "core/rules/goals/objective_value_modifier.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/grid_object_instance.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

#include <algorithm>
#include <optional>

namespace Core::GameShared {

ObjectiveValueModifier::ObjectiveValueModifier(int32_t effect, int32_t decayRate, int32_t duration, bool affectsCombos)
    : GridObjectModifier(affectsCombos), m_effect(effect), m_decayRate(decayRate), m_duration(duration) {}

void ObjectiveValueModifier::Init(Gamelogic* gamelogic, GridObjectInstance* instance) {
    // The base call comes first, because SetEffect goes on to use m_gamelogic and m_instance.
    GridObjectModifier::Init(gamelogic, instance);
    gamelogic->EventManager().RegisterEventCallback(GameEventType::Update, this);
    SetEffect(m_effect);
}

void ObjectiveValueModifier::Transfer(GridObjectInstance* instance) {
    // Kept before the base call moves the modifier, since the values of both objects change and
    // both are reported.
    GridObjectInstance* previous = m_instance;
    GridObjectModifier::Transfer(instance);
    NotifyValueChanged(m_gamelogic, previous);
    NotifyValueChanged(m_gamelogic, instance);
}

void ObjectiveValueModifier::Dispose() {
    if (m_gamelogic) m_gamelogic->EventManager().UnregisterEventCallback(GameEventType::Update, this);
    GridObjectModifier::Dispose();
}

int32_t ObjectiveValueModifier::ModifyObjectiveValue(int32_t value) const { return value * m_effect; }

void ObjectiveValueModifier::Remove() {
    if (!m_instance) return;
    // Copied first, so that the report can follow the removal and show the value without this
    // effect.
    Gamelogic* gamelogic = m_gamelogic;
    GridObjectInstance* instance = m_instance;
    GridObjectModifier::Remove();
    NotifyValueChanged(gamelogic, instance);
}

void ObjectiveValueModifier::OnEvent(const GameEventManager::Event&) {
    if (!m_instance) return;
    // The first update costs nothing: a duration of 3 without decay ends at the fourth.
    if (m_isFirstUpdate) {
        m_isFirstUpdate = false;
        return;
    }
    --m_duration;
    if (m_decayRate != 0) SetEffect(m_effect - m_decayRate);
    // An effect of 5 with a decay of 2 goes to 3, then to 1, where it multiplies nothing and is
    // removed. A duration that starts at 0 is already -1 here and passes the test.
    if (m_effect < 2 || m_duration == 0) Remove();
}

void ObjectiveValueModifier::NotifyValueChanged(Gamelogic* gamelogic, GridObjectInstance* instance) {
    // Objects not yet created or off screen get no report. One without a position still does.
    if (!instance->IsCreated()) return;
    const std::optional<Point> position = instance->Position();
    if (position && gamelogic->GridControl().IsOffScreen(*position)) return;
    gamelogic->GridActionHandler().GridObjectObjectiveValueChanged(instance->Id(), instance->ObjectiveValue());
    gamelogic->GridActionHandler().EndAction();
}

void ObjectiveValueModifier::SetEffect(int32_t effect) {
    // Never below 1, so decay can't wipe out or negate the object's own value.
    m_effect = std::max(effect, 1);
    NotifyValueChanged(m_gamelogic, m_instance);
}

} // namespace Core::GameShared
