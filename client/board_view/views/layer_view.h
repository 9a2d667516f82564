#pragma once

#include "client/board_view/views/grid_object_view.h"
#include "client/common.h"

namespace Dunmere {

// A layer, which lies in a cell below or above its tile: dust, carpet, nets.
class LayerView : public GridObjectView {
public:
    void PostInit(MatchGroup group) override;
    ObjectiveType GetObjectiveType() const override;
    Type ObjectType() const override { return Type::Layer; }
    Task CoHighlightGoal(std::int64_t progressLeft) override; // nothing
    void SetSortingOrder(int order) override;                 // above those below it in the cell

    // What the layer is. Set before `PostInit`.
    void SetLayer(LayerType type, LayerType objectiveAlias, int indexInCell) {
        m_layerType = type;
        m_objectiveAlias = objectiveAlias;
        m_indexInCell = indexInCell;
    }
    LayerType GetLayerType() const { return m_layerType; }
    LayerType ObjectiveAlias() const { return m_objectiveAlias; }
    int IndexInCell() const { return m_indexInCell; } // 0 at the bottom

    bool IsOverlayLayer() const { return m_isOverlayLayer; }
    bool InheritAnimationsFromTile() const { return m_inheritAnimationsFromTile; }

private:
    LayerType m_layerType{};
    LayerType m_objectiveAlias{}; // as what it counts for objectives
    int m_indexInCell = 0;

    // Set by the template
    bool m_isOverlayLayer = false; // it is drawn above the tile
    bool m_inheritAnimationsFromTile = false;

    BOOST_DESCRIBE_CLASS(LayerView, (GridObjectView), (), (), (m_isOverlayLayer, m_inheritAnimationsFromTile))
};

} // namespace Dunmere
