#include "client/piece_visuals/objectives/meta_collectible_visuals.h"

namespace Dunmere {

void MetaCollectibleVisuals::Init(Engine::Ref<ElementView> view, Engine::Ref<Engine::Transform> visualsRoot,
                                  bool isOverlay) {
    SpriteVisuals::Init(view, visualsRoot, isOverlay);
    m_hasBeenCollected = false;
}

void MetaCollectibleVisuals::TryShowCollectibleFx() {
    if (!std::exchange(m_hasBeenCollected, true)) CreateFx(m_metaCollectibleFx, false, 2);
}

Kesmar::Task MetaCollectibleVisuals::CoMatched(int indexInMatch) {
    TryShowCollectibleFx();
    return SpriteVisuals::CoMatched(indexInMatch);
}
Kesmar::Task MetaCollectibleVisuals::CoCollected() {
    TryShowCollectibleFx();
    return SpriteVisuals::CoCollected();
}

} // namespace Dunmere
