#pragma once

#include "client/board_view/effects/post_processing_effect.h"
#include "client/common.h"
#include "engine/drawing/scene/camera.h"
#include "engine/loop/routine.h"

#include <vector>

class PostProcessingStack;

// Has its camera draw into a texture, and the stack bring the picture to the screen. It is switched on only while there
// are effects.
class PostProcessingLayer : public Engine::Component {
public:
    void wake() override;
    void enable() override;
    void disable() override;
    void destroyed() override;

private:
    void BeforeRender();
    void ImageReady(Ref<Engine::RenderTexture> image);

    Ref<PostProcessingStack> m_postProcessingStack;
    Ref<Engine::Camera> m_camera;
    Ref<Engine::RenderTexture> m_cameraTargetTexture;

    BOOST_DESCRIBE_CLASS(PostProcessingLayer, (Engine::Component), (), (), (m_postProcessingStack))
};

// The effects on the picture of the main camera. Where some lie over one another, the larger bends what the smaller has
// bent; what would be too much is left out for the moment.
class PostProcessingStack : public Engine::Component {
public:
    using RenderTexture = Ref<Engine::RenderTexture>;
    using Texture = Ref<Engine::Texture>;

    struct PostProcessingEffectContainer {
        Ref<PostProcessingEffect> Effect;
        Ref<PostProcessingEffectCopy> CopyEffect; // travels with it
    };
    using Effects = std::vector<PostProcessingEffectContainer>;

    // By the names of their templates; an unknown one throws.
    void AddEffect(const std::string& type, Vector2 position, float sizeMultiplier);
    void AddEffect(const std::string& type, Vector2 position, Ref<Engine::Mesh> customMesh, float sizeMultiplier);
    void SetFullScreenEffect(const std::string& type, float lifeTime); // in place of the one there is
    static void AddEffectAt(const std::string& type, Vector3 place);   // in the world, as the main camera sees it

    void RenderImage(Texture source, RenderTexture destination); // none: to the screen
    static Effects GetFilteredEffects(const Effects& effects, int maxOverlaps);
    const Effects& AllEffects() const { return m_effects; }

    void wake() override;
    void update() override;

private:
    Ref<PostProcessingEffect> CreateEffect(const std::string& type, Vector2 position, float sizeMultiplier);
    void CopyExistingTexture(Texture source, RenderTexture destination, PostProcessingEffect& effect);
    void RenderEffects(const Effects& effects, Texture source, RenderTexture destination, RenderTexture copy);

    // Set by the scene
    int m_maxEffectOverlaps = 2;
    Ref<PostProcessingLayer> m_postProcessingLayer;
    std::vector<Ref<PostProcessingEffect>> m_effectBlueprints;
    std::vector<Ref<PostProcessingEffectFullScreen>> m_fullScreenEffectBlueprints;
    Ref<PostProcessingEffectCopy> m_copyEffectBlueprint;
    std::vector<Ref<Engine::Shader>> m_prewarmShaderOnStart;

    Engine::CommandList m_commandBuffer;
    Ref<PostProcessingEffectFullScreen> m_fullScreenEffect;
    Effects m_effects; // in the order in which they came
    Ref<PostProcessingEffectCopy> m_initialCopyEffect, m_finalCopyEffect;

    BOOST_DESCRIBE_CLASS(PostProcessingStack, (Engine::Component), (), (),
                         (m_maxEffectOverlaps, m_postProcessingLayer, m_effectBlueprints, m_fullScreenEffectBlueprints,
                          m_copyEffectBlueprint, m_prewarmShaderOnStart))
};

// Adds an effect to the screen where its object is, a moment after it has been switched on.
class ShockwaveEffectDelayed : public Engine::Component {
public:
    std::string effectName;
    float delay = 0.25f;
    void enable() override;

private:
    Engine::Routine AddEffect();

    BOOST_DESCRIBE_CLASS(ShockwaveEffectDelayed, (Engine::Component), (effectName, delay), (), ())
};
