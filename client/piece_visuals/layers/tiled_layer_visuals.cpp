/*
 * Keeps the edge pieces of a joined layer in step with its surroundings and plays the clip with
 * which it enters a cell. Board events and the collected signal only set a flag, and the next late
 * update works out the borders once, however many events came. HasBlocker judges the eight cells
 * around, and UpdateBorders turns the answers into pieces shown or hidden. The piece can also hide
 * the centre of the cell it lies in, which must be shown again when it leaves or is disposed of.
 */
#include "client/piece_visuals/layers/tiled_layer_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/framework/graphics/sorting.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/piece_visuals/animation/animation_extensions.h"
#include "core/board/config/object_config.h"

#include <utility>

namespace Dunmere {

using Collected = GameEvents::Ingame::TiledLayerCollected;
using LayerListener = Engine::Event<Ref<LayerView>>::Listener;
using MoveListener = Engine::Event<Ref<ElementView>, std::optional<Point>, std::optional<Point>>::Listener;

void TiledLayerVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    Visuals::Init(view, visualsRoot, isOverlay);
    const auto board = m_view->GridView();
    if (!board) return;
    board->OnLayerViewCreated.add(LayerListener::of<&TiledLayerVisuals::LayerCreated>(this));
    board->OnElementViewMoved.add(MoveListener::of<&TiledLayerVisuals::ElementMoved>(this));
    Signals::Register<Collected, &TiledLayerVisuals::TiledLayerCollected>(this);
}

void TiledLayerVisuals::StopListening() {
    // Comes before the board is looked up, since the signal does not need it. Dispose and
    // OnDestroy both call this, so the removals may find nothing left to remove.
    Signals::Unregister<Collected, &TiledLayerVisuals::TiledLayerCollected>(this);
    const auto board = m_view ? m_view->GridView() : nullptr;
    if (!board) return;
    board->OnLayerViewCreated.remove(LayerListener::of<&TiledLayerVisuals::LayerCreated>(this));
    board->OnElementViewMoved.remove(MoveListener::of<&TiledLayerVisuals::ElementMoved>(this));
}

void TiledLayerVisuals::PostInit(MatchGroup group) {
    Visuals::PostInit(group);
    // Filled once and kept if the piece is used again; its own type joins those from the template.
    if (m_validLayerTypes.empty()) {
        m_validLayerTypes.insert(m_mergeWithTypes.begin(), m_mergeWithTypes.end());
        if (const auto layer = Engine::as<LayerView>(m_view)) m_validLayerTypes.insert(layer->GetLayerType());
    }
    UpdateBorders();
    // Put off until the late update, so that a spread started before then can still call it off.
    m_shouldHideCellCenter = m_hideCellCenterOnCreate;
    RegisterLateUpdate();
}

void TiledLayerVisuals::Dispose(bool immediate) {
    // The spread runs on the board's object and not on this piece's, so it has to be stopped by
    // hand.
    if (const Running spread = std::exchange(m_spread, nullptr)) spread->Stop();
    if (m_animator) Skip(*m_animator);
    // Before m_cellView is cleared, or the cell would keep a hidden centre.
    SetCellCenterVisible(true);
    m_cellView = nullptr;
    StopListening();
    UnregisterLateUpdate();
    Visuals::Dispose(immediate);
}

void TiledLayerVisuals::OnDestroy() {
    StopListening();
    Visuals::OnDestroy();
}

void TiledLayerVisuals::SetSortingLayer(const std::string& layer) {
    for (const auto& renderer : getAllInChildren<Engine::Renderer>(Engine::See::All)) {
        if (!renderer->get<Kesmar::UI::Sorting>()) renderer->setSortingLayer(layer);
    }
}

// The surface

void TiledLayerVisuals::LayerCreated(Ref<LayerView> layerView) {
    if (IsOfSurface(*layerView)) m_shouldUpdateBorders = true;
}

void TiledLayerVisuals::ElementMoved(Ref<ElementView> view, std::optional<Point>, std::optional<Point>) {
    const auto layer = Engine::as<LayerView>(view);
    // The positions are not compared: a move anywhere on the board counts when the layer is of
    // this surface.
    if (layer && IsOfSurface(*layer)) m_shouldUpdateBorders = true;
}

void TiledLayerVisuals::TiledLayerCollected(Ref<LayerView> layerView) { LayerCreated(layerView); }

void TiledLayerVisuals::OnLateUpdate() {
    if (m_shouldUpdateBorders) UpdateBorders();
    if (std::exchange(m_shouldHideCellCenter, false)) HideCellCenter();
}

void TiledLayerVisuals::HideCellCenter() {
    // Remembered, so that the same cell gets its centre back even if the piece has moved since.
    m_cellView = m_view->GridView()->GetCellView(m_view->Position());
    SetCellCenterVisible(false);
}

void TiledLayerVisuals::SetCellCenterVisible(bool visible) const {
    if (m_cellView) m_cellView->SetCenterVisible(visible);
}

bool TiledLayerVisuals::IsOfSurface(const LayerView& layer) const {
    return m_validLayerTypes.contains(layer.GetLayerType());
}

