/*
 * Moves a storm cloud between rest, rumble and strike, with m_state deciding which coroutine may
 * go on. An arriving elevator makes the clouds of the board rumble, each after a delay that grows
 * with its distance in columns. A strike takes two steps in order: CoStrikeAnimation runs until
 * the cloud is ready to fire, then CoActivated sends the bolt, as CoTestStrike shows. Rest brings
 * the cloud back to the idle animation of its column.
 */
#include "client/piece_visuals/layers/elevator_thunder_target_visuals.h"

#include "base/fields.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/board_view/views/layer_view.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"

#include <cstdlib>

namespace Dunmere {

const ArmatureVisualsAnimation* ElevatorThunderTargetVisuals::Animations::GetAnimation(Type type) const {
    switch (type) {
    case Type::Idle1:
        return &idle;
    case Type::Idle2:
        return &idle2;
    case Type::Rumble:
        return &rumble;
    case Type::Strike:
        return &strike;
    case Type::None:
        break;
    }
    return nullptr;
}

void ElevatorThunderTargetVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    ArmatureVisuals::Init(view, visualsRoot, isOverlay);
    SetAnimations(&m_animations);
    // Set directly, because SetState would refuse to go from Rumble or Strike to None.
    m_state = ThunderState::None;
    m_readyToStrikeFlag = false;
}

// Now its column is known.
void ElevatorThunderTargetVisuals::PostInit(MatchGroup group) {
    // Set before the base class goes on, so that the right idle is in place for whatever it
    // starts.
    SetIdleAnimation(Idle());
    ArmatureVisuals::PostInit(group);
    SetState(ThunderState::Idle);
}

ThunderCloudAnimations ElevatorThunderTargetVisuals::Idle() const {
    // Odd columns get Idle2. The test is against 0 because -3 % 2 is -1 and not 1.
    return m_view && m_view->Position().x % 2 != 0 ? ThunderCloudAnimations::Idle2 : ThunderCloudAnimations::Idle1;
}

void ElevatorThunderTargetVisuals::SetState(ThunderState state) {
    if (state == m_state) return;
    // Allowed are all changes from or to Idle, and a strike from any state. Others, such as Strike
    // to Rumble, are logged and leave the state as it was.
    if (m_state == ThunderState::Idle || state == ThunderState::Idle || state == ThunderState::Strike) {
        m_state = state;
        return;
    }
    Engine::Log::error("Invalid thunder transition " + std::string(Base::enumName(m_state)) + " => " +
                           std::string(Base::enumName(state)) + " at " + name(),
                       this);
}

void ElevatorThunderTargetVisuals::Rest() {
    SetState(ThunderState::Idle);
    SetAnimation(Idle(), false);
}

// Rumbling

// Asked anew each time: clouds come and go with the parts of a level.
std::vector<Ref<ElevatorThunderTargetVisuals>> ElevatorThunderTargetVisuals::AllElevatorTargetVisuals() const {
    std::vector<Ref<ElevatorThunderTargetVisuals>> clouds;
    for (const auto& layer : m_view->GridView()->GetGridObjectViews<LayerView>()) {
        if (const auto cloud = layer->GetVisual<ElevatorThunderTargetVisuals>()) clouds.push_back(cloud);
    }
    return clouds;
}

void ElevatorThunderTargetVisuals::ElevatorArrived() {
    // A cloud without a bolt effect sets off no rumble, but still joins in one that another cloud
    // starts.
    if (!m_activationFx) return;
    // The list holds this cloud too; its distance is 0, so it rumbles first.
    for (const auto& cloud : AllElevatorTargetVisuals()) cloud->Rumble(m_view->Position());
}

void ElevatorThunderTargetVisuals::Rumble(Point origin) {
    // Only columns count, not rows: at 0.1 a column, a cloud in column 5 starts 0.3 after an
    // arrival in column 2.
    Kesmar::RunCoroutine(object(), CoRumble(m_rumbleChainDelay * float(std::abs(m_view->Position().x - origin.x))));
}

