#pragma once

#include "client/common.h"
#include "core/board/config/booster_types.h"

namespace Dunmere {

// How long boosters wind up, as the game is configured.
Core::GameShared::BoosterTimingVariant ConfiguredBoosterTiming();

// The settings with which the rules of this level count their steps; outside of a level the standard ones. A replay
// brings its own.
const CoreConfiguration& RunningCoreConfiguration();

} // namespace Dunmere
