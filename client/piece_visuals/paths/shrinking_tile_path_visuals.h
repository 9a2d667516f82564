#pragma once

#include "client/board_view/views/tile_path_view.h"
#include "client/common.h"
#include "client/piece_visuals/paths/tile_path_visuals.h"

namespace Dunmere {

// A piece of a path that becomes shorter: two lines that meet in the middle of the cell.
class ShrinkingTilePathView : public TilePathView {
public:
    void Init(int id, Point thisPoint, Point prevPoint, Point nextPoint, const TilePathViewConfig& config) override;
    void DisappearOut(float duration); // and back to its pool

private:
    Ref<Engine::Transform> m_inLine, m_outLine; // towards the tile, and towards the end

    BOOST_DESCRIBE_CLASS(ShrinkingTilePathView, (TilePathView), (), (), (m_inLine, m_outLine))
};

// A path that is pulled in cell by cell. It does not glow yet while it is charged.
class ShrinkingTilePathVisuals : public TilePathVisuals {
public:
    const TilePath& Path() const { return PathPoints(); }
    void ChargeChanged(int /*currentCharge*/) {}
    void ShrinkingStarted(float duration); // by one cell

private:
    BOOST_DESCRIBE_CLASS(ShrinkingTilePathVisuals, (TilePathVisuals), (), (), ())
};

} // namespace Dunmere
