#pragma once

#include "base/describe.h"
#include "core/board/config/booster_types.h"
#include "core/board/config/dynamic_tuner_configuration.h"

#include <optional>

namespace Core::GameShared {

// Settings of the rules engine that are delivered with the client's.
struct CoreConfiguration {
    BoosterTimingVariant boosterTimingVariant = BoosterTimingVariant::Full;
    std::optional<DynamicTunerConfiguration> dynamicTuner;
};
BOOST_DESCRIBE_STRUCT(CoreConfiguration, (), (boosterTimingVariant, dynamicTuner))

} // namespace Core::GameShared

extern template const Base::Record& Base::recordOf<Core::GameShared::CoreConfiguration>();
