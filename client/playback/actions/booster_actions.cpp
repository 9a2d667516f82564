/*
 * Plays boosters: chains of activations, single hits, and the ways in which boosters turn, charge,
 * queue or come onto the board. A chain sorts its steps by booster and runs one coroutine for
 * each, all timed by the same step duration, so that boosters overlap as their step numbers say.
 * Steps play their hits, which push the board and light up cells. The hits of a lightning are
 * mostly taken out of the steps and handed to its view, which gets them sorted by the time they
 * belong to. The hits of a step share one force record.
 */
#include "client/playback/actions/booster_actions.h"

#include "client/board_view/views/cell_view.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/hud/moves_bar.h"
#include "client/level_ui/hud/pre_game_booster_activation.h"
#include "client/piece_visuals/boosters/lightning_booster_view.h"
#include "client/playback/actions/cascade_actions.h"
#include "client/playback/actions/level_actions.h"
#include "client/playback/actions/match_actions.h"

#include <algorithm>

namespace Dunmere {

// Chains

Running GameActionHandler::BoosterChainAction::Play() {
    // Steps of the boosters 5, 8, 5 make two groups, 5 with two steps and 8 with one. Groups stand
    // in the order of first appearance, and steps keep the order of the children.
    for (BoosterStepAction* step : ExtractChildren<BoosterStepAction>()) {
        auto booster = std::find_if(m_stepsByBooster.begin(), m_stepsByBooster.end(),
                                    [step](const BoosterSteps& steps) { return steps.id == step->id; });
        if (booster == m_stepsByBooster.end()) booster = m_stepsByBooster.insert(booster, {.id = step->id});
        booster->steps.push_back(step);
        if (step->FindChild<BoosterWillActivateAgainAction>()) booster->willActivateAgain = true;
    }
    return Start(CoRunSteps());
}

Task GameActionHandler::BoosterChainAction::CoRunSteps() {
    std::vector<Running> running;
    // The coroutines keep references into this list, so it must not change until all of them have
    // ended; only then does Dispose() clear it.
    for (std::size_t i = 0; i < m_stepsByBooster.size(); ++i) running.push_back(Start(CoRunBoosterSteps(i)));
    co_yield Co::WaitOrContinue(WaitForAll(std::move(running)));
    Dispose();
}

Task GameActionHandler::BoosterChainAction::CoRunBoosterSteps(std::size_t index) {
    const BoosterSteps& booster = m_stepsByBooster[index];
    const float duration = Board().BoosterStepDuration();
    // Step numbers count from the start of the chain, so a booster whose first step is 3 waits
    // three durations. One that starts with step 0 has begun the chain, and only such a one shows
    // the combination.
    int now = booster.steps.front()->step;
    const bool beginsChain = now == 0;

    // Done before the wait, to use that time for loading. A lightning that is not on the board yet
    // goes without.
    if (const auto early = Board().GetGridObjectView<LightningBoosterView>(booster.id)) {
        PreLoadLightning(early, booster);
    }
    co_yield Co::Wait(float(now) * duration);
    WaitViewData<TileView> found{booster.id}; // tiles that explode act like boosters, but have plain views
    co_yield Co::WaitOrContinue(Handler().FindView(found));
    const Ref<TileView> view = found.view;
    if (!view) Engine::Log::error("Booster view missing: " + std::to_string(booster.id));
    // It leaves the board when everything else has played.
    TileCollectedAction* const collection = booster.steps.back()->ExtractChildById<TileCollectedAction>(booster.id);

    std::vector<Running> running;
    if (view) {
        // Taken out so that the turn starts before the activation and does not play again, turning
        // the view back, when the first step runs.
        if (auto* rotation = booster.steps.front()->ExtractChild<BoosterRotatedAction>()) {
            running.push_back(rotation->Run());
        }
        // Must come before the steps run below, or they would play the hits that the lightning is
        // to release itself.
        if (const auto lightning = Engine::as<LightningBoosterView>(view))
            ActivateLightningBooster(*lightning, booster, running);
        const BoosterCombinations shown = beginsChain ? combination : BoosterCombinations::None;
        running.push_back(Start(view->CoActivated(shown, booster.willActivateAgain)));
    }
    // Waits for the difference between step numbers: steps 2, 2 and 4 run at once, at once, and
    // after two durations. This relies on rising numbers, as a lower one would run without a wait.
    for (BoosterStepAction* step : booster.steps) {
        for (; now < step->step; ++now) co_yield Co::Wait(duration);
        running.push_back(step->Run());
    }
    co_yield Co::WaitOrContinue(WaitForAll(std::move(running)));
    if (collection) co_yield Co::WaitOrContinue(collection->Run());
    // A piece that is not used up stands among the others again.
    const auto left = collection ? nullptr : Board().GetGridObjectView<TileView>(booster.id);
    if (left) left->SetSortingLayer(left->Sorting().layer);
}

// When the hits of a lightning play: those of its second step at once, others when it explodes, and the rest when its
// bolts have landed. The rules count the same steps, by "explodeDelaySteps" and "hitDelaySteps" (`activation_delay.h`).
enum class HitTime { AtOnce, Explosion, Bolt };
// With an explode delay of 3 and a first step of 5, hits of step 6 play at once, those of step 9
// with the explosion, and those of any other step, 5 included, with the bolts. At a delay of 0 the
// first rule wins over the second.
static HitTime TimeOfHits(int step, int firstStep, const LightningBoosterView& view) {
    if (step - firstStep == 1) return HitTime::AtOnce;
    return step - firstStep == view.ExplodeDelaySteps() + 1 ? HitTime::Explosion : HitTime::Bolt;
}

void GameActionHandler::BoosterChainAction::PreLoadLightning(Ref<LightningBoosterView> view,
                                                             const BoosterSteps& booster) {
    std::vector<LightningHit> bolts;
    // The hits are only looked up and stay in their steps, since ActivateLightningBooster() has
    // yet to take them out.
    for (const BoosterStepAction* step : booster.steps) {
        if (TimeOfHits(step->step, booster.steps.front()->step, *view) != HitTime::Bolt) continue;
        for (BoosterHitAction* hit : step->FindChildren<BoosterHitAction>()) bolts.push_back({hit->position, hit});
    }
    view->GridView()->QueueLightningActivationPreLoad(view, std::move(bolts));
}

void GameActionHandler::BoosterChainAction::ActivateLightningBooster(LightningBoosterView& view,
                                                                     const BoosterSteps& booster,
                                                                     std::vector<Running>& running) {
    std::vector<LightningHit> bolts, explosion;
    std::vector<Ref<CellView>> cells;
    for (BoosterStepAction* step : booster.steps) {
        const HitTime time = TimeOfHits(step->step, booster.steps.front()->step, view);
        for (BoosterHitAction* hit : step->ExtractChildren<BoosterHitAction>()) {
            const auto cell = Board().GetCellView(hit->position);
            // A hit without a cell has nothing for a bolt or the explosion to aim at, so it runs
            // at once instead of being lost.
            if (time == HitTime::AtOnce || !cell) {
                running.push_back(hit->Run());
            } else if (time == HitTime::Explosion) {
                explosion.push_back({hit->position, hit});
            } else {
                // The record is shared, so one bolt switches off the push for all hits of its step
                // that play from then on.
                step->force->applyForce = false;
                cells.push_back(cell);
                bolts.push_back({hit->position, hit});
            }
        }
    }
    view.SetAffectedObjects(std::move(bolts), std::move(cells), std::move(explosion));
}

void GameActionHandler::BoosterChainAction::Dispose() {
    m_stepsByBooster.clear();
    IGameAction::Dispose();
}

void GameActionHandler::BoosterStepAction::PreProcess() {
    // One record serves all hits of a step: points that one hit adds to the ignored ones count for
    // the next, and the push can be switched off for all together. It has to exist before a
    // lightning is activated, which writes to it unchecked.
    force = std::make_shared<Force>();
    for (BoosterHitAction* hit : FindChildren<BoosterHitAction>()) hit->force = force;
}

void GameActionHandler::BoosterStepAction::Dispose() {
    force = nullptr;
    IGameAction::Dispose();
}

// Step and hits each hold a share of the record, which is freed when the last of them lets go.
void GameActionHandler::BoosterHitAction::Dispose() {
    force = nullptr;
    IGameAction::Dispose();
}

Running GameActionHandler::BoosterHitAction::Play() {
    const auto view = Board().GetGridObjectView<BoosterView>(id);
    // The push needs a living booster view with a positive strength and reach. It starts from the
    // booster or from the cell that was hit, as the view decides.
    if (force && force->applyForce && view && view->Force() > 0 && view->ForceDistance() > 0) {
        const Point origin = view->UseBoosterPositionForForceOrigin() ? view->Position() : position;
        Board().ApplyForce(origin, view->Force(), view->ForceDistance(), &force->ignoredPoints);
    }
    if (const auto cell = Board().GetCellView(position)) cell->Glow(CellView::GlowSprite::Default);
    // Counts down for each hit that plays, even without a view or cell, so that the number of hits
    // still to come stays right.
    --Handler().m_upcomingBoosterHits;
    return IGameAction::Play();
}

// What else happens to boosters

Running GameActionHandler::BoosterRotatedAction::Play() {
    if (const auto view = Board().GetGridObjectView<BoosterView>(id)) {
        view->SetRotated(!view->IsRotated());
    } else {
        Engine::Log::error("Trying to rotate non-existing booster view " + std::to_string(id) + ": " +
                           GameScene::Instance()->GameStateManager()->GetCompressedMinimalInputLogBase64());
    }
    return IGameAction::Play();
}

Running GameActionHandler::BoosterChargedAction::Play() { return Start(CoChargeBooster()); }

Task GameActionHandler::BoosterChargedAction::CoChargeBooster() {
    WaitViewData<BoosterView> booster{id};
    co_yield Co::WaitOrContinue(Handler().FindView(booster));
    // Not waited for: the charging shows while the children already play.
    if (booster.view) Start(booster.view->CoCharged());
    co_yield Co::WaitOrContinue(IGameAction::Play());
}

Running GameActionHandler::BoosterQueuedAction::Play() {
    if (const auto view = Board().GetGridObjectView<BoosterView>(id)) view->BoosterQueued();
    return IGameAction::Play();
}

Running GameActionHandler::LevelCompleteBoosterCreatedAction::Play() { return Start(CoTweenMove()); }

Task GameActionHandler::LevelCompleteBoosterCreatedAction::CoTweenMove() {
    // The place among the siblings sets the delay, so that boosters leave the bar one after
    // another: the third waits 0.15 seconds.
    const auto& siblings = Parent()->Children();
    const auto index = std::find(siblings.begin(), siblings.end(), this) - siblings.begin();
    if (index > 0) co_yield Co::Wait(float(index) * 0.075f);
    // The move count changes as the booster sets off, and being taken out it does not change again
    // with the children.
    if (auto* moves = ExtractChild<MovesUpdatedAction>()) moves->Run();
    // The creation is only looked up for its cell. It plays with the children, so the tile appears
    // once the flight from the bar has arrived.
    if (const auto* tile = FindChild<TileCreatedAction>()) {
        const Vector3 place = Board().transform()->toWorld().point(Board().PointToPosition(tile->position));
        const auto movesBar = Board().MovesBar();
        if (movesBar) co_yield Co::WaitOrContinue(movesBar->TweenMoveToGrid(place));
    }
    co_yield Co::WaitOrContinue(PlayChildren());
    co_yield Co::Wait(1.f);
    Dispose();
}

Running GameActionHandler::PreGameBoosterCreatedAction::Play() { return Start(CoAnimate()); }

Task GameActionHandler::PreGameBoosterCreatedAction::CoAnimate() {
    co_yield Co::Wait(0.3f);
    const auto activation = Board().CreatePreGameBoosterActivation(id);
    // All spawn points must be known before the animation starts. The creations stay among the
    // children and play after the animation's object has been destroyed.
    for (const auto* tile : FindChildren<TileCreatedAction>()) activation->AddSpawnPoint(tile->position);
    co_yield Co::WaitOrContinue(activation->Animate());
    Engine::destroy(activation->object());
    co_yield Co::WaitOrContinue(IGameAction::Play());
    co_yield Co::Wait(0.2f);
}

} // namespace Dunmere
