/*
 * Animates the board as a whole and what lies over it: scaling in and out, camera slides, score
 * pop-ups, pushes on tiles, glowing materials, booster effects and the pointing hand. The
 * transitions walk the views through one visitor, start a coroutine per view and wait for them
 * together. Slides move the camera object and not the board; a vertical slide leaves a row offset
 * behind, which later decides which lightning effects count as on screen. Those effects ask for
 * permission, and the first question settles the whole batch requested so far. Lightning preloads
 * go through a queue that one coroutine empties.
 */
#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/expansion_area_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/audio/music_handler.h"
#include "client/framework/graphics/shared_material_cache.h"
#include "client/framework/localization/formatting.h"
#include "client/framework/platform/screen_utils.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level/grid_input.h"
#include "client/level_ui/hud/pre_game_booster_activation.h"
#include "client/level_ui/hud/score_label.h"
#include "client/level_ui/inventory/pre_game_booster_data.h"
#include "client/piece_visuals/boosters/booster_crossover_generic_view.h"
#include "client/piece_visuals/boosters/lightning_booster_view.h"
#include "client/piece_visuals/layers/conveyor_view.h"
#include "client/world/level_tutorials/tutorial_finger.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/power_up_config.h"
#include "core/rules/command_input.h"
#include "engine/drawing/assets/material.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/math/random.h"
#include "engine/text/text.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

// What moves or lights the board as a whole.

