#pragma once

#include "client/framework/tasks/coroutine.h"
#include "client/level/level_end_reason.h"
#include "client/level/scene_view.h"
#include "core/meta/config/progression_configuration.h"
#include "core/meta/managers/meta_game_level_manager.h"
#include "engine/drawing/assets/texture.h"

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Engine {
class Canvas;
class CanvasGroup;
class Image;
class UiRect;
} // namespace Engine
namespace Highfold {
class LevelHUD;
}
namespace Kesmar::UI {
class UIView;
}

namespace Dunmere {

namespace Data {
class PowerUpData;
}
class GameActionHandler;
class GameStateManager;
class GridInput;
class GridView;
class LevelNumberBadge;
class LevelObjectivesBanner;
class PowerUpButtonView;
class PowerUpInfoTooltip;
struct LevelEntryData;

// The root of the level scene. It builds what a level needs, and all parts of the level reach each other through it.
// It keeps the input locks: the player can touch board and buttons only while there is none.
class GameScene : public SceneView {
public:
    using LevelEndReason = Dunmere::LevelEndReason;
    using LevelType = Dunmere::LevelType;
    using Task = std::shared_ptr<Kesmar::Coroutine>; // one that runs, or none

    // What the scene is entered with.
    struct Data {
        std::optional<Core::GameShared::Location> location;
        Dunmere::LevelType levelType = Dunmere::LevelType::None;
        std::shared_ptr<LevelEntryData> levelData;
        Engine::Ref<Engine::Texture> cachedBackgroundTexture;
        // A developer's cheat has won the level already.
        std::optional<Core::GameShared::MetaGameLevelManager::Results> cheatCompleteResults;
    };

    struct Blueprints {
        Engine::Ref<Engine::SceneObject> levelBackground;
        Engine::Ref<Dunmere::GridView> gridView; // its object also has the input
        Engine::Ref<LevelObjectivesBanner> levelObjectivesBlueprint;
        Engine::Ref<PowerUpButtonView> powerUpButton;
    };

    static Engine::Ref<GameScene> Instance() { return *s_instance; } // none outside of a level

    void OnAwake() override;
    void OnStart() override;
    void OnDestroy() override;
    void SceneStart() override;
    void ShowCoinBar(bool show) override;
    void ShowEnergyBar(bool show);

    const Data& SceneData() const { return *m_data; }
    Engine::Ref<Dunmere::GameStateManager> GameStateManager() const { return m_gameStateManager; }
    Engine::Ref<Dunmere::GameActionHandler> GameActionHandler() const { return m_gameActionHandler; }
    Engine::Ref<Dunmere::GridView> GridView() const { return m_gridView; }
    Engine::Ref<Dunmere::GridInput> GridInput() const { return m_gridInput; }
    Engine::Ref<Engine::UiRect> PreGameBoosterActivationRoot() const { return m_preGameBoosterActivationRoot; }
    Engine::Ref<Dunmere::LevelNumberBadge> LevelNumberBadge() const { return m_levelNumberBadge; }
    Engine::Ref<Engine::Texture> GeneratedBackgroundTexture() const { return m_generatedBackgroundTexture; }
    Engine::Ref<Kesmar::UI::UIView> LevelBackgroundView() const { return m_levelBackgroundView; }
    const std::vector<Engine::Ref<Engine::CanvasGroup>>& HUDCanvasGroups() const { return m_hudCanvasGroups; }
    Engine::Ref<Engine::SceneObject> PauseButton() const { return m_pauseButton; }
    Engine::Ref<Highfold::LevelHUD> UIManager() const { return m_uiManager; }
    bool IsObjectivesBannerVisible() const { return bool(m_objectivesBanner); }
    bool HasSkippedLevelComplete() const { return m_hasSkippedLevelComplete; }

    void PrepareBackground(bool isSliding); // as a level begins; sliding: not all of its rows show

    // Everybody who locks the input has a tag of his own.
    bool IsInputLocked() const { return !m_inputLocks.empty(); }
    const std::set<std::string>& InputLocks() const { return m_inputLocks; }
    void SetInputLock(const std::string& lockerTag);
    void RemoveInputLock(const std::string& lockerTag);
    void SetButtonsInteractable(bool value);
    void OpenButtons(); // from now on, whatever locks there are: the player must be able to leave

