/*
 * Keeps one counter per objective type in step with the level and, once the level is won, swaps
 * them for a single counter of coins. Status arrives as a whole list from the state manager, as
 * single updates by signal, or as a score from the score label, and each way ends in the item's
 * `SetStatus`. The first coin given starts the swap as a coroutine, and every coin's own coroutine
 * waits until the new counter exists. All of them run on this object, so clearing the list can
 * stop them together.
 */
#include "client/level_ui/hud/hud_objective_list.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/support/transform_extensions.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/hud/score_label.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/config/economy_configuration.h"
#include "engine/interface/canvas.h"
#include "engine/loop/time.h"

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;
namespace Ingame = GameEvents::Ingame;

void HudObjectiveList::OnStart() {
    if (const auto scoreLabel = Engine::find<ScoreLabel>()) {
        scoreLabel->OnScoreUpdated.add(Base::Callback<void(std::int64_t)>::of<&HudObjectiveList::ScoreUpdated>(this));
    }
    Signals::Register<Ingame::GamelogicInitialized, &HudObjectiveList::GamelogicInitialized>(this);
    Signals::Register<Ingame::ObjectiveUpdated, &HudObjectiveList::ObjectiveUpdated>(this);
    // The engine may have been initialized before this object started, and the signal registered
    // above would then come too late. `m_isInit` keeps a list that has been filled already from
    // being filled again, and outside a level there is no scene to ask.
    const auto scene = GameScene::Instance();
    if (!m_isInit && scene && scene->GameStateManager()->Initialized()) UpdateContent();
}

void HudObjectiveList::OnDestroy() {
    // A list that woke later has taken over `s_instance`, so the entry is cleared only while it
    // still points to this one.
    if (*s_instance == Ref<HudObjectiveList>(this)) *s_instance = nullptr;
    Behaviour::OnDestroy();
}

// A new engine counts from 0, which old counters would ignore.
void HudObjectiveList::GamelogicInitialized(Ref<GameStateManager> manager) {
    SetObjectives(manager->GetObjectiveStatus(), true);
}

void HudObjectiveList::UpdateContent() {
    SetObjectives(GameScene::Instance()->GameStateManager()->GetObjectiveStatus(), false);
}

void HudObjectiveList::SetObjectives(const GenericList<ObjectiveStatus>& status, bool reset) {
    if (reset) Clear();
    // Existing counters are kept and only refreshed; an objective whose type has no counter is
    // skipped below.
    if (m_items.empty()) CreateItems(status);
    for (const ObjectiveStatus& objective : status) {
        if (const auto item = GetObjectiveItem(objective.type)) item->SetStatus(objective);
    }
    m_isInit = true;
}

// A level may begin anew while it is being won.
void HudObjectiveList::Clear() {
    // Comes before the counters go, because a coin still in flight would go on to use
    // `m_coinElement` when it lands.
    Kesmar::StopAllCoroutines(object());
    for (auto& [type, item] : m_items) DestroyObject(item);
    m_items.clear();
    DestroyObject(m_coinElement);
    m_hasStartedLevelComplete = false;
}

void HudObjectiveList::CreateItems(const GenericList<ObjectiveStatus>& status) {
    for (const ObjectiveStatus& objective : status) {
        const auto item = m_objectLinks.objectiveBlueprints->Create(objective.type, HudObjectiveItem::ModeType::Status);
        Kesmar::SetUIParent(item->get<Engine::UiRect>(), m_objectLinks.itemsParent, false);
        item->InitStatus(objective);
        // There is one entry per type, so this counts on a type occurring only once in `status`.
        m_items[objective.type] = item;
    }
}

Ref<HudObjectiveItem> HudObjectiveList::GetObjectiveItem(ObjectiveType type) const {
    return m_items.contains(type) ? m_items.at(type) : nullptr;
}

Ref<HudObjectiveItem> HudObjectiveList::GetObjectiveItem(int index) const {
    // Counts `index` down along the map's order: with 1, the first pass compares 1 and leaves 0,
    // and the second returns its item. A negative index or one past the end gives null.
    for (const auto& [type, item] : m_items) {
        if (index-- == 0) return item;
    }
    return nullptr;
}

// The score is not taken from here: its counter goes with the label.
void HudObjectiveList::ObjectiveUpdated(ObjectiveType type, std::int64_t collected, std::int64_t total) {
    if (type == ObjectiveType::Score) return;
    // With 5 of 20 collected the item gets target 20 and current 5, which leaves 15.
    if (const auto item = GetObjectiveItem(type)) item->SetStatus({{.target = total, .current = collected}, type});
}

