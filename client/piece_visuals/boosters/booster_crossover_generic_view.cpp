/*
 * Plays a clip in which the pictures of two boosters merge, at the length that the configured
 * timing asks for. Enabling the object starts the clip, and a coroutine returns the object to the
 * pool when the clip is over. Meanwhile the clip itself calls back for the splash and the shock
 * wave.
 */
#include "client/piece_visuals/boosters/booster_crossover_generic_view.h"

#include "client/board_view/effects/post_processing_stack.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/piece_visuals/boosters/booster_timing.h"

void BoosterCrossoverGenericView::enable() {
    using Core::GameShared::BoosterTimingVariant;
    const BoosterTimingVariant timing = Dunmere::ConfiguredBoosterTiming();
    // Immediate leaves no time for a merge, so the object goes back before a clip or a coroutine
    // starts.
    if (timing == BoosterTimingVariant::Immediate) return Kesmar::SceneObjectPool::Dispose(object());
    for (const auto& particles : {splash, splashBig}) { // else that of its last use would burst at once
        if (particles) particles->object()->setActive(false);
    }
    // Only Full gets the normal clip; whatever else reaches this line gets the half one.
    const bool isFull = timing == BoosterTimingVariant::Full;
    m_animator->play((isFull ? m_animations.normal : m_animations.halfDuration)->name());
    RunGameGridCoroutine(object(), CoDestroy());
}

Task BoosterCrossoverGenericView::CoDestroy() {
    co_yield Co::Wait(m_animator);
    Kesmar::SceneObjectPool::Dispose(object());
}

void BoosterCrossoverGenericView::SetViews(BoosterType type1, BoosterType type2) {
    SetBoosterSprite(Placeholder_A, type1);
    SetBoosterSprite(Placeholder_B, type2);
}

// A type without a case leaves the renderer with the sprite that it has.
void BoosterCrossoverGenericView::SetBoosterSprite(Ref<Engine::SpriteRenderer> renderer, BoosterType type) const {
    switch (type) {
    case BoosterType::LineCleaner:
        renderer->sprite = rocketSprite;
        break;
    case BoosterType::Bomb:
        renderer->sprite = bombSprite;
        break;
    case BoosterType::Lightning:
        renderer->sprite = discoballSprite;
        break;
    case BoosterType::Butterfly:
        renderer->sprite = planeSprite;
        break;
    case BoosterType::Cross:
        renderer->sprite = crossSprite;
        break;
    case BoosterType::Lollipop:
        renderer->sprite = lollipopSprite;
        break;
    default:
        break;
    }
}

void BoosterCrossoverGenericView::TurnOnSplash() {
    const auto particles = iSsplashBig ? splashBig : splash;
    // Enabling has switched this object off, so it must be active again before it can play.
    particles->object()->setActive(true);
    particles->play();
}

void BoosterCrossoverGenericView::ActivateShockWave() {
    PostProcessingStack::AddEffectAt(effectName, transform()->position());
}
