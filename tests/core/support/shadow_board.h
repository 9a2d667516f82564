#pragma once

#include "core/support/recorder.h"

#include <cstdint>
#include <map>
#include <string>

namespace Core::GameShared {

class Grid;

// Builds the board from the reports alone, as a view does, to show that nothing changes on the board unreported.
// When the engine rests, `Text()` equals `TextOf(grid)`.
class ShadowBoard : public Recorder {
public:
    // One line for each cell that holds something: its tile and its layers from the bottom up, with id, type and hit
    // points.
    std::string Text() const { return Text(m_pieces); }
    static std::string TextOf(const Grid& grid);

    void ConveyorBeltGridObjectMoved(int32_t id, Point newPosition, std::optional<Point> warpIn) override;
    void TileCreated(int32_t id, const std::shared_ptr<const GroupedTileType>& groupedTile, TileType objectiveAlias,
                     MatchGroup group, int32_t hitPoints, Point position, int32_t objectiveValue,
                     int32_t childObjectiveValue, bool isBoosterBlocker) override;
    void TileCascaded(int32_t id, Point newPosition) override;
    void TileDamaged(int32_t id, int32_t hitPointsLeft, MatchGroup damageGroup, int64_t score,
                     int64_t totalScore) override;
    void TileConsumed(int32_t id, int32_t consumerId) override;
    void TilesSwapped(int32_t id1, Point p1, int32_t id2, Point p2, bool triggerBoosters) override;
    void LayerCreated(int32_t id, LayerType type, LayerType objectiveAlias, int32_t hitPoints, Point position,
                      int32_t objectiveValue, int32_t indexInCell) override;
    void LayerDamaged(int32_t id, int32_t hitPointsLeft, MatchGroup damageGroup, int64_t score,
                      int64_t totalScore) override;
    void GridObjectDisposed(int32_t id) override;
    void TilePathShrunk(int32_t shrinkingTileId, int32_t endPieceId, int32_t x, int32_t y) override;

private:
    struct Piece {
        std::string type;
        int32_t hitPoints;
        Point position;
        int64_t order; // in the cell: 0 for a tile, then the layers as they came
    };

    static std::string Text(const std::map<int32_t, Piece>& pieces);
    void Move(int32_t id, const Point& position);
    void SetHitPoints(int32_t id, int32_t hitPoints);

    std::map<int32_t, Piece> m_pieces;
    int64_t m_layersSeen = 0;
    int32_t m_eater = -1;
};

} // namespace Core::GameShared
