/*
 * Holds the plain settings of a power-up: its kind, the gesture that uses it and its price. The
 * describe macros list the members by name for code that walks over them.
 */
#pragma once

#include "base/describe.h"
#include "core/board/config/consumable_balance.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

enum class PowerUpType : int32_t { None = 0, Hammer = 1, Sledgehammer = 2, Glove = 3 };
// A new enumerator has to be added to this list as well, or reflection does not see it.
BOOST_DESCRIBE_ENUM(PowerUpType, None, Hammer, Sledgehammer, Glove)

enum class PowerUpActivationType : int32_t { None = 0, Tap = 1, Swipe = 2 };
BOOST_DESCRIBE_ENUM(PowerUpActivationType, None, Tap, Swipe)

// How a power-up is aimed and what it costs.
struct PowerUpConfig {
    PowerUpType type = PowerUpType::None;
    PowerUpActivationType activationType = PowerUpActivationType::None;
    ConsumableBalance price;

    // Returns a reference into `price`, so it must not outlive this config.
    const std::string& FeatureId() const { return price.type; }
};
BOOST_DESCRIBE_STRUCT(PowerUpConfig, (), (type, activationType, price))

} // namespace Core::GameShared
