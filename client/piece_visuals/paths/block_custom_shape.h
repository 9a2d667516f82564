#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/framework/tasks/co.h"
#include "engine/drawing/scene/renderer.h"
#include "engine/motion/clip_player.h"
#include "engine/objects/transform.h"

#include <string>
#include <vector>

class BlockCustomShapeTilesViewController;

// One cell of a sign: a part of its outline, and a lamp that a hit lights.
class BlockCustomShapeTileView : public Kesmar::Behaviour {
public:
    void Init();     // when it has been turned and stands below its controller
    Running OnHit(); // none when it is lit, or about to be
    void AnimateIdle();
    Running AnimateComplete();

    bool IsLighted() const { return m_isLighted; }
    bool IsNotLightingUp() const;
    bool IsNotCompleting() const;

    void SetSortingLayer(const std::string& layer);
    void SetSortingOrder(int order);

private:
    Task CoLightUp();
    Task CoComplete();

    // Set by the template
    Ref<Engine::ClipPlayer> m_animation;
    Ref<Engine::Transform> m_lampRoot; // stays upright
    Ref<Engine::Renderer> m_baseRenderer;

    bool m_isLighted = false;

    BOOST_DESCRIBE_CLASS(BlockCustomShapeTileView, (Kesmar::Behaviour), (), (),
                         (m_animation, m_lampRoot, m_baseRenderer))
};

// A sign as a whole. Its cells stand below it and share its material, whose light its clips change.
class BlockCustomShapeTilesViewController : public Kesmar::Behaviour {
public:
    void OnAwake() override;
    void OnDestroy() override;
    void OnEnable() override;
    void OnUpdate() override { SetMatValues(); }

    void OnHit();
    Running OnComplete();
    bool IsCompleting() const { return m_isCompleting; }
    bool HasCompleted() const { return m_hasCompleted; }

    std::vector<Ref<BlockCustomShapeTileView>>& Views() { return m_views; }
    const Ref<Engine::Material>& BaseMaterial() const { return m_baseMaterial; }

private:
    static constexpr float NEON_INTENSITY = 1, NEON_SPOT_INTENSITY = 1.2f; // at rest

    void SetMatValues();
    Task CoComplete(Kesmar::CoroutineList cells);

    // Set by the template
    Ref<Engine::Material> m_mat;
    float m_neonIntensity = NEON_INTENSITY;
    float m_neonSpotIntensity = NEON_SPOT_INTENSITY;
    float m_neonGlareSpeed = 0.5f;
    Ref<Engine::ClipPlayer> m_animation; // none: the one beside it

    std::vector<Ref<BlockCustomShapeTileView>> m_views;
    Ref<Engine::Material> m_baseMaterial;
    bool m_isCompleting = false;
    bool m_hasCompleted = false;

    BOOST_DESCRIBE_CLASS(BlockCustomShapeTilesViewController, (Kesmar::Behaviour), (), (),
                         (m_mat, m_neonIntensity, m_neonSpotIntensity, m_neonGlareSpeed, m_animation))
};
