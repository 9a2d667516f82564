#pragma once

#include "client/board_view/views/grid_object_view.h"
#include "client/common.h"

namespace Dunmere {

class LayerView;

// A tile: a colour, a booster, a blocker. Layers of its cell that say so in their template play what happens to it too.
class TileView : public GridObjectView {
public:
    void PostInit(MatchGroup group) override;
    void Dispose(bool immediate) override;
    ObjectiveType GetObjectiveType() const override;
    Type ObjectType() const override { return Type::Tile; }
    void AddForce(Vector2 force) override; // not once it is collected
    void StopSuggest() override;
    Task CoStartGlow() override;
    Task CoStopGlow() override;
    Task CoMatched(int indexInMatch) override;
    Task CoCollected() override;
    Task CoSuggest(std::optional<Point> target) override;
    void CascadeStarted() override;
    Task CoCascaded() override;

    // After a match its visuals remove it.
    virtual bool DisposeManuallyAfterMatching() const { return true; }
    bool WillBeCollected() const; // by a consumer, or for an objective that is still open
    void MakeOverlay();
    std::vector<Ref<LayerView>> AssociatedAnimatedLayer() const;

    // What the tile is. Set before `PostInit`.
    void SetTile(std::shared_ptr<const GroupedTileType> tile, TileType objectiveAlias, MatchGroup group) {
        m_groupedTile = std::move(tile);
        m_objectiveAlias = objectiveAlias;
        m_group = group;
        m_childDepth = 0;
    }
    const std::shared_ptr<const GroupedTileType>& GroupedTile() const { return m_groupedTile; }
    const GroupedTileType* Child() const; // the tile inside it
    TileType ObjectiveAlias() const { return m_objectiveAlias; }
    MatchGroup Group() const { return m_group; }
    int ChildDepth() const { return m_childDepth; } // how many tiles it is inside of
    void SetChildDepth(int depth) { m_childDepth = depth; }

    bool MoveToSpawnPointOnMatch() const { return m_moveToSpawnPointOnMatch; }
    bool IgnoreLightningHit() const { return m_ignoreLightningHit; }
    bool ShouldApplyCascadeForce() const { return m_shouldApplyCascadeForce; }

private:
    std::shared_ptr<const GroupedTileType> m_groupedTile;
    TileType m_objectiveAlias{}; // as what it counts for objectives
    MatchGroup m_group{};
    int m_childDepth = 0;

    // Set by the template
    bool m_moveToSpawnPointOnMatch = true; // where a match makes a booster
    bool m_ignoreLightningHit = false;
    bool m_shouldApplyCascadeForce = true; // it wobbles when it lands

    BOOST_DESCRIBE_CLASS(TileView, (GridObjectView), (), (),
                         (m_moveToSpawnPointOnMatch, m_ignoreLightningHit, m_shouldApplyCascadeForce))
};

} // namespace Dunmere
