#pragma once

#include "core/board/generic_list.h"
#include "core/rules/match_finder.h"

#include <cstdint>
#include <memory>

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
    Grid* m_grid;
    MatchFinder* m_matchFinder;
    int32_t m_yMin;
    int32_t m_yMax;
};

} // namespace Core::GameShared
