#pragma once

#include "client/common.h"
#include "core/board/config/luck_configuration.h"
#include "engine/content/asset.h"
#include "engine/math/curve.h"

namespace Dunmere::Data {

// A luck configuration as it is designed: its behaviours change along smooth curves, which the rules read as samples.
class LuckData : public Engine::DataAsset {
public:
    static constexpr int NUM_CURVE_SAMPLES = 20;

    struct LuckCurveGroup {
        Engine::Curve goalMatches, nonGoalMatches, noMatches; // between 0 and 1
    };

    LuckConfiguration data; // all but the curves
    LuckCurveGroup spinMatches, matchOpportunities;

    LuckConfiguration CreateConfiguration() const;

    static LuckConfiguration::LuckCurves SampleCurves(const LuckCurveGroup& group);
    static GenericList<std::int32_t> SampleCurve(const Engine::Curve& curve); // in percent

private:
    BOOST_DESCRIBE_CLASS(LuckData, (Engine::DataAsset), (data, spinMatches, matchOpportunities), (), ())
};
BOOST_DESCRIBE_STRUCT(LuckData::LuckCurveGroup, (), (goalMatches, nonGoalMatches, noMatches))

} // namespace Dunmere::Data
