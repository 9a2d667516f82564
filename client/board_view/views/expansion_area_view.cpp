/*
 * Draws one cell's share of the border around a hidden area, shows the objective counters on the
 * area's first cell, and dissolves the cover when the area is revealed. SetExpansionArea stores
 * the area that the border and the later sweep are computed from, so it has to run before Reveal.
 * Counters follow the ObjectiveUpdated signal from ShowObjectives until Dispose. In a reveal, the
 * view without a leader moves a front through a material that the views share, while the others
 * wait for its task.
 */
#include "client/board_view/views/expansion_area_view.h"

#include "client/board_view/effects/shared_particle_system_cache.h"
#include "client/board_view/grid_view.h"
#include "client/framework/graphics/shared_material_cache.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "engine/interface/canvas.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Dunmere {

namespace Ingame = GameEvents::Ingame;

void ExpansionAreaView::Dispose(bool immediate) {
    Signals::Unregister<Ingame::ObjectiveUpdated, &ExpansionAreaView::ObjectiveUpdated>(this);
    // The exchange leaves m_items empty before anything is destroyed, and its temporary result
    // keeps the old list alive for the loop. ShowObjectives appends, so the next use has to start
    // from an empty list.
    for (const auto& item : std::exchange(m_items, {})) Engine::destroy(item->object());
    ElementView::Dispose(immediate);
}

// With objectives, the area must not be empty, because front() is read. A view on another cell
// than the first keeps its counters switched off.
void ExpansionAreaView::SetExpansionArea(const std::vector<Point>& area, const Objectives& objectives,
                                         Point thisPoint) {
    m_area = area;
    m_objectiveItemContainer->object()->setActive(false);
    // CoReveal ends with a scale of zero, which has to be undone before the view can cover a cell
    // again.
    transform()->setLocalScale({1, 1, 1});
    if (!objectives.empty() && thisPoint == area.front()) {
        Vector3 center;
        // This is the mean of the cell positions, not the middle of their bounding box: x
        // positions 0, 1 and 1 give 2/3. An L-shaped area thus has its counters nearer to its
        // fuller side.
        for (const Point point : area) center += GridView()->PointToPosition(point) / float(area.size());
        ShowObjectives(objectives, GridView()->transform()->toWorld().point(center));
    }
    SetBorder(thisPoint);
}

void ExpansionAreaView::ShowObjectives(const Objectives& objectives, Vector3 center) {
    m_objectiveItemContainer->object()->setActive(true);
    m_objectiveItemContainer->setLocalScale({1, 1, 1}); // it vanished when this view was revealed in another life
    m_objectiveItemContainer->setPosition(center);
    m_canvas->setCamera(Engine::Camera::main());
    for (const auto& objective : objectives) {
        const auto& item =
            m_items.emplace_back(Engine::instantiate(m_objectiveItemBlueprint, m_objectiveItemContainer));
        item->SetIcon(m_objectiveSprites->GetSprite(objective.type));
        // Counting starts at zero collected out of the target; later values arrive through
        // ObjectiveUpdated.
        item->SetStatus({{objective.target, 0}, objective.type});
    }
    Signals::Register<Ingame::ObjectiveUpdated, &ExpansionAreaView::ObjectiveUpdated>(this);
}

// A view that shows no counters has an empty list and returns null, as does a type that is not
// among the objectives.
Ref<HudObjectiveItem> ExpansionAreaView::GetObjectiveItem(ObjectiveType type) const {
    const auto found =
        std::find_if(m_items.begin(), m_items.end(), [type](const auto& item) { return item->Status().type == type; });
    return found != m_items.end() ? *found : nullptr;
}

void ExpansionAreaView::ObjectiveUpdated(ObjectiveType type, std::int64_t collected, std::int64_t maxValue) {
    for (const auto& item : m_items) {
        // The status takes the maximum first, the signal the collected number first: 3 collected
        // of 10 becomes {{10, 3}, type}.
        if (item->Status().type == type) item->SetStatus({{maxValue, collected}, type});
    }
}

