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
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/online/scene_manager.h"
#include "client/world/hud/main_hud.h"
#include "client/world/hud/play_button.h"

namespace Dunmere {

using Kesmar::UI::PopupHost;

Ref<IGameFlow> WorldScene::GameFlow() { return Instance() ? Instance()->m_gameFlow : nullptr; }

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
    InitBars();
    Signals::Fire<GameEvents::WorldScene::WorldSceneOnStart>();
    Kesmar::RunCoroutine(object(), CoInit());
}

void WorldScene::InitBars() {
    m_metaHud->Coin()->InitBar([hud = m_metaHud] { hud->ShopRequest(nullptr); });
    m_metaHud->Energy()->InitBar(Highfold::OutOfEnergyPopup::ShowUnlessOpen);
    m_playButton->InitBar([self = Ref<WorldScene>(this)] { self->PlayNextLevel(); });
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
    Signals::Fire<GameEvents::WorldSceneReady>();
    m_metaHud->SetHud(true, true);
}

void WorldScene::ShowCoinBar(bool show) { m_metaHud->SetCoinBar(show); }

Ref<Kesmar::UI::Popup> WorldScene::PlayNextLevel() {
    if (!PopupHost::Empty() || SceneManager::Instance()->IsChangingScene()) return nullptr;
    return m_gameFlow->GetLevelFlow<Highfold::SequentialLevelFlow>()->EntryPointClicked(*m_gameFlow);
}

} // namespace Dunmere
