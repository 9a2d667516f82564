/*
 * Moves a conveyor belt by shifting the texture offset of a material that pieces with the same
 * source share. Init fetches that copy from the cache and puts it on the renderer, and Animate
 * then runs the offset from 0 to m_beltSpeed.
 */
#include "client/piece_visuals/layers/conveyor_view.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/graphics/shared_material_cache.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"

namespace Dunmere {

static void Scroll(Engine::Material& material, float x) { material.setTextureOffset("_MainTex", {x, 0}); }

void ConveyorView::Init(Ref<Dunmere::GridView> gridView) {
    ElementView::Init(gridView);
    // The source is remembered before the renderer gets the copy, so a later Init does not ask the
    // cache for a copy of the copy.
    if (!m_sharedMaterial) m_sharedMaterial = m_beltRenderer->sharedMaterial();
    if (!m_sharedMaterial) return;
    m_material = Kesmar::SharedMaterialCache::Instance()->Get(m_sharedMaterial);
    m_beltRenderer->setSharedMaterial(m_material);
    Scroll(*m_material, 0);
}

Running ConveyorView::Animate(float duration, Ease ease) {
    AudioWrappers::Core::AudioWrapper::Post("SFX/Gameplay/ConveyorBeltMove");
    return RunGameGridCoroutine(object(), CoAnimate(duration, ease));
}

Task ConveyorView::CoAnimate(float duration, Ease ease) {
    // Each move starts at 0 again. With a speed of 1 it ends one full width on, which looks the
    // same on a repeating texture, so the belt does not jump.
    const Tween move = Tween::value(object(), 0, m_beltSpeed, duration)
                           .ease(ease)
                           .on(GameTimeManager::GameGridClock())
                           .onUpdate([material = m_material](float x) {
                               // Null if Init found no material; the move then still takes its
                               // time.
                               if (material) Scroll(*material, x);
                           });
    co_yield Co::Wait(move);
}

} // namespace Dunmere
