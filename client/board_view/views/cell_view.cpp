/*
 * Drives the renderers and frame objects of one board cell from calls that set its state.
 * `OnAwake` records the original materials and the sorting layer, which later calls fall back on
 * when no other is given. `SetCell` then gives the cell its place and clears the selection and the
 * glow of earlier use. Selection and glow each look up a configured item by type and copy its
 * sprite to a single target renderer.
 */
#include "client/board_view/views/cell_view.h"

#include "client/board_view/grid_view.h"
#include "client/framework/tasks/game_time_manager.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/enum_text.h"

#include <algorithm>

namespace Dunmere {

using Core::GameShared::EnumText;

template<class Visit> void CellView::VisitFrame(Visit&& visit) const {
    for (const auto* pieces :
         {&m_frameSpriteMapping.edges, &m_frameSpriteMapping.innerCorners, &m_frameSpriteMapping.outerCorners}) {
        // The pieces are used without a null check, here and in the visitors, so the lists must
        // not hold empty entries.
        for (const Renderer& piece : *pieces) visit(piece);
    }
}

void CellView::OnAwake() {
    ElementView::OnAwake();
    VisitFrame([&](const Renderer& piece) {
        // The first piece with a material decides. `SetFrameMaterial` without a material gives
        // this one to all the pieces, even if they began with different ones.
        if (!m_defaultMaterial) m_defaultMaterial = piece->sharedMaterial();
    });
    if (const Renderer& target = m_selectionConfig.target) {
        m_defaultSelectionMaterial = target->sharedMaterial();
        m_selectionSortingLayer = target->sortingLayer();
    }
}

void CellView::SetCell(Point position, bool exists, int spawnerGroup) {
    SetPosition(position);
    m_exists = exists;
    m_spawnerGroup = spawnerGroup;
    m_cellRenderer->setSortingOrder(exists ? 1 : 0);
    SetCenterVisible(true);
    if (m_glow.target) m_glow.target->setEnabled(false);
    // Clearing also looks up the sprite, so a cell with a selection target needs a `Target` item
    // even if it is never selected.
    SetSelected(false, SelectionSprite::Target);
}

void CellView::SetRescueExit(bool isExit) {
    if (m_rescueExit) m_rescueExit->setEnabled(isExit);
}

void CellView::SetSelected(bool selected, SelectionSprite spriteType, Ref<Engine::Material> material) {
    const Renderer& target = m_selectionConfig.target;
    if (!target) return;
    // The grid view is asked only when selecting, and only now: a cell that scrolls into sight
    // later needs another call.
    target->setEnabled(selected && !GridView()->IsOffScreen(Position()));

    const auto& items = m_selectionConfig.items;
    const auto item =
        std::find_if(items.begin(), items.end(), [spriteType](const auto& item) { return item.type == spriteType; });
    Core::GameShared::DebugUtil::AssertTrue(item != items.end(),
                                            "Missing selection sprite config for: " + EnumText(spriteType));
    target->sprite = item->sprite;
    target->colour = item->color;
    // The old offset is taken out before the new one goes in, so repeated calls do not add up.
    // With order 7, of which 2 was the last offset, a new offset of 3 gives 7 - 2 + 3 = 8.
    target->setSortingOrder(target->sortingOrder() - std::exchange(m_selectionOffset, item->sortingOffset) +
                            item->sortingOffset);
    target->setSharedMaterial(material ? material : m_defaultSelectionMaterial);
}

void CellView::SetBorder(const Neighbours& on) {
    if (m_outerFrame.enabled) {
        m_outerFrame.edgeTop->setActive(!on.top);
        m_outerFrame.edgeLeft->setActive(!on.left);
        m_outerFrame.edgeRight->setActive(!on.right);
        m_outerFrame.edgeBottom->setActive(!on.bottom);
        // An outer corner needs both sides and the diagonal empty. With a cell only at the top
        // left, both edges show but not the corner between them.
        m_outerFrame.cornerTopLeft->setActive(!on.top && !on.left && !on.topLeft);
        m_outerFrame.cornerTopRight->setActive(!on.top && !on.right && !on.topRight);
        m_outerFrame.cornerBottomLeft->setActive(!on.bottom && !on.left && !on.bottomLeft);
        m_outerFrame.cornerBottomRight->setActive(!on.bottom && !on.right && !on.bottomRight);
    }
    if (m_innerFrame.enabled) {
        // The diagonal does not count here: cells above and to the left are enough.
        m_innerFrame.cornerTopLeft->setActive(on.top && on.left);
        m_innerFrame.cornerTopRight->setActive(on.top && on.right);
        m_innerFrame.cornerBottomLeft->setActive(on.bottom && on.left);
        m_innerFrame.cornerBottomRight->setActive(on.bottom && on.right);
    }
}

void CellView::Glow(Colour colour, GlowSprite type) {
    // A copy, since the end of the tween uses it after this call has returned.
    const Renderer target = m_glow.target;
    if (!target) return;
    const auto item =
        std::find_if(m_glow.items.begin(), m_glow.items.end(), [type](const auto& item) { return item.type == type; });
    if (item == m_glow.items.end()) {
        Engine::Log::error("Missing glow sprite config: " + EnumText(type), this);
        return;
    }
    // Must come before the new glow is set up, or the old fade would go on changing the colour and
    // switch the renderer off midway.
    m_glowTween.cancel();
    target->sprite = item->sprite;
    target->colour = colour;
    target->setEnabled(true);
    // Only the alpha fades, slowly at first: from 0.18 it is still about 0.16 at half time.
    m_glowTween = Tween::colour(target, colour.withAlpha(0), item->duration)
                      .ease(Ease::InCubic)
                      .on(GameTimeManager::GameGridClock())
                      .onEnd([target] { target->setEnabled(false); });
}

void CellView::SetFrameMaterial(Ref<Engine::Material> material) {
    VisitFrame([&](const Renderer& piece) { piece->setSharedMaterial(material ? material : m_defaultMaterial); });
}

void CellView::SetSelectionSortingLayer(const std::string& layer) {
    // The layer recorded in `OnAwake` stays as it was, which is what `ResetSelectionSortingLayer`
    // relies on.
    if (m_selectionConfig.target) m_selectionConfig.target->setSortingLayer(layer);
}

} // namespace Dunmere
