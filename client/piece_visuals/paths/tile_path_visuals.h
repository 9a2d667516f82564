#pragma once

#include "client/common.h"
#include "client/framework/signals/ingame_events.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"
#include "core/board/runtime/generic_list.h"

#include <functional>
#include <string>
#include <vector>

namespace Core::GameShared {
class GridObjectInstance;
} // namespace Core::GameShared

namespace Dunmere {

class TilePathView;
class TilePathViewConfig;

// Visuals of a tile that has a path of cells.
class ITilePathVisuals {
public:
    using TilePath = GenericList<Point>; // from the cell beside the tile to the end
    using Instance = Core::GameShared::GridObjectInstance;
    using SceneObject = Ref<Engine::SceneObject>;
    using PointToPosition = std::function<Vector3(Point)>;

    virtual ~ITilePathVisuals() = default;
    virtual void CreatePathVisuals(const TilePath& path) = 0; // in place of those there were
    // The same pieces without a board: plain objects below `parent`. They are added to `list`, and are the caller's.
    virtual void CreateEditorVisuals(const Instance& instance, const TilePath& path, const TilePathViewConfig& config,
                                     SceneObject endPiece, Ref<Engine::Transform> parent,
                                     std::vector<SceneObject>& list, const PointToPosition& pointToPosition) = 0;
};

// Lays pieces along the path of its tile, as the TilePathViewConfig beside the view of the tile says, and turns the
// tile at the end.
class TilePathVisuals : public SpriteVisuals, public ITilePathVisuals {
public:
    using Tasks = GameEvents::Ingame::Tasks;

    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void Dispose(bool immediate) override;
    void SetSortingLayer(const std::string& layer) override; // the pieces stay as they were laid
    void SetSortingOrder(int order) override;
    Task CoCollected() override;
    void CreatePathVisuals(const TilePath& path) override;
    void CreateEditorVisuals(const Instance& instance, const TilePath& path, const TilePathViewConfig& config,
                             SceneObject endPiece, Ref<Engine::Transform> parent, std::vector<SceneObject>& list,
                             const PointToPosition& pointToPosition) override;

    // In degrees, of a piece that points up: from the one cell to the other.
    static float GetEndPieceRotation(Point prevPoint, Point thisPoint);

protected:
    using Transition = Task (GridView::*)(SceneObject, Point);

    const TilePath& PathPoints() const { return m_path; }
    std::vector<Ref<TilePathView>>& PathViews() { return m_pathViews; }
    Ref<TilePathVisuals> EndPiece() const { return m_endPiece; }
    // A piece comes or goes with a cell, unless it is out of sight.
    static void StartTransition(Transition transition, GridView& board, SceneObject piece, Point cell, Tasks& tasks);

private:
    void RemovePathViews(bool immediate);
    void TransitionPath(Transition transition, GridView& board, Tasks& tasks);
    void TransitionInPath(Ref<GridView> gridView, Tasks& tasks);
    void TransitionOutPath(Ref<GridView> gridView, Tasks& tasks);

    // Set by the template
    std::vector<Ref<Engine::Renderer>> m_renderers; // none: all below

    TilePath m_path;
    std::vector<Ref<TilePathView>> m_pathViews; // the first may be in the cell of the tile itself
    Ref<TilePathVisuals> m_endPiece;

    BOOST_DESCRIBE_CLASS(TilePathVisuals, (SpriteVisuals), (), (), (m_renderers))
};

} // namespace Dunmere
