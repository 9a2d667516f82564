/*
 * Searches the grid by A*: FindPath keeps taking the open cell with the lowest cost plus estimate,
 * opens its neighbours on four sides and stops when it takes the target. The node table and the
 * open set are members that each search resets, so one finder cannot run two searches at a time.
 */
#include "core/mechanics/terrain/grid_path_finder.h"

#include "core/board/model/grid.h"
#include "core/board/runtime/bounded_math.h"

#include <algorithm>

namespace Core::GameShared {

int32_t GridPathFinder::FindPath(Cell* source, Cell* target, IHeuristic& heuristic, GenericList<Cell*>* path,
                                 int32_t maximumScore) {
    heuristic.SetTarget(*target);
    m_nodes.assign(static_cast<size_t>(m_grid.Width() * m_grid.Height()), {});
    m_openSet.clear();
    Open(IndexOf(*source), {-1, 0, heuristic.GetScoreEstimate(*source)});

    const int32_t targetIndex = IndexOf(*target);
    while (!m_openSet.empty()) {
        const int32_t current = TakeBestOpenNode();
        const int32_t score = m_nodes[current].gScore;
        // Tested when the target is taken, not when it is first opened, because a cheaper way to
        // it may turn up in between.
        if (current == targetIndex) {
            if (path) ReconstructPath(current, *path);
            return score;
        }
        // Other open cells may still be cheaper, so the search goes on. With a limit of 3, a cell
        // reached at cost 3 is a valid target but opens no neighbours.
        if (maximumScore > 0 && score >= maximumScore) continue;
        const auto [x, y] = m_grid.ToPoint(current);
        AddNeighbor(current, x - 1, y, heuristic);
        AddNeighbor(current, x + 1, y, heuristic);
        AddNeighbor(current, x, y - 1, heuristic);
        AddNeighbor(current, x, y + 1, heuristic);
    }
    return -1;
}

int32_t GridPathFinder::IndexOf(const Cell& cell) const { return m_grid.ToIndex(cell.X(), cell.Y()); }

void GridPathFinder::Open(int32_t index, const Node& node) {
    if (!m_nodes[index].isOpen) m_openSet.push_back(index);
    m_nodes[index] = node;
    m_nodes[index].isOpen = true;
}

// Of equally good cells the last one on the board.
int32_t GridPathFinder::TakeBestOpenNode() {
    size_t best = 0;
    for (size_t i = 1; i < m_openSet.size(); ++i) {
        const int32_t difference = m_nodes[m_openSet[i]].fScore - m_nodes[m_openSet[best]].fScore;
        if (difference < 0 || (difference == 0 && m_openSet[i] > m_openSet[best])) best = i;
    }
    const int32_t index = m_openSet[best];
    // The order of the open set has no meaning, as ties go by cell index, so the last entry can
    // fill the gap.
    m_openSet[best] = m_openSet.back();
    m_openSet.pop_back();
    m_nodes[index].isOpen = false;
    return index;
}

void GridPathFinder::AddNeighbor(int32_t current, int32_t x, int32_t y, const IHeuristic& heuristic) {
    const Cell* cell = m_grid.Get(x, y);
    if (!cell || !cell->Exists() || !heuristic.IsValid(*cell)) return;
    const int32_t index = IndexOf(*cell);
    // A step that gave something back could lead round in a ring for ever.
    const int32_t step = std::max(heuristic.GetStepScore(*m_grid.Get(current), *cell), 0);
    const int32_t score = BoundedSum(m_nodes[current].gScore, step);
    // Equal cost is rejected as well; otherwise free steps could send the search back and forth
    // between two cells for ever.
    if (score >= m_nodes[index].gScore) return;
    // A cell that was left already may be entered again on a better way.
    Open(index, {current, score, BoundedSum(score, heuristic.GetScoreEstimate(*cell))});
}

void GridPathFinder::ReconstructPath(int32_t target, GenericList<Cell*>& path) const {
    path.Clear();
    // Only the source has no previous cell, and its -1 ends the walk back.
    for (int32_t index = target; index >= 0; index = m_nodes[index].previous) path.Add(m_grid.Get(index));
    path.Reverse();
}

} // namespace Core::GameShared
