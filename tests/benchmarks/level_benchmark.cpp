// The busiest moments that a level has, on a full board. Prints what a frame of each costs beside a quiet one, without
// drawing, how long the level takes to open, and what the program holds.
#include "benchmarks/measures.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/data/player.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/developer_level_flows.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/startup/start_without_splash.h"
#include "client/playback/game_action_handler.h"
#include "client/scenes/scene_manager.h"
#include "client/support/text_level.h"
#include "client/type_table.h"
#include "core/board/config/object_config.h"
#include "core/rules/command_input.h"
#include "engine/app/app.h"
#include "support/test_folder.h"

#include <algorithm>
#include <cstdio>
#include <string>

using namespace Dunmere;

namespace {

// The letters are those of the two cells in the middle, which are swapped.
std::shared_ptr<LevelConfiguration> fullBoard(const std::string& middle) {
    // The middle has to be exactly two letters, since 4 + 2 + 3 make the nine of the other rows.
    // They land in columns 4 and 5 of row 4, which is the middle row from either end, and that is
    // where the measured move swaps.
    return textLevel({"RGBPORGBP", "GBPORGBPO", "BPORGBPOR", "PORGBPORG", "ORGB" + middle + "RGB", "RGBPORGBP",
                      "GBPORGBPO", "BPORGBPOR", "PORGBPORG"});
}

// Only asks for the scene; the caller has to run frames until it stands. The player enters the
// level first, with the same flow that the scene gets.
void open(std::shared_ptr<LevelConfiguration> level) {
    const auto data = std::make_shared<GameScene::Data>();
    data->levelType = LevelType::Normal;
    data->levelData = std::make_shared<LevelEntryData>();
    data->levelData->entryResponse.levelConfig = std::move(level);
    // A fixed seed, so that the same pieces follow in each run and the times can be compared.
    data->levelData->entryResponse.sessionConfig.randomSeed = 1;
    const auto flow = std::make_shared<CheatLevelFlow>(Core::GameShared::LevelId::Make(1, 0), std::nullopt);
    Player::Instance()->GetMetaGame()->EnterLevel(*flow, {});
    data->levelData->levelFlow = flow;
    SceneManager::LoadScene<GameScene>(data);
}

// From the lower left corner over all cells, as the rules would report it.
void flood(GridView& board, GameActionHandler& playback) {
    // Counted up from a million for each layer made here, so no two of them share an id.
    int id = 1000000;
    board.CreateLayerView(id++, LayerType::Water, LayerType::None, {0, 0}, {});
    board.PreLoad(); // as for a level that begins with water
    playback.WaterSpreadStarted();
    for (int distance = 1; distance < board.GridWidth(); ++distance) {
        // The 2 * distance + 1 cells whose larger coordinate is the distance, along the top edge
        // and down the right one. For distance 2 they are (0, 2), (1, 2), (2, 2), (2, 1), (2, 0).
        // On a width of 9 that makes 80 cells, and 81 with the corner. Only the width is asked
        // for, so the board has to be square.
        for (int along = 0; along <= 2 * distance; ++along) {
            const Point cell(std::min(along, distance), std::min(2 * distance - along, distance));
            // The water comes from the cell one step closer to the corner on both axes, held at 0:
            // (2, 1) is reached from (1, 0) and (0, 2) from (0, 1). That cell is always in the
            // ring before.
            playback.WaterSpread({std::max(cell.x - 1, 0), std::max(cell.y - 1, 0)}, cell, distance);
            playback.LayerCreated(id++, LayerType::Water, LayerType::None, 1, cell, 1, 0);
            // Two ends for the two actions begun for this cell, the layer within the spread. The
            // one after the loops closes the start of the whole flood, so begins and ends must
            // stay in balance.
            playback.EndAction();
            playback.EndAction();
        }
    }
    playback.EndAction();
    playback.RunActions();
}

void measure(Engine::App& app, const char* what, std::shared_ptr<LevelConfiguration> level) {
    constexpr float Frame = 1 / 60.f;
    // Remembers the scene that is there before the new level is opened. On the second call the
    // earlier board still stands, and without the comparison it would pass for the new one. It
    // therefore has to be made before open is called.
    const auto stands = [last = GameScene::Instance()] {
        const auto scene = GameScene::Instance();
        return scene && scene != last && scene->GridView() &&
               !scene->GridView()->GetGridObjectViews<TileView>().empty();
    };
    // Covers the request and every frame up to the first in which the new board has tile views.
    const double opening = milliseconds([&] {
        open(level);
        while (!stands()) app.frame(Frame);
    });
    while (GameScene::Instance()->IsInputLocked()) app.frame(Frame);
    // One more second after the input is free, so that the end of the opening does not count as
    // quiet.
    for (int i = 0; i < 60; ++i) app.frame(Frame);

    // Runs frames for as long as the condition holds, which is asked before each one. Returns the
    // costs in ascending order, so the middle and the last are the median and the worst. The
    // condition has to hold at least once, as the callers read both from the list.
    const auto frames = [&](const std::function<bool()>& goesOn) {
        std::vector<double> costs;
        int made = 0; // objects
        while (goesOn()) {
            costs.push_back(milliseconds([&] { app.frame(Frame); }));
            const auto& stats = Kesmar::SceneObjectPool::Instance()->Stats();
            // The pool's numbers may be from an earlier frame in which something was made. Without
            // this check they would be added again in every frame after it.
            if (stats.frame == Engine::Time::frame()) made += stats.count;
        }
        std::sort(costs.begin(), costs.end());
        return std::pair(costs, made);
    };
    // Counts down in the condition itself and gives exactly 120 frames.
    int quietFrames = 120;
    const auto [quiet, quietMade] = frames([&] { return quietFrames-- > 0; });
    // Swaps the two middle cells, (4, 4) and (5, 4). It runs before the frames are counted,
    // because they go on only while the playback is busy.
    GameScene::Instance()->GameStateManager()->RunCommand(std::make_shared<Core::GameShared::MoveCommand>(4, 4, 5, 4),
                                                          true);
    const auto [busy, busyMade] = frames([&] { return GameScene::Instance()->GameActionHandler()->IsBusy(); });

    std::printf("%s\n", what);
    std::printf(
        "  a quiet frame %.3f ms; of %zu busy ones the middle %.3f ms, the busiest %.3f ms; %d objects made anew\n",
        quiet[quiet.size() / 2], busy.size(), busy[busy.size() / 2], busy.back(), busyMade);
    // The opening was timed earlier, but the memory is read here, after the move has played.
    std::printf("  the board stands after %.0f ms; %ld MB\n", opening, memoryInMegabytes());

    const auto playback = GameScene::Instance()->GameActionHandler();
    // The move has played out by now, so the flood's frames are not mixed with it. The actions are
    // handed over before the loop asks whether the playback is busy.
    flood(*GameScene::Instance()->GridView(), *playback);
    const auto [wet, wetMade] = frames([&] { return playback->IsBusy(); });
    std::printf("  then a flood: the busiest of %zu frames %.3f ms; %d objects made anew\n", wet.size(), wet.back(),
                wetMade);
}

// The first time, with everything that it has to load.
void measureStartPopup(Engine::App& app) {
    const double opening = milliseconds([&] {
        // The flow is that of the level still open, so a level must have been measured before this
        // is called.
        const auto flow = GameScene::Instance()->SceneData().levelData->levelFlow;
        const auto popup = Kesmar::UI::PopupHost::Show<LevelStartPopup>();
        popup->SetupRetry(GameScene::Instance(), flow, LevelEndReason::Exited, {});
        while (popup->IsAppearing()) app.frame(1 / 60.f);
    });
    std::printf("The start popup stands after %.1f ms; %ld MB\n", opening, memoryInMegabytes());
}

} // namespace

// With "--draw" the frames are drawn by the processor. Then their times say nothing, but pictures take their memory.
int main(int count, char** arguments) {
    const bool draws = count > 1 && std::string(arguments[1]) == "--draw";
    const TestFolder folder;
    Engine::App app({.types = clientTypes,
                     .data = folder.path(),
                     .drawing = draws ? Engine::Drawing::InMemory : Engine::Drawing::Off});
    // A frame without any time passing, so the memory is read from an engine that has run once but
    // has not started the game.
    app.frame(0);
    std::printf("Before the game the program holds %ld MB\n", memoryInMegabytes());
    StartWithoutSplash();
    while (!PlayerLoginSystem::HasFinished()) app.frame(1 / 60.f);
    // The two signs are the pieces that get swapped: both lightnings here, a lightning and a bomb
    // in the next call.
    measure(app, "Two lightnings", fullBoard("@@"));
    measure(app, "A lightning with a bomb", fullBoard("@*"));
    measureStartPopup(app);
    return 0;
}