namespace Dunmere {

using Kesmar::SceneObjectPool;
namespace Ingame = GameEvents::Ingame;

// Hands over the object and board position of cells, grid objects, belt pieces, belt ends and
// expansion area views. Both transitions go through here, so a new kind of view has to be added
// here or it stands still while the rest scales. The visitor must not add or remove views, since
// the containers are being iterated.
template<class Visit> void GridView::VisitViews(Visit&& visit) {
    for (const auto& [index, cell] : m_cells) visit(cell->object(), cell->Position());
    for (const auto& [id, object] : m_gridObjects) visit(object, object->template get<GridObjectView>()->Position());
    if (m_conveyors) {
        for (const ConveyorViewGroup& group : *m_conveyors) {
            for (const auto& view : group.views) visit(view->object(), view->Position());
            for (const auto& end : {group.input, group.output}) {
                // An end is null when the belt has no entry or exit, or when no blueprint was
                // found for it.
                if (end) visit(end->object(), end->Position());
            }
        }
    }
    for (const auto& [area, views] : m_expansionAreaViews) {
        for (const auto& view : views) visit(view->object(), view->Position());
    }
}

Task GridView::CoTransitionIn() {
    Ingame::Tasks tasks;
    VisitViews([&](const SceneObject& view, Point position) {
        tasks.push_back(Kesmar::RunCoroutine(object(), CoTransitionIn(view, position)));
    });
    // Fired once the board's own tasks are in the list and before the wait starts, with the list
    // passed along.
    Signals::Fire<Ingame::TransitionIn>(Ref<GridView>(this), tasks);
    co_yield Co::Wait(tasks);
}

Task GridView::CoTransitionOut() {
    Ingame::Tasks tasks;
    VisitViews([&](const SceneObject& view, Point position) {
        tasks.push_back(Kesmar::RunCoroutine(object(), CoTransitionOut(view, position)));
    });
    Signals::Fire<Ingame::TransitionOut>(Ref<GridView>(this), tasks);
    co_yield Co::Wait(tasks);
}

// From the upper left on.
float GridView::TransitionDelay(Point position) const {
    // With a height of 9 the corner is {0, 8}: the view there starts at once, and one at {3, 6} is
    // 3 + 2 = 5 steps away and starts after 0.1 s.
    return float(Point::ManhattanDistance(position, {0, m_gridHeight - 1})) / 50;
}

Task GridView::CoTransitionIn(SceneObject view, Point position) {
    // Shrunk to nothing before the tween is made, or the view would stand there at full size until
    // its delay is over.
    view->transform()->setLocalScale({});
    const Tween grow = Tween::scale(view, {1, 1, 1}, 0.3f)
                           .ease(Ease::OutBack)
                           .delay(TransitionDelay(position))
                           .on(GameTimeManager::DefaultClock());
    co_yield Co::Wait(grow);
}

// Uses the same delays as the way in, so the upper left corner is also the first to go.
Task GridView::CoTransitionOut(SceneObject view, Point position) {
    const Tween shrink = Tween::scale(view, {}, 0.3f)
                             .ease(Ease::InBack)
                             .delay(TransitionDelay(position))
                             .on(GameTimeManager::DefaultClock());
    co_yield Co::Wait(shrink);
}

Task GridView::CoSlide(int amount) {
    // A positive amount lowers the camera, so the board seems to rise. With cells of 1, a scale of
    // 1 and a speed of 4, an amount of 2 lowers it by 2 in 0.5 s; the time grows with the
    // distance, so long slides are no faster than short ones.
    const float way = m_cellSize * float(amount) * transform()->localScale().y;
    const float y = m_cameraObject->transform()->localPosition().y;
    const Tween slide = Tween::moveLocalY(m_cameraObject, y - way, float(std::abs(amount)) / m_gridSlideSpeed)
                            .ease(Ease::InOutSine)
                            .on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(slide);
    // Changed after the movement, so FilterEffects counts rows the old way until the camera has
    // arrived. From an offset of 0, an amount of 2 gives -2, and position.y - m_slideOffset then
    // puts row 3 at screen row 5.
    m_slideOffset -= amount;
}

static float SlideDistance(bool reverse) {
    return (reverse ? -30.f : 30.f) * ScreenUtils::ExpandAspectRatioCorrectionX();
}

// Puts the camera aside at once, which also restores its y and z, and tweens it back to its
// original x. Unless reversed it starts at a smaller x, so the board comes in from the right. The
// tween is returned without being waited for.
Tween GridView::SlideIn(bool reverse) {
    const Vector3 place = m_cameraOriginalPosition;
    m_cameraObject->transform()->setLocalPosition(place - Vector3(SlideDistance(reverse), 0));
    return Tween::moveLocalX(m_cameraObject, place.x, SLIDE_DURATION)
        .ease(Ease::OutSine)
        .on(GameTimeManager::GameGridClock());
}

// Moves the camera on in the direction SlideIn moves it for the same flag, so one board going and
// the next one coming look like a single movement. The target is counted from the original
// position, so repeated calls do not add up.
Tween GridView::SlideOut(bool reverse) {
    return Tween::moveLocalX(m_cameraObject, m_cameraOriginalPosition.x + SlideDistance(reverse), SLIDE_DURATION)
        .ease(Ease::InSine)
        .on(GameTimeManager::GameGridClock());
}

// Reports a score, then shows it as a number that grows, rises and shrinks away. The event and the
// label come before the check of the configuration, so they get the score even where pop-ups are
// turned off. A score of zero ends it before anything happens.
Task GridView::CoShowScore(Vector2 position, std::int64_t score, std::int64_t totalScore, MatchGroup,
                           float durationMultiplier) {
    if (score == 0) co_return;
    OnScoreShown.fire(score);
    if (m_scoreLabel) m_scoreLabel->AddScore(score);
    if (!m_scoreConfig.show) co_return;

    // These two are locals of the coroutine: they last through the waits below and are destroyed
    // when it ends, flight first.
    const PooledInstance popUp(m_scoreConfig.scoreBlueprint);
    const ObjectiveFlight flight(this, popUp.Object());
    const float t = std::clamp(float(score - m_minScaleScore) / float(m_maxScaleScore), 0.f, 1.f);
    // Half a cosine wave, flat at both ends: t = 0 gives 0, 0.25 about 0.15, 0.5 gives 0.5 and 1
    // gives 1. The result sets both the extra duration and the final scale.
    const float size = (1 - std::cos(std::numbers::pi_v<float> * t)) / 2;
    popUp.Object()->getInChildren<Engine::SdfText>()->setText(Kesmar::Formatting::FormatNumber(score));
    popUp.Object()->transform()->setParent(transform());
    popUp.Object()->transform()->setLocalPosition(position);
    popUp.Object()->transform()->setLocalScale(Vector3(1, 1, 1) * m_scoreConfig.scale);

    const float duration =
        durationMultiplier * (m_scoreConfig.riseDuration + size * m_scoreConfig.scoreMaxExtraDuration);
    const float scale = m_scoreConfig.scale + size * (m_scoreConfig.scoreMaxScale - m_scoreConfig.scale);
    // Not waited for: it has the same duration and clock as the rise below, whose wait covers
    // both.
    Tween::scale(popUp.Object(), Vector3(1, 1, 1) * scale, duration)
        .ease(Ease::OutCubic)
        .on(GameTimeManager::GameUIClock());
    int offset = Engine::Random::range(-5, 5); // never the same twice, so that two of them do not cover each other
    if (offset == m_lastScoreOffset) ++offset;
    m_lastScoreOffset = offset;
    // The cast comes before the division, or most offsets would be cut to 0. With a rise of 1 and
    // a variance of 0.5, an offset of -3 gives 1 - 0.6 * 0.5 = 0.7.
    const float rise = m_scoreConfig.riseAmount + float(offset) / 5 * m_scoreConfig.riseAmountVariance;
    const Tween move = Tween::moveLocalY(popUp.Object(), position.y + rise, duration)
                           .ease(Ease::OutCubic)
                           .on(GameTimeManager::GameUIClock());
    co_yield Co::Wait(move);
    co_yield Co::WaitOrContinue(RunGameUICoroutine(object(), CoTweenScoreToHud(popUp.Object(), score, totalScore)));
}

// Nothing travels here: the pop-up shrinks to nothing where it is, and the two numbers are not
// used.
Task GridView::CoTweenScoreToHud(SceneObject popUp, std::int64_t, std::int64_t) {
    const Tween vanish = Tween::scale(popUp, {}, m_scoreConfig.disappearDuration)
                             .ease(Ease::OutQuad)
                             .on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(vanish);
}

// Pushes the tiles around origin away from it. The square of cells is cut to the board first, so
// an origin near the edge is fine. Callers that pass the same set to several calls have a cell
// handled once among them, by the call that reaches it first.
void GridView::ApplyForce(Point origin, float force, int distance, std::unordered_set<int>* ignoredForcePoints) {
    const int height = LevelConfig().height;
    for (int y = std::max(0, origin.y - distance); y <= std::min(height - 1, origin.y + distance); ++y) {
        for (int x = std::max(0, origin.x - distance); x <= std::min(m_gridWidth - 1, origin.x + distance); ++x) {
            // insert reports whether the cell is new to the set, so testing and marking are one
            // step. The cell is marked even if the checks below then pass it over.
            if (ignoredForcePoints && !ignoredForcePoints->insert(PointToCellIndex(x, y)).second) continue;
            const Vector2 way{float(x - origin.x), float(y - origin.y)};
            const float length = way.length();
            // Both offsets reach the full distance only in the four corners of the square. With a
            // distance of 1 this leaves the four direct neighbours.
            const bool isCorner = std::abs(x - origin.x) >= distance && std::abs(y - origin.y) >= distance;
            // A length below 1 is the origin itself, which has no direction and would mean a
            // division by zero.
            if (length < 1 || isCorner || IsOffScreen(x, y)) continue;
            const auto tile = GetGridObjectView<TileView>(x, y);
            // The direction has length 1 and the strength falls with the square of the distance: a
            // force of 8 pushes a tile one cell away with 8 and one two cells away with 2.
            if (tile) tile->AddForce(way / length * (force / (length * length)));
        }
    }
}

void GridView::InitGoalHighlight() {
    const float width = float(Engine::Screen::width()), height = float(Engine::Screen::height());
    for (const auto& [material] : m_goalHighlightConfig.materials) {
        material->set("_Transform", Engine::Pose::of({}, {0, 0, m_goalHighlightConfig.rotation}, {1, 1, 1}));
        // The screen's diagonal measured in widths: 300 by 400 gives 500 / 300, about 1.67.
        material->set("_SweepProgressScale", std::hypot(width, height) / width);
    }
    ResetGoalHighlight();
}

// The materials belong to everybody: none of them keeps its light.
void GridView::ResetGoalHighlight() {
    for (const auto& [material] : m_goalHighlightConfig.materials) {
        material->set("_Sweep", 0.f);
        material->set("_SweepEnabled", 0.f);
    }
}

// A null material takes the frames' material away and ends the pulse. The old coroutine has to be
// stopped by hand, because it loops without end.
void GridView::SetGridMaterial(Ref<Engine::Material> material) {
    if (material) material = Kesmar::SharedMaterialCache::Instance()->Get(material); // its light ends with the scene
    for (const auto& [index, cell] : m_cells) cell->SetFrameMaterial(material);
    if (m_gridMaterialCo) m_gridMaterialCo->Stop();
    m_gridMaterialCo = material ? RunGameUICoroutine(object(), CoAnimateGridMaterial(material)) : nullptr;
}

Task GridView::CoAnimateGridMaterial(Ref<Engine::Material> material) {
    material->set("_Lightness", 0.f);
    for (;;) {
        // The value runs between 0 and 1, so the lightness stays between 0 and 0.3. The lambda
        // holds its own reference to the material, as it is called after this statement is done.
        const Tween pulse = Tween::value(object(), 0, 1, 0.5f)
                                .ease(Ease::InOutSine)
                                .pingPong(2)
                                .on(GameTimeManager::DefaultClock())
                                .onUpdate([material](float value) { material->set("_Lightness", value * 0.3f); });
        co_yield Co::Wait(pulse);
    }
}

// Does nothing while inputs are being run. The effect is kept in a member so that
// StopLevelCompletedFx can find it.
void GridView::LevelCompleted(int) {
    if (m_gameStateManager->IsRunningInputs()) return;
    m_levelCompletedFx = Engine::instantiate(m_levelCompletedBackgroundFx);
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/LevelComplete");
    MusicHandler::ContextStart("Music/Metagame/Metagame");
}

void GridView::StopLevelCompletedFx() {
    // The effect may not have been made, as LevelCompleted can return early. Stopping ends the
    // particle systems but leaves the object and the member in place.
    if (!m_levelCompletedFx) return;
    for (const auto& particles : m_levelCompletedFx->getAllInChildren<Engine::ParticleSystem>()) particles->stop();
}

// Boosters

struct GridView::EffectPermission : IEffectPermission {
    EffectPermission(Ref<GridView> gridView, Point position) : gridView(gridView), position(position) {}
    bool IsAllowed() override {
        if (!isAllowed && gridView) gridView->FilterEffects();
        return isAllowed.value_or(false);
    }

