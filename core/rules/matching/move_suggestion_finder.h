#pragma once

#include "core/board/runtime/game_random.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"
#include "core/rules/matching/move_finder.h"

#include <cstdint>
#include <memory>
#include <optional>

namespace Core::GameShared {

// Picks the hint for an idle player. Draws from a generator of its own, so that hints never change the game.
class MoveSuggestionFinder {
public:
    // A move as the client shows it.
    struct Suggestion {
        GenericList<int32_t> matchTileIds;
        int32_t sourceId = -1; // -1: an empty cell
        Point source;
        int32_t targetId = -1;
        Point target;
        MatchGroup group{};
        PowerUpType powerUp{};
    };

    // The generator starts from the present state of `random`, which is never drawn from.
    MoveSuggestionFinder(Grid* grid, MatchFinder* matchFinder, const GameRandom& random);

    void SetVerticalRange(int32_t yMin, int32_t yMax);

    // None when the board has no move.
    std::shared_ptr<const MoveFinder::Move> GetSuggestedMove();
    static std::optional<Suggestion> ToExternalSuggestion(const std::shared_ptr<const MoveFinder::Move>& move);

private:
    MoveFinder m_moveFinder;
    GameRandom m_random;
};

} // namespace Core::GameShared