void ExpansionAreaView::SetBorder(Point thisPoint) {
    const auto isOutside = [&](int dx, int dy) {
        // A linear search through the area; a neighbour that is not found lies beyond the border.
        return std::find(m_area.begin(), m_area.end(), thisPoint + Point(dx, dy)) == m_area.end();
    };
    const Borders& pieces = m_borders;
    pieces.left->setEnabled(isOutside(-1, 0));
    pieces.right->setEnabled(isOutside(1, 0));
    pieces.top->setEnabled(isOutside(0, 1));
    pieces.bottom->setEnabled(isOutside(0, -1));

    // `side` is left or right, `end` is top or bottom.
    const auto setCorner = [&](int dx, int dy, const Renderer& inner, const Renderer& outerSide,
                               const Renderer& outerEnd, const Renderer& straightSide, const Renderer& straightEnd) {
        // In an L of (0,0), (1,0) and (0,1), the cell (0,0) draws nothing at its top right corner,
        // as both its neighbours there are inside. The bend is drawn by them: (1,0) shows its
        // outer end piece at the top left, and (0,1) its outer side piece at the bottom right.
        const bool side = isOutside(dx, 0), end = isOutside(0, dy), diagonal = isOutside(dx, dy);
        inner->setEnabled(side && end);
        outerSide->setEnabled(side && !diagonal);
        outerEnd->setEnabled(end && !diagonal);
        // Unlike the outer pieces, the straight side piece belongs to an open end. With just (0,0)
        // and (1,0), the top border runs on past (0,0)'s right corner, so its right piece there is
        // shown.
        straightSide->setEnabled(end && !side && diagonal);
        straightEnd->setEnabled(side && !end && diagonal);
    };
    setCorner(-1, 1, pieces.innerTopLeft, pieces.outerTopLeftLeft, pieces.outerTopLeftTop, pieces.straightTopLeftLeft,
              pieces.straightTopLeftTop);
    setCorner(1, 1, pieces.innerTopRight, pieces.outerTopRightRight, pieces.outerTopRightTop,
              pieces.straightTopRightRight, pieces.straightTopRightTop);
    setCorner(-1, -1, pieces.innerBottomLeft, pieces.outerBottomLeftLeft, pieces.outerBottomLeftBottom,
              pieces.straightBottomLeftLeft, pieces.straightBottomLeftBottom);
    setCorner(1, -1, pieces.innerBottomRight, pieces.outerBottomRightRight, pieces.outerBottomRightBottom,
              pieces.straightBottomRightRight, pieces.straightBottomRightBottom);
}

// From one cell before the area's lower left corner to one behind its upper right corner.
ExpansionAreaView::Sweep ExpansionAreaView::RevealExtents() const {
    // Needs a filled area. The extra cell around the bounding box also gives a single cell a sweep
    // with some length: (2,3) runs from (1,2) to (3,4).
    Point low = m_area.front(), high = low;
    for (const Point point : m_area) {
        low = Point(std::min(low.x, point.x), std::min(low.y, point.y));
        high = Point(std::max(high.x, point.x), std::max(high.y, point.y));
    }
    const Engine::Pose& board = GridView()->GridParent()->toWorld();
    return {.from = board.point(GridView()->PointToPosition(low.x - 1, low.y - 1)),
            .to = board.point(GridView()->PointToPosition(high.x + 1, high.y + 1))};
}

Running ExpansionAreaView::Reveal(Running mainView) {
    return RunGameGridCoroutine(object(), CoReveal(std::move(mainView)));
}

