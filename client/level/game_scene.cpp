/*
 * Builds the scene of a level and leads it from loading to its end. OnAwake creates the
 * background, the board, the state manager and the buttons under an input lock; OnStart waits for
 * the login before InitLevel sets the level up. TransitionIn then shows the objectives banner, and
 * hiding it lifts the lock and lets play begin. TransitionOut or SkipLevelCompletion clears the
 * screen, and m_hasTransitionedOut keeps this from happening twice. Tagged locks, together with
 * the presence of a Gamelogic, decide whether the board takes input.
 */
#include "client/level/game_scene.h"

#include "client/board_view/grid_view.h"
#include "client/data/configuration/game_data.h"
#include "client/data/configuration/story_assets.h"
#include "client/data/content_database.h"
#include "client/data/player.h"
#include "client/devtools/cheats/level_cheats_popup.h"
#include "client/devtools/level_editor/test_play_manager.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/platform/screen_utils.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/ui_view.h"
#include "client/level/flows/developer_level_flows.h"
#include "client/level/flows/level_flow.h"
#include "client/level/grid_input.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/hud/level_hud.h"
#include "client/level_ui/hud/level_number_badge.h"
#include "client/level_ui/hud/level_objectives_banner.h"
#include "client/level_ui/hud/power_up_button_view.h"
#include "client/level_ui/hud/power_up_info_tooltip.h"
#include "client/online/startup/player_login_system.h"
#include "client/playback/game_action_handler.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/story_manager.h"
#include "client/world/level_tutorials/ftue.h"
#include "engine/input/input.h"
#include "engine/interface/image.h"
#include "engine/interface/layout_groups.h"
#include "engine/math/random.h"
#include "engine/motion/fade.h"

