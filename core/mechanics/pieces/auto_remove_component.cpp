/*
 * Watches one cell and damages the tile there at the end of a cascade when its type matches the
 * configured one. OnCreated stores the cell and registers for two events, OnEvent sends each to
 * its handler, and Dispose takes both registrations back. The second handler compares an updated
 * objective with the stored type and can destroy a layer in the same cell.
 */
#include "core/mechanics/pieces/auto_remove_component.h"

#include "base/text.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/rules/event_args.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/end_condition.h"

namespace Core::GameShared {

namespace {

// Tries the names of the enumeration first, so a setting may differ from them in case; a name
// without a match is left to StringToEnum.
TileType TileTypeIgnoringCase(const std::string& name) {
    for (const Base::Enumeration::Entry& type : Base::enumerationOf<TileType>().entries()) {
        if (Base::equalIgnoringCase(type.name, name)) return static_cast<TileType>(type.value);
    }
    return PortableCompatibility::StringToEnum<TileType>(name);
}

} // namespace

void AutoRemoveComponent::SetInstanceConfig(const CoreConfiguration&, const PrimitiveHashtable& config) {
    if (config.Has("color")) {
        m_collectType = TileTypeIgnoringCase(config.GetString("color"));
    } else {
        DebugUtil::Error("Config for autoremove component does not have color parameter.");
    }
}

void AutoRemoveComponent::Dispose(Gamelogic* gamelogic) {
    // Set only if OnCreated got a game logic, so without one there is nothing to unregister.
    if (m_gamelogic) {
        m_gamelogic->EventManager().UnregisterEventCallback(GameEventType::CascadeEnded, this);
        m_gamelogic->EventManager().UnregisterEventCallback(GameEventType::ObjectiveUpdated, this);
    }
    GameComponent::Dispose(gamelogic);
}

void AutoRemoveComponent::OnCreated(Gamelogic* gamelogic) {
    // Taken once and not updated here, so the component keeps to this cell even if its parent
    // moves.
    m_currentCell = m_parent->Cell();
    m_gamelogic = gamelogic;
    if (!gamelogic) return;
    gamelogic->EventManager().RegisterEventCallback(GameEventType::CascadeEnded, this);
    gamelogic->EventManager().RegisterEventCallback(GameEventType::ObjectiveUpdated, this);
}

void AutoRemoveComponent::OnEvent(const GameEventManager::Event& event) {
    if (!m_parent) return;
    if (event.Type == GameEventType::CascadeEnded) {
        CascadeEnded();
    } else if (event.Type == GameEventType::ObjectiveUpdated) {
        ObjectiveUpdated(*event.Get<ObjectiveCondition*>());
    }
}

void AutoRemoveComponent::CascadeEnded() {
    TileInstance* tile = m_currentCell->Tile();
    // An empty cell or a tile of another type causes neither damage nor an increment.
    if (!tile || tile->Type() != m_collectType) return;
    m_gamelogic->GridControl().DamageTile(tile);
    const IncrementObjectiveEventArgs increment{m_objectiveType, 1};
    m_gamelogic->EventManager().FireWithParameter(GameEventType::IncrementObjective, &increment);
}

void AutoRemoveComponent::ObjectiveUpdated(const ObjectiveCondition& objective) {
    if (objective.ObjectiveType() != m_objectiveType || !objective.IsCompleted()) return;
    // Of several matching layers the last in the cell's list is taken.
    LayerInstance* layer =
        m_currentCell->Layers().FindLast([&](const LayerInstance* other) { return other->Type() == m_layerType; });
    if (layer) m_gamelogic->GridControl().DestroyLayer(layer, false);
}

} // namespace Core::GameShared
