// For each chapter: how long its scene takes to stand, what a frame costs without drawing, and what the program holds.
// With the argument "draw" the frames are drawn, and the level backgrounds are measured in their place.
#include "benchmarks/measures.h"
#include "client/data/player.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/startup/start_without_splash.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/journal/level_background_creator.h"
#include "client/type_table.h"
#include "client/world/world_scene.h"
#include "core/meta/meta_game_host.h"
#include "engine/app/app.h"
#include "engine/device/heap.h"
#include "engine/device/screen.h"
#include "engine/drawing/gpu/gpu.h"
#include "support/test_folder.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>
#include <string_view>
#include <vector>

using namespace Dunmere;
using Highfold::CutsceneController;

namespace {

constexpr float Frame = 1 / 60.f;

void runUntil(Engine::App& app, const std::function<bool()>& isDone) {
    for (int frame = 0; !isDone(); ++frame) {
        if (frame == 60 * 60) throw std::runtime_error("The game does not go on");
        app.frame(Frame);
        Engine::Gpu::read(nullptr, 0, 0, 1, 1); // waits for it, or the driver piles up frames in our memory
    }
}

// The chapter's first action plays by itself then.
void openChapter(Engine::App& app, int number) {
    auto& story = Player::Instance()->StoryManager();
    auto& state = Player::Instance()->GetMetaGame()->State();
    state.WatchedCutscenes.Clear();
    for (const auto& chapter : story.AllChapters()) {
        if (chapter->ChapterNumber() == number) break;
        const int way = chapter->LastAction()->Id(); // it must be the last one watched
        for (const auto& action : chapter->Actions()) {
            if (action->Id() != way) state.WatchedCutscenes.Add(action->Id());
        }
        state.WatchedCutscenes.Add(way);
    }
    story.RefreshCompletedActions(state);
    SceneManager::LoadScene<WorldScene>();
    runUntil(app, [] { return !SceneManager::Instance()->IsChangingScene(); });
}

void measureScene(Engine::App& app, int chapter) {
    const double load = milliseconds([&] { openChapter(app, chapter); });
    std::vector<double> frames;
    const auto director = CutsceneController::Instance()->get<Engine::Director>();
    const auto isPlaying = [&] { return director->state() == Engine::Director::State::Playing; };
    runUntil(app, isPlaying);
    while (isPlaying()) frames.push_back(milliseconds([&] { app.frame(Frame); })); // up to the first dialogue
    std::ranges::sort(frames);
    std::printf("Chapter %d: the world with its scene %.0f ms; a frame %.3f ms, the busiest %.3f ms; %ld MB\n", chapter,
                load, frames[frames.size() / 2], frames.back(), memoryInMegabytes());
}

void measureBackgrounds(Engine::App& app, int chapter) {
    Engine::Screen::set({133, 75}); // the frames on the way do not count
    openChapter(app, chapter);
    Engine::Screen::set({1334, 750});
    app.frame(Frame);
    const double cost =
        milliseconds([] { CutsceneController::Instance()->LevelBackgroundCreator()->CreateBackgrounds(); });
    std::printf("Chapter %d: %zu level backgrounds %.0f ms; %ld MB, of which %ld in use on the heap; textures %ld MB\n",
                chapter, Player::Instance()->StoryManager().LevelBackgrounds.size(), cost, memoryInMegabytes(),
                long(Engine::heapMemory().used >> 20), long(Engine::Texture::gpuMemory() >> 20));
}

} // namespace

int main(int count, char** arguments) {
    const bool draws = count > 1 && std::string_view(arguments[1]) == "draw";
    const TestFolder folder;
    Engine::App app({.types = clientTypes,
                     .data = folder.path(),
                     .drawing = draws ? Engine::Drawing::InMemory : Engine::Drawing::Off,
                     .waitsForBackground = true});
    StartWithoutSplash();
    runUntil(app, PlayerLoginSystem::HasFinished);
    for (const int chapter : {1, 2, 3, 4, 5, 1}) (draws ? measureBackgrounds : measureScene)(app, chapter);
    return 0;
}
