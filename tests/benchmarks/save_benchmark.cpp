// What a save costs when the game server has not been reached for a long time.
#include "base/fields.h"
#include "client/data/player.h"
#include "client/online/startup/player_login_system.h"
#include "client/type_table.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "engine/app/app.h"
#include "support/test_folder.h"

#include <benchmark/benchmark.h>

using namespace Dunmere;

// Turns the player's data into JSON and encrypts it, but writes nothing; the difference from the
// full save is what the rest of saving costs.
static void saveWithoutTheDisk(benchmark::State& state) {
    const PlayerData& data = Player::Instance()->Data();
    for (auto _ : state) benchmark::DoNotOptimize(EncryptedFile::CreateRijndael().encrypt(Base::toJson(data)));
}

static void saveAndFlush(benchmark::State& state) {
    for (auto _ : state) Player::Instance()->Save();
}

static void load(benchmark::State& state) {
    const EncryptedFile file(Player::Instance()->SavePath());
    for (auto _ : state) {
        // A new record for each reading, so nothing from the last one is left in it.
        PlayerData data;
        file.Read([&](Base::JsonView json) { Base::read(data, json); });
        // The 2000 is the number that main fills in; fewer mean that the time is not that of a
        // full save.
        if (data.clientOperations.operations.size() < 2000) state.SkipWithError("The save was not read");
    }
}

BENCHMARK(saveWithoutTheDisk)->Unit(benchmark::kMillisecond);
BENCHMARK(saveAndFlush)->Unit(benchmark::kMillisecond);
BENCHMARK(load)->Unit(benchmark::kMillisecond);

int main(int count, char** arguments) {
    const TestFolder folder;
    Engine::App app({.types = clientTypes, .data = folder.path()});
    while (!PlayerLoginSystem::HasFinished()) app.frame(1 / 60.f);
    // Each cheat sets another number of coins, until the index of the client's operations has
    // reached 2000.
    for (int coins = 0; Player::Instance()->Data().clientOperations.index < 2000; ++coins) {
        Player::Instance()->GetMetaGame()->Cheats().SetConsumables("Coins", coins);
    }
    // Written before any benchmark runs, so that loading finds the file even when it is the only
    // one chosen.
    Player::Instance()->Save();
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
