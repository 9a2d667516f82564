/*
 * Plays a level by giving the engine one command at a time. Init binds the bot to an engine and
 * builds the finders and the scorer. Each Step then sets the rows in play, lists the actions with
 * their scores, picks one and sends it through RunCommand, which also records it and tells the
 * event handler. The choice draws from the bot's own random source, not from the game's.
 */
#include "core/rules/bot/tessik.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/economy.h"
#include "core/rules/goals/game_stats.h"

namespace Core::GameShared {

namespace {

constexpr int32_t MaxMoves = 25;
constexpr int64_t ForcedMoveScore = 1'000'000;

} // namespace

bool Tessik::BoosterTileFilter::Filter(TileInstance* tile) const { return tile->IsBooster(); }

Tessik::Tessik(const TessikConfiguration& config, const BehaviourConfig& behaviour, int32_t seed)
    : m_config(config), m_behaviour(behaviour), m_random(seed) {}

Tessik::~Tessik() = default;

void Tessik::Init(Gamelogic* gamelogic) {
    m_gamelogic = gamelogic;
    Grid& grid = gamelogic->GridControl().Grid();
    // The match finder comes first because the move finder is given its raw pointer.
    m_matchFinder = std::make_unique<MatchFinder>(&grid);
    m_moveFinder = std::make_unique<MoveFinder>(&grid, m_matchFinder.get());
    m_scorer = std::make_unique<MoveScorer>(*gamelogic, m_config);
}

void Tessik::Step(bool runGamelogicSteps) {
    DebugUtil::AssertTrue(!IsDone(), "Trying to step Tessik after having finished");
    UpdateRowsInPlay();
    Run(GetBestAction());

    // When two calls in a row get the same hash here, the second throws, so the error appears one
    // command after the one without effect.
    const int32_t stateHash = m_gamelogic->GetCurrentStateHash();
    while (runGamelogicSteps && !m_gamelogic->Step()) {
    }
    // The new command only waits so far: an unchanged state means that the one before it did nothing.
    if (stateHash == m_previousStateHash) throw Exception("Invalid move");
    m_previousStateHash = stateHash;
}

void Tessik::UpdateRowsInPlay() {
    const GridControl& gridControl = m_gamelogic->GridControl();
    const bool isSliding = m_gamelogic->IsSlidingGrid();
    // Both ends are included: a fixed grid of height 9 uses rows 0 to 8, a sliding one only its
    // visible rows.
    const int32_t yMin = isSliding ? gridControl.VisibleGridMinY() : 0;
    const int32_t yMax = isSliding ? gridControl.VisibleGridMaxY() : gridControl.Grid().Height() - 1;
    m_matchFinder->SetVerticalRange(yMin, yMax);
    m_moveFinder->SetVerticalRange(yMin, yMax);
    m_scorer->Update(yMin, yMax);
}

void Tessik::RunCommand(const std::shared_ptr<const CommandInput>& input) {
    // Recorded before the engine gets it, so a command that makes the engine throw is still in the
    // list.
    m_inputs.Add(input);
    if (eventHandler) eventHandler->OnBeforeTessikCommandRun(input);
    m_gamelogic->RunCommand(input);
    if (eventHandler) eventHandler->OnTessikCommandRun(input, m_gamelogic->MovesMade(), m_gamelogic->MovesMade());
}

bool Tessik::IsDone() const { return m_gamelogic->IsLevelCompleted() || m_gamelogic->IsLevelFailed(); }

// False until a first move is made. The limit is strict: with numberOfPurchases at 1, a refill is
// possible at 0 purchases but not at 1.
bool Tessik::CanMakeMove() const {
    if (m_gamelogic->MovesMade() == 0) return false;
    if (m_gamelogic->Economy().CanConsume(PriceType::Move)) return true;
    return m_moveRefillPurchaseEnabled && m_gamelogic->GameStats().movePurchases < m_behaviour.numberOfPurchases;
}

Tessik::Action Tessik::GetBestAction() {
    GetAvailableMoves();
    if (m_actions.IsEmpty()) throw Exception("Tessik could not find any available actions");
    // The upper end of the range is left out, so a setting of 30 covers the draws 0 to 29. At 0
    // nothing is drawn.
    if (m_config.randomMovePercentage > 0 && m_random.Range(0, 100) < m_config.randomMovePercentage)
        return m_actions[m_random.Range(0, m_actions.Count())];

    m_bestActions.Clear();
    // Collects the indices of all actions that share the top score. Scores 5, 9, 9, 3 give the
    // lists {0}, {1}, {1, 2} and again {1, 2}, and the draw below breaks the tie.
    for (int32_t i = 0; i < m_actions.Count(); ++i) {
        const int64_t bestScore = m_bestActions.IsEmpty() ? m_actions[i].score : m_actions[m_bestActions[0]].score;
        if (m_actions[i].score > bestScore) m_bestActions.Clear();
        if (m_actions[i].score >= bestScore) m_bestActions.Add(i);
    }
    return m_actions[m_bestActions[m_random.Range(0, m_bestActions.Count())]];
}

void Tessik::GetAvailableMoves() {
    m_actions.Clear();
    if (m_followForcedMoves && ListForcedMove()) return;

    m_moves.Clear();
    m_moveFinder->FindAvailableMoves(m_moves, MaxMoves);
    for (const auto& move : m_moves) {
        // A booster that is tapped has equal source and target, so it stays in the list even when
        // swaps are turned off.
        const bool swapsBooster = move->isBoosterMove && move->source != move->target;
        if (swapsBooster && !m_config.canSwapTriggerBoosters) continue;
        m_actions.Add({move->source, move->target, PowerUpType::None, m_scorer->GetMoveScore(*move)});
    }
    m_moves.Clear();
}

// The scripted move of a tutorial, if there is one that can be made, is the only choice.
bool Tessik::ListForcedMove() {
    if (m_gamelogic->MultiGridLoopCount() > 0) return false;
    const auto suggestion = m_gamelogic->GetForcedMoveSuggestion();
    if (!suggestion) return false;

    const Grid& grid = m_gamelogic->GridControl().Grid();
    const Cell* source = grid.Get(suggestion->source);
    const Cell* target = grid.Get(suggestion->target);
    if (!target || (!source && suggestion->powerUp == PowerUpType::None)) return false;
    // Only the glove works on two cells. For other power-ups the empty source tells Run to send
    // the form with the target alone.
    if (suggestion->powerUp != PowerUpType::None && suggestion->powerUp != PowerUpType::Glove) source = nullptr;
    m_actions.Add({source, target, suggestion->powerUp, ForcedMoveScore});
    return true;
}

void Tessik::Run(const Action& action) {
    const Cell* from = action.source;
    const Cell* to = action.target;
    // The order of the cases matters. A power-up goes out even when no move is left. Otherwise a
    // lack of moves turns the step into a purchase: the chosen action is dropped and the next Step
    // chooses afresh.
    if (action.powerUp != PowerUpType::None) {
        RunCommand(from ? std::make_shared<const ActivatePowerUpCommand>(action.powerUp, from->X(), from->Y(), to->X(),
                                                                         to->Y())
                        : std::make_shared<const ActivatePowerUpCommand>(action.powerUp, to->X(), to->Y()));
    } else if (!m_gamelogic->Economy().CanConsume(PriceType::Move)) {
        RunCommand(std::make_shared<const MovesPurchasedCommand>());
    } else if (from == to) {
        RunCommand(std::make_shared<const TriggerTileCommand>(to->X(), to->Y()));
    } else {
        RunCommand(std::make_shared<const MoveCommand>(from->X(), from->Y(), to->X(), to->Y()));
    }
}

} // namespace Core::GameShared
