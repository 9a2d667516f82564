// What a flush costs, from the call to the save of the merged state: with the real server, over real sockets, and with
// frames that follow each other without a pause.
#include "benchmarks/served_app.h"
#include "client/data/player.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/online/sync/game_server.h"

#include <benchmark/benchmark.h>

using namespace Dunmere;

static Engine::App* s_app;

static void step() { s_app->frame(1e-4f); } // so short that nothing times out

static void flush(benchmark::State& state) {
    const auto queue = ClientOperationManager::Instance();
    for (auto _ : state) {
        state.PauseTiming();
        while (queue->QueueSize() < state.range()) {
            Player::Instance()->GetMetaGame()->GainConsumables("Coins", 1, Core::GameShared::ConsumableGainType::Free);
        }
        step();
        state.ResumeTiming();

        const Running sending = queue->Flush({}, ClientOperationManager::RequestType::Optional);
        while (!sending->IsFinished()) step();
        step();
        if (queue->QueueSize() > 0) state.SkipWithError("The server has not accepted the operations");
    }
}
BENCHMARK(flush)->Arg(10)->Arg(2000)->UseRealTime()->Unit(benchmark::kMillisecond);

int main(int count, char** arguments) {
    ServedApp served;
    s_app = &served.app;
    while (!GameServer::IsLoggedIn() || !PlayerLoginSystem::HasFinished()) step();

    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
