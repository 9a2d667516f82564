/*
 * Plays a lightning strike from the hits and cells that SetAffectedObjects stores, which must
 * therefore come before CoActivated. Bolts, the activation animation and the explosion hits run
 * side by side as coroutines on the board. PreLoadActivation may fill two stores beforehand, one
 * of bolts and one of tile views. The strike draws on the bolts, and gives back what is left of
 * either store. Init empties both as well, so that a reused view starts afresh.
 */
#include "client/piece_visuals/boosters/lightning_booster_view.h"

#include "base/fields.h"
#include "client/board_view/effects/shared_particle_system_cache.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/board_view/views/cell_view.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "core/board/config/object_config.h"
#include "core/board/runtime/debug_util.h"
#include "core/mechanics/boosters/activation_delay.h"

#include <algorithm>
#include <cmath>

namespace Dunmere {

using Kesmar::SceneObjectPool;

void LightningBoosterView::Init(Ref<Dunmere::GridView> gridView) {
    BoosterView::Init(gridView);
    m_lightningHits.clear();
    m_isStriking = false;
    StopTilePreload(); // of a life that ended before it struck
    FreePreloadedFx();
    // A limit of 0 turns preloading off altogether, and the frame budgets below can count on at
    // least 1.
    m_canStartPreload = m_maxPreloadsPerFrame > 0;
}

void LightningBoosterView::SetAffectedObjects(Hits hits, std::vector<Ref<CellView>> affectedCells, Hits explodeHits) {
    m_lightningHits = std::move(hits);
    m_affectedCells = std::move(affectedCells);
    m_explodeHits = std::move(explodeHits);
    // The qualified name skips overrides, which may answer with another colour's entry.
    m_fx = LightningBoosterView::GetLightningFx(Group()); // of its own colour, also where all bolts look alike
}

int LightningBoosterView::HitDelaySteps() const {
    return Setting(ComponentType::BoosterLightning, Core::GameShared::HIT_DELAY_STEPS_CONFIG);
}
// ActivationDuration calls this virtually, so the other setting also changes the pace of the
// bolts.
int LollipopBoosterView::HitDelaySteps() const {
    return Setting(ComponentType::BoosterLollipop, Core::GameShared::HIT_DELAY_STEPS_CONFIG);
}

// With 6 steps of 0.1 seconds the hits come after 0.6 seconds, and a bolt by default flies for a
// third of that, 0.2.
float LightningBoosterView::ActivationDuration() const {
    return float(HitDelaySteps()) * GridView()->BoosterStepDuration();
}

Vector3 LightningBoosterView::LightningStartGridPosition() const { return transform()->localPosition(); }

// The result points into m_lightningFx, so it holds only as long as that list is not changed. Null
// means that the group has no entry.
const LightningBoosterView::LightningFX* LightningBoosterView::GetLightningFx(MatchGroup group) const {
    const auto found = std::find_if(m_lightningFx.begin(), m_lightningFx.end(),
                                    [group](const LightningFX& fx) { return fx.group == group; });
    return found != m_lightningFx.end() ? &*found : nullptr;
}

// The host is the object of the board, not that of this view.
Running LightningBoosterView::OnBoard(Task task) const {
    return RunGameGridCoroutine(GridView()->object(), std::move(task));
}

// Bolts sweep around the lower left corner of the board.
static float Angle(Point cell) { return cell.x == 0 && cell.y == 0 ? 0 : std::atan2(float(cell.x), float(-cell.y)); }

Task LightningBoosterView::CoActivated(BoosterCombinations combination, bool willActivateAgain) {
    m_isStriking = true;
    // Started before the wait below, so that the explosion delay counts from the beginning of the
    // activation and not from the first bolt.
    const Running explosion = OnBoard(CoExplode());
    const Running animation = OnBoard(BoosterView::CoActivated(combination, willActivateAgain));
    if (m_waitActivationAnimationBeforeLightning) {
        co_yield Co::WaitOrContinue(animation);
    } else if (m_timings.activationDelay > 0) {
        co_yield Co::Wait(m_timings.activationDelay / animationSpeed);
    }
    // From here on no preload can begin, and no more bolts are made ahead. The preload of tiles
    // may go on until the hits are due.
    m_canStartPreload = false;
    if (m_fxPreloadCo) m_fxPreloadCo->Stop();

    // The corner cell (0, 0) has angle 0 and goes first. Then (5, 0) gives a quarter turn, (3, 3)
    // three eighths and (0, 5) a half, so the sweep runs from the bottom row to the left column. A
    // stable sort keeps cells on one ray in the order they were given.
    std::stable_sort(m_affectedCells.begin(), m_affectedCells.end(),
                     [](const auto& a, const auto& b) { return Angle(a->Position()) < Angle(b->Position()); });
    const float duration = ActivationDuration(), bolt = BoltDuration();
    const bool colorizeHits = combination == BoosterCombinations::LightningDouble;
    Kesmar::CoroutineList running;
    for (std::size_t i = 0; i < m_affectedCells.size(); ++i) {
        // Starts are spread over the time that leaves room for a whole flight. With a duration of
        // 0.9, bolts of 0.3 and three cells, they start at 0, 0.2 and 0.4, and the last lands at
        // 0.7, before the hits.
        const float delay = (duration - bolt) * float(i) / float(m_affectedCells.size());
        running.push_back(OnBoard(CoHit(m_affectedCells[i]->Position(), delay, colorizeHits, bolt, combination)));
    }
    co_yield Co::Wait(duration);

    StopTilePreload(); // the real tiles take those views
    // Hits play in the order of the sweep. Each cell takes one hit at its position, so a cell that
    // is listed twice can take two. A cell without a hit gets only its bolt.
    for (const auto& cell : m_affectedCells) {
        const auto hit = std::find_if(m_lightningHits.begin(), m_lightningHits.end(),
                                      [&cell](const LightningHit& one) { return one.point == cell->Position(); });
        if (hit == m_lightningHits.end()) continue;
        // Copied first, because erasing ends the life of the element that the iterator points to.
        const LightningHit struck = *hit;
        m_lightningHits.erase(hit);
        running.push_back(struck.Run());
    }
    co_yield Co::Wait(running);
    co_yield Co::Wait(m_timings.delayBeforeCollect);
    co_yield Co::WaitOrContinue(animation);
    co_yield Co::WaitOrContinue(explosion);
    FreePreloadedFx();
    m_isStriking = false;
    // What remains here had a position that no affected cell claimed, so it has not been run.
    if (!m_lightningHits.empty()) {
        Engine::Log::error("Some lightning hits were not handled: " + std::to_string(m_lightningHits.size()));
    }
}

Task LightningBoosterView::CoHit(Point point, float delay, bool colorizeHits, float duration,
                                 BoosterCombinations combination) {
    if (delay > 0) co_yield Co::Wait(delay);
    co_yield Co::WaitOrContinue(OnBoard(CoFireLightning(m_fx, point, colorizeHits, duration, combination)));
}

Task LightningBoosterView::CoFireLightning(const LightningFX* fx, Point point, bool colorizeHits, float duration,
                                           BoosterCombinations) {
    const auto tile = GridView()->GetGridObjectView<TileView>(point.x, point.y);
    // The colour is read when the bolt starts, not when the strike was planned. The fx passed in
    // counts only where no tile stands on the cell; a tile whose group has no entry ends in the
    // assertion.
    if (tile) fx = GetLightningFx(tile->Group());
    Core::GameShared::DebugUtil::AssertTrue(fx != nullptr,
                                            "Missing lightning fx for group: " +
                                                (tile ? std::string(Base::enumName(tile->Group())) : "null"));
    // Bolts made ahead are used up first, then the pool is asked.
    const SceneObject preloaded = GetPreloadedFx(fx->trailFx);
    PooledInstance bolt(PooledInstance::Taken, preloaded ? preloaded : SceneObjectPool::New(fx->trailFx));
    bolt.StayFor(1, GameTimeManager::GameGridClock());
    const auto place = bolt.Object()->transform();
    place->setParent(GridView()->transform());
    // Place and scale are relative to the parent, so they are set after it.
    place->setLocalPosition(LightningStartGridPosition());
    place->setLocalScale({1, 1, 1});
    Vector3 target = GridView()->PointToPosition(point);
    // The target takes the depth of the booster instead of the depth of the cell.
    target.z = transform()->localPosition().z;
    const Tween flight = Tween::moveLocal(place, target, duration).on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(flight);
    Land(*fx, point, colorizeHits);
}

void LightningBoosterView::Land(const LightningFX& fx, Point point, bool colorizeHits) const {
    if (fx.hitFx) {
        // Cell positions are local to the board, hence the step to world space for the particles.
        const Vector3 place = GridView()->transform()->toWorld().point(GridView()->PointToPosition(point));
        SharedParticleSystemCache::Instance()->Emit(fx.hitFx, place, GameTimeManager::GameGridClock());
    }
    const auto cell = GridView()->GetCellView(point);
    if (!cell) return;
    const auto index = std::size_t(GridView()->PointToCellIndex(point));
    const bool isColoured = colorizeHits && !m_hitColors.empty();
    // The cell index picks the colour, so a cell gets the same one every time: with 3 colours,
    // index 7 takes number 1. Without colours, or in a plain strike, the glow is white.
    cell->Glow(isColoured ? m_hitColors[index % m_hitColors.size()] : Engine::Colour{1, 1, 1, 1},
               CellView::GlowSprite::Default);
}

Task LightningBoosterView::CoExplode() {
    const float delay = float(ExplodeDelaySteps()) * GridView()->BoosterStepDuration();
    if (delay > 0) co_yield Co::Wait(delay);
    Kesmar::CoroutineList running;
    // The exchange empties the member, so that a later activation cannot play these hits again.
    for (const LightningHit& hit : std::exchange(m_explodeHits, {})) running.push_back(hit.Run());
    co_yield Co::Wait(running);
}

// Ahead of time

Running LightningBoosterView::PreLoadActivation(Hits hits) {
    return m_canStartPreload ? Kesmar::RunCoroutine(object(), CoPreload(std::move(hits))) : nullptr;
}

Task LightningBoosterView::CoPreload(Hits hits) {
    // This handle must be stored before the second coroutine starts, because CoPreloadTiles waits
    // for it. Both are kept so that the strike can stop them.
    m_fxPreloadCo = Kesmar::RunCoroutine(object(), CoPreloadTrailFx(hits));
    m_tilePreloadCo = Kesmar::RunCoroutine(object(), CoPreloadTiles(std::move(hits)));
    co_yield Co::WaitOrContinue(m_fxPreloadCo);
    co_yield Co::WaitOrContinue(m_tilePreloadCo);
}

Task LightningBoosterView::CoPreloadTrailFx(Hits hits) {
    int made = 0; // in this frame; what waits in the pool costs nothing
    for (const LightningHit& hit : hits) {
        const auto tile = GridView()->GetGridObjectView<TileView>(hit.point.x, hit.point.y);
        const LightningFX* fx = tile ? LightningBoosterView::GetLightningFx(tile->Group()) : nullptr;
        if (!fx || !fx->trailFx) continue;
        // Only a bolt that the pool lacks counts. With a limit of 3, the fourth such bolt waits
        // for the next frame and is the first of that frame's count.
        if (!SceneObjectPool::HasInstances(fx->trailFx) && ++made > m_maxPreloadsPerFrame) {
            co_yield nullptr;
            made = 1;
        }
        AddPreloadedFx(fx->trailFx, SceneObjectPool::New(fx->trailFx));
    }
}

Task LightningBoosterView::CoPreloadTiles(Hits hits) {
    co_yield Co::WaitOrContinue(m_fxPreloadCo);
    int made = 0;
    for (const LightningHit& hit : hits) {
        Ref<TileView> view;
        const bool isNew = hit.PreLoadTile(*GridView(), view);
        // Noted before the pause below, so that StopTilePreload can give back what has been made
        // when it cuts in between two frames.
        if (view) m_preloadedTiles.push_back(view);
        // With a limit of 3, the pause comes right after the third new view. Views that are not
        // new cost nothing.
        if (!isNew || ++made < m_maxPreloadsPerFrame) continue;
        made = 0;
        co_yield nullptr;
    }
}

// The coroutine stops before the list is emptied, or it could add views that nobody gives back.
// Both members are left empty, so a second call does nothing.
void LightningBoosterView::StopTilePreload() {
    if (const Running preload = std::exchange(m_tilePreloadCo, nullptr)) preload->Stop();
    for (const auto& view : std::exchange(m_preloadedTiles, {})) GridView()->FreePreLoaded(view);
}

void LightningBoosterView::AddPreloadedFx(SceneObject blueprint, SceneObject instance) {
    // Kept inactive until GetPreloadedFx hands it out and wakes it.
    instance->setActive(false);
    m_preloadedFx[blueprint->id()].push_back(instance);
}

LightningBoosterView::SceneObject LightningBoosterView::GetPreloadedFx(SceneObject blueprint) {
    // An unknown id gets an empty queue here, which leads to the same null as a used-up one.
    auto& waiting = m_preloadedFx[blueprint->id()];
    if (waiting.empty()) return nullptr;
    const SceneObject bolt = waiting.front();
    waiting.pop_front();
    bolt->setActive(true);
    return bolt;
}

void LightningBoosterView::FreePreloadedFx() {
    for (const auto& [id, waiting] : std::exchange(m_preloadedFx, {})) {
        for (const SceneObject& bolt : waiting) SceneObjectPool::Dispose(bolt, true);
    }
}

} // namespace Dunmere
