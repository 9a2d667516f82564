/*
 * Keeps the balance of one consumable as free and bought units, next to a period in which it is
 * unlimited. Spending first works out the split and then takes it from both amounts; the period is
 * tracked apart and is not consulted when units are spent.
 */
#include "core/meta/state/consumable_state.h"

#include "base/clock.h"
#include "base/fields.h"
#include "core/board/config/consumable_type.h"
#include "core/board/runtime/bounded_math.h"

#include <algorithm>

namespace Core::GameShared {

static int64_t SecondsNow() { return (Base::now() - Base::Epoch).nearest(Base::Second); }

int64_t ConsumableState::Amount() const { return BoundedSum(amountFree, amountPaid); }

void ConsumableState::Gain(int64_t amount, ConsumableGainType gainType) {
    // Energy ignores the kind of gain: even a paid gain goes to the free units.
    if (type == ConsumableType::Energy) {
        amountFree = BoundedSum(amountFree, amount);
        amountPaid = 0; // energy is never held as bought
    } else if (gainType == ConsumableGainType::Free) {
        amountFree = BoundedSum(amountFree, amount);
    } else if (gainType == ConsumableGainType::Paid) {
        amountPaid = BoundedSum(amountPaid, amount);
    }
}

std::optional<ConsumableConsumptionSummary> ConsumableState::GetConsumptionSummary(int64_t amount) const {
    if (Amount() < amount) return {};
    // Free units go first and bought ones cover the rest: with 3 free and 5 paid, spending 4 gives
    // 3 and 1. A negative free amount counts as 0 here.
    const int64_t free = std::min(amount, std::max<int64_t>(amountFree, 0));
    return ConsumableConsumptionSummary{free, BoundedDifference(amount, free)};
}

std::optional<ConsumableConsumptionSummary> ConsumableState::Consume(int64_t amount) {
    const auto summary = GetConsumptionSummary(amount);
    if (!summary) return {};
    amountFree = std::max<int64_t>(BoundedDifference(amountFree, summary->free), 0);
    amountPaid = std::max<int64_t>(BoundedDifference(amountPaid, summary->paid), 0);
    return summary;
}

void ConsumableState::Clear() {
    amountFree = 0;
    amountPaid = 0;
}

int64_t ConsumableState::AddInfiniteTimeSec(int64_t seconds) {
    // With an end at 1000, adding 60 gives 1060 when it is 900 now, and 1260 when it is 1200.
    timestamp = BoundedSum(std::max(timestamp, SecondsNow()), seconds);
    return timestamp;
}

int64_t ConsumableState::AddInifiniteTimeMin(int64_t minutes) {
    return AddInfiniteTimeSec(BoundedProduct(minutes, 60));
}

// The end itself is outside the period: at the second of the timestamp it is over.
bool ConsumableState::IsUnlimited() const { return SecondsNow() < timestamp; }

void ConsumableState::describe(Base::Record& record) { record.emptyAsNull({"type"}); }

} // namespace Core::GameShared
