/*
 * Plays the story's actions in the world scene and records what the player has watched. A flow
 * starts in `CoPlayCutsceneFlow`, and `HandleCutsceneWatched` takes over when its action has been
 * seen. It saves the action and draws up a bill of cost and leads. If the next flow belongs to the
 * same cutscene, `CoProgressionFlow` carries on in place and `Settle` pays the bill; otherwise the
 * operation is applied at once and the scene loads anew. `m_itemsShown` gathers the journal items
 * shown on the way, until `TakeLeads` empties it.
 */
#include "client/data/player.h"
#include "client/framework/signals/cutscene_events.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/game_flow.h"
#include "client/level/flows/sequential_level_flow.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/cutscene_player.h"
#include "client/story/journal/end_of_story_popups.h"
#include "client/story/journal/journal_button.h"
#include "client/story/journal/journal_item_popup.h"
#include "client/world/action_hotspot_hud.h"
#include "client/world/hud/meta_hud.h"
#include "client/world/world_scene.h"
#include "core/meta/config/progression_rewards.h"
#include "core/meta/managers/meta_game_inventory.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/operations/story_operations.h"
#include "engine/device/preferences.h"

#include <algorithm>
#include <utility>

namespace Dunmere {

using Core::GameShared::CutsceneWatchedOperation;
using Highfold::CutsceneActionType;
using Highfold::CutsceneController;
using Kesmar::UI::PopupHost;

// Playing an action

static bool IsInSceneOf(WorldScene::Action action, const WorldScene::CutsceneFlow& flow) {
    // A null flow is in no scene, so callers may pass the active flow unchecked. The action must
    // not be null.
    return flow && flow->ActionData()->CutsceneName() == action->CutsceneName();
}

bool WorldScene::AutoPlayCurrentFlow() const {
    const CutsceneFlow flow = m_gameFlow->ActiveCutsceneFlow();
    // All four must hold: there is an active flow, it is marked to play by itself, it is still
    // unwatched, and its alternatives have been watched.
    return flow && flow->AutoPlay() && !flow->Watched() && flow->WatchedAlternatives();
}

void WorldScene::PlayCurrentFlow() { Engine::start(this, CoPlayCutsceneFlow(m_gameFlow->ActiveCutsceneFlow())); }

void WorldScene::PlayCutscene(CutsceneFlow flow) {
    const auto world = Instance();
    if (!world) return;
    // Only a flow whose cutscene is the one now active can play in place. For another one the flow
    // is dropped and the world scene loads anew.
    if (IsInSceneOf(flow->ActionData(), world->m_gameFlow->ActiveCutsceneFlow())) {
        Engine::start(world, world->CoPlayCutsceneFlow(std::move(flow)));
    } else {
        SceneManager::LoadScene<WorldScene>();
    }
}

bool WorldScene::IsInStoryAction() const {
    const auto controller = CutsceneController::Instance();
    if (!controller) return false;
    // Free hotspots count as story too, not only a running action. Without a controller the answer
    // is false, whatever the flag says.
    return m_isPlayingAction || (controller->HotspotHud() && controller->HotspotHud()->isActive());
}

Engine::Routine WorldScene::CoPlayCutsceneFlow(CutsceneFlow flow) {
    // Set before the yield, so that `IsInStoryAction` can already tell during the frame that this
    // routine waits.
    m_isPlayingAction = true;
    co_yield Engine::NextFrame();
    const auto controller = CutsceneController::Instance();
    if (!controller) co_return;
    OpenCutscenePlayer();
    flow->StartCutscene(controller, m_cutscenePlayer);
}

void WorldScene::OpenCutscenePlayer() {
    HideMetaHud();
    m_cutscenePlayer->SetHudVisible(true);
}

void WorldScene::CloseCutscenePlayer() { m_cutscenePlayer->SetHudVisible(false); }

void WorldScene::ShowHotspots() {
    if (const auto controller = CutsceneController::Instance()) controller->ShowHotspotsForActiveFlow();
}

static void AddLead(GenericList<std::int32_t>& ids, std::int32_t id) {
    // Keeps the list free of duplicates, so an item may be reported from several places.
    if (!ids.Contains(id)) ids.Add(id);
}

// The journal has the item at once. The server hears of it with the operation of the action.
void WorldScene::ShowJournalItemFromCutscene(Ref<Highfold::JournalItemData> item) {
    const auto popup = Highfold::JournalItemPopup::Show(item, true);
    // Runs when the popup closes, by which time the scene may be gone; hence the test of `self`.
    // The player's collection gets the item in either case. The signal comes last, so its
    // listeners find both lists up to date.
    popup->onClose.push_back([self = Ref<WorldScene>(this), id = item->Id()] {
        AddLead(Player::Instance()->GetMetaGame()->State().CollectedItems, id);
        if (self) AddLead(self->m_itemsShown, id);
        Signals::Fire<GameEvents::Cutscene::JournalItemShown>();
    });
}

void WorldScene::HuandleCutsceneInterrupted() {
    // An interrupted action is neither saved as completed nor billed here. The player goes
    // straight on to the next level.
    CloseCutscenePlayer();
    m_gameFlow->GetLevelFlow<Highfold::SequentialLevelFlow>()->StartNextLevel(
        {}, Analytics::LevelEntryScreen::MapLocation, nullptr, nullptr, nullptr, false);
}

// Recording it

// The way to the next chapter is paid on arrival, with that chapter's first action.
static ConsumableBalance CostOfWatching(WorldScene::Action action) {
    // Suppose a chapter ends with a `Go` action of 3 stars. Watching that action costs 0, and the
    // first action of the next chapter costs 3 in place of its own amount. The walk back stops at
    // the nearest `Go`; where there is none, as in the first chapter of a story, the action's own
    // cost stands.
    ConsumableBalance cost = action->Cost();
    if (action->ActionType() == CutsceneActionType::Go) return {cost.type, 0};
    if (!action->Chapter || action->Chapter->FirstAction()->Id() != action->Id()) return cost;
    for (auto earlier = action->PreviousAction; earlier; earlier = earlier->PreviousAction) {
        if (earlier->ActionType() == CutsceneActionType::Go) return {cost.type, earlier->Cost().amount};
    }
    return cost;
}

// After the last level no more stars come, and a game that has lost some on its way would never end.
void WorldScene::GiveMissingStars() {
    const auto player = Player::Instance();
    MetaGame& metaGame = *player->GetMetaGame();
    if (metaGame.GameState() != GameState::EndGame) return;
    // Starts below zero by what the player owns, then adds what is still to be paid. With 2 stars
    // in hand and open actions of 3 and 1, the sum is -2 + 3 + 1 = 2, and 2 are given. A balance
    // that covers the rest gives zero or less, and nothing happens.
    std::int64_t missing = -metaGame.GetConsumables(ConsumableType::Stars);
    for (const Action& action : player->StoryManager().AllActions()) {
        // Priced as `HandleCutsceneWatched` will price it, so that the way to a chapter is not
        // counted both at its `Go` and on arrival.
        if (!player->StoryManager().IsActionCompleted(action)) missing += CostOfWatching(action).amount;
    }
    if (missing > 0)
        metaGame.GainConsumables(ConsumableType::Stars, missing, Core::GameShared::ConsumableGainType::Free);
}

GenericList<std::int32_t> WorldScene::TakeLeads(Action watched) {
    const auto player = Player::Instance();
    // Emptied as it is read, so each shown item is reported with one action only. These ids skip
    // the test below: closing their popup has already put them into `CollectedItems`, and the test
    // would drop them.
    GenericList<std::int32_t> leads = std::exchange(m_itemsShown, {});
    const auto add = [&](Ref<Highfold::JournalItemData> item) {
        if (item && !player->GetMetaGame()->State().CollectedItems.Contains(item->Id())) AddLead(leads, item->Id());
    };
    add(watched->Lead());
    // Relies on the watched action being saved as completed before this call. Otherwise the last
    // action of a chapter would not bring the chapter's notebook entry.
    if (watched->Chapter && player->StoryManager().IsChapterProgressCompleted(watched->Chapter)) {
        add(watched->Chapter->NotebookEntry());
    }
    return leads;
}

void WorldScene::HandleCutsceneWatched(Action watched, bool) {
    CloseCutscenePlayer();
    const auto player = Player::Instance();
    MetaGame& metaGame = *player->GetMetaGame();
    // Must come before `TakeLeads` and `UpdateCutsceneFlows`, which both depend on what is
    // completed.
    player->StoryManager().SaveCompletedAction(watched);

    Bill bill{watched, CostOfWatching(watched), TakeLeads(watched)};
    // Leaves before any operation is applied, and the scene is built afresh.
    if (!metaGame.CanPay(bill.cost)) {
        Engine::Log::error("Not enough currency: " + bill.cost.ToString());
        SceneManager::LoadScene<WorldScene>();
        return;
    }

    // Only after this does the active flow stand for what follows the watched action.
    m_gameFlow->UpdateCutsceneFlows();
    if (const CutsceneFlow next = m_gameFlow->ActiveCutsceneFlow(); IsInSceneOf(watched, next)) {
        next->InitWorldCutscene(*m_gameFlow, CutsceneController::Instance());
        // Quitting stays blocked while the progress is shown, because the bill is still open.
        // `Settle` lifts the block.
        Highfold::MetaHUD::SetBlockQuit(true);
        Engine::start(this, CoProgressionFlow(std::move(bill)));
    } else {
        // The next flow is in another cutscene or there is none, so no progress is shown and no
        // rewards are passed. The save precedes the load.
        metaGame.OperationManager().Apply<CutsceneWatchedOperation>(watched->Id(), bill.leads, std::nullopt);
        player->Save();
        SceneManager::LoadScene<WorldScene>();
    }
}

// The bill is taken by value, as the routine outlives the call that started it. The callback keeps
// a copy of its own for the same reason.
Engine::Routine WorldScene::CoProgressionFlow(Bill bill) {
    const CutsceneWatchedInfo settle = [bill](int collectible, int entry) { Settle(bill, collectible, entry); };
    // With no progress points to show and a next flow that plays by itself, the journal is left
    // out, and -1 stands for both indexes. In the other case the journal button receives the
    // callback and supplies them.
    if (bill.action->ProgressPoints() == 0 && AutoPlayCurrentFlow()) {
        OpenCutscenePlayer(); // nothing comes between the two
        settle(-1, -1);
    } else {
        const auto journal = m_metaHud->JournalButton();
        journal->object()->setActive(true);
        const Engine::Routine sequence = journal->ShowProgressionFlow(bill.action, this, settle);
        co_yield sequence;
    }

    m_metaHud->Stars()->UnlockValue(); // it has counted down as the stars flew to the action
    if (AutoPlayCurrentFlow()) {
        PlayCurrentFlow();
    } else {
        HandOverToPlayer();
    }
}

void WorldScene::Settle(const Bill& bill, int collectibleIndex, int entryIndex) {
    using Core::GameShared::RewardConfig;
    // Uses nothing of the scene, so the callback needs only the bill. Everything down to the save
    // runs without a yield: the payment, then the watched action with its rewards, then the place
    // in the chapter.
    Highfold::MetaHUD::SetBlockQuit(false);
    const auto player = Player::Instance();
    MetaGame& metaGame = *player->GetMetaGame();
    metaGame.Inventory().Pay(bill.cost);

    const CutsceneWatchedOperation::RewardInfo rewards{
        .collectible = collectibleIndex,
        .entry = entryIndex,
        .collectibleRewardIndex = Engine::Preferences::number(RewardConfig::RewardLeadIndexKey),
        .entryRewardIndex = Engine::Preferences::number(RewardConfig::RewardEntryIndexKey)};
    metaGame.OperationManager().Apply<CutsceneWatchedOperation>(bill.action->Id(), bill.leads, rewards);

    const auto chapter = bill.action->Chapter;
    const auto actions = chapter->Actions();
    // The place counts from zero, so the third action of a chapter is reported as 2. The list is
    // held in a local, so that both iterators belong to the same one.
    const auto place = std::ranges::find_if(actions, [&](Action action) { return action->Id() == bill.action->Id(); });
    metaGame.OperationManager().Apply<Core::GameShared::StoryProgressOperation>(
        chapter->EpisodeNumber(), chapter->ChapterNumber(), std::int32_t(place - actions.begin()));
    player->Save();
}

// Its end

void WorldScene::CheckEndOfContent() {
    const auto player = Player::Instance();
    const int shownEnd = player->LocalData().endOfStoryContentShownActionId;
    // Zero or less means that no end of the story is on record. With 40 on record, the popup
    // appears once the story ends at an action other than 40.
    if (shownEnd <= 0) return;
    const auto end = player->StoryManager().EndOfStoryAction();
    if (end && end->Id() != shownEnd) PopupHost::Show<EndOfStoryContentNewContentPopup>();
}

void WorldScene::RestartAsNewPlayer() {
    m_metaHud->SetEndOfContent(false);
    const auto player = Player::Instance();
    auto& state = player->GetMetaGame()->State();
    // Only the watched cutscenes are reset; collected items and stars stay as they are. The first
    // action goes back in at once, so it counts as watched.
    state.WatchedCutscenes.Clear();
    if (const auto actions = player->StoryManager().AllActions(); !actions.empty()) {
        state.WatchedCutscenes.Add(actions.front()->Id());
    }
    player->Save();
    // The story manager holds its own view of what is completed, so it has to follow the changed
    // state before the scene loads.
    player->StoryManager().RefreshCompletedActions(state);
    SceneManager::LoadScene<WorldScene>();
}

} // namespace Dunmere
