/*
 * Shows the player's state in editable fields and writes what is typed back, mostly through the
 * meta game's cheats. `SetContent` fills the fields, and the handlers each read one field or a few
 * and store them. Versions and adverts work without a meta game; the other sections are filled
 * only when there is one. The tuning fields write straight into the offline state instead. In the
 * world scene, closing reloads the scene.
 */
#include "client/devtools/cheats/cheats_popup.h"

#include "base/fields.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/devtools/cheats/cheat.h"
#include "client/devtools/cheats/google_debug_popup.h"
#include "client/devtools/cheats/typed_number.h"
#include "client/devtools/logs/log_collector.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/online/session/session_manager.h"
#include "client/services/ads/ads.h"
#include "client/services/notifications/local_notification_manager.h"
#include "client/world/hud/consumable_bars.h"
#include "client/world/world_scene.h"
#include "core/board/config/consumable_type.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/meta/managers/meta_game_cheats.h"

namespace Dunmere {

using Base::toText;
using GameNotifications::LocalNotificationManager;

// Needs a meta game, so callers are the controls that `SetContent` disables without one.
static Core::GameShared::MetaGameCheats Cheats() { return Player::Instance()->GetMetaGame()->Cheats(); }

// The order matters: without cheats the popup removes itself before it shows or subscribes to
// anything. Versions and adverts come before the check for a meta game, because a developer may
// need them when the game has failed to load one.
void CheatsPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    Popup::SetContent(std::move(content));
    if (!BuildInfo::HasCheats("CheatsPopup")) return Engine::destroy(object());
    m_viewportMask->setEnabled(true);
    ShowVersions();
    UpdateAdPlacements();
    Ads::Instance()->OnAdPlacementStateChanged.add(
        Base::Callback<void(const AdPlacement&)>::of<&CheatsPopup::AdPlacementStateChanged>(this));

    const bool hasMetaGame = Player::Instance()->HasMetaGame();
    // The groups stay visible at 0.4 opacity but take no input, since their handlers would reach
    // for a meta game that isn't there.
    for (const auto& group : m_needMetaGame) {
        group->isInteractable = hasMetaGame;
        group->alpha = hasMetaGame ? 1 : 0.4f;
    }
    if (!hasMetaGame) return;
    ShowNumber(m_inventory.cashInput, InventorySystem::Instance()->GetAmount(ConsumableType::Coins));
    ShowNumber(m_inventory.starsInput, InventorySystem::Instance()->GetAmount(ConsumableType::Stars));
    UpdateCutsceneChapters();
    SetLivesContent();
    ShowProgress();
    UpdateConsumables();
    UpdateDynamicTuner();
    UpdateDailyLoginBonusInfo();
}

void CheatsPopup::ShowVersions() {
    const auto& config = *Player::Instance()->MasterConfig();
    const BuildInfo& build = *BuildInfo::Get();
    SetTagContent("configVersion", config.version + "  <size=25>(" + config.timestamp + ")</size>");
    SetTagContent("buildVersion", build.Version());
    SetTagContent("buildInfo", build.branch + " @" + build.commitShort);
    const auto session = SessionManager::Instance();
    // The ids belong to the session, so before it is initialized their texts are left as they are.
    if (!session->IsSessionInitialized()) return;
    SetTagContent("playerId", "Player ID:\n" + session->GetPlayerId());
    SetTagContent("customerId", "Customer ID:\n" + session->GetCustomerID());
}

void CheatsPopup::CloseButtonPressed() {
    const auto world = WorldScene::Instance();
    if (!world) return Close();
    // This closes the popup along with all others, so `Close` is only needed outside the world
    // scene.
    Cheat::LeaveScene();
    world->ReloadScene();
}

// Inventory

void CheatsPopup::CoinAmountModified() {
    Cheats().SetConsumables(ConsumableType::Coins, TypedNumber<std::int64_t>(m_inventory.cashInput));
}

void CheatsPopup::StarsAmountModified() {
    Cheats().SetConsumables(ConsumableType::Stars, TypedNumber<std::int64_t>(m_inventory.starsInput));
}

void CheatsPopup::LivesAmountModified() {
    Cheats().SetConsumables(ConsumableType::Energy, TypedNumber<std::int64_t>(m_inventory.livesInput));
    // The energy notification depends on the number of lives, so it is worked out again after each
    // change made here.
    UpdateLocalNotifications();
}

void CheatsPopup::LivesTimerModified() { TypedNumber(m_inventory.livesTimerInput); }

void CheatsPopup::RefillLives() {
    Cheats().RefillEnergy();
    // The field shows what the player has after the refill, read back rather than assumed.
    ShowNumber(m_inventory.livesInput, Player::GetEnergy());
    UpdateLocalNotifications();
}

