/*
 * Plays the changes that concern a whole board: reshuffling, going on to another board, sliding to
 * other rows and praising a cleared one, as well as the swap of two tiles. An action first shows
 * its own animation and then hands over to the base class, which plays the children. A reshuffle
 * takes tile actions out of its children beforehand to animate them itself. A change of board
 * works in two halves, with the new board made between sliding out and sliding in, and a flag in
 * the handler tells the first board of a level from later ones.
 */
#include "client/playback/actions/board_change_actions.h"

#include "client/board_view/views/tile_view.h"
#include "client/data/configuration/game_data.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/views/ui_view.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/hud/praiser.h"
#include "client/piece_visuals/boosters/booster_view.h"
#include "client/playback/actions/cascade_actions.h"
#include "client/playback/actions/match_actions.h"
#include "client/world/level_tutorials/ftue.h"
#include "core/board/config/level_configuration.h"
#include "engine/math/random.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Dunmere {

namespace Ingame = GameEvents::Ingame;

// The coroutine runs on the praiser's own object. Callers may wait for the result, as the
// reshuffle does, or drop it and let the praise play alongside.
static Running ShowPraise(Praiser::PraiseType type, float seconds) {
    const auto praiser = Praiser::Instance();
    return RunGameUICoroutine(praiser->object(), praiser->CoShow(type, seconds));
}

// Reshuffle

// Above the board, in an arc that is never the same.
static Tween Fly(Ref<TileView> view, Vector3 target, Ease ease) {
    // The side vector is the way turned by a right angle and brought to length 1: a way of (3, 4)
    // gives (0.8, -0.6). A way of length 0 gets a fixed side, as dividing by it would fail.
    const Vector3 start = view->transform()->localPosition(), way = target - start;
    const float length = way.length();
    const Vector3 side = length > 0 ? Vector3(way.y / length, -way.x / length) : Vector3(0, 1);
    const float bend = (length + Engine::Random::value()) * 0.3f;
    view->SetSortingOrder(10000);
    // An earlier tween would go on moving the same view against this flight.
    view->CancelTweens();
    // The sine is 0 at both ends of the flight and 1 in the middle, so the arc starts and lands
    // exactly on the straight way, however large the bend.
    const auto place = [=](float t) {
        view->transform()->setLocalPosition(start + way * t + side * (bend * std::sin(t * std::numbers::pi_v<float>)));
    };
    // Longer ways start later and take longer, but not in proportion: a way of 4 waits 0.3 seconds
    // and flies for 0.4, one of 1 flies at once for 0.2.
    return Tween::value(view, 0, 1, std::sqrt(length) * 0.2f)
        .ease(ease)
        .delay(std::max(0.f, length - 1) * 0.1f)
        .on(GameTimeManager::GameGridClock())
        .onUpdate(place)
        .onEnd([view] { view->SetSortingOrder(0); });
}

Task GameActionHandler::ReshuffleAction::CoRun(bool callDispose) {
    Dunmere::GridView& board = Board();
    while (board.IsTweeningObjectives()) co_yield nullptr;
    co_yield Co::WaitOrContinue(ShowPraise(Praiser::PraiseType::Reshuffle, 0.5f));
    AudioWrappers::Core::AudioWrapper::Post("SFX/Gameplay/TileShuffle");
    // These three kinds are taken out so that the base CoRun() at the end does not play them a
    // second time in their usual way.
    const auto moves = ExtractChildren<TileCascadedAction>();
    const auto creations = ExtractChildren<TileCreatedAction>();
    const auto replacements = ExtractChildren<TileReplacedAction>();

    std::vector<Tween> flights;
    const auto flyIn = [&](int id) {
        const auto view = board.GetGridObjectView<TileView>(id);
        if (view) flights.push_back(Fly(view, board.VisibleCenter(), Ease::InSine));
    };
    for (const TileCascadedAction* move : moves) flyIn(move->id);
    for (const TileReplacedAction* replacement : replacements) flyIn(replacement->id);
    // The exchange leaves the list empty for the flights back out.
    co_yield Co::Wait(std::exchange(flights, {}));

    for (TileCreatedAction* creation : creations) {
        // The id is read before Run(), so the action is not needed afterwards. A created tile
        // starts in the middle and flies out only if one of the moves carries its id.
        const int id = creation->id;
        creation->Run();
        board.GetGridObjectView<TileView>(id)->transform()->setLocalPosition(board.VisibleCenter());
    }
    for (TileReplacedAction* replacement : replacements) replacement->Run();
    for (TileCascadedAction* move : moves) {
        if (const auto view = board.GetGridObjectView<TileView>(move->id)) {
            // The cell is set before the flight, so the board's logic is ahead of the picture. The
            // move is then disposed instead of run, since the flight replaces its own animation.
            view->SetPosition(move->position);
            flights.push_back(Fly(view, board.PointToPosition(move->position), Ease::OutSine));
        }
        move->Dispose();
    }
    co_yield Co::Wait(std::exchange(flights, {}));
    co_yield Co::WaitOrContinue(Start(IGameAction::CoRun(callDispose)));
}

// Another board

Running GameActionHandler::GridChangedAction::Play() { return Start(CoChange()); }

Task GameActionHandler::GridChangedAction::CoChange() {
    // The first board of a level has none before it that could slide out. The flag is only read
    // here; CoEnd() clears it.
    if (!Handler().m_isFirstGridChange) {
        const Tween slide = Board().SlideOut(!Handler().HasLevelStarted());
        co_yield Co::Wait(slide);
    }
    // The old views go before the manager switches to the new grid, and both happen before the
    // children fill the board again.
    Board().ClearGrid();
    GameScene::Instance()->GameStateManager()->GridChanging(gridNumber, isPreview);
    co_yield Co::WaitOrContinue(IGameAction::Play()); // makes the new board
}