    const Ref<GridView> gridView;
    const Point position;
    std::optional<bool> isAllowed; // none: nobody has looked yet
};

// The caller and the pending list share the permission. Effects that are to be weighed against
// each other must all be requested before the first of them calls IsAllowed, since that call
// closes the batch.
std::shared_ptr<GridView::IEffectPermission> GridView::RequestLightningEffectPermission(Point position) {
    return m_pendingEffectPermissions.emplace_back(std::make_shared<EffectPermission>(this, position));
}

// A few play wherever they are. Of more, those on every second cell both ways never touch: the lattice that has most of
// them stays whole, and of the others those play that have none of it beside them.
void GridView::FilterEffects() {
    // Taken out of the member first, so a request made later starts a new batch and nothing is
    // judged twice.
    const auto pending = std::exchange(m_pendingEffectPermissions, {});
    if (pending.size() < 6) {
        for (const auto& permission : pending) permission->isAllowed = true;
        return;
    }
    const auto isOnScreen = [this](int x, int y) { return x >= 0 && x < m_gridWidth && y >= 0 && y < m_gridHeight; };
    // Numbers the four lattices by the parity of column and row: (2, 2) is in 0, (3, 2) in 1, (2,
    // 3) in 2 and (3, 3) in 3.
    const auto latticeOf = [](int x, int y) { return std::size_t(x % 2 + 2 * (y % 2)); };
    std::vector<bool> isWanted(std::size_t(m_gridWidth * m_gridHeight));
    std::array<int, 4> counts{};
    for (const auto& permission : pending) {
        const int x = permission->position.x, y = permission->position.y - m_slideOffset;
        // A cell requested twice is counted once, or duplicates could make a lattice look fuller
        // than it is. The bounds are tested first because the index is used on isWanted.
        if (!isOnScreen(x, y) || isWanted[std::size_t(PointToCellIndex(x, y))]) continue;
        isWanted[std::size_t(PointToCellIndex(x, y))] = true;
        ++counts[latticeOf(x, y)];
    }
    // On a tie the lattice with the lowest number wins, as max_element returns the first of
    // equals.
    const auto fullest = std::size_t(std::max_element(counts.begin(), counts.end()) - counts.begin());
    const auto isCrowded = [&](int cellX, int cellY) {
        for (int y = cellY - EFFECT_FILTERING_RANGE; y <= cellY + EFFECT_FILTERING_RANGE; ++y) {
            for (int x = cellX - EFFECT_FILTERING_RANGE; x <= cellX + EFFECT_FILTERING_RANGE; ++x) {
                if (isOnScreen(x, y) && latticeOf(x, y) == fullest && isWanted[std::size_t(PointToCellIndex(x, y))]) {
                    return true;
                }
            }
        }
        return false;
    };
    for (const auto& permission : pending) {
        const int x = permission->position.x, y = permission->position.y - m_slideOffset;
        // The screen test must stay in front: a negative x would give latticeOf a negative
        // remainder. Cells outside the fullest lattice are compared with that lattice and not with
        // each other. Requests for the same cell get the same answer.
        permission->isAllowed = isOnScreen(x, y) && (latticeOf(x, y) == fullest || !isCrowded(x, y));
    }
}

// Starts the coroutine if none is running; otherwise the running one finds the new entry when it
// looks at the queue again.
void GridView::QueueLightningActivationPreLoad(Ref<LightningBoosterView> view, std::vector<LightningHit> hits) {
    m_lightningActivationPreLoadQueue.push_back({view, std::move(hits)});
    if (m_lightningPreLoadCo && !m_lightningPreLoadCo->IsFinished()) return;
    m_lightningPreLoadCo = Kesmar::RunCoroutine(object(), CoPreLoadLightningActivations());
}

Task GridView::CoPreLoadLightningActivations() {
    while (!m_lightningActivationPreLoadQueue.empty()) {
        // Moved out and popped before the wait, because the queue can grow or be cleared while the
        // coroutine is suspended.
        LightningBoosterActivationPreLoad next = std::move(m_lightningActivationPreLoadQueue.front());
        m_lightningActivationPreLoadQueue.pop_front();
        // The view may have gone while its entry was queued; such an entry is dropped.
        if (next.view) co_yield Co::WaitOrContinue(next.view->PreLoadActivation(std::move(next.hits)));
    }
}

GridView::SceneObject GridView::CreateBoosterCrossoverEffects(const BoosterView& booster1,
                                                              const BoosterView& booster2) {
    const bool isDouble =
        booster1.BoosterType() == BoosterType::Lightning && booster2.BoosterType() == BoosterType::Lightning;
    const SceneObject effect =
        SceneObjectPool::New(isDouble ? m_crossoverEffects.discoball : m_crossoverEffects.generic);
    Vector3 place = booster1.transform()->position();
    if (isDouble) place.z = -2.73f; // in front of the bolts
    // A pooled object still has the transform of its last use, so all of it is set anew. The
    // parent comes first, because the place is a world position and the angles and scale are
    // relative to the parent.
    effect->transform()->setParent(m_gridParent);
    effect->transform()->setPosition(place);
    effect->transform()->setLocalAngles({});
    effect->transform()->setLocalScale({1, 1, 1});
    if (!isDouble) effect->get<BoosterCrossoverGenericView>()->SetViews(booster1.BoosterType(), booster2.BoosterType());
    return effect;
}

Ref<PreGameBoosterActivation> GridView::CreatePreGameBoosterActivation(const std::string& id) {
    // The result of Find is used unchecked, so the id must be a known one.
    const auto activation = Engine::instantiate(Data::PreGameBoosterData::Find(id)->ActivationBlueprint(),
                                                GameScene::Instance()->PreGameBoosterActivationRoot());
    activation->Init(this, id);
    return activation;
}

// Hands

Ref<TutorialFinger> GridView::MakeFinger(Vector3 position, bool isMirrored) {
    const auto finger = Engine::instantiate(m_tutorialFinger);
    finger->transform()->setParent(m_gridParent);
    finger->transform()->setLocalPosition(position);
    finger->transform()->setLocalScale({isMirrored ? -1.f : 1.f, 1, 1});
    finger->SetClock(GameTimeManager::GameUIClock());
    return finger;
}

// A swap is shown a little longer than it is.
static Vector3 SwapEnd(Vector3 start, Vector3 end) { return end + (end - start) * 0.3f; }

Ref<TutorialFinger> GridView::ShowTutorialFinger(const MoveSuggestionFinder::Suggestion& move) {
    const Vector3 before{0, 0, -5};
    const Vector3 start = PointToPosition(move.source) + before, end = PointToPosition(move.target) + before;
    const auto finger = MakeFinger(start, start.x > end.x);
    // Tested before the comparison of the cells, so a hammer taps its target even when source and
    // target are the same.
    if (move.powerUp == PowerUpType::Hammer || move.powerUp == PowerUpType::Sledgehammer) {
        finger->transform()->setLocalPosition(end);
        finger->Tap(0, {});
    } else if (move.source == move.target) {
        finger->DoubleTap(0, {});
    } else {
        finger->Swap(SwapEnd(start, end), Engine::normalised(end - start), 0, {});
    }
    return finger;
}

// Acts out a recorded command with the hand and calls onMoveMade when the move is due. A command
// that is neither a move nor a tap has nothing to show: the callback runs at once and the result
// is null, so callers must expect both.
Ref<TutorialFinger> GridView::ShowPlaybackFinger(const CommandInput& input, std::function<void()> onMoveMade) {
    using namespace Core::GameShared;
    Point from, to;
    if (const auto* move = dynamic_cast<const MoveCommand*>(&input)) {
        from = {move->fromX, move->fromY};
        to = {move->toX, move->toY};
    } else if (const auto* tap = dynamic_cast<const TriggerTileCommand*>(&input)) {
        from = to = {tap->x, tap->y};
    } else {
        onMoveMade();
        return nullptr;
    }

    const Vector3 start = PointToPosition(from), end = PointToPosition(to);
    // Mirrored when it moves to the left. Taps and vertical moves have no such direction, so there
    // the sign of x decides.
    const auto finger = MakeFinger(start, start.x > end.x || (start.x == end.x && start.x > 0));
    // Both the gesture and the end of the animation call this, and the move may be made once. The
    // flag is shared because the lambda is copied into several callbacks; a plain bool would be
    // copied along and each copy would fire.
    const auto makeMove = [onMoveMade = std::move(onMoveMade), isMade = std::make_shared<bool>(false)] {
        if (!std::exchange(*isMade, true)) onMoveMade();
    };
    // Makes the move if the gesture has not done so by then, so the playback is not left waiting,
    // and then removes the hand.
    finger->OnFinish([finger, makeMove] {
        makeMove();
        Engine::destroy(finger->object());
    });
    if (from == to) {
        finger->Tap(0, makeMove);
        return finger;
    }
    // Called with the duration of the swipe. For 1 s the swap is previewed after 0.3 s, and after
    // 0.7 s the preview is cleared and the move is made, while the hand is still on its way.
    const auto swap = [finger, from, to, makeMove](float duration) {
        const auto later = [&finger](float seconds, std::function<void()> action) {
            Kesmar::Invoke(finger->object(), std::move(action), seconds, GameTimeManager::GameUIClock());
        };
        const auto gridInput = GameScene::Instance()->GridInput();
        later(0.3f, [gridInput, from, to] { gridInput->VisualizeSwap(from, to); });
        later(duration * 0.7f, [gridInput, makeMove] {
            gridInput->ClearBoosterHighlight();
            makeMove();
        });
    };
    finger->Swap(SwapEnd(start, end), Engine::normalised(end - start), 0, swap);
    return finger;
}

} // namespace Dunmere
