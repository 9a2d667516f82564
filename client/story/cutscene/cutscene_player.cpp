/*
 * Reports the end of an action to the world scene, as watched, with whether it was skipped, or as
 * interrupted by a tutorial. HandleSkip must come before the action ends, as in CutsceneHud, which
 * calls it ahead of the controller's Skip.
 */
#include "client/story/cutscene/cutscene_player.h"

#include "client/data/player.h"
#include "client/framework/signals/cutscene_events.h"
#include "client/services/analytics/analytics.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/cutscene_hud.h"
#include "client/world/world_scene.h"

#include <utility>

namespace Highfold {

void CutscenePlayer::OnAwake() {
    Signals::Register<Dunmere::GameEvents::Cutscene::EndOfAction, &CutscenePlayer::HandleEndOfAction>(this);
}

void CutscenePlayer::SetHudVisible(bool visible) { m_hud->object()->setActive(visible); }

void CutscenePlayer::HandleSkip() {
    Dunmere::Analytics::SkipDialogue(CutsceneController::Instance()->ActiveFlow()->ActionData()->Id());
    m_skipped = true;
}

void CutscenePlayer::HandleEndOfAction() {
    // Read and cleared before the returns below, so the flag does not carry over to the next
    // action even without a world or after an interruption.
    const bool skipped = std::exchange(m_skipped, false);
    const auto world = Dunmere::WorldScene::Instance();
    if (!world) return;
    if (Dunmere::Player::Instance()->StoryManager().ActiveTutorialTrigger) return world->HuandleCutsceneInterrupted();
    world->HandleCutsceneWatched(CutsceneController::Instance()->ActiveFlow()->ActionData(), skipped);
}

} // namespace Highfold
