/*
 * Drives a banner that shows either the objectives of a level or its completion, as
 * `m_isLevelComplete` decides. On start it is filled with counters, the turns left, the look of
 * its difficulty and a character. Showing it fires a signal and plays the clip for appearing;
 * hiding it plays the opposite clip, destroys the object and then tells the listeners. The
 * callback handed over on hiding is only stored, and runs when `SpawnLevelCompleteCoins` is
 * called.
 */
#include "client/level_ui/hud/level_objectives_banner.h"

#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/support/transform_extensions.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/services/events/event_signals.h"
#include "core/rules/gamelogic.h"
#include "engine/interface/layout_groups.h"

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;
namespace Ingame = GameEvents::Ingame;

void LevelObjectivesBanner::OnStart() {
    const auto scene = GameScene::Instance();
    if (!scene) return;
    const auto manager = scene->GameStateManager();
    m_objectLinks.objectiveLabel->setEnabled(m_isLevelComplete);
    if (!m_isLevelComplete) CreateItems(manager->Gamelogic()->Objectives());
    SetTagContent("spinsAmount", int(manager->GetTurnsLeft()));
    if (m_isLevelComplete) SetTagContent("spinsAmountTextVisible", false);

    const auto look = m_difficultyContents->GetContentLevelObjective();
    m_image->setSprite(look.banner);
    m_text->setMaterial(look.material);
    m_expression->SetCharacterExpression(CharacterAnimation(), true, false);
}

void LevelObjectivesBanner::CreateItems(const GenericList<Objective>& objectives) {
    const auto grid = m_objectLinks.itemsParent->get<Engine::Grid>();
    for (const Objective& objective : objectives) {
        const auto item = m_objectLinks.objectiveBlueprints->Create(objective.type, HudObjectiveItem::ModeType::Target);
        const auto rect = item->get<Engine::UiRect>();
        Kesmar::SetUIParent(rect, m_objectLinks.itemsParent, false);
        // Only counters of the HUD need a canvas of their own to stand above the board. It is
        // removed before the item gets its status.
        for (const auto& canvas : item->getAllInChildren<Engine::Canvas>()) Engine::destroyNow(canvas);
        item->SetIsPopupItem(true);
        item->InitStatus({{.target = objective.target, .current = 0}, objective.type});
        // Cells widen to the widest item and do not shrink: from 100, items of 120, 150 and 130
        // give 120, 150 and 150. The height stays.
        if (grid && grid->cell().x < rect->size().x) grid->setCell({rect->size().x, grid->cell().y});
    }
}

const char* LevelObjectivesBanner::CharacterAnimation() const {
    if (m_isLevelComplete) return "Idle 3";
    // Difficulty 0 has its own animation, and all others share one.
    return Player::Instance()->CurrentLevelDifficulty() != 0 ? "Idle 1 b" : "Idle 1a";
}

void LevelObjectivesBanner::ShowObjectivesBanner() {
    Signals::Fire<Ingame::ObjectivesBannerAppearing>();
    Play(m_isLevelComplete ? *m_animations.levelCompleteAppear : *m_animations.objectivesAppear);
}

void LevelObjectivesBanner::Play(const Engine::Clip& clip) {
    m_objectLinks.animator->play(clip.name());
    m_objectLinks.animator->sample(); // else it stands complete for one frame when the clips have had their turn
    AudioWrapper::Post("SFX/UI/LevelCompleteTurnToBooster");
}

void LevelObjectivesBanner::HideObjectivesBanner(std::function<void()> spawnLevelCompleteCoinsCallback) {
    // If the banner is already gone, nothing is hidden and the callback is dropped without being
    // run.
    if (!exists()) return;
    m_expression->HideCharacter();
    // Stored before the coroutine starts, so it is in place from the first frame of the clip.
    m_spawnLevelCompleteCoinsCallback = std::move(spawnLevelCompleteCoinsCallback);
    Kesmar::RunCoroutine(object(), CoHide());
}

Task LevelObjectivesBanner::CoHide() {
    Play(m_isLevelComplete ? *m_animations.levelCompleteDisappear : *m_animations.objectivesDisappear);
    co_yield Co::Wait(m_objectLinks.animator);
    // Nothing may be awaited from here on: the coroutine runs on the object being destroyed, so
    // both signals go out in the same step.
    Engine::destroy(object());
    Signals::Fire<Ingame::ObjectivesBannerDisappeared>();
    Signals::Fire<Highfold::Events::BannerRemoved>();
}

void LevelObjectivesBanner::SpawnLevelCompleteCoins() {
    // An empty callback is allowed and means that no coins are spawned.
    if (m_spawnLevelCompleteCoinsCallback) m_spawnLevelCompleteCoinsCallback();
}

} // namespace Dunmere
