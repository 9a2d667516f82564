/*
 * Moves the game along frame by frame, with taps where the buttons are drawn and with the moves
 * that the engine suggests. standBefore(), startEvent() and startWinStreak() put the player's
 * progress and events in place directly, without playing for them. From there openStartPopup() and
 * play() lead into a level, and win(), useUpMoves() or leave() lead out of it, each waiting for
 * the popup that must follow. Within a level, untilTurn() comes between moves, so that a move
 * meets a board at rest.
 */
#include "client/support/career_app.h"

#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/popups/level_exit_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/services/events/event_controller_logic.h"
#include "client/world/world_scene.h"
#include "content.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "core/rules/goals/economy.h"
#include "engine/content/assets.h"
#include "engine/drawing/scene/camera.h"
#include "engine/input/event_system.h"

#include <gtest/gtest.h>

namespace Dunmere {

// Takes the const away from the configuration the game itself reads, so a change through this
// reference reaches the running game.
MasterConfiguration& CareerApp::config() {
    return const_cast<MasterConfiguration&>(*Player::Instance()->MasterConfig());
}

// The world makes its flows when it opens.
void CareerApp::standBefore(int levelNumber) {
    // Progress counts the levels already passed: to stand before level 20 it is set to 19.
    Player::Instance()->GetMetaGame()->Cheats().SetSagaProgress(levelNumber - 1);
    SceneManager::LoadScene<WorldScene>({}, {.showSpinner = false});
}

void CareerApp::standBefore(const std::string& level) { standBefore(Content::LevelNumber(level)); }

Ref<Highfold::Events::EventController> CareerApp::events() {
    return Engine::Assets::get<Highfold::Events::EventController>("/templates/events/EventController");
}

std::shared_ptr<Highfold::Events::SinglePlayerEvent> CareerApp::startEvent(Stake stake) {
    const auto player = Player::Instance();
    // Earlier events are cleared first, so that Nothing really leaves the player without one.
    player->UpdateSinglePlayerEvents({});
    if (stake == Stake::Nothing) return nullptr;

    const std::int64_t now = (Base::now() - Base::Epoch).whole(Base::Millisecond);
    // It began a minute ago and lasts two more days. With 3 tokens a level and the first tier at
    // 10, a score of 8 reaches it by one win (11), while a score of 2 does not (5).
    Core::Wire::LiveEvent delivered{.eventId = "market",
                                    .type = "SINGLE_PLAYER",
                                    .start = now - 60'000,
                                    .end = now + 2 * 86'400'000,
                                    .theme = "NightMarket",
                                    .levelEarnings = 3,
                                    .score = stake == Stake::Reward ? 8 : 2,
                                    .levelBonuses = {.hard = 2, .superHard = 4}};
    delivered.rewards = {{.price = 10, .items = {{"Coins", 50}, {"BST_Disco", 1}, {"UL_UnlimitedLives", 15}}},
                         {.price = 20, .items = {{"PWR_Hammer", 1}}},
                         {.price = 30, .items = {{"Coins", 600}}}};
    player->UpdateSinglePlayerEvents({delivered});
    const auto event = player->Data().singlePlayerEvents.at(0);
    events()->Logic().SetupEvent(*event);
    return event;
}

// Sets up a streak of five steps that began a minute ago and ends in an hour. The wins are only
// reported to the event, a start and a completion for each, so no level is played.
void CareerApp::startWinStreak(int wins) {
    using Core::GameShared::WinStreakEvent;
    const std::int64_t now = (Base::now() - Base::Epoch).nearest(Base::Millisecond);
    WinStreakEvent::Data streak;
    streak.id = "streak";
    streak.type = WinStreakEvent::TYPE_STR;
    streak.start = now - 60'000;
    streak.end = now + 3'600'000;
    for (int i = 0; i < 5; ++i) streak.streakLevels.Add({1, {"PreGameBoosterRocketBomb"}});
    Core::GameShared::MetaGameEventManager::Configuration delivered;
    delivered.serverTime = now;
    delivered.winStreakEvents.Add(streak);

    MetaGame& metaGame = *Player::Instance()->GetMetaGame();
    metaGame.SetupEvents(&delivered, false);
    for (int i = 0; i < wins; ++i) {
        metaGame.GetWinStreakEvent()->OnLevelStarted(nullptr);
        metaGame.GetWinStreakEvent()->OnLevelCompleted(nullptr);
    }
}

void CareerApp::answer(std::string_view path) {
    tapAt(*this, Kesmar::UI::PopupHost::TopmostPopup(), path);
    run(0.3f);
}

// Both fingers go down before the one step and come up before the next, so the game sees two
// presses in a single frame. The wait for the button has no limit.
void CareerApp::tapTwiceAtOnce(std::string_view path) {
    const auto button = below(Kesmar::UI::PopupHost::TopmostPopup(), path);
    while (!Engine::EventSystem::takesPresses(button)) step();
    const Vector2 point = onScreen(button);
    for (const int finger : {0, 1}) press(point, finger);
    step();
    for (const int finger : {0, 1}) release(finger);
    step();
}

Ref<LevelStartPopup> CareerApp::openStartPopup() {
    run(1);
    pressPlayInWorld(*this);
    return waitFor<LevelStartPopup>();
}

// Works from the world, from the splash and with a level already on its way. Two seconds pass
// first so that it is clear which of these it is; only the first two need the way in through the
// world.
void CareerApp::untilLevel() {
    run(2);
    if (SceneManager::IsIn<WorldScene>() || splashOffersPlay()) enterLevelFromWorld(*this);
    untilTurn();
    EXPECT_TRUE(SceneManager::IsIn<GameScene>());
}

void CareerApp::play() {
    tapAt(*this, waitFor<LevelStartPopup>(), "Panel/Play");
    untilLevel();
}

void CareerApp::makeMove() {
    untilTurn();
    const auto suggestion = engine().GetSuggestedMove(false);
    // Without a suggestion the test fails and no move is made. win() looks for such a failure, or
    // it would try again forever.
    ASSERT_TRUE(suggestion);
    const auto game = GameScene::Instance()->GameStateManager();
    // A suggestion that begins and ends on one tile means to set that tile off where it stands,
    // not to swap it.
    if (suggestion->source == suggestion->target) return game->TriggerTile(suggestion->source);
    game->Move(suggestion->source, suggestion->target);
}

// The button stands in the level's world and not on a canvas, so its place is turned into a screen
// point by the main camera.
void CareerApp::pressPause() {
    tap(Vector2(Engine::Camera::main()->worldToScreen(GameScene::Instance()->PauseButton()->transform()->position())));
    run(0.3f);
}

// After the exit is confirmed the start popup offers the level again, and closing it declines.
void CareerApp::leave() {
    GameScene::Instance()->GameStateManager()->ExitLevel();
    tapAt(*this, waitFor<LevelExitPopup>(), "Panel/Leave");
    tapAt(*this, waitFor<LevelStartPopup>(), "Panel/Close");
}

Ref<LevelCompletedPopup> CareerApp::win() {
    engine().Economy().GainItem("Moves", 300, Core::GameShared::ConsumableGainType::Free); // hints alone may lose
    // Waits for the turn before the first move and again after each one, so isOver() is asked only
    // once the board has come to rest.
    for (untilTurn(); !isOver() && !testing::Test::HasFailure(); untilTurn()) makeMove();
    return waitFor<LevelCompletedPopup>();
}

// Only the first and the last move are played; those between are taken from the economy. With 20
// moves, one is played, 18 are taken away, and the last one is played so that the level ends in
// the usual way.
Ref<OutOfMovesPopup> CareerApp::useUpMoves() {
    makeMove();
    untilTurn();
    while (engine().MovesLeft() > 1) engine().Economy().ConsumeMove();
    makeMove();
    return waitFor<OutOfMovesPopup>();
}

} // namespace Dunmere
