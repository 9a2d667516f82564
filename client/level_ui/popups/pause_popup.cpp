/*
 * Holds the game clock still while the player decides, and fills the template's tags with facts
 * about the player, the build and the level. OnStart hides the tutorial under this popup's lock
 * and pauses the clock; Continue undoes both and closes. EndGame runs the content's "OnGiveUp" and
 * gives the tutorial back, but does not touch the clock. A coming scene change is treated as
 * Continue, so the pause does not outlast the popup.
 */
#include "client/level_ui/popups/pause_popup.h"

#include "client/data/player.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/flows/level_flow.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/popups/level_stakes.h"
#include "client/world/level_tutorials/ftue.h"

namespace Dunmere {

void PausePopup::OnAwake() {
    Popup::OnAwake();
    Signals::Register<GameEvents::SceneWillChange, &PausePopup::SceneWillChange>(this);
}

void PausePopup::OnStart() {
    Popup::OnStart();
    const auto player = Player::Instance();
    const auto customerId = player->CustomerId();
    SetTagContent("customerId", customerId ? *customerId : Kesmar::UI::Localizer::Localize("SETTINGS/noCustomerId"));
    if (const BuildInfo* build = BuildInfo::Get()) SetTagContent("version", build->Version());
    // Outside a game scene the tags for the level number, the life at stake and the free lives are
    // left unset.
    if (const auto scene = GameScene::Instance()) {
        const auto flow = scene->SceneData().levelData->levelFlow;
        if (flow) SetTagContent("levelNumber", flow->IngameUILevelNumber());
        SetTagContent("willLoseLife", LevelStakes::HasMadeAMove());
        SetTagContent("livesAreFree", Player::IsEnergyInfinite());
    }
    if (player->GetMetaGame()->GameState() == GameState::EndGame) SetTagContent("level", "END_OF_CONTENT/level");
    SetTagContent("levelNumberVisible", player->GetMetaGame()->GameState() != GameState::Secrets);
    FTUE::Hide(TUTORIAL_LOCK);
    GameTimeManager::GameClock()->SetIsPaused(true);
}

// A second finger may have opened it while the first began the next try.
void PausePopup::SceneWillChange(const Engine::Class&) {
    // Once the popup is closing, a choice has been made; a Continue on top of EndGame would start
    // the clock again.
    if (!IsDisappearing()) Continue();
}

void PausePopup::EndGame() {
    RunCallback("OnGiveUp");
    Close();
    FTUE::Restore(TUTORIAL_LOCK);
}

void PausePopup::Continue() {
    FTUE::Restore(TUTORIAL_LOCK);
    GameTimeManager::GameClock()->SetIsPaused(false);
    Close();
}

} // namespace Dunmere
