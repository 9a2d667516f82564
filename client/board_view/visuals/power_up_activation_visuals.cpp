/*
 * Carries a power-up from its first sound to its removal. Activate starts CoActivate, which plays
 * the clip, and AnimationHit does the work of the strike while the clip runs. Afterwards
 * CoActivate waits for the effect and a last delay and destroys the object, so each object serves
 * one activation.
 */
#include "client/board_view/visuals/power_up_activation_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/cell_view.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "core/board/config/level_configuration.h"

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;

Running PowerUpActivationVisuals::Activate(Ref<GridView> gridView, int x, int y, Callback hitCallback) {
    return Activate(gridView, x, y, x, y, std::move(hitCallback));
}

Running PowerUpActivationVisuals::Activate(Ref<GridView> gridView, int fromX, int fromY, int toX, int toY,
                                           Callback hitCallback) {
    // AnimationHit reads these fields, so they are all set before the clip starts.
    m_gridView = gridView;
    m_fromX = fromX;
    m_fromY = fromY;
    m_x = toX;
    m_y = toY;
    m_hitCallback = std::move(hitCallback);
    return RunGameUICoroutine(object(), CoActivate());
}

Task PowerUpActivationVisuals::CoActivate() {
    AudioWrapper::Post(m_activationAudioEvent);
    m_animator->play();
    co_yield Co::Wait(m_animator);
    // Empty if the hit made no effect. Otherwise nothing here resets m_fx, so the wait relies on
    // the reference turning false when the effect object is gone.
    const auto effectIsOver = [this] { return !m_fx; };
    co_yield Co::WaitUntil(effectIsOver);
    co_yield Co::Wait(m_destroyDelay);
    Engine::destroy(object());
}

void PowerUpActivationVisuals::AnimationHit() {
    // Counted from the hit on the board's clock, so a pause of the board delays it too.
    Kesmar::Invoke(
        object(), [this] { m_isBlockingFlow = false; }, m_flowBlockingDuration, GameTimeManager::GameGridClock());
    AudioWrapper::Post(m_hitAudioEvent);
    if (m_hitFx) m_fx = Engine::instantiate(m_hitFx, transform());
    switch (m_effectShape) {
    case EffectShape::None:
        break;
    case EffectShape::Point:
        HighlightCell(m_x, m_y);
        break;
    case EffectShape::Cross:
        HighlightCross();
        break;
    case EffectShape::Swap:
        HighlightCell(m_x, m_y);
        HighlightCell(m_fromX, m_fromY);
        break;
    }
    if (m_hitCallback) m_hitCallback();
}

void PowerUpActivationVisuals::HighlightCell(int x, int y) {
    const Ref<CellView> cell = m_gridView->GetCellView(x, y);
    // Gaps in the board are skipped, so HighlightCross can walk whole lines.
    if (cell && cell->Exists()) cell->Glow(CellView::GlowSprite::Default);
}

void PowerUpActivationVisuals::HighlightCross() {
    // On a board 5 wide and 6 high this makes 5 + 6 = 11 calls; the target cell gets two of them.
    for (int x = 0; x < m_gridView->GridWidth(); ++x) HighlightCell(x, m_y);
    for (int y = 0; y < m_gridView->LevelConfig().height; ++y) HighlightCell(m_x, y);
}

} // namespace Dunmere
