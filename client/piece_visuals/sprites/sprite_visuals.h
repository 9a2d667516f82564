#pragma once

#include "client/board_view/visuals/visuals.h"
#include "client/common.h"
#include "client/piece_visuals/animation/armature_sprite_overrides.h"
#include "client/piece_visuals/effects/piece_effects.h"
#include "client/piece_visuals/sprites/skinned_sprite.h"

namespace Dunmere {

// The look of a piece that is drawn with sprites: one for each number of hit points, and others for the moments of its
// life, with effects and sounds. An ArmatureSpriteOverrides on the same object draws in their place.
class SpriteVisuals : public Visuals {
public:
    struct SecondarySpriteDef {
        Ref<Engine::SpriteRenderer> renderer;
        Ref<Engine::Sprite> sprite;
    };
    struct SpriteDef {
        Ref<Engine::Sprite> sprite; // none: the look stays as it is
        Engine::Colour color;
        Ref<Engine::Material> material;
        std::vector<SecondarySpriteDef> secondarySprites;
    };
    struct Sprites {
        SpriteDef idle; // with one hit point more than there are entries in `damaged`
        SpriteDef matched;
        std::vector<SpriteDef> damaged; // with 1, 2, 3 ... hit points left
        SpriteDef collected;
        SpriteDef detected;
    };

    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void PostInit(MatchGroup group) override;
    void SetVisible(bool visible) override;
    void SetHitPoints(int hitPointsLeft) override;
    void SetSortingLayer(const std::string& layer) override;
    void SetSortingOrder(int order) override;
    Task CoMatched(int indexInMatch) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;
    Task CoCollected() override;
    Task CoDetected() override;

    virtual void SetSprite(const SpriteDef& spriteDef);
    const Sprites& GetSprites() const { return m_sprites; }
    void SetSkin(const std::string& skinName); // an unknown one changes nothing
    const SkinnedSprite::Skin* GetSkin(const std::string& name) const {
        return SkinnedSprite::Skin::Find(m_skins, name);
    }

protected:
    // Effects of the shared cache end by themselves, others go back to their pool after the delay.
    void CreateFx(const Effects& effects, bool useParticleSystemCache, float destroyDelay);
    void CreateHitFx();
    void CreateCollectFx();
    void PostCollectedSound() const;
    Ref<Engine::SpriteRenderer> MainRenderer() const { return m_renderer; }
    int HitPointsLeft() const { return m_hitPointsLeft; }

private:
    void AutoSkin();

    // Set by the template
    Sprites m_sprites;
    Effects m_hitFx;
    std::vector<HPHitFx> m_hpHitFx; // in place of those, by the hit points before the hit
    Effects m_collectFx;
    Effects m_idleFx; // for as long as the piece lives
    std::vector<SkinnedSprite::Skin> m_skins;
    bool m_autoSkin = false;      // called after the colour of the tile: "red"
    bool m_skinHitPoints = false; // and its hit points: "red2"
    std::string m_damagedAudioEvent;
    std::string m_collectedAudioEvent;
    Ref<Engine::SpriteRenderer> m_renderer; // none: the first one below
    std::vector<Ref<Engine::SpriteRenderer>> m_secondaryRenderers;
    Ref<ArmatureSpriteOverrides> m_spineOverrides;

    Effects m_createdIdleFx;
    std::string m_skinName;
    int m_hitPointsLeft = 0;
    int m_rendererSortingOrderOffset = 0;

    BOOST_DESCRIBE_CLASS(SpriteVisuals, (Visuals), (), (),
                         (m_sprites, m_hitFx, m_hpHitFx, m_collectFx, m_idleFx, m_skins, m_autoSkin, m_skinHitPoints,
                          m_damagedAudioEvent, m_collectedAudioEvent, m_renderer, m_secondaryRenderers,
                          m_spineOverrides))
};
BOOST_DESCRIBE_STRUCT(SpriteVisuals::SecondarySpriteDef, (), (renderer, sprite))
BOOST_DESCRIBE_STRUCT(SpriteVisuals::SpriteDef, (), (sprite, color, material, secondarySprites))
BOOST_DESCRIBE_STRUCT(SpriteVisuals::Sprites, (), (idle, matched, damaged, collected, detected))

} // namespace Dunmere
