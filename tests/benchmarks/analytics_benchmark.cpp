// What the summary of a level costs, with the player's state. It is the largest event, and is made while the level's
// end is on the screen.
#include "benchmarks/measures.h"
#include "client/data/player.h"
#include "client/level/flows/developer_level_flows.h"
#include "client/level/game_scene.h"
#include "client/level/level_state_manager.h"
#include "client/online/startup/player_login_system.h"
#include "client/scenes/scene_manager.h"
#include "client/services/analytics/analytics.h"
#include "client/support/text_level.h"
#include "client/type_table.h"
#include "engine/app/app.h"
#include "support/test_folder.h"

#include <algorithm>
#include <cstdio>
#include <vector>

using namespace Dunmere;

// Times LogLevelSummary a thousand times on a level that has really been entered. The login must
// be over before the player is touched, and the level is entered before its scene loads.
int main() {
    const TestFolder folder;
    Engine::App app({.types = clientTypes, .data = folder.path(), .drawing = Engine::Drawing::Off});
    while (!PlayerLoginSystem::HasFinished()) app.frame(1 / 60.f);

    const auto level = textLevel({"RGBPO", "GRPOB", "RBOGP", "POGBR", "*GBPO"});
    level->objectives = {{ObjectiveType::Red, 60}, {ObjectiveType::Green, 5}, {ObjectiveType::Blue, 40}};
    // One flow object serves both the player's meta game and the scene's data, so the two agree on
    // which level is being played.
    const auto flow = std::make_shared<CheatLevelFlow>(LevelId::Make(1, 0), std::nullopt);
    Player::Instance()->GetMetaGame()->EnterLevel(*flow, {});
    const auto data = std::make_shared<GameScene::Data>();
    data->levelType = LevelType::Normal;
    data->levelData = std::make_shared<LevelEntryData>();
    data->levelData->entryResponse.levelConfig = level;
    data->levelData->levelFlow = flow;
    SceneManager::LoadScene<GameScene>(data);
    // 300 frames of 1/60 s give the scene five seconds of game time to load and settle before its
    // state manager is asked for.
    for (int frame = 0; frame < 300; ++frame) app.frame(1 / 60.f);

    const auto game = GameScene::Instance()->GameStateManager();
    std::vector<double> times(1000);
    for (double& time : times) time = milliseconds([&] { game->LogLevelSummary(); });
    // The first time has to be taken before the sort, which moves it elsewhere. Afterwards index
    // 500 of 1000 is the upper of the two middle values.
    const double first = times.front();
    std::ranges::sort(times);
    std::printf("level_summary: %.3f ms the first time, %.3f ms in the median\n", first, times[times.size() / 2]);
    return 0;
}
