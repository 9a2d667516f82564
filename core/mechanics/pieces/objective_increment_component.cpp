/*
 * Turns each hit on a tile into progress for the configured objective, sent as an event rather
 * than counted here.
 */
#include "core/mechanics/pieces/objective_increment_component.h"

#include "core/board/config/static_configuration.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/rules/event_args.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/score_control.h"

namespace Core::GameShared {

void ObjectiveIncrementComponent::SetInstanceConfig(const CoreConfiguration&, const PrimitiveHashtable& config) {
    m_objectiveType = PortableCompatibility::StringToEnum<ObjectiveType>(config.GetString("objective"));
    m_amountPerHit = config.GetCount("amount");
}

void ObjectiveIncrementComponent::OnDamaged(Gamelogic* gamelogic) {
    int64_t amount = m_amountPerHit;
    // With score objectives the score of the tile's group replaces the configured amount
    // altogether.
    if (gamelogic->StaticConfiguration().scoring.useScoreObjectives) {
        const Tile& tile = *static_cast<const TileInstance*>(m_parent)->Tile();
        amount = gamelogic->ScoreControl().GetObjectiveScore(tile.ScoringGroup());
    }
    // The parent's objective value scales the amount: 2 per hit and a value of 3 add 6. The
    // arguments live on the stack, so a listener must not keep the pointer.
    const IncrementObjectiveEventArgs increment{m_objectiveType, amount * m_parent->ObjectiveValue()};
    gamelogic->EventManager().FireWithParameter(GameEventType::IncrementObjective, &increment);
}

} // namespace Core::GameShared
