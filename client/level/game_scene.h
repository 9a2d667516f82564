#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "client/level/level_end_reason.h"
#include "client/scenes/scene_view.h"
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

    // What the scene is entered with.
    struct Data {
        std::optional<Location> location;
        Dunmere::LevelType levelType = Dunmere::LevelType::None;
        std::shared_ptr<LevelEntryData> levelData;
        Ref<Engine::Texture> cachedBackgroundTexture;
        // A developer's cheat has won the level already.
        std::optional<MetaGameLevelManager::Results> cheatCompleteResults;
    };

    // The templates that the scene instantiates for a level.
    struct Blueprints {
        Ref<Engine::SceneObject> levelBackground;
        Ref<Dunmere::GridView> gridView; // its object also has the input
        Ref<LevelObjectivesBanner> levelObjectivesBlueprint;
        Ref<PowerUpButtonView> powerUpButton;
    };

    static Ref<GameScene> Instance() { return *s_instance; } // none outside of a level

    void OnAwake() override;
    void OnStart() override;
    void OnDestroy() override;
    void SceneStart() override;
    void ShowCoinBar(bool show) override;
    void ShowEnergyBar(bool show);

    const Data& SceneData() const { return *m_data; }
    Ref<Dunmere::GameStateManager> GameStateManager() const { return m_gameStateManager; }
    Ref<Dunmere::GameActionHandler> GameActionHandler() const { return m_gameActionHandler; }
    Ref<Dunmere::GridView> GridView() const { return m_gridView; }
    Ref<Dunmere::GridInput> GridInput() const { return m_gridInput; }
    Ref<Engine::UiRect> PreGameBoosterActivationRoot() const { return m_preGameBoosterActivationRoot; }
    Ref<Dunmere::LevelNumberBadge> LevelNumberBadge() const { return m_levelNumberBadge; }
    Ref<Engine::Texture> GeneratedBackgroundTexture() const { return m_generatedBackgroundTexture; }
    Ref<Kesmar::UI::UIView> LevelBackgroundView() const { return m_levelBackgroundView; }
    const std::vector<Ref<Engine::CanvasGroup>>& HUDCanvasGroups() const { return m_hudCanvasGroups; }
    Ref<Engine::SceneObject> PauseButton() const { return m_pauseButton; }
    Ref<Highfold::LevelHUD> UIManager() const { return m_uiManager; }
    bool IsObjectivesBannerVisible() const { return bool(m_objectivesBanner); }
    bool HasSkippedLevelComplete() const { return m_hasSkippedLevelComplete; }

    void PrepareBackground(bool isSliding); // as a level begins; sliding: not all of its rows show

    // Each lock has a tag; the input is open while no tag is set.
    bool IsInputLocked() const { return !m_inputLocks.empty(); }
    const std::set<std::string>& InputLocks() const { return m_inputLocks; }
    void SetInputLock(const std::string& lockerTag);
    void RemoveInputLock(const std::string& lockerTag);
    void SetButtonsInteractable(bool value);
    void OpenButtons(); // keeps the buttons usable despite all locks, so that the player can leave

    Running TransitionIn();
    Running TransitionOut(); // none when the level has transitioned out already
    Running TryShowObjectivesBanner();
    void HideObjectivesBanner(); // the level begins
    void TryHideObjectivesBanner();
    Running ShowLevelCompletedBanner();
    void SkipLevelCompletion();
    void SetPowerUpHighlightDimmingVisible(bool visible, Ref<Dunmere::Data::PowerUpData> data);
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
    Ref<LevelObjectivesBanner> MakeBanner();
    Task CoTransitionIn();
    Task CoTransitionOut();
    Task CoShowLevelCompletedBanner();
    Task CoShowTapToSkip();

    // Set by the scene
    Blueprints m_blueprints;
    std::vector<Ref<Engine::CanvasGroup>> m_inputLockGroups; // cannot be touched while the input is locked
    Ref<Engine::Canvas> m_hudCanvas;
    std::vector<Ref<Engine::CanvasGroup>> m_hudCanvasGroups; // come and go with the transitions
    Ref<Engine::UiRect> m_levelBackgroundRoot;
    Ref<Dunmere::LevelNumberBadge> m_levelNumberBadge;
    Ref<Engine::UiRect> m_preGameBoosterActivationRoot;
    Ref<Engine::SceneObject> m_pauseButton;
    Ref<Engine::UiRect> m_powerUpButtonRoot;
    Ref<Engine::SceneObject> m_powerUpHighlightDimming;
    Ref<Engine::Image> m_dimmingImage;
    Ref<PowerUpInfoTooltip> m_powerUpInfoTooltip;
    Ref<Engine::SceneObject> m_objectivesRoot;
    Ref<Highfold::LevelHUD> m_uiManager;
    std::vector<Ref<Engine::Texture>> m_episodeBackgrounds;

    std::shared_ptr<Data> m_data;
    Ref<Dunmere::GameStateManager> m_gameStateManager;
    Ref<Dunmere::GameActionHandler> m_gameActionHandler;
    Ref<Dunmere::GridView> m_gridView;
    Ref<Dunmere::GridInput> m_gridInput;
    std::set<std::string> m_inputLocks;
    Ref<Engine::Texture> m_generatedBackgroundTexture;
    Ref<Kesmar::UI::UIView> m_levelBackgroundView;
    Ref<LevelObjectivesBanner> m_objectivesBanner;
    bool m_keepsButtonsOpen = false;
    bool m_isSceneStarted = false;
    bool m_hasTransitionedOut = false;
    bool m_hasSkippedLevelComplete = false;

    static inline Engine::PerRun<Ref<GameScene>> s_instance;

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
