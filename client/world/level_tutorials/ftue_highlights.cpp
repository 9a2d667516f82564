/*
 * Collects the objects that a tutorial step wants to stand out, then darkens the rest. The
 * Register functions give each object a highlighter and put it in m_highlightedObjects without
 * changing how it looks; ShowHighlights fades the dimmer in and lifts all that is listed.
 * ResetHighlightSystem fades the dimmer out, lowers the objects and empties the list, so the next
 * step starts from nothing.
 */
#include "client/board_view/grid_view.h"
#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/expansion_area_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/support/scene_object_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/world/level_tutorials/ftue.h"
#include "core/rules/gamelogic.h"

#include <algorithm>

// The dimmer, and what is lifted above it.

namespace Dunmere {

static constexpr const char* LiftedGround = "Dimming";
static constexpr const char* LiftedPieces = "DimmingForeground";

// Nets and blinders do, and must stay there.
static bool RestsAboveItsTile(const LayerView& view) {
    // Sorting layers are compared by their place in the drawing order, and the layer of the tiles
    // itself counts as above.
    return Engine::SortingLayer::find(view.Sorting().layer) >= Engine::SortingLayer::find("GridMatchables");
}

Ref<FTUEHighlighter> FTUE::Register(Ref<Engine::Component> view, FTUEHighlighter::Kind kind, const char* layer) {
    // Callers pass on what a lookup gave them, so a cell without a tile or a layer is passed over
    // here.
    if (!view) return nullptr;
    const auto highlighter = Kesmar::GetOrAddComponent<FTUEHighlighter>(view->object());
    highlighter->SetUp(kind, layer);
    // A tile can be named by its cell and again by its id; it is listed once, with the kind and
    // layer of the last call.
    if (std::ranges::find(m_highlightedObjects, highlighter) == m_highlightedObjects.end()) {
        m_highlightedObjects.push_back(highlighter);
    }
    return highlighter;
}

void FTUE::RegisterHighlightedCells(const GenericList<Point>& highlightedCells) {
    using enum FTUEHighlighter::Kind;
    // Without an FTUE the call does nothing, but with one it needs a GameScene with its grid and
    // rules, which are read unchecked.
    const auto ftue = Existing();
    if (!ftue) return;
    const auto board = GameScene::Instance()->GridView();
    const Gamelogic& level = *GameScene::Instance()->GameStateManager()->Gamelogic();
    for (const Point cell : highlightedCells) {
        if (const auto* covers = board->GetExpansionAreaViews(cell.x, cell.y)) {
            for (const auto& cover : *covers) ftue->Register(cover, ExpansionArea, LiftedPieces);
        }
        ftue->Register(board->GetGridObjectView<TileView>(level.GetTileId(cell.x, cell.y)), Matchable, LiftedPieces);
        if (const auto layer = board->GetGridObjectView<LayerView>(level.GetLayerId(cell.x, cell.y))) {
            // A layer under its tile goes to the lower of the two lifted layers along with the
            // cell, so that the lifted tile still covers it.
            ftue->Register(layer, Layer, RestsAboveItsTile(*layer) ? LiftedPieces : LiftedGround);
        }
        ftue->Register(board->GetCellView(cell), Cell, LiftedGround);
    }
}

void FTUE::RegisterHiglightedMatchables(const GenericList<int>& highlightedTileIds, bool addCardForcedMoveHighlight) {
    using enum FTUEHighlighter::Kind;
    const auto ftue = Existing();
    if (!ftue) return;
    const auto board = GameScene::Instance()->GridView();
    for (const int id : highlightedTileIds) {
        const auto tile = board->GetGridObjectView<TileView>(id);
        // An id whose tile is no longer on the board is skipped together with its cell.
        if (!tile) continue;
        const auto highlighter = ftue->Register(tile, Matchable, LiftedPieces);
        if (addCardForcedMoveHighlight) highlighter->AddHighlightFromBlueprint(ftue->m_cardForcedMoveTargetIndication);
        ftue->Register(board->GetCellView(tile->Position()), Cell, LiftedGround);
    }
}

void FTUE::RegisterIndicationHighlights(ClientConfiguration::IndicationTarget indicationTarget) {
    const auto ftue = Existing();
    if (!ftue) return;
    for (const auto& highlighter : Engine::findAll<FTUEHighlighter>()) {
        if (highlighter->IndicationTarget() != indicationTarget) continue;
        // Parts with a canvas of their own, as the objectives in the left bar, would stay behind.
        for (const auto& part : highlighter->getAllInChildren<FTUEHighlighter>()) {
            // A part may be listed twice here, which does no harm: StartHiglight and StopHiglight
            // ignore the second call.
            ftue->m_highlightedObjects.push_back(part);
        }
    }
}

void FTUE::ShowHighlights() {
    const auto ftue = Existing();
    // With nothing registered the screen stays bright, as a dimmer alone would darken everything.
    if (!ftue || ftue->m_highlightedObjects.empty()) return;
    ftue->ShowDimmer();
    for (const auto& highlighter : ftue->m_highlightedObjects) {
        if (highlighter) highlighter->StartHiglight();
    }
}

void FTUE::ResetHighlightSystem() {
    const auto ftue = Existing();
    if (!ftue) return;
    ftue->RemoveDimmer();
    ftue->RemoveHighlights();
}

void FTUE::RemoveHighlights() {
    // The list is taken out first, so it is empty whatever happens to the single objects, some of
    // which may be gone by now.
    for (const auto& highlighter : std::exchange(m_highlightedObjects, {})) {
        if (!highlighter) continue;
        highlighter->StopHiglight();
        // Just the component is destroyed, not the tile. Highlighters of other kinds stay on their
        // objects, where those set in a template must be found again by their indication target.
        if (highlighter->IsMatchable()) Engine::destroy(highlighter);
    }
}

void FTUE::ShowDimmer() {
    // A fade-out may still be running, and its end would switch off the dimmer that is wanted
    // again.
    m_dimmerTween.cancel();
    m_isDimmerVisible = true;
    const auto shade = m_dimmer->get<Engine::Graphic>();
    const bool isDark = m_dimmer->isActive(); // still, for the card before
    if (!isDark) shade->setColour(shade->colour().withAlpha(0));
    // While the tutorials are hidden the object stays off, though m_isDimmerVisible already says
    // that it is wanted.
    m_dimmer->setActive(m_isVisible);
    // From a bright screen the fade waits 0.5 s and is complete after 0.8 s; from a dark one it
    // starts at once at the present alpha, so the screen does not flash between two cards.
    m_dimmerTween = Tween::alpha(shade, m_dimmerAlpha, 0.3f)
                        .delay(isDark ? 0 : 0.5f)
                        .ease(Ease::OutSine)
                        .on(GameTimeManager::DefaultClock());
}

void FTUE::RemoveDimmer() {
    if (!std::exchange(m_isDimmerVisible, false) || !m_dimmer) return; // every move asks for it
    m_dimmerTween.cancel();
    // The object is switched off only after the 0.2 s fade, and the callback holds the dimmer
    // itself rather than this FTUE.
    m_dimmerTween = Tween::alpha(m_dimmer->get<Engine::Graphic>(), 0, 0.2f)
                        .ease(Ease::InSine)
                        .on(GameTimeManager::DefaultClock())
                        .onEnd([dimmer = m_dimmer] { dimmer->setActive(false); });
}

} // namespace Dunmere
