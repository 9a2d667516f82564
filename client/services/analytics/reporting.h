#pragma once

#include "base/function_ref.h"
#include "client/common.h"
#include "client/services/analytics/analytics_args.h"
#include "core/rules/goals/game_stats.h"

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

namespace Dunmere {
class GameStateManager;
struct AnalyticsData;
} // namespace Dunmere

// What the sources of `Analytics` share. Nobody else includes this.
namespace Dunmere::Reporting {

using Args = Analytics::Args;

// What the work throws ends it, and is logged below that text.
void Guarded(const std::string& failure, Base::FunctionRef<void()> work);

// A row of a table that says what the backend calls the values of an enumeration.
template<class Value> using Name = std::pair<Value, std::string_view>;

template<class Value, std::size_t Size>
std::optional<std::string_view> FindName(const Name<Value> (&table)[Size], Value value) {
    for (const auto& [known, name] : table) {
        if (known == value) return name;
    }
    return std::nullopt;
}

template<class Value, std::size_t Size> std::string_view NameOf(const Name<Value> (&table)[Size], Value value) {
    if (const auto name = FindName(table, value)) return *name;
    throw std::out_of_range("No name for the value " + std::to_string(int(value)));
}

AnalyticsData& Counts();              // of the account that is loaded
Ref<GameStateManager> RunningLevel(); // none until its rules are there
std::int64_t Milliseconds(float startTime, float endTime);

Args CreatePlayerStateArgs(); // with which nearly every event begins; throws before the meta game
void AddPerformanceInfo(Args& args);
std::string GetConsumableName(const std::string& type);

using Collected = Core::GameShared::Counters<ObjectiveType, std::int64_t>;
int GetObjectivesCleared(const GenericList<Objective>& objectives, const Collected& collected); // in per cent

} // namespace Dunmere::Reporting
