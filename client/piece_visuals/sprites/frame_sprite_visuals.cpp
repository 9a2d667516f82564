/*
 * Draws a frame and, inside it, a small tile view of its own that never joins the grid. PostInit
 * makes that child when the view is a framed tile that holds one. From then on layer, order,
 * objective values, glow and suggestion are passed on to it, until CoCollected or Dispose takes it
 * away. Those methods test m_child first, because an opaque or empty frame has none.
 */
#include "client/piece_visuals/sprites/frame_sprite_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/piece_visuals/boosters/booster_blocker_view.h"
#include "core/board/config/object_config.h"
#include "core/board/control/grid_object_factory.h"

namespace Dunmere {

using Core::GameShared::GridObjectFactory;
using Kesmar::SortingOrderOffset;

// The layers that move with a tile do not move with its frame.
Task FramedMatchableView::CoMatched(int indexInMatch) { return GridObjectView::CoMatched(indexInMatch); }

void FrameSpriteVisuals::OnAwake() {
    SpriteVisuals::OnAwake();
    // Gathered before PostInit adds a child, so the list holds the renderers of the frame and
    // leaves the child to be sorted through its own visuals.
    m_renderers = getAllInChildren<Engine::Renderer>(Engine::See::All);
}

void FrameSpriteVisuals::PostInit(MatchGroup group) {
    SpriteVisuals::PostInit(group);
    const auto frame = Engine::as<FramedMatchableView>(m_view);
    if (frame && frame->Child()) InitChild(frame->GroupedTile()->child);
}

void FrameSpriteVisuals::InitChild(std::shared_ptr<const GroupedTileType> child) {
    // m_child stays null for an opaque frame, and the other methods then skip their child part.
    if (m_isOpaque) return;
    const auto frame = Engine::as<TileView>(m_view);
    m_child =
        m_view->GridView()->CreateTileView(0, child, TileType::None, GridObjectFactory::GroupFromDescriptor(*child),
                                           m_view->Position(), {.hitPoints = child->hp, .addToGrid = false});
    SetChildObjectiveValue(frame->ChildObjectiveValue());
    m_child->SetChildDepth(frame->ChildDepth() + 1);
    if (const auto blocker = m_child->get<BoosterBlockerView>()) blocker->setEnabled(false);
    const Ref<Engine::Transform> place = m_child->transform();
    place->setParent(m_tileObject->transform(), Engine::Keep::Local);
    place->setLocalPosition({});
    place->setLocalScale({1, 1, 1});
    m_tileObject->setActive(true);
    m_child->SetSortingLayer(m_childSorting.layer);
    // Sorted last, when the child exists and has its layer, so that the order of the frame also
    // reaches the child.
    GridView::UpdateSortingOrder(*frame);
}

void FrameSpriteVisuals::DisposeChildVisuals(bool immediate) {
    if (!m_child) return;
    // m_child is emptied before the disposal starts, so a second call, such as Dispose after
    // CoCollected, finds nothing left to do.
    const auto child = std::exchange(m_child, nullptr);
    m_tileObject->setActive(false);
    child->Dispose(immediate);
    Kesmar::SceneObjectPool::Dispose(child->object(), immediate);
}

void FrameSpriteVisuals::Dispose(bool immediate) {
    DisposeChildVisuals(immediate);
    SpriteVisuals::Dispose(immediate);
}

void FrameSpriteVisuals::SetSortingLayer(const std::string& layer) {
    for (const auto& renderer : m_renderers) renderer->setSortingLayer(layer);
    // This replaces the layer of its own that the child got in InitChild.
    if (m_child) m_child->SetSortingLayer(layer);
}

void FrameSpriteVisuals::SetSortingOrder(int order) {
    for (const auto& renderer : m_renderers) renderer->setSortingOrder(order + SortingOrderOffset::Of(*renderer));
    if (!m_child) return;
    // The visuals of the child count up from the frame: with a frame order of 10 and a child order
    // of 5 they get 15, 16, 17.
    order += m_childSorting.order;
    for (const auto& visuals : m_child->AllVisuals()) visuals->SetSortingOrder(order++);
}

void FrameSpriteVisuals::SetObjectiveValue(int value) {
    // The value is a multiplier on what the child is worth by its config: a worth of 2 and a value
    // of 3 give 6.
    if (m_child) m_child->SetObjectiveValue(m_child->Config()->objectiveValue * value);
}
void FrameSpriteVisuals::SetChildObjectiveValue(int value) { SetObjectiveValue(value); }

Running FrameSpriteVisuals::RunOnChild(Task hook) const {
    return RunGameGridCoroutine(m_view->object(), std::move(hook));
}

Task FrameSpriteVisuals::CoStartGlow() {
    if (m_child) co_yield Co::WaitOrContinue(RunOnChild(m_child->CoStartGlow()));
}
Task FrameSpriteVisuals::CoStopGlow() {
    if (m_child) co_yield Co::WaitOrContinue(RunOnChild(m_child->CoStopGlow()));
}
Task FrameSpriteVisuals::CoSuggest(std::optional<Point> target) {
    if (m_child) co_yield Co::WaitOrContinue(RunOnChild(m_child->CoSuggest(target)));
}

Task FrameSpriteVisuals::CoCollected() {
    PostCollectedSound();
    CreateCollectFx();
    DisposeChildVisuals(false);
    co_return;
}

} // namespace Dunmere
