/*
 * Starts the collectible effect when the piece is matched or collected, whichever comes first,
 * then hands over to the sprite's own coroutine.
 */
#include "client/piece_visuals/objectives/meta_collectible_visuals.h"

namespace Dunmere {

void MetaCollectibleVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    SpriteVisuals::Init(view, visualsRoot, isOverlay);
    // Arms the effect again when the same object is initialised anew.
    m_hasBeenCollected = false;
}

void MetaCollectibleVisuals::TryShowCollectibleFx() {
    if (!std::exchange(m_hasBeenCollected, true)) CreateFx(m_metaCollectibleFx, false, 2);
}

Task MetaCollectibleVisuals::CoMatched(int indexInMatch) {
    TryShowCollectibleFx();
    return SpriteVisuals::CoMatched(indexInMatch);
}
Task MetaCollectibleVisuals::CoCollected() {
    TryShowCollectibleFx();
    return SpriteVisuals::CoCollected();
}

} // namespace Dunmere
