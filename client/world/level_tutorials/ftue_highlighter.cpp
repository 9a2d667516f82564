/*
 * Moves an object to another sorting layer for a while and restores what it had. SetUp names the
 * kind and the layer, StartHiglight saves the old sorting and changes it, and StopHiglight undoes
 * this by the same kind, so the kind must stay as it is in between. Pieces save a layer for each
 * renderer, canvases save their three sorting values, and cells leave it to their view.
 */
#include "client/world/level_tutorials/ftue_highlighter.h"

#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/grid_object_view.h"

namespace Dunmere {

static void SetDepth(Ref<Engine::Transform> transform, float z) {
    Vector3 position = transform->localPosition();
    position.z = z;
    transform->setLocalPosition(position);
}

void FTUEHighlighter::SetUp(Kind kind, std::string overrideSortingLayerName) {
    m_kind = kind;
    m_overrideSortingLayerName = std::move(overrideSortingLayerName);
}

void FTUEHighlighter::StartHiglight() {
    // A second lift would save the lifted sorting as the original, and the object would never come
    // down.
    if (m_isHighlighted) return;
    switch (m_kind) {
    case Kind::Matchable:
    case Kind::Layer:
        LiftPiece();
        break;
    case Kind::Cell:
        get<CellView>()->SetSelectionSortingLayer(m_overrideSortingLayerName);
        break;
    case Kind::ExpansionArea:
        LiftCanvas(getInChildren<Engine::Canvas>());
        break;
    case Kind::Interface:
        LiftCanvas(OwnCanvas());
        break;
    }
    for (const auto& blueprint : m_highlights) {
        if (!blueprint) continue;
        m_activeHighlights.push_back(Engine::instantiate(blueprint, transform()));
        m_activeHighlights.back()->transform()->setLocalPosition({});
    }
    m_isHighlighted = true; // only now: the visuals of a lifted piece ignore changes of their layer
}

void FTUEHighlighter::StopHiglight() {
    // Cleared even if nothing was lifted, so that templates added for a lift that did not come do
    // not show up in the next one.
    m_highlights.clear();
    // The flag falls before the piece is lowered, since its visuals would otherwise ignore the
    // layer that is set back.
    if (!std::exchange(m_isHighlighted, false)) return;
    switch (m_kind) {
    case Kind::Matchable:
    case Kind::Layer:
        LowerPiece();
        break;
    case Kind::Cell:
        get<CellView>()->ResetSelectionSortingLayer();
        break;
    case Kind::ExpansionArea:
    case Kind::Interface:
        LowerCanvas();
        break;
    }
    for (auto& highlight : m_activeHighlights) Destroy(highlight);
    m_activeHighlights.clear();
}

void FTUEHighlighter::LiftPiece() {
    for (const auto& renderer : getAllInChildren<Engine::Renderer>(Engine::See::All)) {
        // The layers have to be read before the view changes them in the next step.
        m_originalRendererLayers.emplace_back(renderer, renderer->sortingLayer());
    }
    get<GridObjectView>()->SetSortingLayer(m_overrideSortingLayerName);
    if (!IsMatchable()) return;
    SetDepth(transform(), -3);
    // The view's setter may pass over some renderers, so each is also set by itself; a piece of
    // the kind Layer goes without this.
    for (const auto& [renderer, layer] : m_originalRendererLayers)
        renderer->setSortingLayer(m_overrideSortingLayerName);
}

// Not all renderers of a piece lie in the layer of its view.
void FTUEHighlighter::LowerPiece() {
    const auto view = get<GridObjectView>();
    view->SetSortingLayer(view->Sorting().layer);
    if (IsMatchable()) SetDepth(transform(), 0);
    // Taking the list out leaves it empty for the next lift, which appends to it.
    for (const auto& [renderer, layer] : std::exchange(m_originalRendererLayers, {})) {
        // A renderer that has been destroyed or has moved out from under the piece is left as it
        // is.
        if (renderer && renderer->transform()->isBelow(transform().get())) renderer->setSortingLayer(layer);
    }
}

// One that is added stays. Buttons below it take touches only if the object has a raycaster.
Ref<Engine::Canvas> FTUEHighlighter::OwnCanvas() {
    if (const auto canvas = get<Engine::Canvas>()) return canvas;
    const auto canvas = object()->add<Engine::Canvas>();
    canvas->setKind(Engine::Canvas::Kind::World);
    return canvas;
}

void FTUEHighlighter::LiftCanvas(Ref<Engine::Canvas> canvas) {
    // Stored even when null, so that LowerCanvas does not touch the canvas of an earlier lift.
    m_canvas = canvas;
    if (!canvas) return;
    m_originalSortingOrderOverride = canvas->hasOwnSorting();
    m_originalSortingLayerName = canvas->sortingLayer();
    m_originalSortingOrder = canvas->sortingOrder();
    canvas->setOwnSorting(true);
    canvas->setSortingLayer(m_overrideSortingLayerName);
    canvas->setSortingOrder(m_overrideSortingOrder);
}

void FTUEHighlighter::LowerCanvas() {
    if (!m_canvas) return;
    m_canvas->setOwnSorting(m_originalSortingOrderOverride);
    m_canvas->setSortingLayer(m_originalSortingLayerName);
    m_canvas->setSortingOrder(m_originalSortingOrder);
}

} // namespace Dunmere
