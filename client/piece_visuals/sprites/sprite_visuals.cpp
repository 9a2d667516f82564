/*
 * Draws a piece with one main sprite renderer and some secondary ones, or leaves the drawing to
 * the armature overrides when there are any. Init finds the renderers and shows the idle sprite;
 * PostInit then brings in the skin and the hit points of the view, so it has to come second. Later
 * events choose a SpriteDef and pass it through SetSprite, while hit points also renew the
 * automatic skin.
 */
#include "client/piece_visuals/sprites/sprite_visuals.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/audio/audio_wrapper.h"
#include "engine/log/log.h"

#include <algorithm>

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;
using Kesmar::SortingOrderOffset;

void SpriteVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    if (!m_renderer) m_renderer = getInChildren<Engine::SpriteRenderer>();
    // Read once here and added in each SetSortingOrder, so an offset changed later has no effect
    // until the next Init.
    m_rendererSortingOrderOffset = m_renderer ? SortingOrderOffset::Of(*m_renderer) : 0;
    if (!m_spineOverrides) m_spineOverrides = get<ArmatureSpriteOverrides>();
    if (m_spineOverrides) m_spineOverrides->Init();
    Visuals::Init(view, visualsRoot, isOverlay);
    SetSprite(m_sprites.idle);
    RenewIdleFx(m_createdIdleFx, m_idleFx, m_renderer ? m_renderer->transform() : transform());
}

void SpriteVisuals::PostInit(MatchGroup group) {
    AutoSkin();
    if (m_spineOverrides) m_spineOverrides->PostInit(group);
    // A view of another kind keeps the idle sprite from Init.
    if (const auto view = Engine::as<GridObjectView>(m_view)) SetHitPoints(view->HitPoints());
}

void SpriteVisuals::SetVisible(bool visible) {
    if (m_renderer) m_renderer->setEnabled(visible);
}

void SpriteVisuals::SetHitPoints(int hitPointsLeft) {
    // Zero or less looks like the last hit point, which also keeps the index below from going
    // negative.
    hitPointsLeft = std::max(hitPointsLeft, 1);
    // With two damaged entries, 1 shows the first, 2 the second and 3 the idle sprite, while 4 has
    // no look: the sprite is cleared and an error logged.
    const int worse = int(m_sprites.damaged.size()); // than idle
    if (m_spineOverrides) {
        m_spineOverrides->SetHitPoints(hitPointsLeft);
    } else if (hitPointsLeft <= worse) {
        SetSprite(m_sprites.damaged[std::size_t(hitPointsLeft - 1)]);
    } else if (hitPointsLeft == worse + 1) {
        SetSprite(m_sprites.idle);
    } else if (m_renderer) {
        m_renderer->sprite = nullptr;
        Engine::Log::error("Missing state for " + std::to_string(hitPointsLeft) + " hit points: " + name(), this);
    }
    m_hitPointsLeft = hitPointsLeft;
    // Comes after the sprite and the stored count: the skin name may contain the count, and a skin
    // that dresses the same renderer has the last word.
    AutoSkin();
}

void SpriteVisuals::SetSprite(const SpriteDef& spriteDef) {
    if (m_spineOverrides || !m_renderer || !spriteDef.sprite) return;
    m_renderer->sprite = spriteDef.sprite;
    if (spriteDef.material) m_renderer->setSharedMaterial(spriteDef.material);
    m_renderer->colour = spriteDef.color;
    // Emptied first, so that a secondary renderer which the new look does not mention shows
    // nothing from the look before.
    for (const auto& renderer : m_secondaryRenderers) renderer->sprite = nullptr;
    for (const SecondarySpriteDef& secondary : spriteDef.secondarySprites) {
        secondary.renderer->sprite = secondary.sprite;
    }
}

void SpriteVisuals::AutoSkin() {
    if (!m_autoSkin) return;
    std::string skin;
    if (const auto tile = Engine::as<TileView>(m_view)) {
        // A red tile with 2 hit points asks for "red", or for "red2" when hit points count. A view
        // that is no tile has only the number, if that.
        skin = Base::lower(Base::enumName(tile->Group()));
    }
    if (m_skinHitPoints) skin += std::to_string(m_hitPointsLeft);
    SetSkin(skin);
}

void SpriteVisuals::SetSkin(const std::string& skinName) {
    m_skinName = skinName;
    if (const SkinnedSprite::Skin* skin = GetSkin(skinName)) skin->Apply();
}

void SpriteVisuals::SetSortingLayer(const std::string& layer) {
    if (m_renderer) m_renderer->setSortingLayer(layer);
    if (m_spineOverrides) m_spineOverrides->SetSortingLayer(layer);
    for (const auto& renderer : m_secondaryRenderers) renderer->setSortingLayer(layer);
}

void SpriteVisuals::SetSortingOrder(int order) {
    // The overrides get the order before the offset of the main renderer is added. The secondary
    // ones count from the main one: order 10 with offsets 2 and 1 gives 12 and 13.
    if (m_spineOverrides) m_spineOverrides->SetSortingOrder(order);
    order += m_rendererSortingOrderOffset;
    if (m_renderer) m_renderer->setSortingOrder(order);
    for (const auto& renderer : m_secondaryRenderers) {
        renderer->setSortingOrder(order + SortingOrderOffset::Of(*renderer));
    }
}

Task SpriteVisuals::CoMatched(int) {
    SetSprite(m_sprites.matched);
    co_return;
}

Task SpriteVisuals::CoDamaged(int hitPointsLeft, MatchGroup) {
    // Has to run before SetHitPoints, as the effect is chosen by the count before the hit.
    CreateHitFx();
    // The last hit shows its effect but plays no damage sound and keeps the look and the stored
    // count.
    if (hitPointsLeft <= 0) co_return;
    AudioWrapper::Post(m_damagedAudioEvent, m_view->object());
    SetHitPoints(hitPointsLeft);
}

void SpriteVisuals::PostCollectedSound() const { AudioWrapper::Post(m_collectedAudioEvent, m_view->object()); }

Task SpriteVisuals::CoCollected() {
    PostCollectedSound();
    CreateCollectFx();
    SetSprite(m_sprites.collected);
    co_return;
}

Task SpriteVisuals::CoDetected() {
    SetSprite(m_sprites.detected);
    co_return;
}

void SpriteVisuals::CreateFx(const Effects& effects, bool useParticleSystemCache, float destroyDelay) {
    const Vector3 place = m_visualsRoot->position();
    // The delay matters only for pooled effects, and is not used on this path.
    if (useParticleSystemCache) return EmitFx(effects, place);
    PlacePooledFx(effects, m_view->GridView()->transform(), place, destroyDelay);
}

void SpriteVisuals::CreateHitFx() { CreateFx(ChooseHitFx(m_hpHitFx, m_hitFx, m_hitPointsLeft), true, 2); }

void SpriteVisuals::CreateCollectFx() { CreateFx(m_collectFx, true, 2); }

} // namespace Dunmere
