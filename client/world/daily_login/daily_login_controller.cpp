/*
 * Decides at landing whether the daily login popup is due and runs it. The sequence waits until
 * the player is free, shows the popup, sets it up and holds on until it has closed.
 */
#include "client/world/daily_login/daily_login_controller.h"

#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "client/world/daily_login/daily_login_popup.h"
#include "client/world/world_scene.h"
#include "engine/loop/wait.h"

namespace Highfold::DailyLogin {

using Kesmar::UI::PopupHost;

bool DailyLoginController::RequireSequence() const {
    const auto player = Dunmere::Player::Instance();
    const auto& config = player->MasterConfig()->economyConfig.dailyLoginBonusConfig;
    // The config is tested first, since minLevel is read through it.
    return config && player->CurrentLevelNumber() >= config->minLevel &&
           player->GetMetaGame()->GetBundle(ItemBundle::SourceType::DailyLoginWeekly);
}

Engine::Routine DailyLoginController::LandingSequence() {
    while (Dunmere::WorldScene::IsPlayerBusy()) { // since earlier items have shown something
        co_yield Engine::NextFrame();
        // The wait may last many frames, and the bundle can be gone by then.
        if (!RequireSequence()) co_return;
    }
    const auto popup = PopupHost::Show<DailyLoginPopup>();
    if (!popup) co_return;
    popup->Setup();
    while (PopupHost::IsOpen<DailyLoginPopup>()) co_yield Engine::NextFrame();
    co_yield Engine::RealSeconds(3); // the rewards are flying
}

} // namespace Highfold::DailyLogin
