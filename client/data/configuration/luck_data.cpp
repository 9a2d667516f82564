/*
 * Turns designed luck curves into the whole percentages that the rules read; the other settings
 * are copied from `data` unchanged.
 */
#include "client/data/configuration/luck_data.h"

#include <algorithm>
#include <cmath>

namespace Dunmere::Data {

using namespace Core::GameShared;

LuckConfiguration LuckData::CreateConfiguration() const {
    LuckConfiguration config = data;
    config.spinMatches = SampleCurves(spinMatches);
    config.matchOpportunities = SampleCurves(matchOpportunities);
    return config;
}

LuckConfiguration::LuckCurves LuckData::SampleCurves(const LuckCurveGroup& group) {
    return {SampleCurve(group.goalMatches), SampleCurve(group.nonGoalMatches), SampleCurve(group.noMatches)};
}

GenericList<std::int32_t> LuckData::SampleCurve(const Engine::Curve& curve) {
    GenericList<std::int32_t> samples;
    // An unset curve gives an empty list, not 20 zeros.
    if (!curve) return samples;
    for (int i = 0; i < NUM_CURVE_SAMPLES; ++i) {
        // Dividing by 19 puts the first sample at 0 and the last at 1.
        const float percent = curve.at(float(i) / (NUM_CURVE_SAMPLES - 1)) * 100;
        // 0.254 becomes 25. Values below zero are raised to 0, and there is no upper limit.
        samples.Add(std::max(0, int(std::nearbyint(percent))));
    }
    return samples;
}

} // namespace Dunmere::Data
