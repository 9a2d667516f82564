/*
 * Lists the swaps that would make a match and the moves that boosters allow. A search takes the
 * match finder's board copy and notes its colours and the first and last place in range; the other
 * methods read this shared state, so FindAvailableMoves has to set it first. Colour scans for
 * lines and squares then collect targets together with the tiles that could move there. Trial
 * swaps prove each of these, and the largest match becomes the move. Booster moves follow, judged
 * by tile and cell properties alone, without a trial.
 */
#include "core/rules/matching/move_finder.h"

#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"

#include <bit>
#include <utility>

namespace Core::GameShared {

namespace {

// The match holds just the boosters and carries no colour group, since such a move does not depend
// on a line or square of one colour.
std::shared_ptr<const MoveFinder::Move> BoosterMove(GenericList<TileInstance*> boosters, MatchType type, Cell* source,
                                                    Cell* target) {
    return std::make_shared<const MoveFinder::Move>(MoveFinder::Move{
        .match = std::make_shared<const MatchFinder::Match>(std::move(boosters), MatchGroup::None, type),
        .source = source,
        .target = target,
        .isBoosterMove = true});
}

bool CanBeCombined(const TileInstance& booster) {
    return booster.IsBooster() && booster.Tile()->IsMovableDuringMatch() && booster.Tile()->CanTriggerCombo();
}

} // namespace

// Starts with every row in range. Only the height of the grid is used here, but the match finder
// is kept by pointer and must outlive this object.
MoveFinder::MoveFinder(Grid* grid, MatchFinder* matchFinder)
    : m_matchFinder(matchFinder), m_yMin(0), m_yMax(grid->Height() - 1) {}

// Takes effect at the next search, which turns the rows into places. The match finder has a range
// of its own, which stays as it is.
void MoveFinder::SetVerticalRange(int32_t yMin, int32_t yMax) {
    m_yMin = yMin;
    m_yMax = yMax;
}

void MoveFinder::FindAvailableMoves(GenericList<std::shared_ptr<const Move>>& moves, int32_t maximum) {
    m_board = &m_matchFinder->PrepareTrials();
    m_colours = m_board->TileColours();
    m_firstPlace = m_board->IndexOf(0, m_yMin);
    m_lastPlace = m_board->IndexOf(m_board->Width() - 1, m_yMax);
    FindPossibleMatches();
    // Each possible match yields at most one move, so their number is limit enough for a list that
    // comes in empty.
    if (maximum <= 0) maximum = m_matchPossibilityCache.Count();
    for (const PossibleMatch& possibleMatch : m_matchPossibilityCache) {
        // The count includes whatever the caller's list already held. Once it is reached, no more
        // trial swaps are run.
        if (moves.Count() >= maximum) break;
        if (auto move = GetBestMove(possibleMatch)) moves.Add(std::move(move));
    }
    // A combo takes two boosters, so a single one needs no scan for pairs. None of the booster
    // searches looks at the maximum.
    if (m_board->Boosters().Count() > 1) FindBoosterComboMoves(moves);
    FindBoosterTriggerMoves(moves);
    FindBoosterSwapMoves(moves);
}

bool MoveFinder::HasAvailableMoves() {
    // One swap answers the question, so the trials stop at the first success. The list must be
    // emptied afterwards, or its old entries would count towards the limit of the next search.
    FindAvailableMoves(m_movesCache, 1);
    const bool hasMoves = !m_movesCache.IsEmpty();
    m_movesCache.Clear();
    return hasMoves;
}

int32_t MoveFinder::CountAvailableMoves() {
    FindAvailableMoves(m_movesCache);
    const int32_t count = m_movesCache.Count();
    m_movesCache.Clear();
    return count;
}

void MoveFinder::FindPossibleMatches() {
    // The order of these scans is the order of the resulting swaps, and so decides which one a
    // limited search finds.
    m_matchPossibilityCache.Clear();
    FindLineMatches(1);
    FindLineMatches(m_board->RowStep());
    FindSquareMatches();
}

// Two tiles side by side want a third on either end; two with a gap want one between them, and come last.
void MoveFinder::FindLineMatches(int32_t step) {
    m_gapPairs.Clear();
    for (int32_t y = m_yMin; y <= m_yMax; ++y) {
        for (int32_t x = 0; x < m_board->Width(); ++x) {
            const int32_t place = m_board->IndexOf(x, y);
            const int32_t previous = place - step;
            const int32_t beforePrevious = previous - step;
            // With step 1 and equal tiles at 11 and 12, the targets are 10 and 13. Only if 12 does
            // not pair with 11 is it compared with 10; that pair would have 11 as its target.
            if (Match(place, previous) && IsInRange(previous)) {
                FindPossibleMoves(beforePrevious, previous, place);
                FindPossibleMoves(place + step, place, previous);
            } else if (Match(place, beforePrevious) && IsInRange(beforePrevious)) {
                m_gapPairs.Add({beforePrevious, place});
            }
        }
    }
    for (const Pair& pair : m_gapPairs) FindPossibleMoves(pair.first + step, pair.first, pair.second);
}

// A tile that moves by one may complete a square with three others.
void MoveFinder::FindSquareMatches() {
    const int32_t up = m_board->RowStep();
    // From the tile to its new place and to the three others of that square, each beside the one before it.
    struct Way {
        int32_t target, first, opposite, second;
    };
    // A tile has four places to go, and each is a corner of four squares. Two of these contain the
    // place being left, so two remain for each direction. With a row step of 10, the first way
    // takes a tile from 50 to 60, where 59, 69 and 70 complete the square.
    const std::array<Way, 8> ways = {{{up, up - 1, 2 * up - 1, 2 * up},
                                      {up, up + 1, 2 * up + 1, 2 * up},
                                      {-up, -up - 1, -2 * up - 1, -2 * up},
                                      {-up, -up + 1, -2 * up + 1, -2 * up},
                                      {-1, -2, up - 2, up - 1},
                                      {-1, -2, -up - 2, -up - 1},
                                      {1, 2, up + 2, up + 1},
                                      {1, 2, -up + 2, -up + 1}}};
    // One way after the other for the whole board: compilers turn such a loop into a few wide instructions.
    m_squareWays.assign(m_lastPlace + 1, 0);
    for (size_t i = 0; i < ways.size(); ++i) {
        const Way way = ways[i];
        // The bit number is the index into the ways, which is how the second pass finds the target
        // again.
        const auto bit = static_cast<uint16_t>(1 << i);
        for (int32_t source = m_firstPlace; source <= m_lastPlace; ++source) {
            const int32_t first = source + way.first;
            const int32_t opposite = source + way.opposite;
            const int32_t second = source + way.second;
            // The single & evaluates all three comparisons without branching, which keeps the loop
            // simple enough to vectorise.
            const bool makesSquare = int(Match(source, first)) & Match(first, opposite) & Match(opposite, second);
            m_squareWays[source] |= makesSquare ? bit : 0;
        }
    }
    for (int32_t source = m_firstPlace; source <= m_lastPlace; ++source) {
        // Each round handles the lowest set bit and then clears it: 10100 in binary gives way 2,
        // then way 4, then ends.
        for (uint32_t left = m_squareWays[source]; left; left &= left - 1) {
            const int32_t target = source + ways[std::countr_zero(left)].target;
            // AllowsInput dereferences both cells, so it has to come after the two checks that
            // establish that they exist.
            if (CanLeave(source) && CanEnter(target) && AllowsInput(source, target))
                m_matchPossibilityCache.Add({.target = target, .tilesToMove = {source}, .sourceCount = 1});
        }
    }
}

void MoveFinder::FindPossibleMoves(int32_t target, int32_t first, int32_t second) {
    if (!IsInRange(target) || !CanEnter(target)) return;
    // A tile that goes with every colour would let any coloured neighbour pass, so the other tile
    // of the pair sets the colour.
    const int32_t reference = m_colours[first] == MatchBoard::EveryColour ? second : first;
    PossibleMatch possibleMatch{.target = target, .tilesToMove = {}, .sourceCount = 0};
    // Five offsets fit into four slots because the first tile of the pair always lies beside the
    // target and is skipped. The order also settles ties between equally large matches.
    for (const int32_t offset : {-1, -m_board->RowStep(), 0, m_board->RowStep(), 1}) {
        const int32_t source = target + offset;
        if (!Match(source, reference) || source == first || source == second) continue;
        if (IsInRange(source) && CanLeave(source) && AllowsInput(target, source))
            possibleMatch.tilesToMove[possibleMatch.sourceCount++] = source;
    }
    if (possibleMatch.sourceCount > 0) m_matchPossibilityCache.Add(possibleMatch);
}

std::shared_ptr<const MoveFinder::Move> MoveFinder::GetBestMove(const PossibleMatch& possibleMatch) {
    std::shared_ptr<const MatchFinder::Match> best;
    int32_t bestSource = 0;
    for (int32_t i = 0; i < possibleMatch.sourceCount; ++i) {
        const int32_t source = possibleMatch.tilesToMove[i];
        // Passing the best size so far means that any match returned is larger. If three sources
        // would give 3, 3 and 4 tiles, the first is taken, the second yields nothing and the third
        // replaces the first.
        auto match = m_matchFinder->TrySwap(source, possibleMatch.target, best ? best->Tiles().Count() : 0);
        if (!match) continue;
        best = std::move(match);
        bestSource = source;
    }
    if (!best) return nullptr;
    return std::make_shared<const Move>(
        Move{.match = std::move(best), .source = At(bestSource).cell, .target = At(possibleMatch.target).cell});
}

void MoveFinder::FindBoosterComboMoves(GenericList<std::shared_ptr<const Move>>& moves) {
    const auto addIfCombo = [&](int32_t first, int32_t second) {
        TileInstance* source = At(first).tile;
        TileInstance* target = At(second).tile;
        if (source && target && CanBeCombined(*source) && CanBeCombined(*target) && AllowsInput(first, second))
            moves.Add(BoosterMove({source, target}, MatchType::BoosterCombo, At(first).cell, At(second).cell));
    };
    // Pairs along the rows come first, then those along the columns. Each pair is visited once, so
    // a combo is listed in one direction only.
    for (int32_t y = m_yMin; y <= m_yMax; ++y)
        for (int32_t x = 1; x < m_board->Width(); ++x) addIfCombo(m_board->IndexOf(x - 1, y), m_board->IndexOf(x, y));
    for (int32_t x = 0; x < m_board->Width(); ++x)
        for (int32_t y = m_yMin; y < m_yMax; ++y) addIfCombo(m_board->IndexOf(x, y), m_board->IndexOf(x, y + 1));
}

void MoveFinder::FindBoosterTriggerMoves(GenericList<std::shared_ptr<const Move>>& moves) {
    for (const int32_t place : m_board->Boosters()) {
        TileInstance* booster = At(place).tile;
        // The place is checked against itself, so for a tap the layer of the booster's own cell
        // decides.
        if (IsInRange(place) && booster->Tile()->CanTriggerByTap() && AllowsInput(place, place))
            moves.Add(BoosterMove({booster}, MatchType::BoosterTrigger, At(place).cell, At(place).cell));
    }
}

void MoveFinder::FindBoosterSwapMoves(GenericList<std::shared_ptr<const Move>>& moves) {
    for (const int32_t place : m_board->Boosters()) {
        if (!IsInRange(place)) continue;
        for (const int32_t offset : {-1, 1, -m_board->RowStep(), m_board->RowStep()}) {
            const int32_t neighbour = place + offset;
            if (CanSwapBooster(place, neighbour))
                moves.Add(BoosterMove({At(place).tile}, MatchType::None, At(place).cell, At(neighbour).cell));
        }
    }
}

// The range and entry checks come first because AllowsInput needs an existing cell. A booster with
// only the grouped swap is refused next to an empty cell, even if it can swap with one, as there
// is no colour to set it off.
bool MoveFinder::CanSwapBooster(int32_t booster, int32_t neighbour) const {
    if (!IsInRange(neighbour) || !CanEnter(neighbour) || !AllowsInput(booster, neighbour)) return false;
    const Tile& type = *At(booster).tile->Tile();
    const TileInstance* other = At(neighbour).tile;
    if (!other && !type.CanSwapWithEmpty()) return false;
    // Without the general swap, only a coloured tile sets the booster off.
    return type.CanTriggerBySwap() || (type.CanTriggerByGroupedSwap() && other && other->Group() != MatchGroup::None);
}

bool MoveFinder::CanLeave(int32_t place) const { return At(place).tile && CanEnter(place); }

// A missing tile is no obstacle here, whereas CanLeave also demands one. A tile that may not move
// blocks its place in both directions.
bool MoveFinder::CanEnter(int32_t place) const {
    const auto [cell, tile] = At(place);
    return cell && cell->Exists() && (!tile || tile->Tile()->IsMovableDuringMatch());
}

// Both places must have a cell. The layer is asked only if at least one of the two cells has any,
// and it is the layer of the first cell that answers.
bool MoveFinder::AllowsInput(int32_t from, int32_t to) const {
    const Cell& cell = *At(from).cell;
    const Cell& other = *At(to).cell;
    return (!cell.HasAnyLayer() && !other.HasAnyLayer()) || cell.LayerAllowsTileInputFrom(other);
}

} // namespace Core::GameShared