// The timer shows whole seconds until the next life, or until unlimited energy ends if that is
// running. With full lives the target is now, which gives 0; a life due in a minute and a half
// gives 90.
void CheatsPopup::SetLivesContent() {
    bool isFull = false;
    Base::Date nextPoint;
    // This call also fills `isFull` and `nextPoint`, so it must come before the target is chosen.
    ShowNumber(m_inventory.livesInput, Player::GetEnergy(isFull, nextPoint));
    const Base::Date now = Player::Instance()->State().Now();
    const Base::Date target = EnergyBar::InfiniteEnergyEndTime().value_or(isFull ? now : nextPoint);
    ShowNumber(m_inventory.livesTimerInput, (target - now).nearest(Base::Second));
}

// Fills the list with the configured types, without those in `notListed` and without entries that
// have no type. `m_otherConsumables` and the dropdown must hold the same order, because the
// handlers turn the dropdown's index into a type.
void CheatsPopup::UpdateConsumables() {
    static const std::set<std::string> notListed = {"Coins", "XP", "Moves", "Energy", ""};
    m_otherConsumables.clear();
    for (const ConsumableConfig& consumable : Player::Instance()->MasterConfig()->economyConfig.consumables) {
        if (!notListed.contains(consumable.type)) m_otherConsumables.push_back(consumable.type);
    }
    m_inventory.otherConsumableDropdown->setOptions(m_otherConsumables);
    m_inventory.otherConsumableDropdown->setInteractable(!m_otherConsumables.empty());
    m_inventory.otherConsumableInput->setInteractable(!m_otherConsumables.empty());
    // With an empty list the lookup in `OtherConsumableSelected` would throw.
    if (!m_otherConsumables.empty()) OtherConsumableSelected();
}

void CheatsPopup::OtherConsumableSelected() {
    const std::string& type = m_otherConsumables.at(size_t(m_inventory.otherConsumableDropdown->index()));
    ShowNumber(m_inventory.otherConsumableInput, InventorySystem::Instance()->GetAmount(type));
}

// The amount goes to the type selected at this moment, not to the one shown when the popup opened.
void CheatsPopup::OtherConsumableAmountModified() {
    const std::string& type = m_otherConsumables.at(size_t(m_inventory.otherConsumableDropdown->index()));
    Cheats().SetConsumables(type, TypedNumber<std::int64_t>(m_inventory.otherConsumableInput));
}

// Dynamic tuning

void CheatsPopup::UpdateDynamicTuner() {
    const OfflineMetaGameState& state = Player::Instance()->State();
    ShowNumber(m_dynamicTuner.tunerLevelFailsInput, state.CurrentLevelFailures);
    ShowNumber(m_dynamicTuner.tunerFailsTodayInput, state.NewDayCurrentLevelFailures);
    // A date in year 1 stands for no purchase; the field is then left alone instead of showing the
    // minutes of some two thousand years.
    if (state.LastPurchaseTime.year() > 1) {
        ShowNumber(m_dynamicTuner.tunerMinutesSincePurchaseInput,
                   (Base::now() - state.LastPurchaseTime).nearest(Base::Minute));
    }
    m_dynamicTuner.tunerNewDayStartAfterFail->setOnQuietly(state.IsNewDayStartAfterLevelFail);
}

void CheatsPopup::LevelFailsModified() {
    // Text that gives no number changes nothing, so a half-typed field can't reset the count.
    const auto fails = TryTypedNumber<std::int32_t>(m_dynamicTuner.tunerLevelFailsInput);
    if (fails) Player::Instance()->State().CurrentLevelFailures = *fails;
}

void CheatsPopup::FailsTodayModified() {
    const auto fails = TryTypedNumber<std::int32_t>(m_dynamicTuner.tunerFailsTodayInput);
    if (fails) Player::Instance()->State().NewDayCurrentLevelFailures = *fails;
}

