#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/rules/matching/match_finder.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

namespace Core::GameShared {

enum class PowerUpType : int32_t;

// Lists what the player can do on a board at rest.
class MoveFinder {
public:
    struct Move {
        std::shared_ptr<const MatchFinder::Match> match;
        PowerUpType powerUp{}; // set for scripted power-up moves only
        Cell* source = nullptr;
        Cell* target = nullptr; // the source itself for a tap
        bool isBoosterMove = false;
    };

    MoveFinder(Grid* grid, MatchFinder* matchFinder);

    // Both rows are included.
    void SetVerticalRange(int32_t yMin, int32_t yMax);

    // Appends the best swap for each spot where a match can be made, then all booster moves. The maximum
    // (0: none) limits the swaps only. A swap that is found through two patterns is listed twice.
    void FindAvailableMoves(GenericList<std::shared_ptr<const Move>>& moves, int32_t maximum = 0);
    bool HasAvailableMoves();
    int32_t CountAvailableMoves();

private:
    // A place where a tile would complete a match, and the places that it could come from.
    struct PossibleMatch {
        int32_t target;
        std::array<int32_t, 4> tilesToMove;
        int32_t sourceCount;
    };

    struct Pair {
        int32_t first;
        int32_t second;
    };

    void FindPossibleMatches();
    void FindLineMatches(int32_t step);
    void FindSquareMatches();
    void FindPossibleMoves(int32_t target, int32_t first, int32_t second);
    std::shared_ptr<const Move> GetBestMove(const PossibleMatch& possibleMatch);

    void FindBoosterComboMoves(GenericList<std::shared_ptr<const Move>>& moves);
    void FindBoosterTriggerMoves(GenericList<std::shared_ptr<const Move>>& moves);
    void FindBoosterSwapMoves(GenericList<std::shared_ptr<const Move>>& moves);
    bool CanSwapBooster(int32_t booster, int32_t neighbour) const;

    const MatchBoard::Place& At(int32_t place) const { return (*m_board)[place]; }
    bool Match(int32_t a, int32_t b) const { return (m_colours[a] & m_colours[b]) != 0; }
    bool CanLeave(int32_t place) const; // holds a tile that a swap may move
    bool CanEnter(int32_t place) const; // holds such a tile or none
    bool IsInRange(int32_t place) const { return place >= m_firstPlace && place <= m_lastPlace; }
    bool AllowsInput(int32_t from, int32_t to) const;

    MatchFinder* m_matchFinder;
    int32_t m_yMin;
    int32_t m_yMax;

    const MatchBoard* m_board = nullptr; // during a search
    const MatchBoard::Colours* m_colours = nullptr;
    int32_t m_firstPlace = 0; // of the rows in range
    int32_t m_lastPlace = 0;
    GenericList<Pair> m_gapPairs;
    std::vector<uint16_t> m_squareWays; // one bit for each way in which the tile of a place completes a square
    GenericList<PossibleMatch> m_matchPossibilityCache;
    GenericList<std::shared_ptr<const Move>> m_movesCache;
};

} // namespace Core::GameShared
