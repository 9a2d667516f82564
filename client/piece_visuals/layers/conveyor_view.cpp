#include "client/piece_visuals/layers/conveyor_view.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/graphics/shared_material_cache.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"

namespace Dunmere {

using Engine::Tween;

static void scroll(Engine::Material& material, float x) { material.setTextureOffset("_MainTex", {x, 0}); }

void ConveyorView::Init(Engine::Ref<Dunmere::GridView> gridView) {
    ElementView::Init(gridView);
    if (!m_sharedMaterial) m_sharedMaterial = m_beltRenderer->sharedMaterial();
    if (!m_sharedMaterial) return;
    m_material = Kesmar::SharedMaterialCache::Instance()->Get(m_sharedMaterial);
    m_beltRenderer->setSharedMaterial(m_material);
    scroll(*m_material, 0);
}

std::shared_ptr<Kesmar::Coroutine> ConveyorView::Animate(float duration, Engine::Ease ease) {
    AudioWrappers::Core::AudioWrapper::Post("SFX/Gameplay/ConveyorBeltMove");
    return RunGameGridCoroutine(object(), CoAnimate(duration, ease));
}

Kesmar::Task ConveyorView::CoAnimate(float duration, Engine::Ease ease) {
    const Tween move = Tween::value(object(), 0, m_beltSpeed, duration)
                           .ease(ease)
                           .on(GameTimeManager::GameGridClock())
                           .onUpdate([material = m_material](float x) {
                               if (material) scroll(*material, x);
                           });
    co_yield Kesmar::Co::Wait(move);
}

} // namespace Dunmere
