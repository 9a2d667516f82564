#pragma once

#include "base/describe.h"
#include "core/board/config/consumable_balance.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Base {
class Record;
}

namespace Core::GameShared {

// How a spending was split.
struct ConsumableConsumptionSummary {
    int64_t free = 0;
    int64_t paid = 0;

    int64_t Total() const { return free + paid; }
};

// What the player holds of one consumable. Free units are spent first.
struct ConsumableState {
    std::string type;
    int64_t amountFree = 0;
    int64_t amountPaid = 0;
    int64_t timestamp = 0; // until when it costs nothing, in seconds since 1970

    ConsumableState() = default;
    explicit ConsumableState(std::string consumable) : type(std::move(consumable)) {}
    explicit ConsumableState(const ConsumableBalance& initial) : type(initial.type), amountFree(initial.amount) {}
    // The unlimited period belongs to the device and is not copied. Whole states are copied by `Base::copy`.
    ConsumableState(const ConsumableState& other)
        : type(other.type), amountFree(other.amountFree), amountPaid(other.amountPaid) {}
    ConsumableState& operator=(const ConsumableState&) = delete;

    int64_t Amount() const;
    ConsumableBalance Balance() const { return {type, Amount()}; }
    void Gain(int64_t amount, ConsumableGainType gainType);
    // None when the player holds too little; then nothing is spent.
    std::optional<ConsumableConsumptionSummary> GetConsumptionSummary(int64_t amount) const;
    std::optional<ConsumableConsumptionSummary> Consume(int64_t amount);
    void Clear();

    // The period goes on from its end or, if that has passed, from now. Both give the new end.
    int64_t AddInfiniteTimeSec(int64_t seconds);
    int64_t AddInifiniteTimeMin(int64_t minutes);
    bool IsUnlimited() const;

    std::string ToString() const { return Balance().ToString(); }

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(ConsumableState, (), (type, amountFree, amountPaid, timestamp))

} // namespace Core::GameShared
