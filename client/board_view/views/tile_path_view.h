#pragma once

#include "client/common.h"
#include "client/framework/graphics/sorting.h"
#include "core/board/runtime/point.h"

#include <string>

namespace Dunmere {

class TilePathViewConfig;

// One piece of the path of a tile.
class TilePathView : public Kesmar::Behaviour {
public:
    virtual void Init(int id, Point thisPoint, Point prevPoint, Point nextPoint, const TilePathViewConfig& config);
    void SetSorting(const std::string& sortingLayer, int sortingOrder);
    int Id() const { return m_id; }

private:
    int m_id = 0;

    BOOST_DESCRIBE_CLASS(TilePathView, (Kesmar::Behaviour), (), (), ())
};

// How the path of a tile is drawn.
class TilePathViewConfig : public Kesmar::Behaviour {
public:
    Ref<TilePathView> StartBlueprint() const { return m_startBlueprint; } // in the cell of the tile, or none
    Ref<TilePathView> Blueprint() const { return m_blueprint; }           // in all others; none: no path
    const Kesmar::SortingSettings& Sorting() const { return m_sorting; }
    bool ShouldRotatePathViews() const { return m_shouldRotatePathViews; }
    bool ShouldRotateEndPiece() const { return m_shouldRotateEndPiece; }

private:
    Ref<TilePathView> m_startBlueprint;
    Ref<TilePathView> m_blueprint;
    Kesmar::SortingSettings m_sorting;
    bool m_shouldRotatePathViews = true;
    bool m_shouldRotateEndPiece = true;

    BOOST_DESCRIBE_CLASS(TilePathViewConfig, (Kesmar::Behaviour), (), (),
                         (m_startBlueprint, m_blueprint, m_sorting, m_shouldRotatePathViews, m_shouldRotateEndPiece))
};

} // namespace Dunmere
