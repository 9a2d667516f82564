/*
 * Fills the popup before a level and takes the player with the chosen boosters into it. Each setup
 * stores a flow and lets Init build the view from it, while CoAppear waits a frame and then needs
 * that flow to find the tutorial. A press on play goes through PlayLevel, which checks the entry
 * fee, to EnterLevel, with a cheer before it on a retry. m_reason tells a retry from a first
 * entry, and PlayPress tells OnDisappeared whether the bars of the world should return.
 */
#include "client/level_ui/popups/level_start_popup.h"

#include "client/data/cache/file_cache.h"
#include "client/data/offline_meta_game_state.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/sequential_level_flow.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/level_ui/inventory/formatting.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/level_ui/popups/level_stakes.h"
#include "client/scenes/scene_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/journal/level_background_creator.h"
#include "client/world/hud/main_hud.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/world_scene.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/managers/meta_game_cheats.h"

#include <algorithm>

namespace Dunmere {

// The three ways to it

void LevelStartPopup::SetupLevelStart(Ref<ISceneView> sceneView, Ref<Highfold::IMainHUD> mainHud, LevelFlow levelFlow) {
    // The character is for retries alone; here and in SetupNext she is switched off.
    m_expression->object()->setActive(false);
    m_mainHud = mainHud;
    m_levelFlow = std::move(levelFlow);
    // The bars go away here and come back in OnDisappeared, unless the player has entered the
    // level.
    if (m_mainHud) m_mainHud->SetHud(false, false);
    // Init reads the flow without checking it, so it must be stored first. Without one the popup
    // stays unfilled and PlayLevel does nothing.
    if (m_levelFlow) Init(sceneView);
}

void LevelStartPopup::SetupRetry(Ref<ISceneView> sceneView, LevelFlow levelFlow, LevelEndReason reason, Action onQuit) {
    m_reason = reason;
    m_levelFlow = std::move(levelFlow);
    SetQuitAction(std::move(onQuit));
    if (m_levelFlow) {
        m_btnTxt->setText(m_retryKey);
        Init(sceneView);
    }
    m_expression->SetCharacterExpression("Idle 5 b", false, WillLoseLife());
}

// Not the level behind the one that was won: another device may have gone further meanwhile.
void LevelStartPopup::SetupNext(Ref<ISceneView> sceneView, LevelEndReason reason, Action onQuit) {
    m_expression->object()->setActive(false);
    m_reason = reason;
    m_levelFlow = std::make_shared<Highfold::RadadedorLevelFlow>(Player::Instance());
    Init(sceneView);
    SetQuitAction(std::move(onQuit));
}

void LevelStartPopup::SetQuitAction(Action onQuit) {
    // This removes every handler the button had, so the new one has to call Close itself. It also
    // keeps a second setup from stacking two quit actions.
    CloseButton()->click.removeAll();
    CloseButton()->click.add([self = Ref<LevelStartPopup>(this), onQuit = std::move(onQuit)] {
        // While she cheers, the play press is already on its way to PlayLevel, so closing has to
        // wait until the routine is over.
        if (self->IsDisappearing() || self->m_cheering.isRunning()) return;
        self->Close();
        if (onQuit) onQuit();
    });
}

bool LevelStartPopup::WillLoseLife() const { return LevelStakes::WillLoseLife(*this); }

// What it shows

void LevelStartPopup::Init(Ref<ISceneView> sceneView) {
    // A second Init keeps the views that are there, and with them what the player has selected.
    if (m_preGameBoosterViews.empty()) CreatePreGameBoosters(sceneView);
    ShowObjectives();
    const auto badgeInfo = m_controller->GetStartPopupBadgeInfo(m_controller->Model().CurrentPlayerLevel());
    m_badge->ShowBadge(badgeInfo);
    // The controller learns of the badge only when there is something to show; Close takes it away
    // again.
    if (badgeInfo) m_controller->SetBadgePopup(m_badge);
    ShowDifficulty(badgeInfo.has_value());
}

void LevelStartPopup::CreatePreGameBoosters(Ref<ISceneView> sceneView) {
    const auto endReason = GetContentValue("levelEndReason", LevelEndReason::None);
    const bool selectsFree = endReason == LevelEndReason::Failed || endReason == LevelEndReason::Exited;
    for (const PreGameBoosterConfig& config : Player::Instance()->MasterConfig()->staticConfig.preGameBoosters) {
        // Boosters that exist only as rewards are not on offer here.
        if (config.isReward) continue;
        const auto view =
            Engine::instantiate(m_objectLinks.preGameBoosterBlueprint, m_objectLinks.preGameBoosterParent);
        // The flow decides what is free, asked for the booster as one that comes from the level,
        // not from a reward.
        const bool isFree = m_levelFlow->IsFreePreGameBooster({config.id, PreGameBooster::Source::Level});
        view->SetBooster(sceneView, config, isFree);
        if (isFree && selectsFree) view->SetSelected(true);
        m_preGameBoosterViews.push_back(view);
    }
}

void LevelStartPopup::ShowObjectives() {
    const auto list = getInChildren<HudObjectiveList>();
    const auto level = Player::Instance()->State().LoadLevel(m_levelFlow->LevelId());
    // Without a list in the layout, or when the level cannot be loaded, the objectives are simply
    // left out.
    if (list && level) list->SetObjectives(GetObjectiveStatus(*level), false);
}

// Builds the status from the configuration alone, so it needs no running level: each entry has a
// target and a type but no progress.
GenericList<ObjectiveStatus> LevelStartPopup::GetObjectiveStatus(const LevelConfiguration& levelConfig) {
    const StaticConfiguration& staticConfig = Player::Instance()->MasterConfig()->staticConfig;
    GenericList<ObjectiveStatus> status;
    // The loop takes a copy on purpose: AutoCountObjectives gets it to work on, and the
    // configuration of the level must not change with it.
    for (Objective objective : levelConfig.objectives) {
        if (objective.autoCount) {
            Core::GameShared::EndConditionGroup::AutoCountObjectives(objective, levelConfig, staticConfig);
        }
        status.Add(ObjectiveStatus{{.target = objective.target}, objective.type});
    }
    return status;
}

void LevelStartPopup::ShowDifficulty(bool hasEvent) {
    const auto look = m_difficultyContent->GetContentLevelStart();
    m_frameBox->setSprite(look.frameBox);
    m_frameContent->setSprite(look.frameContent);
    m_topHeader->setSprite(look.header);
    m_text->setColour(look.arrowColor);
    m_border->setColour(look.arrowColor);
    m_arrowShape->setColour(look.arrowColor);
    // Difficulty 0 gets no tag, 2 is extreme and any other positive value counts as hard. So 1
    // reads levelRewardsHard and uses m_diffTag[0], while 2 reads levelRewardsExtreme and uses
    // m_diffTag[1].
    if (look.difficulty > 0) ShowDifficultyTag(look.difficulty == 2, hasEvent);
}

void LevelStartPopup::ShowDifficultyTag(bool isExtreme, bool hasEvent) {
    const EconomyConfiguration& economy = Player::Instance()->MasterConfig()->economyConfig;
    const auto& rewards = isExtreme ? economy.levelRewardsExtreme : economy.levelRewardsHard;
    if (!rewards) return;
    const auto coins = std::ranges::find(*rewards, ConsumableType::Coins, &ConsumableBalance::type);
    // The tag is built around its coins: with no coin reward, or one of 0, it stays hidden, and
    // the event tokens with it.
    if (coins == rewards->end() || coins->amount == 0) return;

    // The list needs both entries, hard before extreme; at() throws if one is missing.
    const DifficultyTag& tag = m_diffTag.at(isExtreme ? 1 : 0);
    tag.tag->setActive(true);
    tag.coinAmount->setText(Formatting::SpriteTag("coin") + std::to_string(coins->amount));

    const auto event = m_controller->CurrentSinglePlayerEvent();
    // Tokens are added only if the badge is shown too and the event gives them for tagged levels.
    if (!hasEvent || !event || !event->LevelTag()) return;
    tag.token->object()->setActive(true);
    // An event that gives 5 for an extreme level shows its token icon followed by "+5".
    tag.token->setText(Formatting::SpriteTag(m_controller->GetSkinForEvent(*event)->TokenId(), "tmp_event") + "+" +
                       std::to_string(isExtreme ? event->ExtremeLevel() : event->HardLevel()));
}

// Coming and going

// Its buttons take no presses until the tutorial of the level, if it has one, is over.
Task LevelStartPopup::CoAppear() {
    co_yield nullptr; // whoever has shown it sets it up meanwhile
    // The popup may have been destroyed during the frame that was waited.
    if (!exists()) co_return;
    // With no flow there is no level to look up a tutorial for, so it counts as appeared at once.
    if (!m_levelFlow) {
        OnAppeared();
        co_return;
    }
    const std::string path = FileCache::GetLevelPath(m_levelFlow->LevelId()).value_or("");
    // The tutorial runs in a coroutine of its own, so CoAppear ends before it. OnAppeared follows
    // only from the callback.
    Kesmar::RunCoroutine(object(), CoShowTutorial(path, [this] { OnAppeared(); }));
}

// Starts the tutorial and looks once a frame whether it still runs. If none has started, the
// callback runs without any wait.
Task LevelStartPopup::CoShowTutorial(std::string levelName, Action callback) {
    FTUE::LevelStart(levelName);
    while (FTUE::IsRunning()) co_yield nullptr;
    callback();
}

void LevelStartPopup::Close() {
    m_controller->RemoveBadge(m_badge);
    Popup::Close();
}

void LevelStartPopup::OnDisappeared() {
    // m_mainHud is set only by SetupLevelStart, so after a retry or a win the bars are not touched
    // here.
    if (!PlayPress && m_mainHud) m_mainHud->SetHud(true, false);
    Popup::OnDisappeared();
}

// Into the level

void LevelStartPopup::PlayButtonPressed() {
    if (IsAppearing() || IsCovered() || m_cheering.isRunning()) return; // it may lie below the offer of energy
    // She cheers once. If the fee could not be paid after that, the next press goes straight to
    // PlayLevel.
    if (IsRetry() && CharacterExpression::ShowExpression() && !m_hasCharacterLeft) {
        m_cheering = Engine::start(this, CheerAndPlay());
    } else {
        PlayLevel();
    }
}

// Plays the farewell and goes on after 1.25 seconds, or later if something covers the popup. While
// it runs, m_cheering holds off both the play and the close button.
Engine::Routine LevelStartPopup::CheerAndPlay() {
    m_expression->SetCharacterHappySequence(false, WillLoseLife());
    co_yield Engine::Seconds(0.75f);
    m_expression->HideCharacter();
    m_hasCharacterLeft = true;
    co_yield Engine::Seconds(0.5f);
    while (IsCovered()) co_yield Engine::NextFrame(); // the shop opens by itself when a purchase comes late
    PlayLevel();
}

// Nothing is paid here: the flow takes the fee with the first move.
void LevelStartPopup::PlayLevel() {
    // This can be called without the button, so it makes its own checks.
    if (!m_levelFlow || IsDisappearing()) return;
    const auto enter = [self = Ref<LevelStartPopup>(this)](const InventorySystem::LogDelegate&) {
        // The answer may come after a visit to the shop, when the popup may be gone or closing;
        // the level must not start then.
        if (self && !self->IsDisappearing()) self->EnterLevel();
    };
    // No action for a refusal is passed, so in that case the popup just stays open for another
    // try.
    InventorySystem::Instance()->TryPurchase(m_levelFlow->EntryFee(), Analytics::CurrencyUseTarget::Level, 1,
                                             Analytics::ShopOpenSource::Location, m_levelFlow->LocationId(), enter);
}

// The flow throws when the level cannot be loaded. Then the popup stays as it was.
void LevelStartPopup::EnterLevel() {
    using EntryScreen = Analytics::LevelEntryScreen;
    if (IsRetry()) {
        // A retry starts from the data of the game scene that is still there and changes only the
        // entry screen, which tells a level that was left from one that was lost.
        const auto data = std::make_shared<GameScene::Data>(GameScene::Instance()->SceneData());
        data->levelData->entryScreen =
            m_reason == LevelEndReason::Exited ? EntryScreen::LevelExitRetry : EntryScreen::LevelFailedRetry;
        m_levelFlow->ReloadCurrentLevel(SelectedBoosters(), data);
    } else {
        m_levelFlow->StartNextLevel(SelectedBoosters(), EntryScreen::MapLocation, nullptr, nullptr, nullptr, false);
        // Only now is it certain that the scene goes, whose people and hotspots the pictures hide for good.
        const auto cutscene = Highfold::CutsceneController::Instance();
        // Either the controller or its creator may be missing; the level then starts without new
        // pictures.
        if (const auto creator = cutscene ? cutscene->LevelBackgroundCreator() : nullptr) {
            creator->CreateBackgrounds();
        }
    }
    Analytics::LogLevelFTUEStep(Analytics::FTUEStep::StartLevelClicked, *m_levelFlow);
    // Set only after the flow has returned, since it may throw, and before Close, so that
    // OnDisappeared finds it and leaves the bars hidden.
    PlayPress = true;
    Close();
}

GenericList<PreGameBooster> LevelStartPopup::SelectedBoosters() const {
    using Source = PreGameBooster::Source;
    GenericList<PreGameBooster> boosters;
    for (const auto& view : m_preGameBoosterViews) {
        // A temporary booster is handed over as a reward, any other as one of the level, so the
        // flow can tell the two apart.
        if (view->IsSelected()) boosters.Add({view->Id(), view->IsTemporary() ? Source::Reward : Source::Level});
    }
    return boosters;
}

// Completes the level without playing it and loads the world with the results, as after a win. The
// player is saved before the scene changes.
void LevelStartPopup::CheatComplete() {
    if (!BuildInfo::HasCheats("CheatComplete") || !m_levelFlow) return;
    Close();
    const auto data = std::make_shared<WorldScene::Data>();
    data->levelResults = Player::Instance()->GetMetaGame()->Cheats().CompleteLevel(*m_levelFlow);
    data->levelType = LevelType::Normal;
    data->levelEndReason = LevelEndReason::Completed;
    data->levelFlow = m_levelFlow;
    Player::Instance()->Save();
    SceneManager::LoadScene<WorldScene>(data);
}

} // namespace Dunmere
