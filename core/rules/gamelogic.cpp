/*
 * Runs one play of a level. Create builds and loads the engine; after that the caller queues
 * commands with RunCommand and calls Step until it returns true, when the board rests and waits
 * for input. A step runs the queued commands, lets the grid control advance the board and, once
 * that has settled, checks whether the level is over. What the parts fire on the event bus comes
 * back through OnEvent, which counts it for the end conditions and so decides that check. Many of
 * the queries simply forward to the part that knows the answer.
 */
#include "core/rules/gamelogic.h"

#include "core/board/config/consumable_type.h"
#include "core/board/config/core_configuration.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/session_configuration.h"
#include "core/board/control/debug_logger.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/level_heap.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/mechanics/power_ups/power_up_control.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/rules/dummy_handlers.h"
#include "core/rules/goals/economy.h"
#include "core/rules/goals/end_condition.h"
#include "core/rules/goals/game_stats.h"
#include "core/rules/goals/score_control.h"

namespace Core::GameShared {

namespace {

// Working steps allowed after a batch of commands. The counter is tested with > before it is
// raised, so 1001 steps pass and the 1002nd throws.
constexpr int32_t MaxStepsWithoutInput = 1000;

// Load registers and Dispose unregisters by this one list, so the two cannot drift apart. An event
// added here also needs a case in Count, or it is ignored.
constexpr GameEventType ObservedEvents[] = {GameEventType::ScoreUpdate,   GameEventType::TileDamaged,
                                            GameEventType::TileCollected, GameEventType::LayerCollected,
                                            GameEventType::LayerCreated,  GameEventType::ObjectiveUpdated};

// They hold no state, so all engines can share them.
const CoreConfiguration DefaultCoreConfiguration;
DummyGridActionHandler NoGridActionHandler;
DummyConsumableActionHandler NoConsumableActionHandler;
DummyMetaGameInventory NoInventory;

// Translates a bus event into the matching call on a group of conditions. It serves both the
// level's own conditions and the reveal conditions of hidden areas, so both count alike. Get
// throws when the event carries another type than the case names, so the two must change together.
void Count(EndConditionGroup& conditions, const GameEventManager::Event& event) {
    switch (event.Type) {
    case GameEventType::ScoreUpdate:
        // The increment is passed on, not the total: when 50 points bring the score from 250 to
        // 300, the conditions are told 50.
        return conditions.ScoreAdded(event.Get<const ScoreUpdateEventArgs*>()->scoreAdded);
    case GameEventType::TileDamaged:
        return conditions.TileDamaged(event.Get<TileInstance*>());
    case GameEventType::TileCollected:
        return conditions.TileCollected(event.Get<TileInstance*>());
    case GameEventType::LayerCollected:
        return conditions.LayerCollected(event.Get<LayerInstance*>());
    case GameEventType::LayerCreated:
        return conditions.LayerCreated(event.Get<LayerInstance*>());
    default:
        return;
    }
}

// A missing cell, an empty cell and a tile without a booster all give null, so callers need one
// test.
BoosterComponent* BoosterIn(const Cell* cell) {
    return cell && cell->Tile() ? cell->Tile()->GetComponent<BoosterComponent>() : nullptr;
}

} // namespace

// Making an engine takes two phases because the parts take a reference to it and call back while
// they are made. If Load throws, the unique_ptr destroys the engine and the caller gets the
// exception.
std::unique_ptr<Gamelogic>
Gamelogic::Create(const GameShared::StaticConfiguration& staticConfig, const EconomyConfiguration& economyConfig,
                  const LuckConfiguration& luckConfig, const GameShared::CoreConfiguration* coreConfig,
                  const GameShared::SessionConfiguration& sessionConfig,
                  const GameShared::LevelConfiguration& levelConfig, IGridActionHandler* gridActionHandler,
                  IConsumableActionHandler* consumableActionHandler, IMetaGameInventory* inventory,
                  IHardIAPFinder* hardIapFinder) {
    std::unique_ptr<Gamelogic> gamelogic(new Gamelogic(staticConfig, coreConfig, sessionConfig, levelConfig,
                                                       gridActionHandler, consumableActionHandler));
    // Load takes the inventory by reference, so null is replaced here. The hardIapFinder is handed
    // on as it is, null included.
    gamelogic->Load(economyConfig, luckConfig, inventory ? *inventory : NoInventory, hardIapFinder);
    return gamelogic;
}

// The static and session configurations, a given core configuration and the handlers are kept as
// plain pointers and must outlive the engine. The level configuration is copied instead, because
// Load upgrades it and the caller's must stay as it was.
Gamelogic::Gamelogic(const GameShared::StaticConfiguration& staticConfig,
                     const GameShared::CoreConfiguration* coreConfig,
                     const GameShared::SessionConfiguration& sessionConfig,
                     const GameShared::LevelConfiguration& levelConfig, IGridActionHandler* gridActionHandler,
                     IConsumableActionHandler* consumableActionHandler)
    : m_heap(std::make_unique<LevelHeap>()), m_random(sessionConfig.randomSeed),
      m_gridActionHandler(gridActionHandler ? gridActionHandler : &NoGridActionHandler), m_staticConfig(&staticConfig),
      m_coreConfig(coreConfig ? coreConfig : &DefaultCoreConfiguration), m_sessionConfig(&sessionConfig),
      m_levelConfig(std::make_unique<GameShared::LevelConfiguration>(levelConfig)),
      m_consumableActionHandler(consumableActionHandler ? consumableActionHandler : &NoConsumableActionHandler) {}

// The parts call back while they are made, and the order in which they join the event bus is part of the game.
void Gamelogic::Load(const EconomyConfiguration& economyConfig, const LuckConfiguration& luckConfig,
                     IMetaGameInventory& inventory, IHardIAPFinder* hardIapFinder) {
    // Upgraded before it is checked, so CheckStructure judges the form that the rest of the engine
    // will read.
    m_levelConfig->Upgrade();
    if (const auto problem = m_levelConfig->CheckStructure()) throw Exception(*problem);

    m_debugLogger = std::make_unique<GameShared::DebugLogger>(*this);
    m_eventManager = std::make_unique<GameShared::GameEventManager>();
    m_gameStats = std::make_unique<GameShared::GameStats>(*this);
    m_economy = std::make_unique<GameShared::Economy>(*this, inventory, economyConfig, hardIapFinder);
    m_scoreControl = std::make_unique<GameShared::ScoreControl>(*this);
    m_powerUpControl = std::make_unique<PowerUpControl>(*this);
    m_economy->Init();
    m_economy->RefillMoves();

    const GenericList<SubGrid>& subGrids = m_levelConfig->subGrids;
    // Several sub-grids are not enough; the last must also have a number above 1. Numbers 1 and 2
    // make a multi-grid, while two sub-grids both numbered 1 do not. The count is tested first,
    // which keeps an empty list from being indexed at -1.
    m_isMultiGrid = subGrids.Count() > 1 && subGrids[subGrids.Count() - 1].number > 1;
    m_gridControl = std::make_unique<GameShared::GridControl>(*this);
    m_gridControl->LoadLevel(*m_levelConfig, luckConfig);

    // Must come before this object joins the bus, since OnEvent uses the end conditions and the
    // grid control without testing them. Events fired while the grid was loading have therefore
    // not passed through OnEvent.
    AddEndConditions();
    for (const GameEventType type : ObservedEvents) m_eventManager->RegisterEventCallback(type, this);
    CollectFreePowerUps();
    // Cleared after the parts exist, because Dispose uses them without testing for null.
    m_isDisposed = false;
    m_gridActionHandler->RunActions();
}

void Gamelogic::AddEndConditions() {
    m_endConditions = m_heap->Make<EndConditionGroup>();
    m_objectives = m_levelConfig->objectives;
    m_endConditions->AddObjectives(m_objectives, *this);
    // The configured score target goes through the multiplier once, at load. A level without a
    // score objective gives null here and skips this.
    if (auto* score = m_endConditions->Find<CollectScoreCondition>()) {
        score->SetTarget(m_scoreControl->ApplyMultiplier(score->GetTargetAmount()));
    }
    // Zero turns are refused as well as negative ones; a level needs at least 1.
    if (m_levelConfig->turns <= 0) throw Exception("Invalid turn count: " + std::to_string(m_levelConfig->turns));
    m_endConditions->Add(m_heap->Make<LevelFailCondition>(*m_economy, LevelFailCondition::ConditionType::Fail));
}

// Gathers the power-ups that the forced moves of the whole level call for, not just those of the
// first sub-grid. Moves marked None use no power-up and are left out.
void Gamelogic::CollectFreePowerUps() {
    for (const SubGrid& subGrid : m_levelConfig->subGrids) {
        for (const ForcedMoveGroup& group : subGrid.forcedMoves) {
            for (const ForcedMove& move : group.moves) {
                if (move.powerUp != PowerUpType::None) m_freePowerUps.insert(move.powerUp);
            }
        }
    }
}

Gamelogic::~Gamelogic() { Dispose(); }

void Gamelogic::Dispose() {
    // The flag is set before any work is done, so a second call, such as the destructor's after an
    // explicit Dispose, returns at once.
    if (std::exchange(m_isDisposed, true)) return;
    // Leaves the bus first, so that events fired while the parts are taken down no longer reach
    // OnEvent.
    for (const GameEventType type : ObservedEvents) m_eventManager->UnregisterEventCallback(type, this);
    m_gameStats->Dispose();
    m_economy->Dispose();
    m_gridControl->Dispose();
    // Logs the listeners that are still registered, so the parts above get their chance to leave
    // before it.
    m_eventManager->Dispose();
    m_scoreControl->Dispose();
}

// Driving

void Gamelogic::RunCommand(std::shared_ptr<const CommandInput> command) { m_pendingCommands.Add(std::move(command)); }

// Returns true when the board is at rest and false when the caller should step again. The step in
// which the board settles still returns false; the call after it reports the rest.
bool Gamelogic::Step() {
    ++m_stepCounter;
    // Runs before the state is looked at, so a command that wakes an idle board is followed by its
    // first grid step in the same call.
    RunPendingCommands();
    if (m_stepsWithoutInput > MaxStepsWithoutInput) throw Exception("Infinite stepping");
    if (m_gameState == GameState::Idle) {
        // Calls at rest put the counter back to 0, so the first working step after a rest is
        // number 1.
        m_stepCounter = 0;
        return true;
    }
    ++m_stepsWithoutInput;
    m_gridControl->Step(m_gameState);
    // The end is judged in the step that brings the board to rest, so a cascade still running can
    // reach an objective first.
    if (m_gameState == GameState::Idle) CheckLevelEnd();
    // Comes after the check, so that reports made by the end of the level go out in this same
    // step.
    m_gridActionHandler->RunActions();
    return false;
}

void Gamelogic::RunPendingCommands() {
    if (m_pendingCommands.IsEmpty()) return;
    // Reset by a batch of commands and not by reaching rest. Calls at rest do not raise it either,
    // so waiting for the player cannot trip the limit.
    m_stepsWithoutInput = 0;
    // A command can queue another one.
    for (int32_t i = 0; i < m_pendingCommands.Count(); ++i) RunPendingCommand(m_pendingCommands[i]);
    // Emptied after the loop rather than command by command, so positions stay put while running
    // commands add to the end.
    m_pendingCommands.Clear();
}

// The pointer is taken by value: a command may queue another, and a reference into the list could
// dangle when the list grows. The copy also keeps the command alive while it runs.
void Gamelogic::RunPendingCommand(const std::shared_ptr<const CommandInput> command) {
    // A completed level refuses each command. A failed one still takes those that allow it, such
    // as buying moves, which may let the play go on.
    if (m_endConditions->IsCompleted() || (m_endConditions->IsFailed() && !command->CanRunAfterLevelFailed())) {
        throw Exception("Trying to run a command after level end");
    }
    if (command->IsGameplayMove()) {
        // Fired before the command runs, so listeners still see the board as it was before the
        // move.
        m_eventManager->FireWithParameter(GameEventType::PreGameplayMove, command.get());
        // Counts attempts: a swap without a move left to spend is counted here, although Move then
        // returns before it raises its own counters.
        ++GamePlayMovesMade;
        m_gridActionHandler->PreGameplayMove();
        m_gridActionHandler->EndAction();
    }
    // Counts purchases and boosters too, unlike the counter above. It enters both state hashes, so
    // replays must run the same number of commands to agree.
    ++m_commandsProcessed;
    command->Run(this);
}

// Completion is asked first, so a level that is completed and failed at once is won. It is handled
// once, whereas failure sets no flag: after more moves are bought the level can fail again and is
// reported again.
void Gamelogic::CheckLevelEnd() {
    if (m_hasHandledLevelComplete) return;
    if (IsLevelCompleted()) {
        // Set before the events fire, so a listener that leads back here cannot complete the level
        // twice.
        m_hasHandledLevelComplete = true;
        m_eventManager->Fire(GameEventType::LevelCompleted);
        // Stands between the two events: listeners of LevelCompleted act before the grid control
        // does its part, those of LevelEnded after it.
        m_gridControl->LevelCompleted();
        m_eventManager->FireWithParameter(GameEventType::LevelEnded, true);
    } else if (IsLevelFailed()) {
        m_gridActionHandler->LevelFailed();
        m_eventManager->FireWithParameter(GameEventType::LevelEnded, false);
        m_gridActionHandler->EndAction();
    }
}

// What the commands do

void Gamelogic::Move(int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) {
    // Without a move to spend, the command quietly does nothing; no exception is thrown.
    if (!m_economy->CanConsume(PriceType::Move)) return;
    // Both counters rise before the swap, so whatever it calls back sees the new numbers, and they
    // do not depend on how the swap turns out. GridChanged restarts the second one, while this one
    // runs on through the level.
    ++m_movesMade;
    ++m_movesDuringCurrentGrid;
    m_gridControl->SwapTilesMove(fromX, fromY, toX, toY);
}

// Tapping a tile follows the same rule and raises the same counters as a swap.
void Gamelogic::TriggerTile(int32_t x, int32_t y) {
    if (!m_economy->CanConsume(PriceType::Move)) return;
    ++m_movesMade;
    ++m_movesDuringCurrentGrid;
    m_gridControl->TriggerTile(x, y);
}

// A power-up needs no move, so there is no check and m_movesMade stays as it is. It counts for the
// current grid if it was really activated: two swaps and one such power-up raise m_movesMade by 2
// and m_movesDuringCurrentGrid by 3.
void Gamelogic::ActivatePowerUp(PowerUpType type, int32_t x, int32_t y) {
    if (m_powerUpControl->ActivatePowerUp(type, x, y)) ++m_movesDuringCurrentGrid;
}

void Gamelogic::ActivatePowerUp(PowerUpType type, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) {
    if (m_powerUpControl->ActivatePowerUp(type, fromX, fromY, toX, toY)) ++m_movesDuringCurrentGrid;
}

void Gamelogic::ActivatePreGameBoosters() { m_gridControl->SpawnPreGameBoosters(); }

// A failed purchase is logged with the caller's text and changes nothing else here. After a
// successful one the reports are run at once, since no step need follow.
void Gamelogic::PurchaseMoves(const std::string& productId, const std::string& error) {
    if (m_economy->TryPurchaseSoftIAP(productId)) {
        m_gridActionHandler->RunActions();
    } else {
        DebugUtil::Error(error);
    }
}

void Gamelogic::CheatDamage(Point) {
    m_hasCheated = true;
    m_gridActionHandler->RunActions();
}

// Sets a flag that IsLevelCompleted looks at before the conditions, so the objectives keep their
// real progress. The end is checked directly instead of waiting for a step.
void Gamelogic::CheatWin() {
    m_cheatWin = true;
    CheckLevelEnd();
    m_gridActionHandler->RunActions();
}

// Spends the remaining moves through the economy, so the level fails by its ordinary condition and
// not by a flag.
void Gamelogic::CheatLose() {
    m_hasCheated = true;
    while (MovesLeft() > 0) m_economy->ConsumeMove();
    CheckLevelEnd();
    m_gridActionHandler->RunActions();
}

// For the parts of the engine

void Gamelogic::ChangeState(GameState state) {
    // The exchange stores the new state before the event fires, so listeners that ask the engine
    // see it already. The event points to this local, which is enough because a fire returns after
    // its last listener. Going from Idle to Idle fires nothing.
    const OnStateChangedEvent change{std::exchange(m_gameState, state), state};
    if (change.prev != change.current) m_eventManager->FireWithParameter(GameEventType::StateChanged, &change);
}

void Gamelogic::GridChanged(int32_t gridNumber) {
    m_currentGrid = gridNumber;
    // The count belongs to one grid, so it starts again with the new one.
    m_movesDuringCurrentGrid = 0;
}

void Gamelogic::OnEvent(const GameEventManager::Event& event) {
    // This event tells the outcome of counting, so it goes out to the view and returns before
    // Count.
    if (event.Type == GameEventType::ObjectiveUpdated) {
        const ObjectiveStatus& status = event.Get<ObjectiveCondition*>()->GetStatus();
        m_gridActionHandler->ObjectiveUpdated(status.type, status.current, status.target);
        m_gridActionHandler->EndAction();
        return;
    }
    Count(*m_endConditions, event);
    const GenericList<ExpansionAreaState>& hiddenAreas = m_gridControl->ExpansionAreaStates();
    // The count is read anew in each round, so a list that shrinks while the conditions are told
    // is not read past its end.
    for (int32_t i = 0; i < hiddenAreas.Count(); ++i) Count(*hiddenAreas[i].revealCondition, event);
}

// Queries

int32_t Gamelogic::MultiGridLoopCount() const { return m_gridControl->MultiGridLoopCount(); }
bool Gamelogic::IsSlidingGrid() const { return m_gridControl->IsSlidingGrid(); }
// Moves are an ordinary consumable held by the economy; the engine keeps no second count that
// could disagree.
int64_t Gamelogic::MovesLeft() const { return m_economy->GetConsumableAmount(ConsumableType::Moves); }

// The parts may ask while Load is still running, before the end conditions exist. The answer is
// then no, here and in IsLevelFailed.
bool Gamelogic::IsLevelCompleted() const { return m_cheatWin || (m_endConditions && m_endConditions->IsCompleted()); }
bool Gamelogic::IsLevelFailed() const { return m_endConditions && m_endConditions->IsFailed(); }

bool Gamelogic::CanSpin() const { return m_gridControl->CanSpin(); }
bool Gamelogic::CanSwap(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y, bool checkForcedMove) const {
    return m_gridControl->CanSwap(p1x, p1y, p2x, p2y, checkForcedMove);
}
bool Gamelogic::CanStartMove(int32_t x, int32_t y) const { return m_gridControl->CanStartMove(x, y); }
bool Gamelogic::IsValidMove(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y) const {
    return m_gridControl->IsValidMove(p1x, p1y, p2x, p2y);
}
bool Gamelogic::CanTriggerObject(int32_t x, int32_t y, bool checkForcedMove) const {
    return m_gridControl->CanTriggerTile(x, y, checkForcedMove);
}
bool Gamelogic::CanActivatePowerUp(PowerUpType type, int32_t x, int32_t y) const {
    return m_powerUpControl->CanActivatePowerUp(type, x, y);
}
bool Gamelogic::CanActivatePowerUp(PowerUpType type, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) const {
    return m_powerUpControl->CanActivatePowerUp(type, fromX, fromY, toX, toY);
}

int32_t Gamelogic::GetTileId(int32_t x, int32_t y) const { return m_gridControl->GetTileId(x, y); }
int32_t Gamelogic::GetLayerId(int32_t x, int32_t y) const { return m_gridControl->GetLayerId(x, y); }
std::unique_ptr<Grid> Gamelogic::GetGridCopy() const { return m_gridControl->GetGridCopy(); }

std::optional<MoveSuggestionFinder::Suggestion> Gamelogic::GetSuggestedMove(bool includeForcedMove) const {
    return MoveSuggestionFinder::ToExternalSuggestion(m_gridControl->GetSuggestedMove(includeForcedMove));
}
std::optional<MoveSuggestionFinder::Suggestion> Gamelogic::GetForcedMoveSuggestion() const {
    return MoveSuggestionFinder::ToExternalSuggestion(m_gridControl->GetForcedMoveSuggestion());
}
std::optional<ForcedMove> Gamelogic::GetForcedMove() const { return m_gridControl->GetForcedMove(); }

std::optional<GenericList<GenericList<int32_t>>> Gamelogic::GetPotentialSwapMatches(Point source, Point target) const {
    const auto matches = m_gridControl->GetSwapMatches(source, target);
    // No answer from the grid control becomes nullopt, which differs from an empty list. Otherwise
    // the result holds one list of tile ids for each match.
    if (!matches) return std::nullopt;
    GenericList<GenericList<int32_t>> tileIds;
    for (const auto& match : *matches) tileIds.Add(match->TileIds());
    return tileIds;
}

// Gives the id of the tile whose booster would rotate if swapping the two cells combined them, or
// -1 if there is none. The target is asked first, so its id is the answer when both would rotate.
int32_t Gamelogic::GetPotentialSwapRotatedBooster(Point source, Point target) {
    const Grid& grid = m_gridControl->Grid();
    BoosterComponent* sourceBooster = BoosterIn(grid.Get(source));
    BoosterComponent* targetBooster = BoosterIn(grid.Get(target));
    if (!sourceBooster || !targetBooster) return -1;
    // Both cells and tiles exist here, as BoosterIn has found a component in each.
    const TileInstance* sourceTile = grid.Get(source)->Tile();
    const TileInstance* targetTile = grid.Get(target)->Tile();
    if (!m_gridControl->SwapCombinesBoosters(sourceTile, targetTile)) return -1;
    if (targetBooster->WillRotateIfCombined(this, sourceBooster, false)) return targetTile->Id();
    if (sourceBooster->WillRotateIfCombined(this, targetBooster, true)) return sourceTile->Id();
    return -1;
}

GenericList<Point> Gamelogic::GetBoosterAffectedCells(int32_t id, int32_t x, int32_t y) const {
    return CellsToPoints(m_gridControl->GetBoosterMoveAffectedCells(id, x, y));
}

BoosterType Gamelogic::GetBoosterType(int32_t id) const {
    const TileInstance* tile = m_gridControl->GetTileById(id);
    const auto* booster = tile ? tile->GetComponent<BoosterComponent>() : nullptr;
    // An unknown id and a tile without a booster both give None, so the answer does not tell
    // whether the tile exists.
    return booster ? booster->GetBoosterType() : BoosterType::None;
}

GenericList<Point> Gamelogic::GetMetaCollectibleCells(const std::string& type) const {
    GenericList<Point> points;
    const Grid& grid = m_gridControl->Grid();
    // Goes through the visible rows, both ends included; rows 3 to 5 are three rows.
    for (int32_t y = m_gridControl->VisibleGridMinY(); y <= m_gridControl->VisibleGridMaxY(); ++y) {
        for (int32_t x = 0; x < grid.Width(); ++x) {
            const Cell* cell = grid.Get(x, y);
            if (!cell || !cell->Tile()) continue;
            // A match on the tile settles the cell: its layers are not looked at, so the position
            // is not added again for them.
            if (cell->Tile()->HasMetaCollectible(type)) {
                points.Add(cell->Position());
                continue;
            }
            for (const LayerInstance* layer : cell->Layers()) {
                if (layer->HasMetaCollectible(type)) points.Add(cell->Position());
            }
        }
    }
    return points;
}

// Keeps the order and the length of the list. The cells are used without a test, so none may be
// null.
GenericList<Point> Gamelogic::CellsToPoints(const GenericList<Cell*>& cells) {
    auto points = GenericList<Point>::WithCapacity(cells.Count());
    for (const Cell* cell : cells) points.Add(cell->Position());
    return points;
}

const GenericList<Objective>& Gamelogic::Objectives() const {
    // Until AddEndConditions has filled m_objectives, the configuration's list answers, so parts
    // can ask while they are made.
    return m_objectives.IsEmpty() ? m_levelConfig->objectives : m_objectives;
}

GenericList<ObjectiveStatus> Gamelogic::GetObjectiveStatus() const {
    GenericList<ObjectiveStatus> statuses;
    // Before the end conditions exist the list is empty, which looks the same as a level without
    // objectives.
    if (!m_endConditions) return statuses;
    for (ObjectiveCondition* condition : m_endConditions->FindAll<ObjectiveCondition>()) {
        statuses.Add(condition->GetStatus());
    }
    return statuses;
}

// The first objective of the type wins, and null means that there is none. The pointer leads to
// the condition's own status, so it must not be kept beyond the life of the condition.
const ObjectiveStatus* Gamelogic::GetObjectiveStatus(ObjectiveType type) const {
    if (!m_endConditions) return nullptr;
    for (EndCondition* condition : m_endConditions->List()) {
        // The group also holds conditions that are no objectives, such as the one for failing; the
        // cast gives null for those.
        auto* objective = dynamic_cast<ObjectiveCondition*>(condition);
        if (objective && objective->ObjectiveType() == type) return &objective->GetStatus();
    }
    return nullptr;
}

int32_t Gamelogic::CountObjectives(bool checkOnlyVisibleGrid, TileType tileTypeToIgnore) {
    const Grid& grid = m_gridControl->Grid();
    const int32_t yMin = checkOnlyVisibleGrid ? m_gridControl->VisibleGridMinY() : 0;
    // Both ends are included, hence the - 1: a grid of height 9 is counted from row 0 to row 8.
    const int32_t yMax = checkOnlyVisibleGrid ? m_gridControl->VisibleGridMaxY() : grid.Height() - 1;
    int32_t count = 0;
    for (const ObjectiveCondition* condition : m_endConditions->FindAll<ObjectiveCondition>()) {
        const TileType tile = Objective::TileFromObjective(condition->ObjectiveType());
        const LayerType layer = Objective::LayerFromObjective(condition->ObjectiveType());
        // An ignored tile type falls through to the layer branches, and adds nothing if its
        // objective has no layer either.
        if (tile != TileType::None && tile != tileTypeToIgnore) {
            count += grid.CountObjectiveTiles(tile, true, this, yMin, yMax);
        } else if (Carpet::IsCarpet(layer)) {
            // Carpet is counted the other way round: cells without a layer add to the count,
            // whereas for other layers the pieces present do.
            count += grid.CountCellsWithNoLayer(yMin, yMax);
        } else if (layer != LayerType::None) {
            count += grid.CountObjectiveLayers(layer, yMin, yMax);
        }
    }
    return count;
}

// Adds up the progress of the objectives, whatever they count: 12 tiles and 3 layers give 15. This
// is not the total that the score control keeps.
int64_t Gamelogic::GetScore() const {
    int64_t score = 0;
    for (const ObjectiveCondition* condition : m_endConditions->FindAll<ObjectiveCondition>()) {
        score += condition->GetCurrentAmount();
    }
    return score;
}

// The part common to both hashes. It resets the shared hash function, so it must run before
// anything else is put in, and one hash must be read before the next is begun. The order of the
// inputs matters: moving or adding one changes the values, and hashes stored earlier no longer
// match.
void Gamelogic::HashBoard() {
    m_stateHashFunc.ResetState();
    m_stateHashFunc.InputInt(m_commandsProcessed);
    m_stateHashFunc.InputInt(m_random.GetSeed());
    m_scoreControl->Hash(m_stateHashFunc);
    m_gridControl->Hash(m_stateHashFunc);
}

// Covers the economy and the summed progress on top of the gameplay hash. Two plays that differ in
// what the player owns can differ here while GetGameplayStateHash agrees.
int32_t Gamelogic::GetCurrentStateHash() {
    HashBoard();
    m_economy->Hash(m_stateHashFunc);
    m_endConditions->Hash(m_stateHashFunc);
    m_stateHashFunc.InputLong(GetScore());
    return m_stateHashFunc.Value();
}

// Leaves out the economy, so plays with different inventories can be compared by their board,
// score and conditions.
int32_t Gamelogic::GetGameplayStateHash() {
    HashBoard();
    m_endConditions->Hash(m_stateHashFunc);
    return m_stateHashFunc.Value();
}

} // namespace Core::GameShared
