#include "client/world/world_scene.h"

#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/world_scene_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/end_of_content_popups.h"
#include "client/level/flows/radadedor_game_flow.h"
#include "client/level/flows/sequential_level_flow.h"
#include "client/online/scene_manager.h"

namespace Dunmere {

using Kesmar::UI::PopupHost;

void WorldScene::OnAwake() {
    SceneView::OnAwake();
    *s_instance = this;
}

void WorldScene::OnDestroy() {
    *s_instance = nullptr;
    SceneView::OnDestroy();
}

void WorldScene::OnStart() {
    SceneView::OnStart();
    m_data = GetSceneData<Data>();
    if (!m_data) m_data = std::make_shared<Data>();
    Player::PreWarm();
    Signals::Fire<GameEvents::WorldScene::WorldSceneOnStart>();
    Kesmar::RunCoroutine(object(), CoInit());
}

Task WorldScene::CoInit() {
    const Kesmar::CoroutineList tasks = m_gameFlow->Init(*m_data, Player::IsStartOfContent());
    if (!tasks.empty()) co_yield Co::Wait(tasks);
    const auto cutscene = m_gameFlow->InitWorldCutscene();
    co_yield Co::WaitOrContinue(cutscene);
    SceneLoaded();
}

void WorldScene::SceneStart() {
    Kesmar::RunCoroutine(object(), CoEntryFlow());
    const auto player = Player::Instance();
    const bool hasEnded = player->GetMetaGame()->GameState() == GameState::EndGame;
    if (hasEnded == player->LocalData.isEndOfContentStartShown) return;
    if (hasEnded) {
        PopupHost::Show<EndOfContentStartPopUp>();
    } else {
        PopupHost::Show<EndOfContentEndPopUp>();
    }
}

// The flows start first: until then the level that was just won is still the first one.
Task WorldScene::CoEntryFlow() {
    const auto starting = m_gameFlow->StartFlow();
    co_yield Co::WaitOrContinue(starting);
    const auto completing = m_gameFlow->CompleteFlow();
    co_yield Co::WaitOrContinue(completing);
    for (const auto& flow : m_gameFlow->CurrentLevelFlows()) {
        if (flow->IsActive()) flow->WorldSceneEntryFlowFinished(*m_gameFlow);
    }
    m_isEntryFlow = false;
    Signals::Fire<GameEvents::WorldSceneLoaded>();

    // TODO(first version): nobody can press play yet, so the world does it as soon as the player is done with its
    // popups.
    co_yield nullptr;
    while (!SceneManager::Instance()->IsChangingScene()) {
        PlayNextLevel();
        co_yield nullptr;
    }
}

Ref<Kesmar::UI::Popup> WorldScene::PlayNextLevel() {
    if (!PopupHost::Empty()) return nullptr;
    return m_gameFlow->GetLevelFlow<Highfold::SequentialLevelFlow>()->EntryPointClicked(*m_gameFlow);
}

} // namespace Dunmere