bool TiledLayerVisuals::IsValidLayerView(const LayerView& layer) {
    const auto* config = static_cast<const LayerObjectConfig*>(layer.Config());
    // No config counts as valid; only a layer whose config says ignored is passed over.
    return !config || !config->ignored;
}

bool TiledLayerVisuals::IsBlocker(const LayerView& layer) const {
    // A collected layer blocks even if it is of the surface, while an overlay of another type does
    // not block until it is collected.
    return layer.IsCollected() || (!IsOfSurface(layer) && !layer.IsOverlayLayer());
}

bool TiledLayerVisuals::HasBlocker(int x, int y) const {
    const Ref<GridView> board = m_view->GridView();
    const auto blocks = [this](const LayerView& layer) { return IsValidLayerView(layer) && IsBlocker(layer); };
    // A cell with no valid layer blocks as well. Water alone, or water with an overlay, lets the
    // surface go on; water together with a foreign layer that is no overlay ends it.
    return !board->GetGridObjectView<LayerView>(x, y, IsValidLayerView) ||
           board->GetGridObjectView<LayerView>(x, y, blocks);
}

void TiledLayerVisuals::UpdateBorders() {
    m_shouldUpdateBorders = false;
    if (!m_view || !m_view->GridView()) return;
    const auto [x, y] = m_view->Position();
    const bool left = HasBlocker(x - 1, y), right = HasBlocker(x + 1, y);
    const bool top = HasBlocker(x, y + 1), bottom = HasBlocker(x, y - 1);
    const bool topLeft = HasBlocker(x - 1, y + 1), topRight = HasBlocker(x + 1, y + 1);
    const bool bottomLeft = HasBlocker(x - 1, y - 1), bottomRight = HasBlocker(x + 1, y - 1);
    // For a straight shore along the top, with only top, topLeft and topRight blocked, m_borderTop
    // and the left and right caps of the top edge are shown and the rest of the table is hidden. A
    // corner needs both its sides blocked.
    const std::pair<const Piece&, bool> pieces[] = {
        {m_borderLeft, left},
        {m_borderRight, right},
        {m_borderTop, top},
        {m_borderBottom, bottom},
        {m_cornerTopLeft, left && top},
        {m_cornerTopRight, right && top},
        {m_cornerBottomLeft, left && bottom},
        {m_cornerBottomRight, right && bottom},
        {m_straightBorderTopRightUp, right && !top && topRight},
        {m_straightBorderBottomRightUp, right && !bottom && bottomRight},
        {m_straightBorderTopLeftUp, left && !top && topLeft},
        {m_straightBorderBottomLeftUp, left && !bottom && bottomLeft},
        {m_straightEdgeBottomCapLeft, bottom && !left && bottomLeft},
        {m_straightEdgeBottomCapRight, bottom && !right && bottomRight},
        {m_straightEdgeTopCapLeft, top && !left && topLeft},
        {m_straightEdgeTopCapRight, top && !right && topRight},
        {m_straightEdgeLeft, left && !top && !bottom && topLeft && bottomLeft},
        {m_straightEdgeRight, right && !top && !bottom && topRight && bottomRight},
        {m_straightEdgeLeftCapTop, left && !topLeft},
        {m_straightEdgeRightCapTop, right && !topRight},
        {m_straightEdgeLeftCapBottom, left && !bottomLeft},
        {m_straightEdgeRightCapBottom, right && !bottomRight},
    };
    for (const auto& [piece, isShown] : pieces) {
        if (piece) piece->setActive(isShown);
    }
}

Task TiledLayerVisuals::CoCollected() {
    Leave();
    co_return;
}
Task TiledLayerVisuals::CoReplaced() {
    Leave();
    co_return;
}

void TiledLayerVisuals::Leave() {
    SetCellCenterVisible(true);
    // Each listening piece whose surface includes this type marks its borders for an update.
    Signals::Fire<Collected>(Engine::as<LayerView>(m_view));
}

// Its movement

Running TiledLayerVisuals::Spread(Point from, Point to, float timeOffset, int, float) {
    // Sideways comes before up and down: (2,3) to (3,4) takes spreadRight. The same cell gives no
    // clip and so a null result.
    const Clip clip = to.x < from.x   ? m_animations.spreadLeft
                      : to.x > from.x ? m_animations.spreadRight
                      : to.y > from.y ? m_animations.spreadUp
                      : to.y < from.y ? m_animations.spreadDown
                                      : nullptr;
    if (!m_animator || !clip) return nullptr;
    return StartSpread(CoAnimate(clip->name(), timeOffset));
}

Running TiledLayerVisuals::StartSpread(Task spread) {
    m_shouldHideCellCenter = false;
    // One spread at a time: the latest replaces the one before.
    if (m_spread) m_spread->Stop();
    return m_spread = RunGameGridCoroutine(m_view->GridView()->object(), std::move(spread));
}

Task TiledLayerVisuals::CoAnimate(std::string clip, float timeOffset) {
    // A cell stored by HideCellCenter shows its centre while the piece is still coming in; without
    // one, these calls do nothing.
    SetCellCenterVisible(true);
    m_animator->play(clip);
    SkipTo(*m_animator, timeOffset, true);
    co_yield Co::Wait(m_animator);
    SetCellCenterVisible(false);
}

} // namespace Dunmere