void CheatsPopup::MinutesSincePurchaseModified() {
    const auto minutes = TryTypedNumber<std::int32_t>(m_dynamicTuner.tunerMinutesSincePurchaseInput);
    // The state keeps a date, not a duration: 30 puts the last purchase half an hour before now,
    // and a negative number puts it in the future.
    if (minutes && *minutes >= -999'999)
        Player::Instance()->State().LastPurchaseTime = Base::now() - *minutes * Base::Minute;
}

void CheatsPopup::ToggleNewDayStartAfterFail() {
    Player::Instance()->State().IsNewDayStartAfterLevelFail = m_dynamicTuner.tunerNewDayStartAfterFail->isOn();
}

void CheatsPopup::StartNewDay() {
    Close(); // first, because the restart destroys all popups
    // Moves the session's start back by 24 hours, so that the restart finds a day has passed. The
    // start time must be set before the restart, which reads the state.
    Player::Instance()->State().SessionStartTime = Base::now() - Base::Day;
    Player::Instance()->RestartSession(AccountAction::None);
}

// Daily login

void CheatsPopup::UpdateDailyLoginBonusInfo() {
    const auto player = Player::Instance();
    const auto& state = player->State().DailyLoginBonusState;
    // Without a stored state there is nothing to show, and the day and cycle fields keep their
    // content.
    if (!state) return m_dailyLoginBonus.dailyLoginInfo->setText("Missing state");

    const auto lastClaim = Core::GameShared::PortableCompatibility::DateTimeFromTimeStamp(state->lastClaimTimestamp);
    // A weekly login bundle that still exists means that the reward hasn't been collected.
    const bool isUnclaimed = player->GetMetaGame()->GetBundle(ItemBundle::SourceType::DailyLoginWeekly) != nullptr;
    const auto& config = player->MasterConfig()->economyConfig.dailyLoginBonusConfig;
    m_dailyLoginBonus.dailyLoginInfo->setText(
        "cycleOrder: " + toText(state->cyclesComplete) + " \nDay: " + toText(state->currentCycleStreak) +
        " \nLast claim: " + Base::isoSeconds(lastClaim) + " \nUnclaimed=" + (isUnclaimed ? "True" : "False") + " \n" +
        (config && config->enabled ? "" : "<color=#DD0000> Disabled </color>"));
    ShowNumber(m_dailyLoginBonus.dailyLoginDayInput, state->currentCycleStreak);
    ShowNumber(m_dailyLoginBonus.dailyLoginCycleInput, state->cyclesComplete);
}

void CheatsPopup::DailyLoginModsApply() {
    const int cycle = TypedNumber(m_dailyLoginBonus.dailyLoginCycleInput);
    Cheats().SetDailyLoginState(cycle, TypedNumber(m_dailyLoginBonus.dailyLoginDayInput));
    // Reads the state again, so the text and both fields show what was really stored.
    UpdateDailyLoginBonusInfo();
}

void CheatsPopup::DailyLoginSetTimeFromPrevClaim() {
    Cheats().SetDailyLoginHoursFromPrevClaim(TypedNumber(m_dailyLoginBonus.dailyLoginPrevClaimInput));
    // The hours are a one-time shift and not a stored value, so the field is emptied after use.
    m_dailyLoginBonus.dailyLoginPrevClaimInput->setTextQuietly("");
    UpdateDailyLoginBonusInfo();
}

// Services

static const char* GetAdPlacementStateColor(Ads::State state) {
    return state == Ads::State::Ready ? "009900" : state == Ads::State::Failed ? "DD0000" : "999900";
}

void CheatsPopup::UpdateAdPlacements() {
    // The rows are rebuilt from nothing. Taking the old list out first leaves an empty one for the
    // new rows.
    for (const auto& row : std::exchange(m_adPlacementStateItems, {})) Engine::destroy(row->object());
    m_ads.adPlacementStatePrototype->object()->setActive(false);
    for (const Ads::Placement& placement : Ads::Instance()->Placements()) {
        const auto row = Engine::instantiate(m_ads.adPlacementStatePrototype, m_ads.adPlacementStateParent);
        row->object()->setActive(true);
        m_adPlacementStateItems.push_back(row);
        const Ads::State state = placement->State();
        row->setText(placement->Name() + ": <color=#" + GetAdPlacementStateColor(state) + ">" +
                     std::string(Base::enumName(state)) + "</color>");

        const auto button = row->getInChildren<Engine::Button>();
        // Only a placement that is ready can be shown, so the button is dead in all other states.
        button->setInteractable(state == Ads::State::Ready);
        const bool isVideo = std::dynamic_pointer_cast<RewardVideoAdPlacement>(placement) != nullptr;
        // The handler keeps the name and the kind, not the placement, and asks `Ads` again when it
        // is tapped. Video adverts need callbacks for their outcome; these do nothing, so watching
        // one here has no effect of its own.
        button->click.add([name = placement->Name(), isVideo] {
            if (isVideo) {
                Ads::Instance()->ShowVideoReward(
                    name, [](const std::string&) {}, [] {});
            } else {
                Ads::Instance()->Show(name);
            }
        });
    }
}

void CheatsPopup::SendLogs() {
    // The button disappears at once, so a second tap can't start another upload. The toggle is
    // only hidden and still gives its value below.
    m_velcor.logsButton->object()->setActive(false);
    m_velcor.shortLogsToggle->object()->setActive(false);
    m_velcor.logsStatus->object()->setActive(true);
    const auto tell = [status = m_velcor.logsStatus](const std::string& text) {
        if (status) status->setText(text); // the upload may outlive the popup
    };
    // An upload that succeeds gives an id, which developers can use to find the log. The other
    // callback shows its text unchanged.
    const auto sent = [tell](std::int64_t id) { tell("Log ID: " + toText(id)); };
    LogCollector::Instance().PostToVelcor(SessionManager::Instance()->GameLogs().get(),
                                          !m_velcor.shortLogsToggle->isOn(), sent, tell);
}

void CheatsPopup::DebugGoogle() {
    // The new popup is asked for first, while this one still exists; nothing may use this popup
    // after `Close`.
    Kesmar::UI::PopupHost::Show<Highfold::GoogleDebugPopup>();
    Close();
}

void CheatsPopup::TestLocalNotification() { LocalNotificationManager::ScheduleTestNotification(); }

void CheatsPopup::UpdateLocalNotifications() { LocalNotificationManager::UpdateEnergyNotification(); }

} // namespace Dunmere