namespace Dunmere {

namespace Ingame = GameEvents::Ingame;

// Taken in OnAwake and given back in HideObjectivesBanner. Both must use the same tag, or the
// board stays locked.
static constexpr const char* GameStartLock = "GameView_GameStart";

void GameScene::OnAwake() {
    // Tweens left over from an earlier scene must not run on into this one.
    Engine::Tweens::cancelAll();
    *s_instance = this;
    SceneView::OnAwake();
    m_data = GetSceneData<Data>();
    // The scene may be opened without data; later methods read m_data without a check, so it gets
    // an empty one.
    if (!m_data) m_data = std::make_shared<Data>();

    Signals::Register<Ingame::LevelLoaded, &GameScene::LevelLoaded>(this);
    Signals::Register<Ingame::PowerUpClickedOutsideGrid, &GameScene::UnselectPowerUp>(this);

    CreateBackground();
    CreateGridView();
    CreateStateManager();
    CreateActionHandler();
    CreatePowerUpButtons();
    // Must come last: setting a lock updates the buttons, which uses m_gameStateManager and
    // m_gridInput, both created above.
    SetInputLock(GameStartLock);
}

void GameScene::OnDestroy() {
    *s_instance = nullptr;
    SceneView::OnDestroy(); // signals forget listeners that are gone
}

void GameScene::CreateBackground() {
    // A story picture takes precedence. Without one, a random episode background is used, and if
    // there are none either, the texture stays null.
    const auto storyPlace = Player::Instance()->StoryManager().LoadRandomBackgroundTexture();
    m_generatedBackgroundTexture = storyPlace;
    if (!storyPlace && !m_episodeBackgrounds.empty()) {
        m_generatedBackgroundTexture =
            m_episodeBackgrounds[std::size_t(Engine::Random::range(0, int(m_episodeBackgrounds.size())))];
    }
    const auto background = Engine::instantiate(m_blueprints.levelBackground, m_levelBackgroundRoot);
    background->transform()->setLocalPosition({});
    // The template has the shape of the painted backgrounds. A picture of the story has that of the screen.
    if (storyPlace) background->get<Engine::AspectFitter>()->setAspect(storyPlace->size().x / storyPlace->size().y);
    m_levelBackgroundView = background->get<Kesmar::UI::UIView>();
    // The tags need both a view and a texture. The materials below also need a known location, and
    // without one the view keeps those of its template.
    if (!m_levelBackgroundView || !m_generatedBackgroundTexture) return;
    m_levelBackgroundView->SetTagContent("texture", m_generatedBackgroundTexture);
    m_levelBackgroundView->SetTagContent("color", Engine::Colour());
    const auto place = m_data->location ? ContentDatabase::FindLocation(m_data->location->id) : nullptr;
    if (!place) return;
    const auto material = place->LevelBackgroundMaterial();
    // A location without a material for level backgrounds lends its general one.
    m_levelBackgroundView->SetTagContent("material", material ? material : place->LocationMaterial());
    if (const auto fade = place->LevelBackgroundFadeMaterial()) {
        m_levelBackgroundView->SetTagContent("fadeMaterial", fade);
    }
}

void GameScene::CreateGridView() {
    m_gridView = Engine::instantiate(m_blueprints.gridView);
    m_gridView->transform()->setParent(transform());
    // The grid view serves as the parent of its own grid.
    m_gridView->SetGridParent(m_gridView->transform());
    m_gridInput = m_gridView->get<Dunmere::GridInput>();
}

void GameScene::CreateStateManager() {
    const bool isTestPlay =
        m_data->levelData && dynamic_cast<LevelEditorLevelFlow*>(m_data->levelData->levelFlow.get());
    const Ref<LevelStateManager> manager =
        isTestPlay ? object()->add<LevelEditor::TestPlayManager>() : object()->add<LevelStateManager>();
    // Only normal levels can be played in this scene; any other type stops OnAwake here.
    if (m_data->levelType != Dunmere::LevelType::Normal) throw std::runtime_error("Invalid level type");
    manager->SetData(m_data->levelData);
    m_gameStateManager = manager;
}

void GameScene::PrepareBackground(bool isSliding) {
    if (!m_levelBackgroundView) return;
    m_levelBackgroundView->SetTagContent("isSliding", isSliding);
    m_levelBackgroundView->SetTagContent("fadeAlpha", 1.f);
    m_levelBackgroundView->SetTagContent("fadeTop", 1.f);
    m_levelBackgroundView->SetTagContent("fadeBottom", 0.f);
    // The margin of 0.05 keeps a screen that is barely longer than the reference at the smaller
    // crop of 0.1.
    const bool isLong = ScreenUtils::AspectRatio() > ScreenUtils::ReferenceAspectRatio + 0.05f;
    m_levelBackgroundView->SetTagContent("sideCropAmount", isLong ? 0.14f : 0.1f);
}

void GameScene::CreateActionHandler() {
    m_gameActionHandler = Engine::make("GameActionHandler", transform())->add<Dunmere::GameActionHandler>();
}

void GameScene::CreatePowerUpButtons() {
    // The same state that SetPowerUpHighlightDimmingVisible restores when no power-up is selected.
    m_powerUpHighlightDimming->setActive(false);
    m_objectivesRoot->setActive(true);
    for (const auto& config : Dunmere::Data::GameData::Get()->GetStaticConfiguration()->powerUps) {
        Engine::instantiate(m_blueprints.powerUpButton, m_powerUpButtonRoot)->SetPowerUp(config, this);
    }
}

void GameScene::OnStart() {
    SceneView::OnStart();
    GameTimeManager::PreWarm();
    Player::PreWarm();
    FTUE::PreWarm();
    // The level is set up only after the login has finished, since the login may replace the
    // player's game.
    PlayerLoginSystem::WhenFinished(Base::Callback<void()>::of<&GameScene::InitLevel>(this));
}

void GameScene::InitLevel() {
    m_gameStateManager->Init();
    m_gridInput->Init();
    if (!m_levelNumberBadge) return;
    // The badge gets its usual value first, so that the flow can change it afterwards.
    m_levelNumberBadge->UpdateValue();
    const auto flow = m_data->levelData ? m_data->levelData->levelFlow : nullptr;
    if (flow) flow->InitIngameLevelNumberBadge(m_levelNumberBadge);
}

void GameScene::LevelLoaded() {
    SceneLoaded();
    m_uiManager->ShowSideHUD(true);
}

void GameScene::SceneStart() {
    SceneView::SceneStart();
    // CoTransitionIn waits for this flag before it shows the HUD and the banner.
    m_isSceneStarted = true;
}

void GameScene::ShowCoinBar(bool show) { m_uiManager->SetCoinBar(show); }
void GameScene::ShowEnergyBar(bool show) { m_uiManager->SetEnergyBar(show); }

void GameScene::SetInputLock(const std::string& lockerTag) {
    // Locks are kept by tag and not counted. Setting one tag twice still takes a single removal,
    // while locks under two tags must both be removed.
    m_inputLocks.insert(lockerTag);
    SetButtonsInteractable(!IsInputLocked());
}

void GameScene::RemoveInputLock(const std::string& lockerTag) {
    m_inputLocks.erase(lockerTag);
    SetButtonsInteractable(!IsInputLocked());
}

void GameScene::SetButtonsInteractable(bool value) {
    const auto& gamelogic = m_gameStateManager->Gamelogic();
    // The board also needs a Gamelogic, which is missing until the level is set up. This is
    // checked at the moment of the call, so a Gamelogic that appears later opens the board only
    // with the next update.
    m_gridInput->SetInputEnabled(value && gamelogic);
    // m_keepsButtonsOpen overrides the locks for the button groups alone; the board still obeys
    // them.
    for (const auto& group : m_inputLockGroups) group->isInteractable = value || m_keepsButtonsOpen;
}

void GameScene::OpenButtons() {
    // Set before the update below, which reads it: the buttons then open even while a lock is
    // held.
    m_keepsButtonsOpen = true;
    m_uiManager->ShowSideHUD(true); // the level may have failed before its bars came
    SetButtonsInteractable(!IsInputLocked());
}

Running GameScene::TransitionIn() { return Kesmar::RunCoroutine(object(), CoTransitionIn()); }

Task GameScene::CoTransitionIn() {
    // A cheat goes straight to the results, so there is nothing to bring in, and the flag makes a
    // later TransitionOut return null.
    if (m_data->cheatCompleteResults) {
        m_hasTransitionedOut = true;
        co_return;
    }
    while (!m_isSceneStarted) co_yield nullptr;
    for (const auto& group : m_hudCanvasGroups) group->object()->setActive(true);
    const Running banner = TryShowObjectivesBanner();
    // A banner that is shown hides itself and lifts the start lock then. Without one this must be
    // done here, or the player could never touch the board. While recorded inputs run, neither
    // happens.
    if (!banner && !m_gameStateManager->IsRunningInputs()) HideObjectivesBanner();
    co_yield Co::WaitOrContinue(banner);
}

Ref<LevelObjectivesBanner> GameScene::MakeBanner() {
    return Engine::instantiate(m_blueprints.levelObjectivesBlueprint, m_hudCanvas->transform());
}

// A tap says that the player has read the banner.
static Task CoUntilRead(std::function<void()> hide) {
    // Taps in the first half second do not count, so a tap left over from the previous screen
    // cannot remove the banner. After that it stays for up to 1.5 seconds more, which makes 0.5 to
    // 2 seconds in all.
    co_yield Co::Wait(0.5f);
    const auto isTouched = [] { return Engine::Input::pointerWentDown(); };
    co_yield Co::WaitUntil(isTouched, 1.5f);
    hide();
}

Running GameScene::TryShowObjectivesBanner() {
    if (m_gameStateManager->IsRunningInputs()) return nullptr;
    if (m_data->levelData->levelFlow && !m_data->levelData->levelFlow->ShowLevelStartObjectivesBanner()) return nullptr;
    m_objectivesBanner = MakeBanner();
    m_objectivesBanner->ShowObjectivesBanner();
    return Kesmar::RunCoroutine(object(), CoUntilRead([self = Ref<GameScene>(this)] { self->HideObjectivesBanner(); }));
}

// Also called when no banner was shown: the lock, the state manager and the listeners need the
// same steps either way.
void GameScene::HideObjectivesBanner() {
    TryHideObjectivesBanner();
    RemoveInputLock(GameStartLock);
    m_gameStateManager->ObjectiveBannerHiding();
    Signals::Fire<Ingame::HideObjectivesBanner>();
}

void GameScene::TryHideObjectivesBanner() {
    if (m_objectivesBanner) m_objectivesBanner->HideObjectivesBanner(nullptr);
}

Running GameScene::ShowLevelCompletedBanner() { return RunGameUICoroutine(object(), CoShowLevelCompletedBanner()); }

Task GameScene::CoShowLevelCompletedBanner() {
    m_objectivesBanner = MakeBanner();
    m_objectivesBanner->SetLevelComplete();
    m_objectivesBanner->ShowObjectivesBanner();
    // The empty function leaves the hiding to the call below, which needs a callback that this
    // wait does not offer.
    const Running reading = Kesmar::RunCoroutine(object(), CoUntilRead([] {}));
    co_yield Co::WaitOrContinue(reading);

    // The callback runs later and writes its coroutine here. Shared ownership keeps the place
    // valid for both sides, and it stays null if the callback never runs.
    const auto coins = std::make_shared<Running>();
    m_objectivesBanner->HideObjectivesBanner(
        [self = Ref<GameScene>(this), coins] { *coins = RunGameUICoroutine(self->object(), self->CoShowTapToSkip()); });
    while (m_objectivesBanner) co_yield nullptr;
    co_yield Co::WaitOrContinue(*coins);
}

Task GameScene::CoShowTapToSkip() {
    co_yield nullptr;
    m_uiManager->SetLevelCompletedTapToSkipVisible(true);
}

Running GameScene::TransitionOut() {
    // Returns null if the scene is already leaving, was skipped or went straight to the results,
    // so that the HUD fades at most once.
    if (std::exchange(m_hasTransitionedOut, true)) return nullptr;
    return Kesmar::RunCoroutine(object(), CoTransitionOut());
}

Task GameScene::CoTransitionOut() {
    // Starts before the HUD fades, so that both run side by side. Only the board is waited for
    // below, not the fade of 0.25 seconds.
    const Running board = Kesmar::RunCoroutine(object(), m_gameStateManager->CoTransitionOutGame());
    m_uiManager->ShowSideHUD(false);
    for (const auto& group : m_hudCanvasGroups) {
        group->isInteractable = false;
        // The group is captured by value, because the loop variable is gone when the tween ends.
        Tween::alpha(group, 0, 0.25f).ease(Ease::OutSine).on(GameTimeManager::DefaultClock()).onEnd([group] {
            group->object()->setActive(false);
        });
    }
    co_yield Co::WaitOrContinue(board);
    m_uiManager->SetLevelCompletedTapToSkipVisible(false);
}

void GameScene::SkipLevelCompletion() {
    // Set first, so that a TransitionOut that follows does not animate a board that is already
    // being cleared.
    m_hasTransitionedOut = true;
    m_hasSkippedLevelComplete = true;
    m_uiManager->SetLevelCompletedTapToSkipVisible(false);
    m_uiManager->ShowSideHUD(false);
    // Stops what still runs on the board before it fades. The board is switched off only when the
    // fade of 0.2 seconds ends, while the HUD goes at once.
    Kesmar::StopAllCoroutines(m_gridView->object());
    Engine::fade(m_gridView->object(), 0, 0.2f).onEnd([board = m_gridView->object()] { board->setActive(false); });
    m_gameActionHandler->Reset();
    for (const auto& group : m_hudCanvasGroups) group->object()->setActive(false);
    Engine::Log::info("SKIP");
}

void GameScene::SetPowerUpHighlightDimmingVisible(bool visible, Ref<Dunmere::Data::PowerUpData> data) {
    m_powerUpHighlightDimming->setActive(visible);
    m_objectivesRoot->setActive(!visible);
    // The HUD moves to the background layer while a power-up is highlighted and returns to its own
    // layer afterwards.
    m_hudCanvas->setSortingLayer(visible ? "GridUIBackground" : "GridUI");
    const auto slidingTag = m_levelBackgroundView ? m_levelBackgroundView->FindTag("isSliding") : nullptr;
    if (const auto image = slidingTag ? slidingTag->get<Engine::RawImage>() : nullptr) {
        // The background is darkened by tinting it and not by the overlay: an alpha of 0.4 in the
        // dimming image gives a grey of 0.4 in all three channels. Without dimming the tint is
        // white.
        const float brightness = visible ? m_dimmingImage->colour().a : 1;
        image->setColour({brightness, brightness, brightness, 1});
    }
    // Without data the tooltip keeps its last power-up, as happens when the selection is cleared.
    if (data) m_powerUpInfoTooltip->SetPowerUp(data);
}

void GameScene::UnselectPowerUp() {
    // The signal comes for clicks outside the grid, so it is ignored when nothing is highlighted.
    // A tutorial for a power-up keeps its selection.
    if (!m_powerUpHighlightDimming->isActiveSelf() || m_gameStateManager->IsPowerUpTutorialActive()) return;
    Signals::Fire<Ingame::PowerUpSelected>(PowerUpType::None);
    SetPowerUpHighlightDimmingVisible(false, nullptr);
}

void GameScene::ReloadScene() {
    // Hands over the same data, so the same level and flow start again.
    if (BuildInfo::HasCheats("ReloadScene")) SceneManager::LoadScene<GameScene>(m_data);
}

void GameScene::OpenCheats() {
    if (BuildInfo::HasCheats("OpenCheats")) Kesmar::UI::PopupHost::GetOrShow<LevelCheatsPopup>();
}

void GameScene::CheatWin() { m_gameStateManager->CheatWin(); }

} // namespace Dunmere
