/*
 * Passes what happens to a tile on to its base class and, for glow, match, suggestion and cascade,
 * first to the layers of its cell that want to move along. It also decides which objective the
 * tile counts for, from the alias, group and tile record that SetTile stores. PostInit already
 * reads the alias, so SetTile has to come first. No list of layers is kept: each event looks them
 * up anew.
 */
#include "client/board_view/views/tile_view.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/framework/support/scene_object_extensions.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/piece_visuals/boosters/booster_blocker_view.h"
#include "core/board/config/object_config.h"
#include "core/board/config/tile_descriptor.h"
#include "core/rules/goals/end_condition.h"

namespace Dunmere {

using Core::GameShared::CollectTileCondition;

void TileView::PostInit(MatchGroup group) {
    GridObjectView::PostInit(group);
    if (Config()->HasComponent(ComponentType::BoosterBlocker)) {
        Kesmar::GetOrAddComponent<BoosterBlockerView>(object());
    }
    // Only the alias is asked here, while GetObjectiveType can also fall back on the group.
    FindIsObjective(Objective::ObjectiveFromTile(m_objectiveAlias));
}

void TileView::Dispose(bool immediate) {
    if (const auto blocker = get<BoosterBlockerView>()) Engine::destroy(blocker); // the next tile may be none
    GridObjectView::Dispose(immediate);
}

// The alias wins. The group counts only if the alias names no objective and the tile's type is
// matchable. With neither alias objective nor group the first return gives None, before
// m_groupedTile is read.
ObjectiveType TileView::GetObjectiveType() const {
    const ObjectiveType type = Objective::ObjectiveFromTile(m_objectiveAlias);
    if (type != ObjectiveType::None || m_group == MatchGroup::None) return type;
    return CollectTileCondition::IsMatchable(m_groupedTile->type) ? Objective::ObjectiveFromMatchGroup(m_group)
                                                                  : ObjectiveType::None;
}

// The record keeps ownership of the child. Null if there is none; SetTile must have run.
const GroupedTileType* TileView::Child() const { return m_groupedTile->child.get(); }

void TileView::AddForce(Vector2 force) {
    if (!IsCollected()) GridObjectView::AddForce(force);
}

Task TileView::CoCollected() {
    ResetSpring();
    // Runs on the tile's own object and is waited for, so this task lasts as long as the base one.
    const auto collected = RunGameGridCoroutine(object(), GridObjectView::CoCollected());
    co_yield Co::Wait(collected);
}

bool TileView::WillBeCollected() const {
    // One consumer is enough, whatever the state of the objective.
    if (!Consumers().empty()) return true;
    const Ref<HudObjectiveItem> item = GetHudObjectiveItem();
    return item && !item->IsCompleted();
}

void TileView::MakeOverlay() {
    ForEachVisuals([](Visuals& visuals) { visuals.MakeOverlay(); });
}

std::vector<Ref<LayerView>> TileView::AssociatedAnimatedLayer() const {
    return GridView()->GetGridObjectViews<LayerView>(
        Position().x, Position().y, [](const LayerView& layer) { return layer.InheritAnimationsFromTile(); });
}

// The layers begin when the task is made, and nobody waits for them.
Task TileView::CoStartGlow() {
    // Each layer's task runs on that layer's object; the caller gets the tile's task alone.
    for (const auto& layer : AssociatedAnimatedLayer()) RunGameGridCoroutine(layer->object(), layer->CoStartGlow());
    return GridObjectView::CoStartGlow();
}
Task TileView::CoStopGlow() {
    for (const auto& layer : AssociatedAnimatedLayer()) RunGameGridCoroutine(layer->object(), layer->CoStopGlow());
    return GridObjectView::CoStopGlow();
}
Task TileView::CoMatched(int indexInMatch) {
    for (const auto& layer : AssociatedAnimatedLayer()) {
        RunGameGridCoroutine(layer->object(), layer->CoMatched(indexInMatch));
    }
    return GridObjectView::CoMatched(indexInMatch);
}
Task TileView::CoSuggest(std::optional<Point> target) {
    // The target goes to the tile only; the layers get an empty one.
    for (const auto& layer : AssociatedAnimatedLayer()) RunGameGridCoroutine(layer->object(), layer->CoSuggest({}));
    return GridObjectView::CoSuggest(target);
}
Task TileView::CoCascaded() {
    for (const auto& layer : AssociatedAnimatedLayer()) RunGameGridCoroutine(layer->object(), layer->CoCascaded());
    return GridObjectView::CoCascaded();
}
void TileView::CascadeStarted() {
    for (const auto& layer : AssociatedAnimatedLayer()) layer->CascadeStarted();
    GridObjectView::CascadeStarted();
}
void TileView::StopSuggest() {
    for (const auto& layer : AssociatedAnimatedLayer()) layer->StopSuggest();
    GridObjectView::StopSuggest();
}

} // namespace Dunmere