// A strike may take over at any time.
Task ElevatorThunderTargetVisuals::CoRumble(float delay) {
    if (m_state != ThunderState::Idle) co_return;
    // The state changes before the delay, so a second arrival during the wait is dropped and does
    // not queue another rumble.
    SetState(ThunderState::Rumble);
    co_yield Co::Wait(delay);
    // A strike that began during the delay has changed the state, and its animation must not be
    // replaced.
    if (m_state != ThunderState::Rumble) co_return;
    const Running rumble = SetAnimation(ThunderCloudAnimations::Rumble, false);
    co_yield Co::Wait(rumble);
    // If a strike has taken over, its own cleanup brings the cloud to rest; resting here would cut
    // it short.
    if (m_state == ThunderState::Rumble) Rest();
}

// Striking

Task ElevatorThunderTargetVisuals::CoStrikeAnimation() {
    // Lowered first, so that the flag of an earlier strike is not taken for this one.
    m_readyToStrikeFlag = false;
    SetState(ThunderState::Strike);
    const Running strike = SetAnimation(ThunderCloudAnimations::Strike, false);
    // The caller gets control back after this delay and not at the end of the animation, so the
    // bolt can fly while the cloud is still striking.
    co_yield Co::Wait(m_strikeDelay);
    m_readyToStrikeFlag = true;
    // Run on its own, so that the caller need not wait for the rest of the animation.
    Kesmar::RunCoroutine(object(), CoCleanupStrikeAnimation(strike));
}

Task ElevatorThunderTargetVisuals::CoCleanupStrikeAnimation(Running animationTask) {
    co_yield Co::Wait(animationTask);
    Rest();
}

Task ElevatorThunderTargetVisuals::CoActivated(BoosterCombinations, bool) {
    // This only reports; the bolt flies all the same.
    if (!m_readyToStrikeFlag) Engine::Log::error("Strike effect/animation failed to sync properly", this);
    constexpr int belowAnyBoard = 15;
    // The target lies 15 rows below the cloud's own: from row 8 the bolt flies to row -7.
    const Point cell = m_view->Position();
    const auto bolt =
        RunGameGridCoroutine(m_visualsRoot->object(), CoFireObject(m_activationFx, cell.x, cell.y - belowAnyBoard));
    co_yield Co::Wait(bolt);
    AudioWrappers::Core::AudioWrapper::Post("sfx/gameplay/thundercloud_activate");
}

Task ElevatorThunderTargetVisuals::CoFireObject(Ref<Engine::SceneObject> blueprint, int x, int y) {
    if (!blueprint) co_return;
    const Ref<GridView> board = m_view->GridView();
    const Vector3 start = m_view->transform()->localPosition();
    PooledInstance effect(blueprint);
    // The parent is set first, because the start is a local position and is meant in the space of
    // the board.
    effect.Object()->transform()->setParent(board->transform(), Engine::Keep::Local);
    effect.Object()->transform()->setLocalPosition(start);
    // The cloud's z is added to the target, so that its depth is not lost on the way.
    const Tween flight =
        Tween::moveLocal(effect.Object(), board->PointToPosition(x, y) + Vector3(0, 0, start.z), m_moveDuration)
            .on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(flight);
    effect.StayFor(2, nullptr);
}

void ElevatorThunderTargetVisuals::TestStrike() { Kesmar::RunCoroutine(object(), CoTestStrike()); }
void ElevatorThunderTargetVisuals::TestRumble() { Kesmar::RunCoroutine(object(), CoRumble(0.2f)); }

Task ElevatorThunderTargetVisuals::CoTestStrike() {
    const auto strike = Kesmar::RunCoroutine(object(), CoStrikeAnimation());
    // This wait ends when the flag is up, so CoActivated finds the cloud ready.
    co_yield Co::Wait(strike);
    Kesmar::RunCoroutine(object(), CoActivated(BoosterCombinations{}, false));
}

} // namespace Dunmere
