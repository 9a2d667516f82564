/*
 * Holds the configuration and the running state of one board cell, with the calls that change its
 * look. The described fields name the renderers, frame objects and sprite items to use; the others
 * are filled in while the cell is in use. `OnAwake` has to run before materials or the selection
 * layer are changed, because it reads the defaults from the renderers themselves. `SetCell`
 * follows for each new place.
 */
#pragma once

#include "client/board_view/views/element_view.h"
#include "client/common.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/motion/tween.h"

#include <string>
#include <vector>

namespace Dunmere {

// A new value must be added to the describe macro too, or reflection does not know its name.
enum class CellSelectionSprite : int { Target = 0, Effect = 1, Invalid = 2 };
BOOST_DESCRIBE_ENUM(CellSelectionSprite, Target, Effect, Invalid)

// A cell of the board, or a hole in it: its ground, the pieces of the frame around the board, the mark of a selected
// cell and the light of a hit.
class CellView : public ElementView {
public:
    using Colour = Engine::Colour;
    using Renderer = Ref<Engine::SpriteRenderer>;
    using SceneObject = Ref<Engine::SceneObject>;
    using SelectionSprite = CellSelectionSprite;

    enum class GlowSprite : int { Default = 0, Fever = 1 };
    BOOST_DESCRIBE_NESTED_ENUM(GlowSprite, Default, Fever)

    struct OuterFrame {
        // If false, `SetBorder` leaves the pieces alone and they may be empty. If true, all eight
        // must be set, as they are used unchecked.
        bool enabled = false;
        SceneObject edgeLeft, edgeRight, edgeTop, edgeBottom;
        SceneObject cornerTopLeft, cornerTopRight, cornerBottomLeft, cornerBottomRight;
    };
    struct InnerFrame {
        // The same rule as for the outer frame, with four pieces.
        bool enabled = false;
        SceneObject cornerTopLeft, cornerTopRight, cornerBottomLeft, cornerBottomRight;
    };
    struct FrameSpriteMapping {
        // Used only for changing materials. A frame piece missing from these lists still appears
        // and disappears with `SetBorder`, but keeps its material.
        std::vector<Renderer> edges, innerCorners, outerCorners;
    };
    struct GlowConfig {
        // One look of the glow. If two items have the same type, the first is used.
        struct Item {
            GlowSprite type = GlowSprite::Default;
            // Time for the fade from the given colour to alpha 0.
            float duration = 0;
            Ref<Engine::Sprite> sprite;
        };
        // May be empty: the cell then has no glow, and `Glow` returns without an error.
        Renderer target;
        std::vector<Item> items;
    };
    struct SelectionConfig {
        struct Item {
            SelectionSprite type = SelectionSprite::Effect;
            Ref<Engine::Sprite> sprite;
            Colour color;
            // Relative to the renderer's own sorting order, not an order in itself.
            int sortingOffset = 0;
        };
        Renderer target;
        std::vector<Item> items;
    };
    // On which sides there are other cells.
    struct Neighbours {
        // Listed row by row from the top left, without the cell itself. There are no defaults, so
        // whoever fills this in must set all eight.
        bool topLeft, top, topRight, left, right, bottomLeft, bottom, bottomRight;
    };

    void OnAwake() override;

    void SetCell(Point position, bool exists, int spawnerGroup);
    void SetRescueExit(bool isExit);
    void SetSelected(bool selected, SelectionSprite spriteType, Ref<Engine::Material> material = {});
    void SetBorder(const Neighbours& on);
    // White at 18% opacity; the sprite and the duration still come from the item of that type.
    void Glow(GlowSprite type) { Glow({1, 1, 1, 0.18f}, type); }
    void Glow(Colour colour, GlowSprite type);
    // Changes the shared material of the frame pieces only, not of the ground or the selection.
    void SetFrameMaterial(Ref<Engine::Material> material); // none: its own
    void SetSelectionSortingLayer(const std::string& layer);
    void ResetSelectionSortingLayer() { SetSelectionSortingLayer(m_selectionSortingLayer); }
    // Hides the ground alone; frame and selection stay. `SetCell` shows it again.
    void SetCenterVisible(bool visible) { m_cellRenderer->setEnabled(visible); }

    bool Exists() const { return m_exists; }
    int SpawnerGroup() const { return m_spawnerGroup; }

private:
    template<class Visit> void VisitFrame(Visit&& visit) const; // all its renderers

    Renderer m_cellRenderer;
    GlowConfig m_glow;
    OuterFrame m_outerFrame;
    InnerFrame m_innerFrame;
    SelectionConfig m_selectionConfig;
    Renderer m_rescueExit;
    FrameSpriteMapping m_frameSpriteMapping;

    bool m_exists = false;
    // Stays -1 until the first `SetCell`.
    int m_spawnerGroup = -1;
    // Kept so that a new glow can cancel the one before it.
    Tween m_glowTween;
    int m_selectionOffset = 0; // that of the selection shown last
    Ref<Engine::Material> m_defaultMaterial, m_defaultSelectionMaterial;
    std::string m_selectionSortingLayer;

    // Only configured fields are listed. A new one has to be added here to be visible to
    // reflection; running state stays out.
    BOOST_DESCRIBE_CLASS(CellView, (ElementView), (), (),
                         (m_cellRenderer, m_glow, m_outerFrame, m_innerFrame, m_selectionConfig, m_rescueExit,
                          m_frameSpriteMapping))
};
// Nested structs are described one by one, since describing the class does not reach into the
// members of its fields.
BOOST_DESCRIBE_STRUCT(CellView::OuterFrame, (),
                      (enabled, edgeLeft, edgeRight, edgeTop, edgeBottom, cornerTopLeft, cornerTopRight,
                       cornerBottomLeft, cornerBottomRight))
BOOST_DESCRIBE_STRUCT(CellView::InnerFrame, (),
                      (enabled, cornerTopLeft, cornerTopRight, cornerBottomLeft, cornerBottomRight))
BOOST_DESCRIBE_STRUCT(CellView::FrameSpriteMapping, (), (edges, innerCorners, outerCorners))
BOOST_DESCRIBE_STRUCT(CellView::GlowConfig::Item, (), (type, duration, sprite))
BOOST_DESCRIBE_STRUCT(CellView::GlowConfig, (), (target, items))
BOOST_DESCRIBE_STRUCT(CellView::SelectionConfig::Item, (), (type, sprite, color, sortingOffset))
BOOST_DESCRIBE_STRUCT(CellView::SelectionConfig, (), (target, items))

} // namespace Dunmere
