// What a frame of the world costs without drawing, at rest and while five rewards are given, and whether trips to a
// level leave anything behind.
#include "benchmarks/measures.h"
#include "client/data/player.h"
#include "client/devtools/logs/console.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/signals/world_scene_events.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/startup/start_without_splash.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/story_manager.h"
#include "client/type_table.h"
#include "client/world/hud/meta_hud.h"
#include "client/world/rewards/reward_popup.h"
#include "client/world/world_scene.h"
#include "engine/app/app.h"
#include "engine/content/assets.h"
#include "engine/objects/scenes.h"
#include "support/test_folder.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>
#include <vector>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

// The time that a frame advances the game by, not the time it takes. The loops below run as fast
// as they can.
constexpr float Frame = 1 / 60.f;

// Asks before each frame, so a condition that already holds costs none. After 3600 frames, a
// minute of game time, it throws instead of hanging.
void runUntil(Engine::App& app, const std::function<bool()>& isDone) {
    for (int frame = 0; !isDone(); ++frame) {
        if (frame == 60 * 60) throw std::runtime_error("The game does not go on");
        app.frame(Frame);
    }
}

// The cheapest first.
std::vector<double> costsOfFrames(Engine::App& app, int count) {
    std::vector<double> costs;
    for (int i = 0; i < count; ++i) costs.push_back(milliseconds([&] { app.frame(Frame); }));
    // Sorted, the last cost is the busiest frame and the middle one the median: index 150 of 301
    // has 150 on either side.
    std::ranges::sort(costs);
    return costs;
}

void untilWorld(Engine::App& app) {
    runUntil(app, [] {
        // The button is looked for only once the scene exists, and must also be on screen, since
        // it may be there before it shows.
        const auto play = WorldScene::Instance() ? Engine::find<PlayButton>() : nullptr;
        return play && play->IsOnScreen();
    });
}

// Needs the world on screen. The first figure covers making the popup, its setup and one frame, so
// work put off until that frame is counted too. The claim then starts the flight, which 180 frames
// follow for three seconds.
void measureRewards(Engine::App& app, const char* when) {
    Ref<Highfold::RewardPopup> popup;
    const double opening = milliseconds([&] {
        popup = PopupHost::Show<Highfold::RewardPopup>();
        popup->Setup({{"Coins", 100}, {"Stars", 1}, {"UL_UnlimitedLives", 30}, {"PWR_Hammer", 1}, {"BST_Disco", 2}},
                     nullptr);
        app.frame(Frame);
    });
    const double shown = costsOfFrames(app, 60).back();
    popup->ClaimButton()->click.fire();
    std::printf("Five rewards, %s: the frame that makes them and their glows %.3f ms; the busiest one while they stand "
                "%.3f ms, and while they fly %.3f ms\n",
                when, opening, shown, costsOfFrames(app, 180).back());
}

void measureConsole(Engine::App& app) {
    // Changes the build info for the rest of the process, and nothing sets it back. That is one
    // reason to measure the console last.
    const_cast<BuildInfo*>(BuildInfo::Get())->cheats = true;
    const auto console = Engine::instantiate(Engine::Assets::get<Engine::SceneObject>("/templates/devtools/Console"));
    // The lines are logged before the console is toggled, so the opening has all 500 to deal with.
    for (int line = 0; line < 500; ++line)
        Engine::Log::warning("Line " + std::to_string(line) + " of a long and eventful log");
    console->get<ConsoleUI>()->Toggle();
    // The frame that opens it is taken to be the dearest of the 61, and the quiet one is their
    // median, at index 30.
    const auto costs = costsOfFrames(app, 61);
    std::printf("The console with 500 rows: the frame that opens it %.3f ms, a quiet one %.3f ms\n", costs.back(),
                costs[30]);
}

// Begins and ends in the world with its play button on screen, so trips can follow each other.
void goToLevelAndBack(Engine::App& app) {
    WorldScene::Instance()->PlayNextLevel();
    // Half a second for the level's popup to come up, because the next line fetches it and presses
    // its button.
    costsOfFrames(app, 30);
    PopupHost::Get<LevelStartPopup>()->PlayButtonPressed();
    runUntil(app, [] { return GameScene::Instance() && !SceneManager::Instance()->IsChangingScene(); });
    costsOfFrames(app, 120);
    SceneManager::LoadScene<WorldScene>();
    untilWorld(app);
    costsOfFrames(app, 60);
}

} // namespace

int main() {
    // Declared before the app, so it is destroyed after it and the app has its data folder to the
    // end.
    const TestFolder folder;
    Engine::App app({.types = clientTypes, .data = folder.path(), .drawing = Engine::Drawing::Off});
    StartWithoutSplash();
    runUntil(app, PlayerLoginSystem::HasFinished);
    // The story would begin with its intro. It has a benchmark of its own.
    Signals::Register<GameEvents::WorldScene::WorldSceneOnStart>([] { Player::Instance()->StoryManager().Reset(); });
    SceneManager::LoadScene<WorldScene>();
    untilWorld(app);
    std::printf("A quiet frame %.3f ms\n", costsOfFrames(app, 301)[150]);
    measureRewards(app, "the first time");
    measureRewards(app, "again");
    for (int trip = 1; trip <= 30; ++trip) {
        goToLevelAndBack(app);
        // Two figures are enough to see growth: 29 trips lie between them, so 290 more objects
        // would mean ten left behind by a trip.
        if (trip != 1 && trip != 30) continue;
        std::printf("After trip %d to a level: %ld MB, %d objects\n", trip, memoryInMegabytes(),
                    Engine::Object::count());
    }
    measureConsole(app);
    return 0;
}
