/*
 * Keeps in one slot either a shared material or one of its own, which material() makes; m_isOwn
 * tells which, and only an own one is destroyed here.
 */
#include "engine/drawing/scene/renderer.h"

namespace Engine {

void Renderer::setSharedMaterial(Ref<Material> material) {
    // Passing the own one back in must neither destroy it nor end the ownership.
    if (m_isOwn && material != m_material) destroy(m_material);
    m_isOwn = m_isOwn && material == m_material;
    m_material = material;
}

Ref<Material> Renderer::material() {
    if (!m_isOwn) {
        m_material = m_material ? m_material->copy() : makeAsset<Material>("Default");
        m_isOwn = true;
    }
    return m_material;
}

Paint Renderer::paintWith(const Texture* texture) const {
    return {texture, m_material.get(), properties.isEmpty() ? nullptr : &properties};
}

void Renderer::destroyed() {
    if (m_isOwn) destroy(m_material);
}

} // namespace Engine
