#pragma once

#include "client/common.h"
#include "client/framework/signals/ingame_events.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"
#include "core/board/runtime/generic_list.h"

#include <vector>

namespace Dunmere {

class TilePathView;

// Visuals of a tile that has a path of cells.
class ITilePathVisuals {
public:
    using TilePath = GenericList<Point>; // from the cell beside the tile to the end

    virtual ~ITilePathVisuals() = default;
    virtual void CreatePathVisuals(const TilePath& path) = 0; // in place of those there were
};

// Lays pieces along the path of its tile, as the TilePathViewConfig beside the view of the tile says, and turns the
// tile at the end. The pieces for the level editor do not exist yet.
class TilePathVisuals : public SpriteVisuals, public ITilePathVisuals {
public:
    using Tasks = GameEvents::Ingame::Tasks;

    void Dispose(bool immediate) override;
    Task CoCollected() override;
    void CreatePathVisuals(const TilePath& path) override;

    // In degrees, of a piece that points up: from the one cell to the other.
    static float GetEndPieceRotation(Point prevPoint, Point thisPoint);

protected:
    const TilePath& PathPoints() const { return m_path; }
    std::vector<Ref<TilePathView>>& PathViews() { return m_pathViews; }
    Ref<TilePathVisuals> EndPiece() const { return m_endPiece; }

private:
    void RemovePathViews(bool immediate);
    void TransitionInPath(Ref<GridView> gridView, Tasks& tasks);
    void TransitionOutPath(Ref<GridView> gridView, Tasks& tasks);

    TilePath m_path;
    std::vector<Ref<TilePathView>> m_pathViews; // the first may be in the cell of the tile itself
    Ref<TilePathVisuals> m_endPiece;

    BOOST_DESCRIBE_CLASS(TilePathVisuals, (SpriteVisuals), (), (), ())
};

} // namespace Dunmere
