/*
 * Plays the recorded actions on the board in step with the rules engine. RunActions closes the
 * recording of a phase, lets the queued actions prepare and starts CoRun unless it runs already.
 * CoRun empties the queue and then steps the engine, which may record the next phase and call
 * RunActions again. Abandon breaks this loop off from outside. OnAwake has to come before the
 * first report, as it fetches the grid view that the rest works on.
 */
#include "client/playback/game_action_handler.h"

#include "client/framework/signals/ingame_events.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level/level_state_manager.h"

namespace Dunmere {

namespace Ingame = GameEvents::Ingame;

void GameActionHandler::OnAwake() {
    m_gridView = GameScene::Instance()->GridView();
    Signals::Register<Ingame::GamelogicInitialized, &GameActionHandler::Init>(this);
}

void GameActionHandler::Init(Ref<GameStateManager>) {
    m_hasLevelStarted = false;
    m_isFirstGridChange = true;
}

// Roots first, and then each with all that is below it.
static void AddBelow(const IGameAction& action, std::vector<IGameAction*>& list) {
    // Direct children go in before grandchildren, so a parent is prepared before what lies below
    // it: a root with children b and c, and d below b, gives root, b, c, d.
    list.insert(list.end(), action.Children().begin(), action.Children().end());
    for (const IGameAction* child : action.Children()) AddBelow(*child, list);
}

void GameActionHandler::RunActions() {
    // The root has no EndAction of its own and is closed here. What is still on the stack after
    // that was opened and not ended.
    if (!m_actionStack.empty()) m_actionStack.pop_back();
    if (!m_actionStack.empty()) Engine::Log::error("Action stack not empty when running actions");

    m_preProcessActions.assign(m_actionQueue.begin(), m_actionQueue.end());
    for (const IGameAction* root : m_actionQueue) AddBelow(*root, m_preProcessActions);
    for (IGameAction* action : m_preProcessActions) action->PreProcess();
    m_preProcessActions.clear();

    // A playback that runs already takes what is new along, and then has the engine stepped once.
    if (!std::exchange(m_isBusy, true)) m_playback = RunGameGridCoroutine(object(), CoRun());
    Signals::Fire<Ingame::RunActionsStarted>();
}

Task GameActionHandler::CoRun() {
    co_yield nullptr;
    co_yield nullptr;
    // On a board that fades away nothing may begin: it would stop half-way, and the level would never end.
    const Ref<GameScene> scene = GameScene::Instance();
    while (!m_actionQueue.IsEmpty() && m_gridView->object()->isActive() && !scene->HasSkippedLevelComplete()) {
        co_yield Co::WaitOrContinue(RunGameGridCoroutine(m_gridView->object(), m_actionQueue.CoRun()));
    }
    // Cleared before Step below: Step may lead to RunActions, which starts a playback only if none
    // is marked as running.
    m_isBusy = false;

    const auto levelData = Engine::as<LevelStateManager>(scene->GameStateManager())->SessionData();
    const bool isReplay = levelData && levelData->inputLogToRun;
    // Possible only at the end of the first playback. This way neither lifts the input lock nor
    // steps the engine.
    if (!m_hasLevelStarted && !isReplay && scene->SceneData().cheatCompleteResults) {
        Signals::Fire<Ingame::CheatLevelCompleted>(); // the scene ends with that
        co_return;
    }
    m_hasLevelStarted = true;
    scene->GameStateManager()->SetInputEnabled(true, GameStateManager::RUN_COMMAND_INPUT_LOCK);
    scene->GameStateManager()->Step(); // which may begin the next playback
}

Task GameActionHandler::CoWaitView(std::function<bool()> found) {
    // FindView has already looked in this frame.
    co_yield nullptr;
    for (int frame = 0; frame < 12; ++frame) {
        if (found()) co_return;
        co_yield nullptr;
    }
    co_yield Co::WaitUntil(found, 0.5f);
}

void GameActionHandler::SteppingEnded() { Signals::Fire<Ingame::RunActionsEnded>(); }

void GameActionHandler::WaitBeforeDisposal(Running task) {
    if (task) m_coroutinesToWaitBeforeDisposal.push_back(std::move(task));
}

void GameActionHandler::Reset() {
    m_leasedActions.clear();
    m_upcomingBoosterHits = 0;
    m_upcomingCascadeSteps = 0;
    m_upcomingPowerUpActivations = 0;
}

void GameActionHandler::Abandon() {
    if (m_playback) m_playback->Stop();
    // The queue's playback and the searches for views are started on the board's object and not on
    // this one, so they are stopped there.
    Kesmar::StopAllCoroutines(m_gridView->object());
    m_actionQueue.Clear();
    m_actionStack.clear();
    m_tileDamagedActions.Clear();
    m_layerDamagedActions.Clear();
    m_coroutinesToWaitBeforeDisposal.clear();
    // A stopped CoRun does not get to clear this, and RunActions would then start no playback.
    m_isBusy = false;
    Reset();
}

void GameActionHandler::LogLeasedActions() const {
    // The upcoming counts rise even while recording is blocked, so a rest means nothing then.
    if (m_blockActions) return;
    const auto logUnlessNone = [](const char* text, int count) {
        if (count != 0) Engine::Log::error(text + std::to_string(count));
    };
    logUnlessNone("Leased actions remaining: ", int(m_leasedActions.size()));
    logUnlessNone("Upcoming booster hits remaining: ", m_upcomingBoosterHits);
    logUnlessNone("Upcoming cascade steps remaining: ", m_upcomingCascadeSteps);
    logUnlessNone("Upcoming power-up activations remaining: ", m_upcomingPowerUpActivations);
}

static void Print(const IGameAction& action, int depth, std::string& text) {
    text += '\n' + std::string(std::size_t(depth * 2), ' ') + "- " + std::string(action.Name());
    if (action.Id()) text += " (id: " + std::to_string(*action.Id()) + ")";
    if (!action.Children().empty()) {
        text += action.ChildOrder() == GameActionChildOrder::Sequential ? " [Sequential]" : " [Concurrent]";
    }
    for (const IGameAction* child : action.Children()) Print(*child, depth + 1, text);
}

void GameActionHandler::PrintActions() const {
    std::string text = "Running actions:";
    // A root leaves the queue before it plays, so the one playing now is not in the list.
    for (const IGameAction* root : m_actionQueue) Print(*root, 0, text);
    Engine::Log::info(text);
}

} // namespace Dunmere
