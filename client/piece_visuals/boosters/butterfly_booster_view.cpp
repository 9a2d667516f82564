/*
 * Sends creatures from a pool to the cells that the booster hits. Activation dresses the booster's
 * own look for the combination and leaves the rest to the base class. CoFireLightning carries out
 * one strike: it places a creature on the board, flies it straight or by way of a circle, and
 * lands the hit when the flight is over. The flights run on the game grid clock, and the delays
 * come from the booster's settings.
 */
#include "client/piece_visuals/boosters/butterfly_booster_view.h"

#include "base/fields.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/boosters/booster_animation_visuals.h"
#include "client/piece_visuals/boosters/booster_timing.h"
#include "client/piece_visuals/sprites/skinned_object.h"
#include "core/board/config/object_config.h"
#include "core/mechanics/boosters/activation_delay.h"
#include "core/mechanics/boosters/booster_butterfly_component.h"

#include <cmath>
#include <numbers>
#include <stdexcept>

namespace Dunmere {

using Core::GameShared::BoosterButterflyComponent;

void ButterflyBoosterView::PostInit(MatchGroup group) {
    LightningBoosterView::PostInit(group);
    m_animationVisuals = GetVisual<BoosterAnimationVisuals>();
    // Takes off the skin of an earlier activation; the next one picks its own.
    if (m_animationVisuals) m_animationVisuals->SetSkin("None");
}

Task ButterflyBoosterView::CoActivated(BoosterCombinations combination, bool willActivateAgain) {
    if (m_animationVisuals) m_animationVisuals->SetSkin(std::string(Base::enumName(combination)));
    return LightningBoosterView::CoActivated(combination, willActivateAgain);
}

int ButterflyBoosterView::HitDelaySteps() const {
    return Setting(ComponentType::BoosterButterfly, Core::GameShared::HIT_DELAY_STEPS_CONFIG);
}

int ButterflyBoosterView::ExplodeDelaySteps() const {
    // The key depends on the settings of the running level, not on the configured timing, so the
    // delay matches the steps that the rules count.
    const std::string key = BoosterButterflyComponent::GetExplodeDelayStepsKey(RunningCoreConfiguration());
    return Setting(ComponentType::BoosterButterfly, key);
}

Task ButterflyBoosterView::CoFireLightning(const LightningFX* fx, Point point, bool colorizeHits, float duration,
                                           BoosterCombinations combination) {
    if (!fx) throw std::runtime_error("Missing lightning fx for group: " + std::string(Base::enumName(Group())));
    const Vector3 start = transform()->localPosition();
    PooledInstance instance(fx->trailFx);
    instance.StayFor(1, GameTimeManager::GameGridClock());
    const SceneObject creature = instance.Object();
    if (const auto skinned = creature->get<SkinnedObject>()) skinned->SetSkin(std::string(Base::enumName(combination)));
    // The parent comes first, because the position and the scale that follow are relative to it.
    creature->transform()->setParent(GridView()->transform());
    creature->transform()->setLocalPosition(start);
    creature->transform()->setLocalScale({1, 1, 1});
    const auto skeleton = creature->getInChildren<SkeletonAnimationWithClock>();
    if (skeleton) {
        skeleton->SetClock(GameTimeManager::GameGridClock());
        skeleton->state().setAnimation(0, "Flying", true);
        skeleton->advance(0); // else its first picture is the end of its last flight
    }

    const Vector3 target = GridView()->PointToPosition(point);
    const Running flight = OnBoard(m_animationConfig.type == AnimationType::Straight
                                       ? CoStraightToTarget(creature, start, target, duration)
                                       : CoCircleToTarget(creature, start, target, duration));
    co_yield Co::Wait(flight);

    if (skeleton) {
        // Nobody waits for this animation: the hit lands as it begins.
        skeleton->state().setAnimation(0, "Detonate", false);
    } else {
        // Without a skeleton there is nothing to detonate, and the creature would stay visible on
        // the cell.
        creature->setActive(false);
    }
    Land(*fx, point, colorizeHits);
    AudioWrappers::Core::AudioWrapper::Post("SFX/Boosters/ScarabHit");
}

// Both kinds of flight keep this depth all the way; the z of start and target is not used.
static constexpr float FlightZ = -5;

Task ButterflyBoosterView::CoStraightToTarget(SceneObject creature, Vector3 start, Vector3 target,
                                              float duration) const {
    creature->transform()->setLocalPosition({start.x, start.y, FlightZ});
    const Tween flight = Tween::moveLocal(creature, {target.x, target.y, FlightZ}, duration)
                             .ease(Ease::InOutSine)
                             .on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(flight);
}

// Cross product over dot product gives a signed angle from -180 to 180: from (1, 0) to (0, 1) it
// is 90, the other way round -90.
static float DegreesBetween(Vector2 from, Vector2 to) { // counter-clockwise
    return std::atan2(from.x * to.y - from.y * to.x, from.x * to.x + from.y * to.y) / Engine::Degrees;
}

// On its way it blends into a circle around the middle of the board, and out of it again.
Task ButterflyBoosterView::CoCircleToTarget(SceneObject creature, Vector3 start, Vector3 target, float duration) const {
    const Vector2 centre = GridView()->VisibleCenter();
    // A place exactly at the centre has no direction to normalise, so a fixed one stands in: up
    // for the start, down for the target.
    const auto wayFrom = [centre](Vector2 place, Vector2 otherwise) {
        return place == centre ? otherwise : Engine::normalised(place - centre);
    };
    const Vector2 toStart = wayFrom(start, {0, 1}), toTarget = wayFrom(target, {0, -1});
    // Angles count counter-clockwise from the ray through the start. With the centre at (0, 0),
    // the start straight above and a radius of 2, 90 degrees gives (-2, 0).
    const auto onCircle = [centre, toStart, radius = m_animationConfig.circleRadius](float degrees) {
        const float sine = std::sin(degrees * Engine::Degrees), cosine = std::cos(degrees * Engine::Degrees);
        const Vector2 way{toStart.x * cosine - toStart.y * sine, toStart.x * sine + toStart.y * cosine};
        return centre + way * radius;
    };
    // The circle is run from 90 to sweep + 90 degrees, and the 270 makes it end on the ray of the
    // target. For a target 90 degrees on, sweep is 360 and the end is 450, which is 90 again.
    const float sweep = DegreesBetween(toStart, toTarget) + 270;
    Vector2 entry = onCircle(90);
    // An entry less than one unit beside the start would make the way in almost vertical; the
    // point opposite the start is taken instead.
    if (std::abs(entry.x - start.x) < 1) entry = onCircle(180);
    Vector2 exit = onCircle(sweep);
    // An exit within 100 degrees of the entry moves to the other side of the circle.
    if (std::abs(DegreesBetween(entry - centre, exit - centre)) < 100) exit = onCircle(sweep + 180);

    const auto place = [=, lift = m_animationConfig.lift, highest = m_animationConfig.liftTiming](float t) {
        // At half time the line jumps from the entry to the exit. This doesn't show, because the
        // blend below is then wholly on the circle.
        Vector2 line =
            t < 0.5f ? Engine::mix(Vector2(start), entry, 2 * t) : Engine::mix(exit, Vector2(target), 2 * t - 1);
        // The lift rises along a parabola until highest, then falls evenly to 0 at the end. With a
        // lift of 0.5 and highest at 0.1 it is 0.375 at t = 0.05, 0.5 at 0.1 and 0.25 at 0.55. As
        // 1 - highest is a divisor, highest must stay below 1.
        const float rise = 1 - t / highest;
        line.y += t < highest ? lift * (1 - rise * rise) : lift * (1 - (t - highest) / (1 - highest));
        const float sine = std::sin(std::numbers::pi_v<float> * t);
        // The squared sine is 0 at both ends, 0.5 at a quarter and 1 at half time, so the flight
        // starts and ends exactly on its cells.
        const Vector2 now = Engine::mix(line, onCircle(sweep * t + 90), sine * sine);
        creature->transform()->setLocalPosition({now.x, now.y, FlightZ});
    };
    const Tween flight = Tween::value(creature, 0, 1, duration).on(GameTimeManager::GameGridClock()).onUpdate(place);
    co_yield Co::Wait(flight);
}

} // namespace Dunmere
