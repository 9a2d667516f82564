/*
 * Lets a random player loose on real levels, once for each level and seed, and leaves the checks
 * to WildPlayer. The parameter is the name of a level, and the seed drives both the board and the
 * player's fingers, so a failure can be repeated from the trace.
 */
#include "client/data/player.h"
#include "client/support/level_app.h"
#include "client/support/wild_player.h"
#include "content.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/power_up_config.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>

using namespace Dunmere;

// A few levels with two seeds each. LONG_TESTS=1 plays all of them with ten.
static const bool playsAllWildly = std::getenv("LONG_TESTS");

// Names are paths below content/levels without extension: content/levels/saga/01.json becomes
// saga/01. The folder is relative, so the working directory matters, and files directly in it are
// left out. The order of a directory iteration is unspecified, hence the sorting.
static std::vector<std::string> levelsForWildFingers() {
    if (!playsAllWildly) return {"saga/01", "saga/07", "saga/15", "saga/26", "saga/38"};
    const std::filesystem::path folder = "content/levels";
    std::vector<std::string> levels;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (file.is_regular_file() && file.path().parent_path() != folder) {
            levels.push_back(file.path().lexically_relative(folder).replace_extension());
        }
    }
    std::sort(levels.begin(), levels.end());
    return levels;
}

// A scripted move would lift its pieces out of their places.
static std::shared_ptr<const LevelConfiguration> withoutScript(const std::string& name) {
    const auto level =
        std::make_shared<LevelConfiguration>(Content::Read<LevelConfiguration>("levels/" + name + ".json"));
    level->subGrids[0].forcedMoves.Clear();
    return level;
}

class WildFingers : public testing::TestWithParam<std::string> {};
// GoogleTest allows only letters, digits and underscores in such names, so saga/01 is shown as
// saga_01.
INSTANTIATE_TEST_SUITE_P(Level, WildFingers, testing::ValuesIn(levelsForWildFingers()), [](const auto& level) {
    std::string name = level.param;
    std::replace(name.begin(), name.end(), '/', '_');
    return name;
});

TEST_P(WildFingers, BreakNothing) {
    // The first seed that fails ends the loop, and its trace names it.
    for (int seed = 1; seed <= (playsAllWildly ? 10 : 2) && !HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        LevelApp app;
        const auto give = [](const std::string& type, int amount) {
            Player::Instance()->GetMetaGame()->GainConsumables(type, amount,
                                                               Core::GameShared::ConsumableGainType::Free);
        };
        // Coins and nine of each power-up are handed out before the level opens, so the player can
        // use the tools from the start.
        give(ConsumableType::Coins, 5000);
        for (const auto& powerUp : Player::Instance()->MasterConfig()->staticConfig.powerUps)
            give(powerUp.price.type, 9);
        app.open(withoutScript(GetParam()), seed);
        WildPlayer(app, unsigned(seed)).playLevel(200);
    }
}
