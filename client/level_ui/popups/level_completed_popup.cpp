/*
 * Runs the end of a won level, from listing its rewards to opening the next popup. Setup records
 * the rewards, locks their bars at the old values and shows the items; a live event adds its
 * tokens to the same list. Close sends that list flying into the bars, and on arrival a routine
 * plays the events' progress, waits until nothing covers the popup and then calls the base Close.
 * OnDisappeared goes to the map or to the next start popup, as m_returnToMap says.
 */
#include "client/level_ui/popups/level_completed_popup.h"

#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/level_flow.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/services/events/event_texts.h"
#include "client/services/notifications/local_notification_popups.h"
#include "client/world/hud/main_hud.h"
#include "core/board/config/consumable_type.h"
#include "engine/interface/afterimage.h"

#include <algorithm>

namespace Dunmere {

using GameNotifications::LocalNotificationManager;
using Highfold::MainHud;

static bool HasStars(const LevelCompletedPopup::Rewards& rewards) {
    return std::ranges::any_of(rewards, [](const auto& reward) { return reward.type == ConsumableType::Stars; });
}

// In the place of honour only stars show no number. That of another reward would reach into the row below.
static void MakeRoomForNumber(Engine::UiRect& placeOfHonour) {
    placeOfHonour.setLocalScale({1.9f, 1.9f, 1}); // its item has made it larger
    placeOfHonour.setAnchoredPosition(placeOfHonour.anchoredPosition() + Vector2(0, 33));
}

void LevelCompletedPopup::Setup(Ref<ISceneView> sceneView, std::shared_ptr<ILevelFlow> levelFlow,
                                const Rewards& levelRewards, bool isEndOfContentLevel, Action onComplete,
                                Action onReturnToMap) {
    m_sceneView = sceneView;
    m_levelFlow = std::move(levelFlow);
    m_onComplete = std::move(onComplete);
    m_onReturnToMap = std::move(onReturnToMap);

    m_rewards.Clear();
    for (ConsumableBalance reward : levelRewards) {
        const bool isForTheStory = reward.type == ConsumableType::Stars || reward.type == ConsumableType::Moons;
        // At the end of the content stars and moons are left out altogether: they are not listed,
        // locked or logged.
        if (isEndOfContentLevel && isForTheStory) continue;
        // The loop works on a copy, so levelRewards stays as it was. With 50 coins for the level
        // and 30 for leftover moves, one entry of 80 is listed, and LockBar takes off the same 80.
        if (reward.type == ConsumableType::Coins) reward.amount += ExtraCoins();
        m_rewards.Add(reward);
        LockBar(reward);
        InventorySystem::Instance()->LogGained(reward, InventorySystem::GainType::Free,
                                               InventorySystem::GainAction::Reward, InventorySystem::GainSource::Level,
                                               {});
    }
    // ShowRewards must come before SetupEvents, which makes its own view and then adds the tokens
    // to m_rewards. The other way round the tokens would be shown twice.
    ShowRewards();
    SetupEvents();
    // The event's tokens count here too, so this has to follow SetupEvents. Coins alone leave the
    // place of honour as it is; coins with tokens have a row below them that needs the space.
    if (!HasStars(m_rewards) && m_rewards.Count() > 1) MakeRoomForNumber(*m_mainRewardsContainer);
    SetPlayNextButton();
    m_triggerLocalNotificationEnableLevel =
        LocalNotificationManager::GetPermissionPopUpLevel(m_levelFlow->SagaLevelNumber() - 1);
}

// What the moves that were left over have paid.
std::int64_t LevelCompletedPopup::ExtraCoins() const {
    const auto rewards = m_levelFlow->LevelCompletionRewards();
    if (!rewards || !rewards->consumables) return 0;
    const auto coins = std::ranges::find(*rewards->consumables, ConsumableType::Coins, &ConsumableBalance::type);
    return coins == rewards->consumables->end() ? 0 : coins->amount;
}

// Until the reward has arrived, its bar shows what the player held before.
void LevelCompletedPopup::LockBar(const ConsumableBalance& reward) {
    // The player holds the reward already: with 500 coins now and 80 of them just won, the bar is
    // locked at 420.
    const std::int64_t before = InventorySystem::Instance()->GetAmount(reward.type) - reward.amount;
    if (reward.type == ConsumableType::Coins) MainHud::Instance()->Coin()->LockValue(before);
    if (reward.type == ConsumableType::Stars) MainHud::Instance()->Stars()->LockValue(before);
}

// Stars have the place of honour; without them the first reward has.
void LevelCompletedPopup::ShowRewards() {
    const bool hasStars = HasStars(m_rewards);
    for (int i = 0; i < m_rewards.Count(); ++i) {
        // With stars in the list even the first entry goes to the lower row, unless it is the
        // stars.
        const bool isMain = hasStars ? m_rewards[i].type == ConsumableType::Stars : i == 0;
        const auto view =
            Engine::instantiate(m_rewardItemViewBlueprint, isMain ? m_mainRewardsContainer : m_rewardsContainer);
        if (!view->Init(m_rewards[i], isMain)) Engine::destroy(view->object());
    }
}

void LevelCompletedPopup::SetupEvents() {
    const auto info = m_eventController->GetCompletedPopupBadgeInfo();
    m_eventBadge->ShowBadge(info);
    if (!info) return;
    m_eventController->SetBadgePopup(m_eventBadge);
    Engine::instantiate(m_rewardItemViewBlueprint, m_rewardsContainer)
        ->Init(info->skin->Token(), info->ev->LastScoreAddition(), info->ev->LevelEarnings(),
               m_eventController->Model().LevelTagEndLevel());
    // From here on the tokens fly with the other rewards when the popup closes.
    m_rewards.Add({info->ev->Theme(), info->ev->LastScoreAddition()});
}

void LevelCompletedPopup::SetPlayNextButton() {
    // With an endOfContentLevelLimit of 200 this catches level 201, as long as
    // isEndOfContentStartShown is not set. The early return also skips InitBar, so the hidden
    // button gets no action.
    const auto player = Player::Instance();
    // The world tells the player that the content has ended, so that is the only way on.
    if (!player->LocalData().isEndOfContentStartShown &&
        player->CurrentLevelNumber() == player->MasterConfig()->clientConfig.endOfContentLevelLimit + 1) {
        return m_playButton->object()->setActive(false);
    }
    if (player->GetMetaGame()->GameState() == GameState::EndGame) {
        m_playButton->object()->setActive(false);
        // m_playButton now means the other button, so NextButton, Close and ShowBarsFor all work
        // on the one that is in view.
        m_playButton = m_endOfContentplayButton;
        m_playButton->object()->setActive(true);
    }
    m_playButton->InitBar([self = Ref<LevelCompletedPopup>(this)] { self->PlayNext(); });
    m_playButton->SetPlayButtonForNextLevel();
}

// The end

void LevelCompletedPopup::PlayNext() {
    // Without this check a press during a close that a tap began would still turn the way to the
    // map into the way to the next level.
    if (m_isClosing) return;
    // Must be cleared before the popup disappears, as OnDisappeared reads it. Close called
    // directly leaves it true, which leads to the map.
    m_returnToMap = false;
    Close();
}

void LevelCompletedPopup::Close() {
    // The exchange returns the old value, so a second call while the rewards are flying does
    // nothing and they are not given twice.
    if (std::exchange(m_isClosing, true)) return;
    for (const auto& part :
         {m_rewardsContainer->object(), m_mainRewardsContainer->object(), m_tapToContinue, m_header}) {
        Engine::Afterimage::leave(*part->get<Engine::Canvas>());
        part->setActive(false);
    }
    m_playButton->ShowBar(false);
    TapButton()->setInteractable(false);

    // Coins are named even if none were won, which is why ShowBarsFor can pass over them later.
    std::vector<std::string> bars = {ConsumableType::Coins};
    if (HasStars(m_rewards)) bars.push_back(ConsumableType::Stars);
    // The test of self covers a popup that is gone before the rewards land.
    const auto arrived = [self = Ref<LevelCompletedPopup>(this)] {
        if (self) self->EndOfFloating();
    };
    MainHud::Instance()->GiveRewards(m_rewards, arrived, bars);
}

Engine::Routine LevelCompletedPopup::EndOfFloatingSequence() {
    using Highfold::Events::IEventBadge;
    using LocalNotifications::LocalNotificationPermissionPopup;

    const IEventBadge::InfoSource getBadgeInfo = [this](const auto& event) {
        return m_eventController->GetBadgeInfoForEvent(event);
    };
    const auto events = m_eventController->ActiveEventsLevelStart();
    for (const auto& event : events) {
        // An event that gained nothing in this level has no progress to play.
        if (event->LastScoreAddition() <= 0) continue;
        Engine::Log::info("Start progression");
        const IEventBadge::OnReward onReward = [this, event] { return RewardSequence(event); };
        const auto counting = m_eventBadge->StartProgressionSequence(onReward, getBadgeInfo, nullptr);
        // Each event finishes counting before the next begins, since they all share the one badge.
        co_yield counting;
    }
    m_eventController->RemoveBadge(m_eventBadge);
    co_yield Engine::Seconds(0.5f);
    // The badge may have been pressed meanwhile, or the shop has opened by itself. That popup would be carried into the
    // next scene.
    while (IsCovered()) co_yield Engine::NextFrame();

    if (m_triggerLocalNotificationEnableLevel != LocalNotificationManager::NO_LEVEL) {
        LocalNotificationPermissionPopup::Show(m_triggerLocalNotificationEnableLevel);
        while (Kesmar::UI::PopupHost::IsOpen<LocalNotificationPermissionPopup>()) co_yield Engine::NextFrame();
    }
    // This has to be the base version: the popup's own Close would return at once, because
    // m_isClosing is already set.
    Popup::Close();
}

// The event is taken by value, because a coroutine keeps such a parameter in its own frame across
// each pause. A reference could outlive what it refers to.
Engine::Routine LevelCompletedPopup::RewardSequence(Highfold::Events::SinglePlayerEventPtr event) {
    Engine::Log::info("Reward start");
    co_yield m_eventBadge->AnimateReward();
    co_yield m_eventBadge->RemoveReward();

    const auto skin = m_eventController->GetSkinForEvent(*event);
    const std::string subText = event->IsLastReward() ? skin->FinalRewardText() : skin->BasicRewardText();
    const Rewards rewards = event->NextAvailableReward();
    const auto bars = ShowBarsFor(rewards);
    const auto presenting = m_eventController->Model().ProcessReward(Highfold::Events::Texts::RewardTitle(*skin),
                                                                     subText, event->IsLastReward(), rewards);
    co_yield presenting;

    for (const auto& bar : bars) bar->ShowBar(false);
    m_eventController->TryClaimReward(event);
    Engine::Log::info("Reward end");
}

// Those that it has shown: the bar of the coins is there already. What has no bar flies to the play button.
std::vector<Ref<UIBar>> LevelCompletedPopup::ShowBarsFor(const Rewards& rewards) {
    const auto hud = MainHud::Instance();
    hud->SetPlayerTweenTarget(m_playButton->get<Engine::UiRect>());
    // Each bar is listed once. Coins, lives and two boosters give two entries: the energy bar and
    // the play button, which the boosters share.
    std::vector<Ref<UIBar>> bars;
    for (const ConsumableBalance& reward : rewards) {
        if (reward.type == ConsumableType::Coins) continue;
        Ref<UIBar> bar = hud->Energy();
        if (reward.type != ConsumableType::UL_Lives) {
            bar = m_playButton;
            // The button is only a landing place here, so it must not take a press.
            m_playButton->Button()->setInteractable(false);
        }
        if (std::ranges::find(bars, bar) != bars.end()) continue;
        bars.push_back(bar);
        bar->ShowBar(true, nullptr, true);
    }
    return bars;
}

void LevelCompletedPopup::OnDisappeared() {
    MainHud::Instance()->SetHud(false, false);
    // The completion callback runs first, whichever way the player goes on.
    if (m_onComplete) m_onComplete();
    if (m_returnToMap) {
        if (m_onReturnToMap) m_onReturnToMap();
    } else if (const auto next = Kesmar::UI::PopupHost::Show<LevelStartPopup>()) {
        next->DisableBadgeAnimation();
        // The map callback is handed on here instead of being called, so the next popup can use
        // it.
        next->SetupNext(m_sceneView, LevelEndReason::Completed, m_onReturnToMap);
    }
    Popup::OnDisappeared();
}

} // namespace Dunmere
