#pragma once

#include "base/describe.h"
#include "core/board/config/dynamic_tuner_configuration.h"
#include "core/board/config/pre_game_booster.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Core::GameShared {

// What one play adds to its level. Logs store it.
struct SessionConfiguration {
    int32_t randomSeed = 0;
    GenericList<PreGameBooster> preGameBoosters;
    GenericList<std::string> validMetaCollectibles;
    std::optional<DynamicTunerState> dynamicTunerState; // none: the level is never tuned
};
BOOST_DESCRIBE_STRUCT(SessionConfiguration, (), (randomSeed, preGameBoosters, validMetaCollectibles, dynamicTunerState))

} // namespace Core::GameShared

extern template const Base::Record& Base::recordOf<Core::GameShared::SessionConfiguration>();
