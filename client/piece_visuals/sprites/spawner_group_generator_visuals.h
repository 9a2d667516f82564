#pragma once

#include "client/common.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"

namespace Dunmere {

class TileView;

// Where new tiles come from: it shows small ones of those that may come.
class SpawnerGroupGeneratorVisuals : public SpriteVisuals {
public:
    struct AnchorConfig {
        std::vector<Ref<Engine::Transform>> anchors;
    };

    void PostInit(MatchGroup group) override;
    void Dispose(bool immediate) override;

private:
    void AddGeneratedTile(const std::shared_ptr<const GroupedTileType>& tile, const AnchorConfig& anchors);

    std::vector<AnchorConfig> m_itemAnchors; // for one tile, for two, ...
    std::vector<Ref<TileView>> m_views;

    BOOST_DESCRIBE_CLASS(SpawnerGroupGeneratorVisuals, (SpriteVisuals), (), (), (m_itemAnchors))
};
BOOST_DESCRIBE_STRUCT(SpawnerGroupGeneratorVisuals::AnchorConfig, (), (anchors))

} // namespace Dunmere
