#include "client/piece_visuals/paths/shrinking_tile_path_visuals.h"

#include "client/framework/components/scene_object_pool.h"
#include "client/framework/tasks/game_time_manager.h"
#include "engine/drawing/scene/sprite_renderer.h"

namespace Dunmere {

using Kesmar::SceneObjectPool;

void ShrinkingTilePathView::Init(int id, Point thisPoint, Point prevPoint, Point nextPoint,
                                 const TilePathViewConfig& config) {
    TilePathView::Init(id, thisPoint, prevPoint, nextPoint, config);
    const auto point = [&](const Ref<Engine::Transform>& line, Point neighbour) {
        if (!line) return;
        line->object()->setActive(neighbour != thisPoint);
        line->get<Engine::SpriteRenderer>()->colour.a = 1;
        if (config.ShouldRotatePathViews()) {
            line->setLocalAngles({0, 0, TilePathVisuals::GetEndPieceRotation(thisPoint, neighbour) + 90});
        }
    };
    point(m_inLine, prevPoint);
    point(m_outLine, nextPoint);
}

void ShrinkingTilePathView::DisappearOut(float duration) {
    m_outLine->object()->setActive(false);
    Tween::alpha(m_inLine->get<Engine::SpriteRenderer>(), 0, duration / 2)
        .ease(Ease::InOutSine)
        .on(GameTimeManager::GameGridClock())
        .onEnd([piece = object()] { SceneObjectPool::Dispose(piece); });
}

void ShrinkingTilePathVisuals::ShrinkingStarted(float duration) {
    auto& pieces = PathViews();
    if (pieces.empty()) return;
    const auto last = Engine::as<ShrinkingTilePathView>(pieces.back());
    pieces.pop_back();
    if (last) last->DisappearOut(duration);
}

} // namespace Dunmere
