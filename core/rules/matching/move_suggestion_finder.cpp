/*
 * Picks one available move as a hint and converts it for display. All moves are sorted into four
 * groups, and the draw is made from the first group that is not empty, so a weaker kind is
 * suggested only when no better one exists.
 */
#include "core/rules/matching/move_suggestion_finder.h"

#include "core/board/model/cell.h"
#include "core/board/model/tile_instance.h"

namespace Core::GameShared {

namespace {

// A tap has the same cell as source and target, so comparing the tiles keeps it from counting as
// two boosters.
bool CombinesBoosters(const MoveFinder::Move& move) {
    const TileInstance* source = move.source->Tile();
    const TileInstance* target = move.target->Tile();
    return source && target && source != target && source->IsBooster() && target->IsBooster();
}

int32_t TileIdOf(const Cell& cell) { return cell.Tile() ? cell.Tile()->Id() : -1; }

} // namespace

MoveSuggestionFinder::MoveSuggestionFinder(Grid* grid, MatchFinder* matchFinder, const GameRandom& random)
    : m_moveFinder(grid, matchFinder), m_random(random.GetSeed()) {}

void MoveSuggestionFinder::SetVerticalRange(int32_t yMin, int32_t yMax) { m_moveFinder.SetVerticalRange(yMin, yMax); }

std::shared_ptr<const MoveFinder::Move> MoveSuggestionFinder::GetSuggestedMove() {
    using MoveList = GenericList<std::shared_ptr<const MoveFinder::Move>>;
    MoveList moves;
    m_moveFinder.FindAvailableMoves(moves);

    // The draw depends on the order: plain matches are listed as found, all others backwards.
    MoveList boosterCreating, plain, combos, boosters;
    // Walking backwards reverses every group; plain matches are turned round again below. Changing
    // either step changes which move a given seed picks.
    for (int32_t i = moves.Count() - 1; i >= 0; --i) {
        const auto& move = moves[i];
        // Swaps whose match has at least four tiles go ahead of those with three.
        if (move->isBoosterMove)
            (CombinesBoosters(*move) ? combos : boosters).Add(move);
        else
            (move->match->Tiles().Count() >= 4 ? boosterCreating : plain).Add(move);
    }
    plain.Reverse();

    for (const MoveList* best : {&boosterCreating, &plain, &combos, &boosters})
        if (!best->IsEmpty()) return (*best)[m_random.Range(0, best->Count())];
    return nullptr;
}

// Ids and positions are read from the cells now, not when the move was found, so convert before
// the board changes.
std::optional<MoveSuggestionFinder::Suggestion>
MoveSuggestionFinder::ToExternalSuggestion(const std::shared_ptr<const MoveFinder::Move>& move) {
    if (!move) return std::nullopt;
    Suggestion suggestion;
    suggestion.sourceId = TileIdOf(*move->source);
    suggestion.source = move->source->Position();
    suggestion.targetId = TileIdOf(*move->target);
    suggestion.target = move->target->Position();
    suggestion.group = move->match->MatchGroup();
    suggestion.powerUp = move->powerUp;
    suggestion.matchTileIds = move->match->TileIds();
    return suggestion;
}

} // namespace Core::GameShared
