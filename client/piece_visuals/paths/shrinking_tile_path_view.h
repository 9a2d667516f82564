#pragma once

#include "client/board_view/views/tile_path_view.h"
#include "client/common.h"
#include "engine/drawing/assets/material.h"
#include "engine/objects/transform.h"

namespace Dunmere {

// A piece of a path that becomes shorter. It is either two lines that meet in the middle of the cell, or one of three
// shapes, which share a material with the rest of their path and can glow.
class ShrinkingTilePathView : public TilePathView {
public:
    void Init(int id, Point thisPoint, Point prevPoint, Point nextPoint, const TilePathViewConfig& config) override;
    void DisappearOut(float duration); // the end passes over it; then it goes back to its pool
    void DisappearIn(float duration);  // the end comes next to it
    void StartGlow(float duration);
    void StopGlow(float duration);

private:
    using Shape = Ref<Engine::SceneObject>;
    using Material = Ref<Engine::Material>;

    bool IsLine() const { return m_inLine && m_outLine; }
    Material SharedCopy(const Material& source, const char* purpose) const;
    void SetNormalMaterial(Shape root) const;
    void AnimateDisappearingMaterial(Shape root, float duration);
    void AnimateAmplitude(Shape root, Material material, float duration) const;
    void FadeGlow(float glow, float duration);

    // Set by the template. Unturned, a line points to the right, and a shape is entered from below.
    Ref<Engine::Transform> m_inLine, m_outLine; // towards the tile, and towards the end
    Shape m_curveClockwise, m_curveCounterClockwise, m_straight;
    Material m_normalMaterial;
    Material m_disappearMaterial; // none: a shape goes at once
    float m_shaderMaxAmplitude = 0.02f;
    float m_shaderMaxGlow = 1;

    Material m_normalMaterialInstance;
    Tween m_glowTween;
    bool m_isGlowing = false;
    float m_glow = 0;

    BOOST_DESCRIBE_CLASS(ShrinkingTilePathView, (TilePathView), (), (),
                         (m_inLine, m_outLine, m_curveClockwise, m_curveCounterClockwise, m_straight, m_normalMaterial,
                          m_disappearMaterial, m_shaderMaxAmplitude, m_shaderMaxGlow))
};

} // namespace Dunmere
