/*
 * Finds the swaps that lead to a match, then the taps, swaps and combos of boosters.
 * FindAvailableMoves fetches the match finder's board copy, on which all other methods depend, so
 * it must run before them. Scans for pairs and for three corners of a square propose targets and
 * sources; trial swaps then confirm them and choose the largest match. Boosters skip the trials,
 * as their moves follow from the properties of the tiles and cells involved.
 */
#include "core/rules/move_finder.h"

#include "core/board/cell.h"
#include "core/board/grid.h"
#include "core/board/tile_instance.h"

namespace Core::GameShared {

namespace {

// Without a colour group the match stands for the boosters themselves, and its type tells a combo
// or a tap from a simple swap.
std::shared_ptr<const MoveFinder::Move> BoosterMove(const GenericList<TileInstance*>& boosters, MatchType type,
                                                    Cell* source, Cell* target) {
    return std::make_shared<const MoveFinder::Move>(
        MoveFinder::Move{.match = std::make_shared<const MatchFinder::Match>(boosters, MatchGroup::None, type),
                         .source = source,
                         .target = target,
                         .isBoosterMove = true});
}

bool CanBeCombined(const TileInstance& booster) {
    return booster.IsBooster() && booster.Tile()->IsMovableDuringMatch() && booster.Tile()->CanTriggerCombo();
}

} // namespace

// The last row is height minus one because both ends of the range are included. The match finder
// is not owned and has to stay alive as long as this object.
MoveFinder::MoveFinder(Grid* grid, MatchFinder* matchFinder)
    : m_matchFinder(matchFinder), m_yMin(0), m_yMax(grid->Height() - 1) {}

void MoveFinder::SetVerticalRange(int32_t yMin, int32_t yMax) {
    m_yMin = yMin;
    m_yMax = yMax;
}

void MoveFinder::FindAvailableMoves(GenericList<std::shared_ptr<const Move>>& moves, int32_t maximum) {
    m_board = &m_matchFinder->PrepareTrials();
    FindPossibleMatches();
    // No candidate gives more than one move, so for an empty list this bound never cuts the loop
    // short.
    if (maximum <= 0) maximum = m_possibleMatches.Count();
    for (const PossibleMatch& possibleMatch : m_possibleMatches) {
        // Checked before each trial, against the whole list, including entries that were there
        // before the call.
        if (moves.Count() >= maximum) break;
        if (auto move = FindBestMove(possibleMatch)) moves.Add(std::move(move));
    }
    // These are added regardless of the maximum, so a limited search can still return more moves
    // than it asked for.
    if (m_board->HasBoosters()) {
        FindBoosterComboMoves(moves);
        FindBoosterTriggerMoves(moves);
        FindBoosterSwapMoves(moves);
    }
}

bool MoveFinder::HasAvailableMoves() {
    // A limit of one ends the trials at the first swap that works. Clearing the list afterwards
    // lets the next search start from zero and releases the moves.
    FindAvailableMoves(m_movesCache, 1);
    const bool hasMoves = !m_movesCache.IsEmpty();
    m_movesCache.Clear();
    return hasMoves;
}

int32_t MoveFinder::CountAvailableMoves() {
    // This counts list entries: a swap that completes both a line and a square was proposed twice
    // and counts as two.
    FindAvailableMoves(m_movesCache);
    const int32_t count = m_movesCache.Count();
    m_movesCache.Clear();
    return count;
}

void MoveFinder::FindPossibleMatches() {
    m_possibleMatches.Clear();
    FindLineMatches(1);
    FindLineMatches(m_board->RowStep());
    FindSquareMatches();
}

// Two tiles side by side want a third on either end; two with a gap want one between them, and come last.
void MoveFinder::FindLineMatches(int32_t step) {
    // The list serves one direction at a time; pairs left over from the rows would be given wrong
    // targets with the step of the columns.
    m_gapPairs.Clear();
    for (int32_t y = m_yMin; y <= m_yMax; ++y) {
        for (int32_t x = 0; x < m_board->Width(); ++x) {
            const int32_t place = m_board->IndexOf(x, y);
            const int32_t previous = place - step;
            const int32_t beforePrevious = previous - step;
            // For step 1 and a pair at 21 and 22, a third tile is wanted at 20 or 23. The test
            // across the gap, 20 with 22, is made only when 21 and 22 are no pair, and leads to
            // 21.
            if (IsInRange(previous) && At(previous).MatchesWith(At(place))) {
                AddPossibleMatch(beforePrevious, previous, place);
                AddPossibleMatch(place + step, place, previous);
            } else if (IsInRange(beforePrevious) && At(beforePrevious).MatchesWith(At(place))) {
                m_gapPairs.Add({beforePrevious, place});
            }
        }
    }
    for (const Pair& pair : m_gapPairs) AddPossibleMatch(pair.first + step, pair.first, pair.second);
}

// A tile that moves by one may complete a square with three others.
void MoveFinder::FindSquareMatches() {
    const int32_t up = m_board->RowStep();
    // The way to the tile's new place, and from there to the two that would lie beside it.
    struct Way {
        int32_t target, first, second;
    };
    // Of the four squares around the new place, two include the place just left and cannot be
    // completed, which leaves two for each of four directions. With a row step of 10, the fifth
    // way moves a tile from 50 to 49, beside 48, 58 and 59.
    const std::array<Way, 8> ways = {{{up, -1, up},
                                      {up, 1, up},
                                      {-up, -1, -up},
                                      {-up, 1, -up},
                                      {-1, -1, up},
                                      {-1, -1, -up},
                                      {1, 1, up},
                                      {1, 1, -up}}};
    for (int32_t y = m_yMin; y <= m_yMax; ++y) {
        for (int32_t x = 0; x < m_board->Width(); ++x) {
            const int32_t source = m_board->IndexOf(x, y);
            // Leaves out places without a movable tile before any of the eight ways is tried.
            if (!At(source).canLeave) continue;
            for (const Way& way : ways) {
                const int32_t target = source + way.target;
                const MatchBoard::Place& first = At(target + way.first);
                const MatchBoard::Place& opposite = At(target + way.first + way.second);
                const MatchBoard::Place& second = At(target + way.second);
                // Each tile is compared with the next one only, so this is a proposal; the trial
                // swap in FindBestMove decides whether a match really results.
                if (At(source).MatchesWith(first) && first.MatchesWith(opposite) && opposite.MatchesWith(second) &&
                    At(target).canEnter && AllowsInput(source, target))
                    m_possibleMatches.Add({.target = target, .sources = {source}, .sourceCount = 1});
            }
        }
    }
}

void MoveFinder::AddPossibleMatch(int32_t target, int32_t first, int32_t second) {
    if (!IsInRange(target) || !At(target).canEnter) return;
    // A multicoloured tile says nothing about the colour that is wanted, so the other one of the
    // pair is the measure.
    const MatchBoard::Place& reference = At(first).isMultiColor ? At(second) : At(first);
    PossibleMatch possibleMatch{.target = target, .sources = {}, .sourceCount = 0};
    for (const int32_t offset : {-1, -m_board->RowStep(), 0, m_board->RowStep(), 1}) {
        const int32_t source = target + offset;
        // The first tile of the pair is always a neighbour of the target, so at least one of the
        // five offsets drops out here and no more than four sources remain. The pair itself must
        // stay put, or the move would break what it completes.
        if (source == first || source == second || !IsInRange(source)) continue;
        if (At(source).canLeave && At(source).MatchesWith(reference) && AllowsInput(target, source))
            possibleMatch.sources[possibleMatch.sourceCount++] = source;
    }
    if (possibleMatch.sourceCount > 0) m_possibleMatches.Add(possibleMatch);
}

std::shared_ptr<const MoveFinder::Move> MoveFinder::FindBestMove(const PossibleMatch& possibleMatch) {
    std::shared_ptr<const MatchFinder::Match> best;
    int32_t bestSource = 0;
    for (int32_t i = 0; i < possibleMatch.sourceCount; ++i) {
        const int32_t source = possibleMatch.sources[i];
        // Only a match larger than the best so far comes back, so of equal ones the earliest
        // source wins. With no best yet the bound is 0 and any match will do.
        auto match = m_matchFinder->TrySwap(source, possibleMatch.target, best ? best->Tiles().Count() : 0);
        if (!match) continue;
        best = std::move(match);
        bestSource = source;
    }
    // All sources can fail, since the scans compare tiles without carrying out the swap.
    if (!best) return nullptr;
    return std::make_shared<const Move>(
        Move{.match = std::move(best), .source = At(bestSource).cell, .target = At(possibleMatch.target).cell});
}

void MoveFinder::FindBoosterComboMoves(GenericList<std::shared_ptr<const Move>>& moves) {
    const auto addIfCombo = [&](int32_t first, int32_t second) {
        TileInstance* source = At(first).tile;
        TileInstance* target = At(second).tile;
        if (!source || !target || !CanBeCombined(*source) || !CanBeCombined(*target)) return;
        if (!AllowsInput(first, second)) return;
        moves.Add(BoosterMove({source, target}, MatchType::BoosterCombo, At(first).cell, At(second).cell));
    };
    // Looking only at the previous column and the next row visits each neighbouring pair once. The
    // second loop stops before the last row so that its partner stays in range.
    for (int32_t y = m_yMin; y <= m_yMax; ++y)
        for (int32_t x = 1; x < m_board->Width(); ++x) addIfCombo(m_board->IndexOf(x - 1, y), m_board->IndexOf(x, y));
    for (int32_t x = 0; x < m_board->Width(); ++x)
        for (int32_t y = m_yMin; y < m_yMax; ++y) addIfCombo(m_board->IndexOf(x, y), m_board->IndexOf(x, y + 1));
}

void MoveFinder::FindBoosterTriggerMoves(GenericList<std::shared_ptr<const Move>>& moves) {
    ForEachBooster([&](int32_t place) {
        const MatchBoard::Place& booster = At(place);
        // Source and target are the same cell, which marks the move as a tap.
        if (booster.tile->Tile()->CanTriggerByTap() && AllowsInput(place, place))
            moves.Add(BoosterMove({booster.tile}, MatchType::BoosterTrigger, booster.cell, booster.cell));
    });
}

void MoveFinder::FindBoosterSwapMoves(GenericList<std::shared_ptr<const Move>>& moves) {
    ForEachBooster([&](int32_t place) {
        const MatchBoard::Place& booster = At(place);
        const Tile& type = *booster.tile->Tile();
        // CanSwapBooster relies on this check: it accepts a coloured neighbour without asking
        // again whether the booster reacts to a grouped swap.
        if (!type.CanTriggerBySwap() && !type.CanTriggerByGroupedSwap()) return;
        for (const int32_t offset : {-1, 1, -m_board->RowStep(), m_board->RowStep()}) {
            const int32_t neighbour = place + offset;
            if (CanSwapBooster(place, neighbour))
                moves.Add(BoosterMove({booster.tile}, MatchType::None, booster.cell, At(neighbour).cell));
        }
    });
}

bool MoveFinder::CanSwapBooster(int32_t booster, int32_t neighbour) const {
    if (!IsInRange(neighbour) || !At(neighbour).canEnter || !AllowsInput(booster, neighbour)) return false;
    const Tile& type = *At(booster).tile->Tile();
    const TileInstance* other = At(neighbour).tile;
    // An empty neighbour needs explicit permission, and even then only the general swap can
    // succeed, because the other condition needs a tile.
    if (!other && !type.CanSwapWithEmpty()) return false;
    // Without the general swap, only a coloured tile sets the booster off.
    return type.CanTriggerBySwap() || (other && other->Group() != MatchGroup::None);
}

// Goes through the rows in range only, so the actions need not check the booster's own place, just
// its neighbours.
template<class Action> void MoveFinder::ForEachBooster(Action action) const {
    for (int32_t y = m_yMin; y <= m_yMax; ++y) {
        for (int32_t x = 0; x < m_board->Width(); ++x) {
            const int32_t place = m_board->IndexOf(x, y);
            if (At(place).isBooster) action(place);
        }
    }
}

// Compares with the first and last place of the permitted rows, worked out afresh from the current
// board copy on each call.
bool MoveFinder::IsInRange(int32_t place) const {
    return place >= m_board->IndexOf(0, m_yMin) && place <= m_board->IndexOf(m_board->Width() - 1, m_yMax);
}

// Dereferences both cells, so callers first check the tiles or the entry and leave flags of the
// places.
bool MoveFinder::AllowsInput(int32_t from, int32_t to) const {
    return At(from).cell->LayerAllowsTileInputFrom(*At(to).cell);
}

} // namespace Core::GameShared
