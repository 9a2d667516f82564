/*
 * Shortens a path by one piece for each ShrinkingStarted and fades a glow in and out on the tile,
 * its pieces and the tiles along the path. Pieces are taken from the back of PathViews, so that
 * list has to stay in order from the tile to the end. StartGlow remembers which visuals it has
 * lit, and StopGlow turns off just those. The glow's alpha is read in OnAwake, because PostInit
 * sets it to 0.
 */
#include "client/piece_visuals/paths/shrinking_tile_path_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/animation/animation_extensions.h"
#include "client/piece_visuals/paths/shrinking_tile_path_view.h"

#include <utility>

namespace Dunmere {

void ShrinkingTilePathVisuals::OnAwake() {
    TilePathVisuals::OnAwake();
    if (m_glow) m_glowAlpha = m_glow->colour.a;
}

void ShrinkingTilePathVisuals::PostInit(MatchGroup group) {
    TilePathVisuals::PostInit(group);
    if (!m_glow) return;
    m_glow->colour.a = 0;
    m_glow->object()->setActive(false);
}

void ShrinkingTilePathVisuals::Dispose(bool immediate) {
    // A fade that is still running would go on changing the glow, or switch it off at its end,
    // when the object is already in use again.
    if (m_glow) Engine::Tweens::cancelAll(m_glow->object());
    if (m_animator) Skip(*m_animator);
    m_isGlowing = false;
    m_glowVisuals.clear();
    TilePathVisuals::Dispose(immediate);
}

Task ShrinkingTilePathVisuals::CoCollected() {
    // Has to come first: the base coroutine empties the list of pieces, and StopGlow could then no
    // longer reach them.
    StopGlow();
    const auto collected = RunGameGridCoroutine(object(), TilePathVisuals::CoCollected());
    co_yield Co::Wait(collected);
}

void ShrinkingTilePathVisuals::ShrinkingStarted(float duration) {
    auto& pieces = PathViews();
    if (pieces.empty()) return;
    PlayShrinking();
    if (const auto end = Engine::as<ShrinkingTilePathVisuals>(EndPiece())) end->PlayShrinking();
    if (const auto last = Engine::as<ShrinkingTilePathView>(pieces.back())) last->DisappearOut(duration);
    // The piece returns itself to the pool when its animation ends, so it must leave the list now,
    // or RemovePathViews would give it back a second time.
    pieces.pop_back();
    if (pieces.empty()) return;
    if (const auto next = Engine::as<ShrinkingTilePathView>(pieces.back())) next->DisappearIn(duration);
}

void ShrinkingTilePathVisuals::PlayShrinking() const {
    if (m_animator) m_animator->play();
}

// Glowing

void ShrinkingTilePathVisuals::StartGlow() {
    for (const auto& piece : PathViews()) {
        if (const auto segment = Engine::as<ShrinkingTilePathView>(piece)) segment->StartGlow(m_glowFadeDuration);
    }
    // The pieces above have a guard of their own and glow even without a glow sprite. From here
    // on, a repeated call must not restart the fade or collect the tiles again.
    if (!m_glow || std::exchange(m_isGlowing, true)) return;
    m_glow->object()->setActive(true);
    FadeGlow(m_glowAlpha, Ease::OutSine);
    InitGlowVisuals();
    for (const auto& visuals : m_glowVisuals) visuals->StartGlow();
}

void ShrinkingTilePathVisuals::StopGlow() {
    for (const auto& piece : PathViews()) {
        if (const auto segment = Engine::as<ShrinkingTilePathView>(piece)) segment->StopGlow(m_glowFadeDuration);
    }
    if (!std::exchange(m_isGlowing, false)) return;
    // If StartGlow comes during this fade, FadeGlow cancels it together with its end callback, and
    // the glow stays switched on.
    FadeGlow(0, Ease::InSine).onEnd([glow = m_glow->object()] { glow->setActive(false); });
    for (const auto& visuals : std::exchange(m_glowVisuals, {})) visuals->StopGlow();
}

// Anew for each glow: tiles leave the path, and their visuals then serve others.
void ShrinkingTilePathVisuals::InitGlowVisuals() {
    m_glowVisuals.clear();
    for (const Point& point : Path()) {
        const auto tile = m_view->GridView()->GetGridObjectView<TileView>(point.x, point.y);
        // Cells without a tile, and tiles without such visuals, are passed over.
        if (const auto visuals = tile ? tile->getInChildren<ShrinkingTilePathVisuals>() : nullptr) {
            m_glowVisuals.push_back(visuals);
        }
    }
}

Tween ShrinkingTilePathVisuals::FadeGlow(float alpha, Ease ease) const {
    Engine::Tweens::cancelAll(m_glow->object());
    return Tween::alpha(m_glow, alpha, m_glowFadeDuration).ease(ease).on(GameTimeManager::GameGridClock());
}

} // namespace Dunmere
