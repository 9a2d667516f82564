#pragma once

#include "client/common.h"
#include "client/piece_visuals/paths/block_custom_shape.h"
#include "client/piece_visuals/paths/tile_path_visuals.h"

#include <string>
#include <utility>
#include <vector>

namespace Dunmere {

class TileView;

// A tile of a sign. The head, which has the path, lays a piece on its own cell and on each of the path, and counts the
// sign. A tile that has been given no piece is a plain sprite.
class AreaTilePathVisuals : public TilePathVisuals {
public:
    using Piece = Ref<BlockCustomShapeTileView>;

    // By the sides on which an unturned piece goes on.
    struct Blueprints {
        Piece one;                // none
        Piece clockwise;          // below and right
        Piece counterClockwise;   // below and left
        Piece straight;           // above and below
        Piece straightCrossRight; // all but left
        Piece straightCrossLeft;  // all but right
        Piece cap;                // above
        Piece center;             // all
    };

    void Dispose(bool immediate) override;
    void SetSortingLayer(const std::string& layer) override;
    void SetSortingOrder(int order) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;
    Task CoCollected() override;
    void CreatePathVisuals(const TilePath& path) override;
    void CreateEditorVisuals(const Instance& instance, const TilePath& path, const TilePathViewConfig& config,
                             SceneObject endPiece, Ref<Engine::Transform> parent, std::vector<SceneObject>& list,
                             const PointToPosition& pointToPosition) override;

    // The piece for a cell of the shape, and by how many degrees it is turned.
    std::pair<Piece, float> GetBlueprint(Point position, const TilePath& shape) const;

private:
    struct Item {
        Ref<TileView> tileView;
        Piece view;
    };

    static bool PathContains(const TilePath& shape, int x, int y) { return shape.Contains(Point(x, y)); }
    void InitPathTile(AreaTilePathVisuals& visuals, const TilePath& shape);
    void InitEditorPathTile(Point point, const TilePath& shape, Ref<Engine::Transform> parent,
                            std::vector<SceneObject>& list, const PointToPosition& pointToPosition) const;
    void SetUpPiece(BlockCustomShapeTileView& piece, float rotation, int order) const;
    void DisposeItems();
    void TransitionItems(Transition transition, GridView& board, Tasks& tasks);
    void TransitionInItems(Ref<GridView> gridView, Tasks& tasks);
    void TransitionOutItems(Ref<GridView> gridView, Tasks& tasks);

    // Set by the template
    Blueprints m_blueprints;
    Ref<BlockCustomShapeTilesViewController> m_pathControllerBlueprint;

    std::string m_sortingLayer = "Default";
    int m_sortingOrder = 0;
    Piece m_blockView;                                           // on this cell, while the controller exists
    Ref<BlockCustomShapeTilesViewController> m_parentController; // of its sign

    // Only the head has these
    std::vector<Item> m_items;
    Ref<BlockCustomShapeTilesViewController> m_pathController;

    BOOST_DESCRIBE_CLASS(AreaTilePathVisuals, (TilePathVisuals), (), (), (m_blueprints, m_pathControllerBlueprint))
};
BOOST_DESCRIBE_STRUCT(AreaTilePathVisuals::Blueprints, (),
                      (one, clockwise, counterClockwise, straight, straightCrossRight, straightCrossLeft, cap, center))

} // namespace Dunmere
