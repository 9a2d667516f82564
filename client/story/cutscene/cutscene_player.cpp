#include "client/story/cutscene/cutscene_player.h"

#include "client/framework/signals/cutscene_events.h"
#include "client/story/content/cutscene_action_data.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/world/world_scene.h"

#include <utility>

namespace Highfold {

void CutscenePlayer::OnAwake() {
    Signals::Register<Dunmere::GameEvents::Cutscene::EndOfAction, &CutscenePlayer::HandleEndOfAction>(this);
}

void CutscenePlayer::HandleEndOfAction() {
    const bool skipped = std::exchange(m_skipped, false);
    if (const auto world = Dunmere::WorldScene::Instance()) {
        world->HandleCutsceneWatched(CutsceneController::Instance()->ActiveFlow()->ActionData(), skipped);
    }
}

} // namespace Highfold
