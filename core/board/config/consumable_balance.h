#pragma once

#include "base/describe.h"

#include <cstdint>
#include <string>
#include <utility>

namespace Core::GameShared {

// An amount of one consumable: a price, a reward, a gain or a loss.
struct ConsumableBalance {
    std::string type; // "Coins", "Moves" and so on
    int64_t amount = 0;

    ConsumableBalance() = default;
    ConsumableBalance(std::string consumable, int64_t count) : type(std::move(consumable)), amount(count) {}

    std::string ToString() const { return type + " x" + std::to_string(amount); }

    friend bool operator==(const ConsumableBalance&, const ConsumableBalance&) = default;
};
BOOST_DESCRIBE_STRUCT(ConsumableBalance, (), (type, amount))

// Whether units were given or bought.
enum class ConsumableGainType : int32_t { Free = 0, Paid = 1 };
BOOST_DESCRIBE_ENUM(ConsumableGainType, Free, Paid)

enum class PriceType : int32_t { None = 0, Spin = 1, Move = 2 };
BOOST_DESCRIBE_ENUM(PriceType, None, Spin, Move)

} // namespace Core::GameShared
