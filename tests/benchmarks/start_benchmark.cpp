// From the start of the program to Play on the title screen, at the game's frame rate and without drawing.
#include "build_folder.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/backend/server_settings.h"
#include "client/online/startup/splash_scene.h"
#include "client/online/startup/velcor_login_system.h"
#include "client/type_table.h"
#include "engine/app/app.h"
#include "engine/device/dialogs.h"
#include "server/listener.h"
#include "server/responder.h"
#include "support/test_folder.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <optional>

using namespace Dunmere;

// Looks for the scene anew in every frame, because it is not there at first, and waits until it
// offers Play. Quitting is what lets app.run() return in timeToPlay.
static Task CoQuitAtPlay() {
    Ref<SplashScene> splash;
    while (!(splash = Engine::find<SplashScene>()) || !splash->OffersPlay()) co_yield nullptr;
    Engine::App::quit();
}

// In seconds; none when the game has gone on without its server.
static std::optional<double> timeToPlay(const TestFolder& data, const TestFolder* serverState) {
    // Taken before the server and the app are made, so the start of both is part of the time.
    const auto start = std::chrono::steady_clock::now();
    // Declared ahead of the app and filled only after it. On return the app therefore goes first,
    // then the listener, and last the responder that the listener uses.
    std::optional<Server::Responder> responder;
    std::optional<Server::Listener> listener;
    Engine::App app({.types = clientTypes, .data = data.path()});
    if (serverState) {
        const auto client = ServerSettings::Of(BuildInfo::Environment::Local);
        responder.emplace(Server::Options{.stateFolder = serverState->path(),
                                          .deliveredFolder = InBuild("delivered"),
                                          .dataFolder = InBuild("content/server"),
                                          .clientId = client.clientId,
                                          .clientSecret = client.clientSecret});
        // The game has to know the address before the first scene is loaded below, since the login
        // starts from there.
        ServerSettings::UseLocalServer(listener.emplace(*responder, 0).Address());
    }
    Engine::Dialogs::setScript([](const Engine::Dialog&) { return Engine::Dialog::Answer::Confirm; });
    Engine::Scenes::load("Splash");
    const auto watcher = Engine::make("Watcher");
    // The watcher carries the coroutine, so it has to outlast the changes of scene; without it
    // nothing would end the run.
    Engine::keep(watcher);
    Kesmar::RunCoroutine(watcher, CoQuitAtPlay());
    app.run();
    if (!VelcorLoginSystem::Instance()->DependencyManager().IsSystemInitialized()) return std::nullopt;
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

static void start(benchmark::State& state, bool hasServer, bool isFirst) {
    for (auto _ : state) {
        // New folders for each iteration, so no iteration finds what an earlier one has saved.
        const TestFolder data, serverState;
        // A whole run that is not counted. It leaves its files in the same folders, so the
        // measured run is that of a player who comes back.
        if (!isFirst) timeToPlay(data, hasServer ? &serverState : nullptr);
        const auto seconds = timeToPlay(data, hasServer ? &serverState : nullptr);
        if (!seconds) return state.SkipWithError("The backend login has failed");
        // Only the stretch up to Play is reported. Closing the app and the uncounted run before it
        // would otherwise be in the time, which is why the benchmarks use manual time.
        state.SetIterationTime(*seconds);
    }
}

// The two flags are hasServer and isFirst, so the offline case also has an uncounted run before
// it. Three iterations are fixed, as each one is a whole start of the game.
BENCHMARK_CAPTURE(start, offline, false, false)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(start, first, true, true)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(start, second, true, false)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