Running GameActionHandler::GridChangedAction::End() { return Start(CoEnd()); }

// Runs once the new board has been made, since CallEnd() asks for it. The exchange reads the flag
// and clears it in one step, so the level opens once and later boards slide in.
Task GameActionHandler::GridChangedAction::CoEnd() {
    Board().CreateGridFrame(false, false);
    if (std::exchange(Handler().m_isFirstGridChange, false)) {
        co_yield Co::WaitOrContinue(Start(CoOpenLevel()));
    } else {
        Board().SetGridMaterial(nullptr);
        const Tween slide = Board().SlideIn(!Handler().HasLevelStarted());
        co_yield Co::Wait(slide);
    }
}

// The level counts as loaded before the transition shows it. The action ends only when the
// tutorial has finished, which holds back what waits for it; without a tutorial, or while inputs
// are being replayed by the manager, it ends after the transition.
Task GameActionHandler::GridChangedAction::CoOpenLevel() {
    const auto manager = GameScene::Instance()->GameStateManager();
    manager->LevelLoaded();
    co_yield Co::Wait(0.5f);
    co_yield Co::WaitOrContinue(GameScene::Instance()->TransitionIn());
    const std::string& name = manager->LevelConfiguration().name;
    const std::string level = manager->IsLevelEditor() ? FTUEData::GetTutorialLevelPath(name) : name;
    if (manager->IsRunningInputs() || !FTUE::HasLevelTutorial(level, 0, 0)) co_return;
    FTUE::Level(level, 0, 0);
    while (FTUE::IsRunning()) co_yield nullptr;
}

// Other rows

Running GameActionHandler::GridSlideAction::Play() { return Start(CoSlide()); }

Task GameActionHandler::GridSlideAction::CoSlide() {
    Signals::Fire<Ingame::SlideGridStart>();
    if (GameScene::Instance()->GameStateManager()->TurnsPlayed() == 0) co_yield Co::Wait(1.f); // to look at the start
    co_yield Co::Wait(0.3f);
    // The rows beyond those that show fade away, unless there are none.
    const auto fade = [](bool top, bool bottom) {
        const auto background = GameScene::Instance()->LevelBackgroundView();
        if (!background) return;
        background->SetTagContent("fadeTop", top ? 1.f : 0.f);
        background->SetTagContent("fadeBottom", bottom ? 1.f : 0.f);
    };
    // Both edges fade during the slide, as rows pass over both. Afterwards only an edge with rows
    // beyond it stays faded: at the top of a level that goes on below, fadeTop is 0 and fadeBottom
    // 1.
    fade(true, true);
    co_yield Co::WaitOrContinue(Start(Board().CoSlide(amount)));
    fade(!isLevelTop, !isLevelBottom);
    co_yield Co::WaitOrContinue(IGameAction::Play());
    Signals::Fire<Ingame::SlideGridEnd>();
}

// Cleared

Running GameActionHandler::GridClearedAction::Play() {
    Signals::Fire<Ingame::GridCleared>();
    return Start(CoPraise());
}

Task GameActionHandler::GridClearedAction::CoPraise() {
    // The praise is not waited for; the one second wait below covers its length before the
    // children play.
    ShowPraise(Praiser::PraiseType::GridCleared, 1);
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/BoardClear");
    co_yield Co::Wait(1.f);
    co_yield Co::WaitOrContinue(IGameAction::Play());
}

// Swap

Ref<TileView> GameActionHandler::TileSwappedAction::Put(int id, Point position) const {
    // A missing view gives null, which the cast in Play() passes on, so the swap then goes on as
    // one without boosters.
    const auto view = Board().GetGridObjectView<TileView>(id);
    if (!view) return nullptr;
    view->CancelTweens(); // of the finger that has moved it
    view->SetPosition(position);
    view->transform()->setLocalPosition(Board().PointToPosition(position));
    Dunmere::GridView::UpdateSortingOrder(*view); // the dragged one lies above all others
    return view;
}

Running GameActionHandler::TileSwappedAction::Play() {
    // Put() moves a tile of whatever kind, and the cast only decides about the effect. With a
    // negative second id just one tile is moved and nothing can combine.
    const auto booster1 = Engine::as<BoosterView>(Put(tile1Id, tile1Position));
    const auto booster2 = tile2Id >= 0 ? Engine::as<BoosterView>(Put(tile2Id, tile2Position)) : nullptr;
    if (booster1 && booster2) return Start(CoCombine(booster1, booster2));
    return IGameAction::Play();
}

Task GameActionHandler::TileSwappedAction::CoCombine(Ref<BoosterView> booster1, Ref<BoosterView> booster2) {
    const auto timing = Data::GameData::Get()->GetClientConfiguration()->core.boosterTimingVariant;
    // The boosters are hidden while the effect stands in for them, and shown again before the
    // children play. If no effect was made, the condition holds from the start and they are not
    // kept hidden.
    if (triggerBoosters && timing != Core::GameShared::BoosterTimingVariant::Immediate) {
        const auto effect = Board().CreateBoosterCrossoverEffects(*booster1, *booster2);
        booster1->SetVisible(false);
        booster2->SetVisible(false);
        const auto isOver = [effect] { return !effect || !effect->isActive(); };
        co_yield Co::WaitUntil(isOver);
        booster1->SetVisible(true);
        booster2->SetVisible(true);
    }
    co_yield IGameAction::Play();
}

} // namespace Dunmere
