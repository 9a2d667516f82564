/*
 * Turns rewards into items that burst out of a container and fly to their bars. CoGiveRewards runs
 * the whole sequence: it creates the items, waits until all have spread out, sends them off and
 * waits until all have landed. Each item carries its target and an action for its arrival, which
 * raises the number of a coin or star bar by locking it at a higher value. Several sequences may
 * overlap; m_flyIns counts them, so that the last to finish frees the touches and unlocks the
 * coins.
 */
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/world/hud/main_hud.h"
#include "client/world/hud/tween_meta.h"
#include "core/board/config/consumable_type.h"
#include "engine/drawing/scene/trail_renderer.h"

#include <cmath>

namespace Highfold {

Ref<UIBar> MainHud::BarOf(const std::string& type) const {
    if (type == ConsumableType::Coins) return m_coinBar;
    if (type == ConsumableType::Stars) return m_starsBar;
    if (type == ConsumableType::Energy) return m_energyBar;
    return nullptr;
}

// Switches on the objects of the named bars first, as they may be inactive; names without a bar
// are passed over.
void MainHud::GiveRewards(const Consumables& consumables, Action callback, const std::vector<std::string>& hudToShow) {
    for (const std::string& type : hudToShow) {
        if (const auto bar = BarOf(type)) bar->object()->setActive(true);
    }
    GiveRewardsSequence(consumables, std::move(callback));
}

Running MainHud::GiveRewardsSequence(const Consumables& consumables, Action callback) {
    return GiveRewards(Rewards{.consumables = consumables}, FlyIn(), std::move(callback));
}

// The coroutine takes its arguments by value, because it goes on running after the caller has
// returned.
Running MainHud::GiveRewards(Rewards rewards, FlyIn flyIn, Action callback) {
    return Kesmar::RunCoroutine(object(), CoGiveRewards(std::move(rewards), std::move(flyIn), std::move(callback)));
}

Task MainHud::CoGiveRewards(Rewards rewards, FlyIn flyIn, Action callback) {
    // Counted before the first yield, so a sequence that is just ending already sees this one and
    // leaves the blocker and the lock alone.
    ++m_flyIns;
    co_yield nullptr;
    if (m_raycastBlocker) m_raycastBlocker->setActive(true);
    const std::vector<RewardTween> tweens = CreateRewards(rewards, flyIn);
    co_yield nullptr;

    const int count = int(tweens.size());
    Kesmar::CoroutineList tasks;
    for (int i = 0; const RewardTween& tween : tweens) {
        // Spreads the items evenly over a full turn: four of them get 0, -90, -180 and -270
        // degrees.
        tasks.push_back(Kesmar::RunCoroutine(object(), CoSpawnReward(tween, -360.f / float(count) * float(i))));
        // The first half is put in falling order and the rest in rising order: five items get the
        // indices 2, 1, 3, 4 and 5.
        tween.view->transform()->setSiblingIndex(i < count / 2 ? count / 2 - i : i + 1);
        if (const auto bar = tween.target ? tween.target->get<UIBar>() : nullptr) bar->ShowBar(true);
        ++i;
    }
    co_yield Co::Wait(tasks);
    co_yield Co::Wait(m_rewardAnimationConfig.delayBeforeFlyToHUD);

    const float delayBetween = m_rewardAnimationConfig.delayBetweenFlyToHUD;
    tasks.clear();
    for (const RewardTween& tween : tweens) {
        tasks.push_back(Kesmar::RunCoroutine(object(), CoFlyToHUD(tween, flyIn)));
        // Without a delay all items set off together; otherwise the wait also follows the last
        // one.
        if (delayBetween > 0) co_yield Co::Wait(delayBetween);
    }
    co_yield Co::Wait(tasks);

    if (--m_flyIns == 0 && m_raycastBlocker) m_raycastBlocker->setActive(false);
    if (callback) callback();
    co_yield Co::Wait(0.25f); // the coins may be credited only now, and the bar would show the old number until then
    if (m_flyIns == 0) UnlockUIBars(); // else it would count the coins of another fly-in twice
}

std::vector<MainHud::RewardTween> MainHud::CreateRewards(const Rewards& rewards, const FlyIn& flyIn) {
    std::vector<RewardTween> tweens;
    for (ConsumableBalance item : rewards.consumables) {
        // With individual items, an amount of 3 becomes three items of 1; otherwise it is one item
        // of 3. The loop works on a copy, so the rewards themselves keep their amount.
        const std::int64_t items = flyIn.giveIndividualItems ? std::exchange(item.amount, 1) : 1;
        for (std::int64_t i = 0; i < items; ++i) tweens.push_back(CreateConsumableReward(item, flyIn.sortingLayer));
    }
    return tweens;
}

MainHud::RewardTween MainHud::CreateConsumableReward(const ConsumableBalance& consumable,
                                                     const std::string& sortingLayer) {
    const auto view = Engine::instantiate(m_rewardItemBlueprint, m_rewardContainer);
    view->SetConsumable(consumable, false);
    view->transform()->setPosition(m_rewardContainer->position());
    // Scaled to nothing until CoSpawnReward gives it its start scale.
    view->transform()->setLocalScale({});

    // UL_Lives has no bar of its own in BarOf and flies to the energy bar.
    const Ref<UIBar> bar =
        BarOf(consumable.type == ConsumableType::UL_Lives ? ConsumableType::Energy : consumable.type);
    if (!bar) {
        const auto target = TargetWithoutBar(consumable.type);
        return {view, target, [=, this] { SpawnDefaultHitParticles(target, sortingLayer); }};
    }
    const bool isEnergy = bar == m_energyBar;
    if (isEnergy) bar->ShowBar(true);
    const auto arrive = [=, amount = consumable.amount] {
        // Adds to what the bar shows, not to the inventory: at 100, two items of 50 make it 150
        // and then 200. The energy bar gets no number here, since its lock lasts for the rest of
        // its life.
        if (!isEnergy) bar->LockValue(bar->Value() + amount);
        bar->SpawnHitParticles(sortingLayer);
        AudioWrappers::Core::AudioWrapper::Post(isEnergy ? "SFX/UI/HeartGain" : "SFX/UI/CoinGain");
    };
    return {view, bar->TweenTarget(), arrive};
}

// The player's target may have been a part of a popup that has closed since.
Ref<Engine::Transform> MainHud::TargetWithoutBar(const std::string& type) const {
    if (const auto badge = m_eventController->TryGetBadgeForEvent(type)) return badge->Transform();
    return m_playerTweenTarget ? m_playerTweenTarget : m_rewardContainer;
}

// Onto an ellipse around the container, beginning at its left.
Task MainHud::CoSpawnReward(RewardTween tween, float angle) {
    const RewardAnimationConfig& config = m_rewardAnimationConfig;
    const auto item = tween.view->transform();
    item->setLocalScale(Vector3(1, 1, 1) * config.startScale);
    // Angle 0 points left, -90 up and -180 right, so the items go round clockwise. Halving the
    // vertical part flattens the circle.
    const Vector2 direction{-std::cos(angle * Engine::Degrees), -0.5f * std::sin(angle * Engine::Degrees)};
    const Vector3 destination(Vector2(item->position()) + direction * config.spawnOffsetRange,
                              m_rewardContainer->position().z);
    // Started before the move and awaited after it, so both run at once and the longer one decides
    // when this ends.
    const auto appearing = tween.view->Appear();
    co_yield Co::Wait(
        Tween::move(item, destination, config.spawnDuration).ease(Ease::OutCubic).on(GameTimeManager::DefaultClock()));
    co_yield Co::Wait(appearing);
}

// Sideways first, and up or down late.
Task MainHud::CoFlyToHUD(RewardTween tween, FlyIn flyIn) {
    const RewardAnimationConfig& config = m_rewardAnimationConfig;
    const auto item = tween.view->transform();
    const Vector3 from = item->position();
    // Read once at the start, so the item does not follow a target that moves during the flight.
    // Without a target it stays where it is.
    const Vector3 to = tween.target ? tween.target->position() : from;
    tween.view->SetTrailVisible(true);
    if (const auto trail = item->getInChildren<Engine::TrailRenderer>(); trail && !flyIn.sortingLayer.empty()) {
        trail->setSortingLayer(flyIn.sortingLayer);
        trail->setSortingOrder(flyIn.sortingOrder - 1);
    }

    const auto clock = GameTimeManager::DefaultClock();
    const auto place = [item, from, to, z = m_rewardContainer->position().z](float t) {
        // At t = 0.5 the item has covered 75% of the way across but only 25% of the way up or
        // down, which bends its path.
        item->setPosition({Engine::mix(from.x, to.x, 1 - (1 - t) * (1 - t)), Engine::mix(from.y, to.y, t * t), z});
    };
    Tween::scale(item, Vector3(1, 1, 1) * config.endScale, config.flyToHUDDuration).ease(Ease::InSine).on(clock);
    const Tween flight = Tween::value(item, 0, 1, config.flyToHUDDuration).ease(Ease::InSine).on(clock).onUpdate(place);
    // The scaling has the same duration, clock and easing, so waiting for the flight is enough.
    co_yield Co::Wait(flight);

    item->setLocalScale({});
    Engine::destroy(item->object(), 0.5f); // when its trail has faded
    // Checked again after the flight, as the target may have been destroyed meanwhile; its arrival
    // action is then skipped.
    if (!tween.target) co_return;
    TweenMeta::Wobble(tween.target->object());
    tween.onFinished();
}

void MainHud::SpawnDefaultHitParticles(Ref<Engine::Transform> target, const std::string& sortingLayer) {
    if (m_defaultHitFx) m_hitFxInstances.push_back(UIBar::SpawnHitEffect(m_defaultHitFx, target, sortingLayer));
}

} // namespace Highfold
