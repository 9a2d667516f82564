#pragma once

#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <limits>
#include <vector>

namespace Core::GameShared {

class Cell;
class Grid;

// Finds the cheapest way over the grid. What a step costs is up to the heuristic.
class GridPathFinder {
public:
    class IHeuristic {
    public:
        virtual ~IHeuristic() = default;
        virtual void SetTarget(const Cell& target) = 0;
        virtual int32_t GetScoreEstimate(const Cell& cell) const = 0;
        virtual int32_t GetStepScore(const Cell& from, const Cell& to) const = 0;
        virtual bool IsValid(const Cell& cell) const = 0;
    };

    explicit GridPathFinder(const Grid& grid) : m_grid(grid) {}

    // The cost of the way, or -1 when there is none. `path`, if given, receives the cells from source to target;
    // it stays untouched without a way. Cells that cost `maximumScore` or more to reach are not left again; 0: no
    // limit.
    int32_t FindPath(Cell* source, Cell* target, IHeuristic& heuristic, GenericList<Cell*>* path = nullptr,
                     int32_t maximumScore = 0);

private:
    struct Node {
        int32_t previous = -1;
        int32_t gScore = std::numeric_limits<int32_t>::max(); // cost from the source
        int32_t fScore = 0;                                   // with the estimated rest
        bool isOpen = false;
    };

    int32_t IndexOf(const Cell& cell) const;
    void Open(int32_t index, const Node& node);
    int32_t TakeBestOpenNode();
    void AddNeighbor(int32_t current, int32_t x, int32_t y, const IHeuristic& heuristic);
    void ReconstructPath(int32_t target, GenericList<Cell*>& path) const;

    const Grid& m_grid;
    std::vector<Node> m_nodes; // by cell index
    std::vector<int32_t> m_openSet;
};

} // namespace Core::GameShared
