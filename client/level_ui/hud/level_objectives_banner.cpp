#include "client/level_ui/hud/level_objectives_banner.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/services/events.h"

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;
namespace Ingame = GameEvents::Ingame;

void LevelObjectivesBanner::ShowObjectivesBanner() {
    Signals::Fire<Ingame::ObjectivesBannerAppearing>();
    m_objectLinks.objectiveLabel->setActive(m_isLevelComplete);
    m_objectLinks.itemsParent->object()->setActive(!m_isLevelComplete);
    if (!m_isLevelComplete) {
        for (auto status : GameScene::Instance()->GameStateManager()->GetObjectiveStatus()) {
            status.current = 0;
            const auto item = Engine::instantiate(m_objectLinks.itemBlueprint, m_objectLinks.itemsParent);
            item->SetIcon(m_objectLinks.sprites->GetSprite(status.type));
            item->SetStatus(status);
        }
    }
    const auto& clip = m_isLevelComplete ? m_animations.levelCompleteAppear : m_animations.objectivesAppear;
    m_objectLinks.animator->play(clip->name());
    AudioWrapper::Post("SFX/UI/LevelCompleteTurnToBooster");
}

void LevelObjectivesBanner::HideObjectivesBanner(std::function<void()> spawnLevelCompleteCoinsCallback) {
    m_spawnLevelCompleteCoinsCallback = std::move(spawnLevelCompleteCoinsCallback);
    Kesmar::RunCoroutine(object(), CoHide());
}

Task LevelObjectivesBanner::CoHide() {
    const auto& clip = m_isLevelComplete ? m_animations.levelCompleteDisappear : m_animations.objectivesDisappear;
    m_objectLinks.animator->play(clip->name());
    AudioWrapper::Post("SFX/UI/LevelCompleteTurnToBooster");
    co_yield Co::Wait(m_objectLinks.animator);
    Engine::destroy(object());
    Signals::Fire<Ingame::ObjectivesBannerDisappeared>();
    Signals::Fire<Highfold::Events::BannerRemoved>();
}

void LevelObjectivesBanner::SpawnLevelCompleteCoins() {
    if (m_spawnLevelCompleteCoinsCallback) m_spawnLevelCompleteCoinsCallback();
}

} // namespace Dunmere
