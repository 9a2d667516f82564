#pragma once

#include "client/common.h"
#include "client/piece_visuals/paths/tile_path_visuals.h"
#include "engine/motion/clip_player.h"

#include <vector>

namespace Dunmere {

// A path that is pulled in cell by cell, and glows while its tile is charged. The tiles on the path and at its end have
// these visuals too, without a path of their own.
class ShrinkingTilePathVisuals : public TilePathVisuals {
public:
    void OnAwake() override;
    void PostInit(MatchGroup group) override;
    void Dispose(bool immediate) override;
    Task CoCollected() override;

    const TilePath& Path() const { return PathPoints(); }
    void ShrinkingStarted(float duration); // by one cell
    void ChargeChanged(int currentCharge) { currentCharge > 0 ? StartGlow() : StopGlow(); }
    void StartGlow();
    void StopGlow();

private:
    void InitGlowVisuals();
    void PlayShrinking() const;
    Tween FadeGlow(float alpha, Ease ease) const;

    // Set by the template
    Ref<Engine::SpriteRenderer> m_glow;
    float m_glowFadeDuration = 0.3f;
    Ref<Engine::ClipPlayer> m_animator; // its default clip shows a step

    float m_glowAlpha = 0; // as in the template
    bool m_isGlowing = false;
    std::vector<Ref<ShrinkingTilePathVisuals>> m_glowVisuals; // of the tiles that it has lit

    BOOST_DESCRIBE_CLASS(ShrinkingTilePathVisuals, (TilePathVisuals), (), (), (m_glow, m_glowFadeDuration, m_animator))
};

} // namespace Dunmere
