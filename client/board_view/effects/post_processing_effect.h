#pragma once

#include "client/board_view/effects/mesh_builder.h"
#include "client/common.h"
#include "engine/drawing/gpu/command_list.h"
#include "engine/math/rect.h"

#include <string>

// Shows a part of the screen changed for a moment: the picture of the camera is drawn once more there, on a mesh, with
// a shader that bends it. Places go from -1 to 1 over the screen; a size counts halves of its height.
class PostProcessingEffect : public Engine::Component {
public:
    using MeshType = MeshBuilder::MeshType;

    void wake() override; // begins with what the template says
    void destroyed() override;
    void Initialize(Ref<Engine::Material> material, Vector2 position, float size, float lifeTime, MeshType meshType);
    bool UpdateEffect(float deltaTime); // false when its time is over
    void Render(Engine::CommandList& commands) const;
    bool Overlaps(Ref<PostProcessingEffect> other) const;
    void Dispose() { Engine::destroy(object()); }

    virtual float CurrentSize() const { return m_relativeSize * m_maxSize; }
    Engine::Rect Rectangle() const;
    const std::string& EffectName() const { return m_effectEffectName; }
    Vector2 Position() const { return m_position; }
    void SetPosition(Vector2 position);
    float MaxSize() const { return m_maxSize; }
    void SetMaxSize(float size);
    float RelativeSize() const { return m_relativeSize; } // the part of it that shows now
    void SetRelativeSize(float size);
    float LifeTime() const { return m_lifeTime; } // in seconds; 0: it has no end
    void SetLifeTime(float seconds) { m_lifeTime = seconds; }
    void SetMesh(Ref<Engine::Mesh> mesh); // only if its type says so
    Ref<Engine::Material> MaterialInstance() const { return m_materialInstance; }

private:
    void ApplySize();

    std::string m_effectEffectName; // what others call it by
    Ref<Engine::Material> m_material;
    MeshType m_meshType = MeshType::SimpleQuad;
    Vector2 m_position;
    float m_maxSize = 1;
    float m_relativeSize = 1;
    float m_lifeTime = 0;

    Ref<Engine::Mesh> m_mesh;
    Ref<Engine::Material> m_materialInstance;
    Engine::Properties m_materialPropertyBlock;
    float m_effectTime = 0;

    BOOST_DESCRIBE_CLASS(PostProcessingEffect, (Engine::Component), (), (),
                         (m_effectEffectName, m_material, m_meshType, m_position, m_maxSize, m_relativeSize,
                          m_lifeTime))
};

// Copies the picture below an effect, with a little more around it.
class PostProcessingEffectCopy : public PostProcessingEffect {
public:
    float CurrentSize() const override { return PostProcessingEffect::CurrentSize() + 0.005f; }

private:
    BOOST_DESCRIBE_CLASS(PostProcessingEffectCopy, (PostProcessingEffect), (), (), ())
};

// An effect over the whole screen. It always has its full size.
class PostProcessingEffectFullScreen : public PostProcessingEffect {
public:
    float CurrentSize() const override { return MaxSize(); }

private:
    BOOST_DESCRIBE_CLASS(PostProcessingEffectFullScreen, (PostProcessingEffect), (), (), ())
};
