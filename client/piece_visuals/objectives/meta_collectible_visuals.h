#pragma once

#include "client/common.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"

namespace Dunmere {

// The mark of something that the player collects for the world outside, on the piece that carries it.
class MetaCollectibleVisuals : public SpriteVisuals {
public:
    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    Task CoMatched(int indexInMatch) override;
    Task CoCollected() override;

    const std::string& Type() const { return m_type; }
    void SetType(std::string type) { m_type = std::move(type); }
    void TryShowCollectibleFx(); // once in a life

private:
    Effects m_metaCollectibleFx;
    bool m_hasBeenCollected = false;
    std::string m_type;

    BOOST_DESCRIBE_CLASS(MetaCollectibleVisuals, (SpriteVisuals), (), (), (m_metaCollectibleFx))
};

// The look of what the player rescues.
class RescueItemVisuals : public SpriteVisuals {
    BOOST_DESCRIBE_CLASS(RescueItemVisuals, (SpriteVisuals), (), (), ())
};

} // namespace Dunmere
