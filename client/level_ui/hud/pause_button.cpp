/*
 * Switches the pause button off when the level is about to be completed or the moves run out, and
 * on again when moves are bought. A press must pass the tutorial's check before it reaches the
 * GameStateManager.
 */
#include "client/level_ui/hud/pause_button.h"

#include "client/common.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/widgets/basic_button.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/world/level_tutorials/ftue.h"
#include "core/meta/config/client_configuration.h"

namespace Dunmere {

namespace Ingame = GameEvents::Ingame;

void PauseButton::OnStart() {
    Signals::Register<Ingame::LevelWillBeCompleted, &PauseButton::LevelWillBeCompleted>(this);
    Signals::Register<Ingame::OutOfMoves, &PauseButton::OutOfMoves>(this);
    Signals::Register<Ingame::MovesPurchased, &PauseButton::MovesPurchased>(this);
}

void PauseButton::Clicked() {
    if (FTUE::TryAction(Core::GameShared::UIAction::Pause)) GameScene::Instance()->GameStateManager()->Pause();
}

void PauseButton::MovesPurchased() {
    object()->setActive(true);
    SetInteractable(true);
}

void PauseButton::SetInteractable(bool value) {
    // An object without a BasicButton is left as it is, so the signals may still arrive there.
    if (const auto button = get<BasicButton>()) button->setInteractable(value);
}

} // namespace Dunmere
