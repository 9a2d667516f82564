/*
 * Writes the number of remaining moves as the level's signals report it, and sends single moves
 * flying to the board. An update ends in Show, except while m_purchasedMoves is set: then CountUp
 * alone writes the label, and UpdateMoves merely stores the count that CountUp reads. The flights
 * leave the counter alone. Each runs as its own coroutine with a pooled trail, which it shares
 * with the hit effect on landing.
 */
#include "client/level_ui/hud/moves_bar.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/tasks/wait_until_time.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "engine/interface/canvas.h"

#include <cmath>
#include <numbers>

namespace Dunmere {

namespace Ingame = GameEvents::Ingame;

void MovesBar::OnAwake() {
    // Show overwrites the label's colour, so the designed one is kept before the first count is
    // shown. A colour that was set earlier stays.
    SetNormalColor(m_objectLinks.movesAmountText->colour(), false);
    if (const auto canvas = get<Engine::Canvas>()) {
        canvas->setOwnSorting(true);
        canvas->setSortingLayer(m_sortingLayerName);
    }
}

void MovesBar::OnStart() {
    Signals::Register<Ingame::GamelogicInitialized, &MovesBar::GamelogicInitialized>(this);
    Signals::Register<Ingame::MovesUpdated, &MovesBar::UpdateMoves>(this);
    Signals::Register<Ingame::MovesPurchased, &MovesBar::MovesPurchased>(this);
    // The signal may have been fired before this registered, so the state is also asked for once.
    const auto scene = GameScene::Instance(); // whose root has started before, and built the engine
    if (scene && scene->GameStateManager()->Initialized()) GamelogicInitialized(scene->GameStateManager());
}

void MovesBar::GamelogicInitialized(Ref<GameStateManager>) { UpdateMoves(0); }

void MovesBar::SetNormalColor(Engine::Colour color, bool overrideColor) {
    // A default-constructed colour stands for "not set yet".
    if (overrideColor || m_normalColor == Engine::Colour()) m_normalColor = color;
}

void MovesBar::UpdateMoves(int moves) {
    m_moves = moves;
    if (!m_purchasedMoves) Show(moves);
}

void MovesBar::Show(int moves) {
    m_objectLinks.movesAmountText->setText(std::to_string(moves));
    m_objectLinks.movesAmountText->setColour(moves > 0 ? m_normalColor : m_zeroMovesColor);
}

void MovesBar::MovesPurchased() {
    // Set before the routine starts, so that an update in between cannot jump straight to the
    // total.
    m_purchasedMoves = true;
    Engine::start(this, CountUp());
}

Engine::Routine MovesBar::CountUp() {
    while (m_moves <= 0) co_yield Engine::NextFrame(); // they come with the playback
    // The curve begins and ends at 0: a number swells to 1.15 times its size halfway and is back
    // at 1 before the next.
    const Engine::Curve swell{{0, 0}, {0.5f, 0.15f}, {1, 0}};
    const auto number = m_objectLinks.movesAmountText->transform();
    // m_moves is read anew in each round. If 5 were bought and one is spent during the count, it
    // stops at 4.
    for (int i = 1; i <= m_moves; ++i) {
        Show(i);
        WaitUntilTime0_1 pop(0.15f, swell, [number](float more) { number->setLocalScale({1 + more, 1 + more, 1}); });
        co_yield pop;
    }
    m_purchasedMoves = false;
    Show(m_moves); // the player may have moved meanwhile
}

Running MovesBar::TweenMoveToGrid(Vector3 position) {
    return RunGameUICoroutine(object(), CoTweenMoveToGrid(position));
}

Task MovesBar::CoTweenMoveToGrid(Vector3 position) {
    const auto board = GameScene::Instance()->GridView()->GridParent();
    const auto trail = std::make_shared<PooledInstance>(m_objectLinks.movesToBoostersTrailFxBlueprint);
    const auto place = trail->Object()->transform();
    const Vector3 start = TweenTarget()->position();
    place->setParent(board);
    place->setLocalScale({1, 1, 1});
    place->setPosition(start);
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/LevelCompleteTurnToBooster");

    const auto fly = [=](float t) { // it sags on its way
        // At t = 0.5 the sine is 1 and the trail hangs 5 units below the straight line; at t = 1
        // it is back on it and meets the target.
        place->setPosition(mix(start, position, t) - Vector3(0, 5 * std::sin(std::numbers::pi_v<float> * t)));
    };
    const Tween flight =
        Tween::value(place, 0, 1, 0.5f).ease(Ease::InSine).on(GameTimeManager::GameUIClock()).onUpdate(fly);
    co_yield Co::Wait(flight);

    const auto hit = Kesmar::SceneObjectPool::New(m_objectLinks.movesToBoostersHitFxBlueprint);
    hit->transform()->setParent(board);
    hit->transform()->setPosition(position);
    // Not waited for, so the Running of TweenMoveToGrid ends with the impact. The shared pointer
    // keeps the trail out of its pool until the hit is over.
    RunGameUICoroutine(object(), CoShowHit(hit, trail));
}

// The trail fades meanwhile, and both go back to their pools together.
Task MovesBar::CoShowHit(Ref<Engine::SceneObject> hit, std::shared_ptr<PooledInstance> trail) {
    const PooledInstance instance(PooledInstance::Taken, hit);
    while (hit && hit->isActive()) co_yield nullptr;
    trail.reset();
}

} // namespace Dunmere