    Task TransitionIn();
    Task TransitionOut(); // none when it has happened
    Task TryShowObjectivesBanner();
    void HideObjectivesBanner(); // the level begins
    void TryHideObjectivesBanner();
    Task ShowLevelCompletedBanner();
    void SkipLevelCompletion();
    void SetPowerUpHighlightDimmingVisible(bool visible, Engine::Ref<Dunmere::Data::PowerUpData> data);
    void UnselectPowerUp();

    // For developers; without their tools these only say so in the log.
    void ReloadScene();
    void OpenCheats();
    void CheatWin();

private:
    void CreateBackground();
    void CreateGridView();
    void CreateStateManager();
    void CreateActionHandler();
    void CreatePowerUpButtons();
    void InitLevel();
    void LevelLoaded();
    Engine::Ref<LevelObjectivesBanner> MakeBanner();
    Kesmar::Task CoTransitionIn();
    Kesmar::Task CoTransitionOut();
    Kesmar::Task CoShowLevelCompletedBanner();
    Kesmar::Task CoShowTapToSkip();

    // Set by the scene
    Blueprints m_blueprints;
    std::vector<Engine::Ref<Engine::CanvasGroup>> m_inputLockGroups; // cannot be touched while the input is locked
    Engine::Ref<Engine::Canvas> m_hudCanvas;
    std::vector<Engine::Ref<Engine::CanvasGroup>> m_hudCanvasGroups; // come and go with the transitions
    Engine::Ref<Engine::UiRect> m_levelBackgroundRoot;
    Engine::Ref<Dunmere::LevelNumberBadge> m_levelNumberBadge;
    Engine::Ref<Engine::UiRect> m_preGameBoosterActivationRoot;
    Engine::Ref<Engine::SceneObject> m_pauseButton;
    Engine::Ref<Engine::UiRect> m_powerUpButtonRoot;
    Engine::Ref<Engine::SceneObject> m_powerUpHighlightDimming;
    Engine::Ref<Engine::Image> m_dimmingImage;
    Engine::Ref<PowerUpInfoTooltip> m_powerUpInfoTooltip;
    Engine::Ref<Engine::SceneObject> m_objectivesRoot;
    Engine::Ref<Highfold::LevelHUD> m_uiManager;
    std::vector<Engine::Ref<Engine::Texture>> m_episodeBackgrounds;

    std::shared_ptr<Data> m_data;
    Engine::Ref<Dunmere::GameStateManager> m_gameStateManager;
    Engine::Ref<Dunmere::GameActionHandler> m_gameActionHandler;
    Engine::Ref<Dunmere::GridView> m_gridView;
    Engine::Ref<Dunmere::GridInput> m_gridInput;
    std::set<std::string> m_inputLocks;
    Engine::Ref<Engine::Texture> m_generatedBackgroundTexture;
    Engine::Ref<Kesmar::UI::UIView> m_levelBackgroundView;
    Engine::Ref<LevelObjectivesBanner> m_objectivesBanner;
    bool m_keepsButtonsOpen = false;
    bool m_isSceneStarted = false;
    bool m_hasTransitionedOut = false;
    bool m_hasSkippedLevelComplete = false;

    static inline Engine::PerRun<Engine::Ref<GameScene>> s_instance;

    BOOST_DESCRIBE_CLASS(GameScene, (SceneView), (SkipLevelCompletion, OpenCheats, CheatWin), (),
                         (m_blueprints, m_inputLockGroups, m_hudCanvas, m_hudCanvasGroups, m_levelBackgroundRoot,
                          m_levelNumberBadge, m_preGameBoosterActivationRoot, m_pauseButton, m_powerUpButtonRoot,
                          m_powerUpHighlightDimming, m_dimmingImage, m_powerUpInfoTooltip, m_objectivesRoot,
                          m_uiManager, m_episodeBackgrounds))
};
BOOST_DESCRIBE_STRUCT(GameScene::Blueprints, (), (levelBackground, gridView, levelObjectivesBlueprint, powerUpButton))

} // namespace Dunmere

namespace Highfold {

// The root that the level scene carries.
class RadadedorGameScene : public Dunmere::GameScene {
    BOOST_DESCRIBE_CLASS(RadadedorGameScene, (Dunmere::GameScene), (), (), ())
};

} // namespace Highfold
