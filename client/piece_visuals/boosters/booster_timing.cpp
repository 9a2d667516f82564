/*
 * Answers two questions about booster timing from two sources. The variant comes from the client
 * configuration, or is Full while there is none; the step settings come from the logic of the
 * running scene, or are default ones without a scene.
 */
#include "client/piece_visuals/boosters/booster_timing.h"

#include "client/data/configuration/game_data.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "core/board/config/core_configuration.h"

namespace Dunmere {

Core::GameShared::BoosterTimingVariant ConfiguredBoosterTiming() {
    const auto config = Data::GameData::Get()->GetClientConfiguration();
    return config ? config->core.boosterTimingVariant : Core::GameShared::BoosterTimingVariant::Full;
}

const CoreConfiguration& RunningCoreConfiguration() {
    // Static, because a reference to it leaves the function.
    static const CoreConfiguration standard;
    const auto scene = GameScene::Instance();
    return scene ? scene->GameStateManager()->Gamelogic()->CoreConfiguration() : standard;
}

} // namespace Dunmere
