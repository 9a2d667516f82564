/*
 * Adapts the grid object to layers: its objective comes from the alias, not from the layer's own
 * type.
 */
#include "client/board_view/views/layer_view.h"

#include "client/board_view/grid_view.h"
#include "core/board/config/objective.h"

namespace Dunmere {

void LayerView::PostInit(MatchGroup group) {
    GridObjectView::PostInit(group);
    FindIsObjective(Objective::ObjectiveFromLayer(m_objectiveAlias));
}

ObjectiveType LayerView::GetObjectiveType() const { return Objective::ObjectiveFromLayer(m_objectiveAlias); }

Task LayerView::CoHighlightGoal(std::int64_t) { co_return; }

void LayerView::SetSortingOrder(int order) {
    // Keeps the stack in order even when a base task passes 0.
    GridObjectView::SetSortingOrder(order + m_indexInCell * Dunmere::GridView::LAYER_INDEX_SORTING_OFFSET);
}

} // namespace Dunmere
