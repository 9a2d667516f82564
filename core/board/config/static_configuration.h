#pragma once

#include "base/describe.h"
#include "core/board/config/luck_configuration.h"
#include "core/board/config/match_config.h"
#include "core/board/config/object_config.h"
#include "core/board/config/power_up_config.h"
#include "core/board/config/pre_game_booster.h"
#include "core/board/config/scoring.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Core::GameShared {

// The id and icon of a helper item. The rules do not read it.
struct FixerConfig {
    std::string id;
    std::string icon;
};
BOOST_DESCRIBE_STRUCT(FixerConfig, (), (id, icon))

// The rules that all levels share: what every kind of tile and layer is, what matches create, what things are worth.
struct StaticConfiguration {
    int32_t revision = 0;
    GenericList<TileObjectConfig> tiles;
    GenericList<LayerObjectConfig> layers;
    GenericList<MatchConfig> matches;
    GenericList<ComponentConfig> components; // default settings
    GenericList<PreGameBoosterConfig> preGameBoosters;
    GenericList<PowerUpConfig> powerUps;
    GenericList<FixerConfig> fixers;
    GenericList<LuckConfiguration> luckConfigs;
    Scoring scoring;
    int32_t movesFromRefill = 0;
    bool useBoosterCombos = false; // two boosters swapped together combine their effects

    const PreGameBoosterConfig* FindPreGameBooster(std::string_view id) const;
};
BOOST_DESCRIBE_STRUCT(StaticConfiguration, (),
                      (revision, tiles, layers, matches, components, preGameBoosters, powerUps, fixers, luckConfigs,
                       scoring, movesFromRefill, useBoosterCombos))

} // namespace Core::GameShared

extern template const Base::Record& Base::recordOf<Core::GameShared::StaticConfiguration>();