// A flash where the sweep passes.
void ExpansionAreaView::PlayRevealFx(const Sweep& sweep, float duration, float degrees) {
    if (!m_revealFx) return;
    const float angle = -degrees * std::numbers::pi_v<float> / 180;
    // Projects onto the direction in which the dissolve runs. At 0 degrees that is plain x: with a
    // sweep from x 0 to 8 and a view at 2, the share is 0.25, and a duration of 2 seconds gives a
    // delay of 0.5 plus the offset. The direction must not be at right angles to the sweep, or the
    // divisor is zero.
    const auto along = [&](Vector2 way) { return way.x * std::cos(angle) + way.y * std::sin(angle); };
    const Vector3 place = VisualsRoot()->position();
    const float share = along(Vector2(place) - sweep.from) / along(sweep.to - sweep.from);
    const float delay = m_revealFxTimingOffset + duration * share;
    // Effect and place are copied, since the call may come long after this method has returned.
    const auto play = [effect = m_revealFx, place] {
        SharedParticleSystemCache::Instance()->Emit(effect, place, GameTimeManager::GameGridClock());
    };
    // A negative offset can push the delay below zero; such a flash plays at once too.
    if (delay > 0.01f) {
        Kesmar::Invoke(object(), play, delay, GameTimeManager::GameGridClock());
    } else {
        play();
    }
}

namespace {

// Gives all sprites below an object that material while it lives.
class WithMaterial {
public:
    WithMaterial(const Engine::Component& root, const Ref<Engine::Material>& material) {
        for (const auto& renderer : root.getAllInChildren<Engine::SpriteRenderer>()) {
            // The old material has to be noted before it is replaced, or the destructor would have
            // nothing to put back.
            m_before.emplace_back(renderer, renderer->sharedMaterial());
            renderer->setSharedMaterial(material);
        }
    }
    WithMaterial(const WithMaterial&) = delete;
    ~WithMaterial() {
        for (const auto& [renderer, material] : m_before) {
            if (renderer) renderer->setSharedMaterial(material);
        }
    }

private:
    std::vector<std::pair<Ref<Engine::SpriteRenderer>, Ref<Engine::Material>>> m_before;
};

} // namespace

Task ExpansionAreaView::CoReveal(Running mainView) {
    if (m_objectiveItemContainer->object()->isActive()) {
        Tween::scale(m_objectiveItemContainer, {}, 0.3f).ease(Ease::InSine).on(GameTimeManager::GameGridClock());
    }
    const auto material = Kesmar::SharedMaterialCache::Instance()->Get(m_dissolveMaterial); // one for the whole level
    // Lives in the coroutine's frame, so the old materials return when the task ends or its frame
    // is destroyed midway.
    const WithMaterial dissolving(*this, material);
    const Sweep sweep = RevealExtents();
    // A sweep of 8 world units at a speed of 2 takes 4 seconds.
    const float duration = (sweep.to - sweep.from).length() / m_revealSpeed;
    // Leader and followers alike time their own flash, from the same sweep but their own position,
    // so the flashes follow the front.
    PlayRevealFx(sweep, duration, material->number("_Degrees"));
    // The front is a pair of values in the shared material, so one view moving it is enough for
    // all that use it.
    if (mainView) {
        co_yield Co::WaitOrContinue(mainView);
    } else {
        const Tween move = MoveFront(material, sweep, duration);
        co_yield Co::Wait(move);
    }
    // Has to come before `dissolving` is destroyed, which happens when this body ends.
    transform()->setLocalScale({}); // with its own material it would show again until it is removed
}

Tween ExpansionAreaView::MoveFront(Ref<Engine::Material> material, Sweep sweep, float duration) {
    // Captures copies, because the tween goes on calling it after MoveFront has returned.
    const auto moveTo = [material, sweep](float t) {
        const Vector2 front = Engine::mix(sweep.from, sweep.to, t);
        material->set("_GradWorldPosX", front.x);
        material->set("_GradWorldPosY", front.y);
    };
    moveTo(0); // it still stands where another area was revealed
    return Tween::value(object(), 0, 1, duration).on(GameTimeManager::GameGridClock()).onUpdate(moveTo);
}

} // namespace Dunmere
