/*
 * Scrolls a texture in one of two ways. With a shared material, wake hands offset, speed and clock
 * to the cache and update does nothing; otherwise update moves an offset of its own and writes it
 * to the renderer, the picture or both.
 */
#include "client/piece_visuals/effects/uv_offset.h"

#include "client/framework/graphics/shared_material_cache.h"
#include "client/piece_visuals/effects/time_step.h"

#include <cmath>

void UVOffset::wake() {
    m_renderer = get<Engine::Renderer>();
    m_rawImage = get<Engine::RawImage>();
    if (!m_useSharedMaterial || !m_renderer) return;
    auto* const clock = m_clock == GameTimeManager::Group::None ? nullptr : GameTimeManager::GetClock(m_clock);
    m_renderer->setSharedMaterial(
        Kesmar::SharedMaterialCache::Instance()->Get(m_renderer->sharedMaterial(), m_offset, m_speed, clock));
}

void UVOffset::enable() {
    // Without the reset, the texture goes on from where it stopped.
    if (m_resetOnEnable) m_currentOffset = m_offset;
}

void UVOffset::update() {
    if (m_useSharedMaterial) return;
    const Vector2 offset = m_currentOffset + m_speed * TimeStepOf(m_clock);
    // Keeps the offset between -1 and 1, so it does not lose precision over time: 0.95 plus 0.1
    // gives 0.05.
    m_currentOffset = {std::fmod(offset.x, 1.f), std::fmod(offset.y, 1.f)};
    if (m_renderer) m_renderer->material()->setTextureOffset("_MainTex", m_currentOffset);
    if (m_rawImage) m_rawImage->setPart({m_currentOffset, m_rawImage->part().size});
}
