#pragma once

#include "client/services/analytics/analytics.h"

namespace Dunmere {

// TODO(first version): goes away as soon as events are sent. Do not use it in new tests.
class Recorded {
public:
    // The calls about the economy, kept for tests in the place of being sent.
    struct Use {
        std::string type;
        std::int64_t free, paid;
        Analytics::CurrencyUseAction action;
        Analytics::CurrencyUseTarget target;
        std::int64_t amountGained;
        std::string detail;
        bool operator==(const Use&) const = default;
    };
    struct Gain {
        std::string type;
        std::int64_t free, paid;
        Analytics::CurrencyGainAction action;
        Analytics::CurrencyGainSource source;
        std::string detail;
        bool operator==(const Gain&) const = default;
    };
    struct ShopOpening {
        Analytics::ShopOpenSource source;
        std::string detail;
        bool operator==(const ShopOpening&) const = default;
    };
    struct Reports {
        std::vector<Use> uses;
        std::vector<Gain> gains;
        std::vector<ShopOpening> shopOpenings;
        std::vector<int> extraClickPercentages;
        std::vector<Analytics::EventFTUE> ftue;
    };
    static Reports& Reported() { return *s_reported; }

private:
    static inline Engine::PerRun<Reports> s_reported;
};

} // namespace Dunmere
