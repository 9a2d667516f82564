/*
 * Decides whether a swap or tap is allowed, carries it out, and answers questions about moves that
 * are not made. SwapTilesMove and TriggerTile check first, then use up a move and the current
 * script step before a tile is swapped or queued. Each swap that is made goes through PerformSwap:
 * a pair of boosters fires at once in CombineBoosters, other triggered tiles are queued, and the
 * Matching state follows. Questions about matches search during a trial swap; SwapCreatesMatch and
 * FindLargestMatchOfSwap share the list m_trialMatches, so each call overwrites the last result.
 */
#include "core/board/config/level_configuration.h"
#include "core/board/config/power_up_config.h"
#include "core/board/config/static_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/model/trial_swap.h"
#include "core/board/runtime/debug_util.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/economy.h"
#include "core/rules/grid_action_handler.h"
#include "core/rules/matching/move_suggestion_finder.h"

#include <cstdlib>

namespace Core::GameShared {

// What the player may do, what it does at once, and what it would do.

namespace {

BoosterComponent* BoosterOf(TileInstance* tile) { return tile ? tile->GetComponent<BoosterComponent>() : nullptr; }

int32_t Sign(int32_t value) { return (value > 0) - (value < 0); }

// Null when the list is empty or nothing is accepted. A later object must be strictly nearer to
// win, so of several at the same distance the first in the list is chosen.
template<class T, class Accept>
T* FindClosest(const GenericList<T*>& objects, const Point& origin, const Accept& accepts) {
    T* closest = nullptr;
    const auto distance = [&](const T& object) {
        return Point::ManhattanDistance(object.X(), object.Y(), origin.x, origin.y);
    };
    for (T* object : objects) {
        if (accepts(*object) && (!closest || distance(*object) < distance(*closest))) closest = object;
    }
    return closest;
}

// A copy of the engine's generator state, for questions that may draw.
class KeepRandomState {
public:
    // Remembers the seed now; the destructor puts it back on each way out of the scope, so the
    // draws of a preview don't change what the real game draws next. Copying is off, as a second
    // copy would restore it too.
    explicit KeepRandomState(GameRandom& random) : m_random(random), m_state(random.GetSeed()) {}
    ~KeepRandomState() { m_random.SetSeed(m_state); }
    KeepRandomState(const KeepRandomState&) = delete;
    KeepRandomState& operator=(const KeepRandomState&) = delete;

private:
    GameRandom& m_random;
    int32_t m_state;
};

} // namespace

// Rules

bool GridControl::CanSwap(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y, bool checkForcedMove) const {
    if (IsOffScreen(p1x, p1y) || IsOffScreen(p2x, p2y)) return false;
    const Cell* source = m_grid->Get(p1x, p1y);
    const Cell* target = m_grid->Get(p2x, p2y);
    const auto canMove = [](const TileInstance& tile) {
        return tile.Tile()->IsMovableDuringMatch() && !tile.IsLocked();
    };
    if (!source || !source->Exists() || !source->Tile() || !canMove(*source->Tile())) return false;
    if (!target || !target->Exists() || !Cell::LayerAllowsInput(source, target)) return false;
    if (!Point::AreAdjacent(source->Position(), target->Position())) return false;
    if (!target->Tile()) return source->Tile()->Tile()->CanSwapWithEmpty();
    return canMove(*target->Tile()) && (!checkForcedMove || CheckForcedMove(*source, *target));
}

bool GridControl::IsValidMove(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y) {
    if (!CanSwap(p1x, p1y, p2x, p2y)) return false;
    Cell* source = m_grid->Get(p1x, p1y);
    Cell* target = m_grid->Get(p2x, p2y);
    // Triggers are asked both ways, since either tile may be the one set off. The match search
    // comes last, because it needs a trial swap and is skipped once a simpler test says yes.
    return SwapCombinesBoosters(source->Tile(), target->Tile()) || SwapTriggersTile(source->Tile(), target->Tile()) ||
           SwapTriggersTile(target->Tile(), source->Tile()) || SwapCreatesMatch(source, target);
}

bool GridControl::SwapCombinesBoosters(const TileInstance* from, const TileInstance* to) const {
    return from && to && from->IsBooster() && to->IsBooster() && from->Tile()->CanTriggerCombo() &&
           to->Tile()->CanTriggerCombo();
}

// A tile that triggers by swap does so even against an empty cell, where the other tile is null;
// one that triggers by grouped swap needs a partner with a group.
bool GridControl::SwapTriggersTile(const TileInstance* from, const TileInstance* to) const {
    if (!from) return false;
    if (from->Tile()->CanTriggerBySwap()) return true;
    return from->Tile()->CanTriggerByGroupedSwap() && to && to->Group() != MatchGroup::None;
}

bool GridControl::SwapCreatesMatch(Cell* from, Cell* to) {
    // The search has to run while the trial swap is alive, so that it sees the tiles in each
    // other's places.
    const TrialSwap trial(*from, *to);
    m_trialMatches.Clear();
    m_matchFinder->FindMatches(m_trialMatches);
    // Matches elsewhere on the board don't count, nor do those with a locked tile.
    return m_trialMatches.FindIndex([&](const std::shared_ptr<const MatchFinder::Match>& match) {
        if (!match->Cells().Contains(from) && !match->Cells().Contains(to)) return false;
        return match->Tiles().FindIndex([](const TileInstance* tile) { return tile->IsLocked(); }) < 0;
    }) >= 0;
}

bool GridControl::CanStartMove(int32_t x, int32_t y) const {
    const Cell* cell = m_grid->Get(x, y);
    return !IsOffScreen(x, y) && cell && cell->Exists() && cell->Tile() &&
           cell->Tile()->Tile()->IsMovableDuringMatch() && Cell::LayerAllowsInput(cell, cell);
}

bool GridControl::CanTriggerTile(int32_t x, int32_t y, bool checkForcedMove) const {
    const Cell* cell = m_grid->Get(x, y);
    if (IsOffScreen(x, y) || !cell || !cell->Exists() || !cell->Tile()) return false;
    // A tile or booster that is already waiting to fire can't be tapped again, so a quick second
    // tap doesn't cost another move.
    const bool isSetOff = m_tileTriggerQueue.Contains(cell->Tile()) || IsQueued(BoosterOf(cell->Tile()));
    return !isSetOff && cell->Tile()->Tile()->CanTriggerByTap() && Cell::LayerAllowsInput(cell, cell) &&
           (!checkForcedMove || CheckForcedMove(*cell, *cell));
}

bool GridControl::IsOffScreen(const Point& point) const { return IsOffScreen(point.x, point.y); }

// Only rows can be out of view, and only on a sliding grid; m_yMin and m_yMax are themselves
// visible.
bool GridControl::IsOffScreen(int32_t, int32_t y) const { return IsSlidingGrid() && (y < m_yMin || y > m_yMax); }

// Scripted moves

bool GridControl::CanSpin() const { return m_forcedMoves.IsEmpty(); }

// Entry 0 is the current script step, and each move made drops it. With no script left, nothing
// happens.
void GridControl::PopForcedMove() {
    if (!m_forcedMoves.IsEmpty()) m_forcedMoves.RemoveAt(0);
}

bool GridControl::CheckForcedMove(const Cell& from, const Cell& to) const {
    if (m_forcedMoves.IsEmpty()) return true;
    // Script rows differ from grid rows by m_slideOffset. With an offset of 4, a cell in row 2 is
    // compared as row 6; GetForcedMove goes the other way and turns row 6 into row 2.
    const Point source = from.Position() + Point(0, m_slideOffset);
    const Point target = to.Position() + Point(0, m_slideOffset);
    // The moves of one step are alternatives, tried in order. One that needs a power-up other than
    // Glove refuses at once, and one without a place accepts any swap.
    for (const ForcedMove& move : m_forcedMoves[0].moves) {
        if (move.powerUp != PowerUpType::None && move.powerUp != PowerUpType::Glove) return false;
        if (!move.HasPlace()) return true;
        const Point moveFrom(move.fromX, move.fromY);
        const Point moveTo(move.toX, move.toY);
        if (source == moveFrom && target == moveTo) return true;
        if (move.twoWay && source == moveTo && target == moveFrom) return true;
    }
    return false;
}

std::optional<ForcedMove> GridControl::GetForcedMove() const {
    if (m_forcedMoves.IsEmpty() || m_forcedMoves[0].disabled || m_forcedMoves[0].moves.IsEmpty()) return std::nullopt;
    // Works on a copy, so the stored script keeps its own rows while the slide offset changes.
    // Only the first alternative of the step is offered.
    ForcedMove move = m_forcedMoves[0].moves[0];
    move.fromY -= m_slideOffset;
    move.toY -= m_slideOffset;
    for (Point& cell : move.higlightedCells) cell.y -= m_slideOffset;
    return move;
}

std::shared_ptr<const MoveFinder::Move> GridControl::GetForcedMoveSuggestion() {
    const std::optional<ForcedMove> forced = GetForcedMove();
    // Taking off the slide offset can make a row negative: row 1 with an offset of 4 gives -3.
    // Such a move gives null, not an exception.
    if (!forced || forced->fromX < 0 || forced->fromY < 0 || forced->toX < 0 || forced->toY < 0) return nullptr;
    Cell* source = m_grid->Get(forced->fromX, forced->fromY);
    Cell* target = m_grid->Get(forced->toX, forced->toY);
    // Doesn't return, so the code after each check may use the cells and tiles without asking
    // again.
    const auto fail = [&](const std::string& move) {
        throw Exception("Invalid " + move + " in " + m_level->name +
                        ", grid: " + std::to_string(m_gamelogic.CurrentGrid()));
    };
    const auto text = [](int32_t x, int32_t y) { return "(" + std::to_string(x) + ", " + std::to_string(y) + ")"; };

    MoveFinder::Move move{.match = nullptr, .powerUp = forced->powerUp, .source = source, .target = target};
    if (forced->powerUp != PowerUpType::None) {
        if (!source || !target || !target->Exists()) fail("power-up forced move " + text(forced->toX, forced->toY));
        // An empty match, since the last line takes a null match to mean that there is nothing to
        // suggest.
        move.match = std::make_shared<const MatchFinder::Match>(GenericList<TileInstance*>(), MatchGroup::None);
    } else {
        if (!source || !source->Exists() || !source->Tile() || !target || !target->Exists() || !target->Tile()) {
            fail("forced move " + text(forced->fromX, forced->fromY) + "-" + text(forced->toX, forced->toY));
        }
        move.isBoosterMove = source->Tile()->IsBooster();
        move.match = move.isBoosterMove ? MatchOfBoosterSwap(source->Tile(), target->Tile())
                                        : FindLargestMatchOfSwap(*source, *target);
    }
    return move.match ? std::make_shared<const MoveFinder::Move>(std::move(move)) : nullptr;
}

// Needs no search and no trial swap. The other tile must not be null; both callers check that
// first.
std::shared_ptr<const MatchFinder::Match> GridControl::MatchOfBoosterSwap(TileInstance* booster, TileInstance* other) {
    return std::make_shared<const MatchFinder::Match>(GenericList<TileInstance*>{booster, other}, MatchGroup::None,
                                                      other->IsBooster() ? MatchType::BoosterCombo
                                                                         : MatchType::BoosterTrigger);
}

std::shared_ptr<const MatchFinder::Match> GridControl::FindLargestMatchOfSwap(Cell& source, Cell& target) {
    const TrialSwap trial(source, target);
    m_trialMatches.Clear();
    m_matchFinder->FindMatches(m_trialMatches);
    std::shared_ptr<const MatchFinder::Match> largest;
    for (const auto& match : m_trialMatches) {
        // On equal sizes the one found first stays; with no match at all the answer is null.
        if (!largest || match->Tiles().Count() > largest->Tiles().Count()) largest = match;
    }
    return largest;
}

std::shared_ptr<const MoveFinder::Move> GridControl::GetSuggestedMove(bool includeForcedMove) {
    // While a script says what to do, no other move would be accepted.
    const std::optional<ForcedMove> forced = includeForcedMove ? GetForcedMove() : std::nullopt;
    // A script step without a usable suggestion gives null; the ordinary suggester isn't asked in
    // its place.
    return forced ? GetForcedMoveSuggestion() : m_moveSuggester->GetSuggestedMove();
}

// Moves

bool GridControl::SwapTilesMove(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y) {
    if (!IsValidMove(p1x, p1y, p2x, p2y)) return false;
    m_gamelogic.Economy().TryConsume(PriceType::Move);
    PopForcedMove();
    // Old movements must be gone before the swap, because FindCellForMatchTile takes the first
    // tile with a Swap movement as the place of the player's move. One left from an earlier turn
    // would draw the new tile there.
    ClearTileMovement();
    StartMove();
    m_gamelogic.EventManager().Fire(GameEventType::MoveStarted);
    PerformSwap(p1x, p1y, p2x, p2y, true);
    m_validPreGameBoosterCells.Clear();
    return true;
}

// Swaps without asking CanSwap, without cost and without using up a script step. The caller must
// make sure that both cells exist and the first holds a tile, since PerformSwap doesn't check.
void GridControl::SwapTiles(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y, bool triggerBoosters) {
    ClearTileMovement();
    StartMove();
    PerformSwap(p1x, p1y, p2x, p2y, triggerBoosters);
}

bool GridControl::TriggerTile(int32_t x, int32_t y) {
    if (!CanTriggerTile(x, y, false)) return false;
    ClearTileMovement();
    PopForcedMove();
    StartMove();
    m_gamelogic.Economy().TryConsume(PriceType::Move);
    m_gamelogic.EventManager().Fire(GameEventType::MoveStarted);
    // CanTriggerTile has made sure of the cell and the tile.
    TileInstance* tile = m_grid->Get(x, y)->Tile();
    if (BoosterComponent* booster = BoosterOf(tile)) booster->ActivatedByTap(&m_gamelogic);
    QueueTriggeredTile(tile);
    m_gamelogic.ChangeState(GameState::Matching);
    return true;
}

void GridControl::PerformSwap(int32_t p1x, int32_t p1y, int32_t p2x, int32_t p2y, bool triggerBoosters) {
    Cell* source = m_grid->Get(p1x, p1y);
    Cell* target = m_grid->Get(p2x, p2y);
    // Kept from before the swap, because afterwards each cell holds the other tile. The second one
    // is null when the target was empty.
    TileInstance* moved = source->Tile();
    TileInstance* other = target->Tile();
    moved->Swap(target, true);
    const LayerType carpet = Carpet::GetCarpetSpreadPrecedence(source->GetCarpetType(), target->GetCarpetType());
    const bool combinesBoosters = triggerBoosters && SwapCombinesBoosters(moved, other);

    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    report.TilesSwapped(moved->Id(), target->Position(), other ? other->Id() : -1, source->Position(), triggerBoosters);
    CheckEdgeCrossing(moved, source, target, true);
    if (other && !combinesBoosters) CheckEdgeCrossing(other, target, source, true);

    // At most one of the three happens. If both tiles could be triggered without combining, only
    // the one the player moved is set off.
    if (combinesBoosters) {
        CombineBoosters(moved, other, carpet);
    } else if (triggerBoosters && SwapTriggersTile(moved, other)) {
        TriggerSwappedTile(moved, other, carpet);
    } else if (triggerBoosters && SwapTriggersTile(other, moved)) {
        TriggerSwappedTile(other, moved, carpet);
    }

    // Combined boosters have fired, and are gone by now.
    if (moved->Id() >= 0) moved->OnSwapped();
    if (other && other->Id() >= 0) other->OnSwapped();
    report.EndAction();
    m_gamelogic.ChangeState(GameState::Matching);
}

void GridControl::TriggerSwappedTile(TileInstance* tile, TileInstance* swappedWith, LayerType carpet) {
    if (BoosterComponent* booster = BoosterOf(tile)) {
        booster->SwapTriggeredWith(&m_gamelogic, swappedWith);
        booster->SetSpreadsCarpet(carpet);
        // The swap may have carried the booster off the carpet, so its new cell is covered first;
        // origin and target are both that cell.
        if (carpet != LayerType::None) SpreadCarpet(CarpetSpread{tile->Position(), tile->Cell(), carpet});
    }
    QueueTriggeredTile(tile);
}

void GridControl::CombineBoosters(TileInstance* moved, TileInstance* other, LayerType carpet) {
    // Runs after the swap, so the moved tile already stands on the target and the other one on the
    // source.
    Cell* source = other->Cell();
    Cell* target = moved->Cell();
    BoosterComponent* movedBooster = BoosterOf(moved);
    BoosterComponent* otherBooster = BoosterOf(other);
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    report.CollectMatches();
    // Each booster has to know its partner before GetCombination is asked. The answer may sit on
    // either side, so the second is asked when the first says None.
    movedBooster->Combined(&m_gamelogic, otherBooster, true);
    otherBooster->Combined(&m_gamelogic, movedBooster, false);
    movedBooster->SetSpreadsCarpet(carpet);
    otherBooster->SetSpreadsCarpet(carpet);

    BoosterCombinations combination = movedBooster->GetCombination();
    if (combination == BoosterCombinations::None) combination = otherBooster->GetCombination();
    report.BoostersCombined(moved->Type(), moved->Group(), other->Type(), other->Group(), combination);
    // CollectMatch skips DamageAroundMatch for a BoosterCombo, so layers in the two cells are hit
    // here.
    for (Cell* cell : {source, target}) {
        if (LayerInstance* layer = cell->NextHitReceivingLayer()) DamageLayer(layer, true);
    }
    if (carpet != LayerType::None) {
        SpreadCarpet(CarpetSpread{target->Position(), source, carpet});
        SpreadCarpet(CarpetSpread{source->Position(), target, carpet});
    }
    report.EndAction();

    GenericList<TileInstance*> pair{moved, other};
    // A lone cluster is put second, and CollectMatch collects boosters in that order.
    if (movedBooster->IsCluster() && !otherBooster->IsCluster()) pair.Reverse();
    CollectMatch(std::make_shared<const MatchFinder::Match>(pair, MatchGroup::None, MatchType::BoosterCombo));
    ClearTemporarilyIndestructible();
    // The effect comes from where the player moved to.
    if (movedBooster->DestroyedByCombination() && other->Cell() != target) other->MoveTo(target);
    TriggerMatchedBoosters();
    report.EndAction();
    TriggerQueuedBoosters();
    RunCascader();
}

std::optional<EdgeCrossingArg> GridControl::CheckEdgeCrossing(TileInstance* tile, Cell* from, Cell* to,
                                                              bool triggerEvent) {
    if (!from || !to) return std::nullopt;
    // Neighbouring cells are settled here; the branches below break longer ways into such steps.
    // The first crossing ends the search, so at most one event is fired. Its argument is a local
    // that is gone after the call.
    if (from->CrossesEdge(*to) || to->CrossesEdge(*from)) {
        const EdgeCrossingArg crossing{tile, from, to};
        if (triggerEvent) m_gamelogic.EventManager().FireWithParameter(GameEventType::TileCrossedEdge, &crossing);
        return crossing;
    }

    const int32_t dx = to->X() - from->X();
    const int32_t dy = to->Y() - from->Y();
    // From (2,2) to (3,3), the last step is tried from (2,3), then from (3,2).
    if (dx != 0 && dy != 0) {
        // The way around the corner, sideways first.
        auto crossing = CheckEdgeCrossing(tile, m_grid->Get(to->X() - Sign(dx), to->Y()), to, triggerEvent);
        return crossing ? crossing
                        : CheckEdgeCrossing(tile, m_grid->Get(to->X(), to->Y() - Sign(dy)), to, triggerEvent);
    }
    // A fall from row 1 to row 4 is tried as 1-2, 2-3 and 3-4. The result names the cells of the
    // step that crosses, not the ends of the fall.
    if (dx == 0 && std::abs(dy) > 1) {
        for (int32_t y = from->Y(); y != to->Y(); y += Sign(dy)) {
            Cell* next = m_grid->Get(from->X(), y + Sign(dy));
            if (auto crossing = CheckEdgeCrossing(tile, m_grid->Get(from->X(), y), next, triggerEvent)) return crossing;
        }
    }
    return std::nullopt;
}

// Previews

std::optional<GenericList<std::shared_ptr<const MatchFinder::Match>>> GridControl::GetSwapMatches(const Point& source,
                                                                                                  const Point& target) {
    Cell* from = m_grid->Get(source);
    Cell* to = m_grid->Get(target);
    // No value means that there is nothing to swap between these places; an empty list means a
    // swap without a match.
    if (!from || !to || !from->Tile()) return std::nullopt;
    GenericList<std::shared_ptr<const MatchFinder::Match>> matches;
    if (from->Tile()->IsBooster() && to->Tile() && to->Tile()->IsBooster()) {
        matches.Add(MatchOfBoosterSwap(from->Tile(), to->Tile()));
    } else {
        const TrialSwap trial(*from, *to);
        m_matchFinder->FindMatches(matches);
    }
    return matches;
}

GenericList<Cell*> GridControl::GetBoosterMoveAffectedCells(int32_t id, int32_t x, int32_t y) {
    TileInstance* tile = GetTileById(id);
    BoosterComponent* booster = BoosterOf(tile);
    if (!booster) return {};

    BoosterComponent* otherBooster = nullptr;
    TileInstance* otherTile = nullptr;
    std::optional<TrialSwap> trial;
    // Either a swap with the tile at (x, y), or a tap, when (x, y) is the booster's own place. The
    // other tile is read before the trial swap starts, because afterwards that cell holds the
    // booster.
    if (CanSwap(tile->X(), tile->Y(), x, y)) {
        otherTile = m_grid->Get(x, y)->Tile();
        otherBooster = BoosterOf(otherTile);
        trial.emplace(*tile->Cell(), *m_grid->Get(x, y));
    } else if (tile->Position() != Point(x, y) ||
               (m_gamelogic.StaticConfiguration().useBoosterCombos && !CanTriggerTile(x, y, false))) {
        return {};
    }

    const KeepRandomState keepRandomState(m_gamelogic.Random());
    AffectedObjects affected;
    if (otherBooster) {
        booster->Combined(&m_gamelogic, otherBooster, true);
        otherBooster->Combined(&m_gamelogic, booster, false);
    } else {
        booster->SwapTriggeredWith(&m_gamelogic, otherTile);
    }
    booster->GetAffectedObjects(&m_gamelogic, affected);
    if (otherBooster) otherBooster->GetAffectedObjects(&m_gamelogic, affected);
    // Nothing has set them off, after all.
    for (BoosterComponent* asked : {otherBooster, booster}) {
        if (!asked) continue;
        // Asking has told the boosters that they were combined or triggered. Without the reset
        // they would carry that into the real game.
        asked->Reset();
        asked->ActivatedByGameplay(&m_gamelogic);
    }
    return affected.cells;
}

// Queries

int32_t GridControl::GetTileId(int32_t x, int32_t y) const {
    const Cell* cell = m_grid->Get(x, y);
    return !IsOffScreen(x, y) && cell && cell->Tile() ? cell->Tile()->Id() : -1;
}

int32_t GridControl::GetLayerId(int32_t x, int32_t y) const {
    const Cell* cell = m_grid->Get(x, y);
    const LayerInstance* layer = cell ? cell->TopLayer() : nullptr;
    return layer ? layer->Id() : -1;
}

TileInstance* GridControl::GetTileById(int32_t id) const { return m_grid->GetTileById(id); }

std::unique_ptr<GameShared::Grid> GridControl::GetGridCopy() const {
    return std::make_unique<GameShared::Grid>(*m_grid);
}

int32_t GridControl::GetNumBlockingTiles() const {
    int32_t count = 0;
    for (int32_t i = 0; i < m_grid->Width() * m_grid->Height(); ++i) {
        const Cell* cell = m_grid->Get(i);
        const TileInstance* tile = cell ? cell->Tile() : nullptr;
        const bool isBlocked = tile && (tile->Tile()->BlocksCascade() || tile->Tile()->IsBreakable());
        // Holes count as well as tiles: with 5 cells that don't exist and 4 breakable tiles, the
        // answer is 9.
        if (!cell || !cell->Exists() || isBlocked) ++count;
    }
    return count;
}

Cell* GridControl::FindClosestEmptyCell(const GenericList<Cell*>& cells, int32_t x, int32_t y) const {
    return FindClosest(cells, {x, y}, [](const Cell& cell) { return !cell.Tile(); });
}

TileInstance* GridControl::FindClosestTile(const GenericList<TileInstance*>& tiles, int32_t x, int32_t y) const {
    return FindClosest(tiles, {x, y}, [](const TileInstance&) { return true; });
}

Cell* GridControl::GetClosestFreeCell(Cell* cell) const {
    GenericList<Cell*> cells;
    for (int32_t i = 0; i < m_grid->Width() * m_grid->Height(); ++i) cells.Add(m_grid->Get(i));
    return GetClosestFreeCell(cell, cells);
}

Cell* GridControl::GetClosestFreeCell(Cell* cell, const GenericList<Cell*>& validCells) const {
    const auto isFree = [](const Cell& candidate) { return candidate.Exists() && !candidate.Tile(); };
    // The cell itself wins if it is free, even when it isn't in validCells. Null when nothing is
    // free.
    return isFree(*cell) ? cell : FindClosest(validCells, cell->Position(), isFree);
}

} // namespace Core::GameShared
