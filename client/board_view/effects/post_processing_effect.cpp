/*
 * Holds one effect on the screen: its own copy of a material, a mesh, and a block of properties
 * that tells the shader about place, size and progress. The setters write to that block at once,
 * UpdateEffect advances the time, and Render records the draw. Rectangle and Overlaps work out the
 * covered area, with the shape of the screen taken into account.
 */
#include "client/board_view/effects/post_processing_effect.h"

#include "engine/device/screen.h"

static float HeightToWidth() { return float(Engine::Screen::height()) / float(Engine::Screen::width()); }

void PostProcessingEffect::wake() { Initialize(m_material, m_position, m_maxSize, m_lifeTime, m_meshType); }

void PostProcessingEffect::Initialize(Ref<Engine::Material> material, Vector2 position, float size, float lifeTime,
                                      MeshType meshType) {
    // A copy of its own, so that a texture set for this effect does not reach others that use the
    // same material.
    m_materialInstance = material->copy();
    m_materialPropertyBlock.clear();
    SetPosition(position);
    m_lifeTime = lifeTime;
    SetMaxSize(size);
    m_meshType = meshType;
    // For `Existing` this gives no mesh; SetMesh has to bring one before the effect is drawn.
    m_mesh = MeshBuilder::Build(meshType);
}

void PostProcessingEffect::destroyed() {
    // A mesh given by code belongs to whoever gave it. Built ones are destroyed here.
    if (m_meshType != MeshType::Existing) Engine::destroy(m_mesh);
    Engine::destroy(m_materialInstance);
}

void PostProcessingEffect::SetPosition(Vector2 position) {
    m_position = position;
    m_materialPropertyBlock.set("_CenterX", position.x);
    m_materialPropertyBlock.set("_CenterY", position.y);
}

void PostProcessingEffect::SetMaxSize(float size) {
    m_maxSize = size;
    ApplySize();
}

void PostProcessingEffect::SetRelativeSize(float size) {
    m_relativeSize = size;
    ApplySize();
}

void PostProcessingEffect::ApplySize() {
    m_materialPropertyBlock.set("_CurrentSize", CurrentSize());
    m_materialPropertyBlock.set("_MaxSize", m_maxSize);
}

void PostProcessingEffect::SetMesh(Ref<Engine::Mesh> mesh) {
    if (m_meshType == MeshType::Existing) m_mesh = mesh;
}

bool PostProcessingEffect::UpdateEffect(float deltaTime) {
    // Without a life time the effect goes on, and the division below is never reached with zero.
    if (m_lifeTime <= 0) return true;
    m_effectTime += deltaTime;
    // The shader gets the part of the life that is over: 0.5 s of 2 s is 0.25.
    m_materialPropertyBlock.set("_EffectTime", m_effectTime / m_lifeTime);
    ApplySize();
    return m_effectTime < m_lifeTime;
}

void PostProcessingEffect::Render(Engine::CommandList& commands) const {
    if (m_lifeTime > 0 && m_effectTime >= m_lifeTime) return;
    commands.draw(m_mesh, {}, m_materialInstance, m_materialPropertyBlock);
}

Engine::Rect PostProcessingEffect::Rectangle() const {
    // Sizes count half heights, so the width has to shrink: on 1920 x 1080, size 1 reaches 0.5625
    // to either side.
    const Vector2 half{HeightToWidth() * CurrentSize(), CurrentSize()};
    return {m_position - half, half * 2};
}

bool PostProcessingEffect::Overlaps(Ref<PostProcessingEffect> other) const {
    if (!other) return false;
    if (m_meshType != MeshType::Circular || other->m_meshType != MeshType::Circular) {
        return Rectangle().overlaps(other->Rectangle());
    }
    const Vector2 way = m_position - other->m_position;
    // Brings x to half heights before measuring. On 1920 x 1080, centres 0.45 apart in x are 0.8
    // apart, so two circles of size 0.4 just touch, which counts as overlapping.
    return Vector2(way.x / HeightToWidth(), way.y).length() <= CurrentSize() + other->CurrentSize();
}