void HudObjectiveList::ScoreUpdated(std::int64_t totalScore) {
    const auto item = GetObjectiveItem(ObjectiveType::Score);
    if (!item) return;
    // The label reports only the total, so the target is carried over from the status the counter
    // already holds.
    ObjectiveStatus status = item->Status();
    status.current = totalScore;
    item->SetStatus(status);
}

// The coins of a won level

Running HudObjectiveList::GiveLevelCompleteCoins(int amount, Vector3 startPosition, float scale) {
    // `exchange` hands back the old flag, so only the first coin since the last `Clear` starts the
    // swap. The caller gets the coroutine of its own coin, not that of the counter.
    if (!std::exchange(m_hasStartedLevelComplete, true)) RunGameUICoroutine(object(), CoShowCoinCounter());
    return RunGameUICoroutine(object(), CoGiveCoins(amount, startPosition, scale));
}

static Tween FadeCounter(HudObjectiveItem& item, float alpha, Ease ease) {
    return Tween::alpha(item.get<Engine::CanvasGroup>(), alpha, 0.2f).ease(ease).on(GameTimeManager::GameUIClock());
}

// What the level gives for the win alone. Its flow pays by the label, whatever the difficulty says.
static int BaseCoinReward() {
    const LevelConfiguration& level = GameScene::Instance()->GameStateManager()->LevelConfiguration();
    const EconomyConfiguration& economy = Player::Instance()->MasterConfig()->economyConfig;
    // The first reward in coins counts and later ones are not added to it; without one the counter
    // starts from 0.
    for (const auto& reward : economy.GetLevelRewards(LevelDifficultyLabel{level.difficultyLabel})) {
        if (reward.type == ConsumableType::Coins) return int(reward.amount);
    }
    return 0;
}

Task HudObjectiveList::CoShowCoinCounter() {
    Tween fading; // all take equally long
    for (const auto& [type, item] : m_items) fading = FadeCounter(*item, 0, Ease::InSine);
    // Waiting for the last fade covers the others. With no counters there is no tween, and the
    // wait is left out.
    if (fading) co_yield Co::Wait(fading);
    for (auto& [type, item] : m_items) DestroyObject(item);
    m_items.clear();

    // Assigned only after the old counters are gone, since this reference is what the coins in
    // `CoGiveCoins` wait for.
    m_coinElement = Engine::instantiate(m_objectLinks.coinCounterBlueprint, m_objectLinks.itemsParent);
    // In this mode `IsCompleted` is false whatever the status says, so the empty status below
    // cannot make the counter look finished.
    m_coinElement->SetMode(HudObjectiveItem::ModeType::Counter);
    m_coinElement->InitStartAmount(BaseCoinReward());
    m_coinElement->InitStatus({});
    m_coinElement->get<Engine::CanvasGroup>()->alpha = 0;
    Kesmar::ForceRefreshLayout(m_objectLinks.itemsParent); // the coins that wait aim at it in this frame
    co_yield Co::Wait(FadeCounter(*m_coinElement, 1, Ease::OutSine));
}

Task HudObjectiveList::CoGiveCoins(int amount, Vector3 startPosition, float scale) {
    while (!m_coinElement) co_yield nullptr;
    const auto board = GameScene::Instance()->GridView();
    // Has to live until the flight is over, because the flight moves this object.
    const PooledInstance coin(m_objectLinks.coinBlueprint);
    const auto place = coin.Object()->transform();
    place->setParent(board->transform());
    place->setLocalScale(Vector3(1, 1, 1) * scale);
    // Only x and y of the start are used; the depth is the same for every coin.
    place->setPosition({startPosition.x, startPosition.y, -9});
    const auto flight =
        RunGameUICoroutine(object(), TweenVisuals::CoTweenToUI(board, coin.Object(), m_coinElement->IconObject(), 1,
                                                               TweenVisuals::CollectTweenType::Normal, scale));
    co_yield Co::Wait(flight);
    // The amount is added on landing, so the number rises with the coin and a flight that is
    // stopped adds nothing.
    m_coinElement->AddProgress(amount, true);
    AudioWrapper::Post("SFX/UI/LevelCompleteGainCoin");
    PlayCoinHitFx();
}

void HudObjectiveList::PlayCoinHitFx() {
    const auto now = float(Engine::Time::sinceSceneLoad());
    // With a cooldown of 0.1 and the last effect at 5.0, a coin at 5.06 shows none and one at 5.12
    // does. A skipped coin does not move the stored time, so a dense stream of coins still sparks
    // at intervals.
    if (now - m_lastCoinHitTime < m_coinHitCooldown) return;
    m_lastCoinHitTime = now;
    const auto effect = Kesmar::SceneObjectPool::New(m_objectLinks.coinHitFxBlueprint);
    effect->transform()->setPosition(m_coinElement->IconObject()->transform()->position());
}

} // namespace Dunmere
