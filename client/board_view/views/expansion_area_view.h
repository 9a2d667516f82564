#pragma once

#include "client/board_view/views/element_view.h"
#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "core/board/config/objective.h"
#include "core/board/runtime/generic_list.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/motion/tween.h"

#include <memory>
#include <vector>

namespace Engine {
class Canvas;
class UiRect;
} // namespace Engine

namespace Dunmere {

class HudObjectiveItem;
class ObjectiveSprites;

// Covers one cell of an area that is still hidden. Together the covers have a border around the area, and the one on
// its first cell shows what the player must collect to reveal it.
class ExpansionAreaView : public ElementView {
public:
    using Objectives = GenericList<Objective>;
    using Renderer = Ref<Engine::SpriteRenderer>;

    // Four sides without their ends, and at each corner the end pieces for where the border turns inwards around this
    // cell, turns outwards, or goes straight on. The last part of a name says which side of the corner a piece lies on.
    struct Borders {
        Renderer left, right, top, bottom;
        Renderer innerTopLeft, innerTopRight, innerBottomLeft, innerBottomRight;
        Renderer outerTopLeftLeft, outerTopLeftTop, outerTopRightRight, outerTopRightTop;
        Renderer outerBottomLeftLeft, outerBottomLeftBottom, outerBottomRightRight, outerBottomRightBottom;
        Renderer straightTopLeftLeft, straightTopLeftTop, straightTopRightRight, straightTopRightTop;
        Renderer straightBottomLeftLeft, straightBottomLeftBottom, straightBottomRightRight, straightBottomRightBottom;
    };

    void Dispose(bool immediate) override;

    void SetExpansionArea(const std::vector<Point>& area, const Objectives& objectives, Point thisPoint);
    Ref<HudObjectiveItem> GetObjectiveItem(ObjectiveType type) const; // none without such a counter

    // Dissolves the cover. The area's first view is revealed without a leader: its sweep carries all covers away. The
    // others are given its task, and end with it.
    Running Reveal(Running mainView);

private:
    struct Sweep {
        Vector2 from, to; // in the world
    };

    void ShowObjectives(const Objectives& objectives, Vector3 center);
    void SetBorder(Point thisPoint);
    void ObjectiveUpdated(ObjectiveType type, std::int64_t collected, std::int64_t maxValue);
    Sweep RevealExtents() const;
    void PlayRevealFx(const Sweep& sweep, float duration, float degrees);
    Task CoReveal(Running mainView);
    Tween MoveFront(Ref<Engine::Material> material, Sweep sweep, float duration);

    // Set by the template
    Ref<Engine::UiRect> m_objectiveItemContainer;
    Ref<HudObjectiveItem> m_objectiveItemBlueprint;
    Ref<ObjectiveSprites> m_objectiveSprites;
    Renderer m_centerRenderer;
    Borders m_borders;
    Ref<Engine::Canvas> m_canvas;
    Ref<Engine::Material> m_dissolveMaterial;
    Ref<Engine::SceneObject> m_revealFx;
    float m_revealSpeed = 1; // world units a second
    float m_revealFxTimingOffset = 0;

    std::vector<Point> m_area;
    std::vector<Ref<HudObjectiveItem>> m_items;

    BOOST_DESCRIBE_CLASS(ExpansionAreaView, (ElementView), (), (),
                         (m_objectiveItemContainer, m_objectiveItemBlueprint, m_objectiveSprites, m_centerRenderer,
                          m_borders, m_canvas, m_dissolveMaterial, m_revealFx, m_revealSpeed, m_revealFxTimingOffset))
};
BOOST_DESCRIBE_STRUCT(ExpansionAreaView::Borders, (),
                      (left, right, top, bottom, innerTopLeft, innerTopRight, innerBottomLeft, innerBottomRight,
                       outerTopLeftLeft, outerTopLeftTop, outerTopRightRight, outerTopRightTop, outerBottomLeftLeft,
                       outerBottomLeftBottom, outerBottomRightRight, outerBottomRightBottom, straightTopLeftLeft,
                       straightTopLeftTop, straightTopRightRight, straightTopRightTop, straightBottomLeftLeft,
                       straightBottomLeftBottom, straightBottomRightRight, straightBottomRightBottom))

} // namespace Dunmere
