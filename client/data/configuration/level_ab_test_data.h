#pragma once

#include "base/date.h"
#include "client/framework/support/field_markers.h"
#include "engine/content/asset.h"

#include <string>
#include <vector>

namespace Dunmere {

// Which versions of the levels are out, and the experiments that give some players other ones. Levels are published
// under the tags that stand here.
class LevelABTestData : public Engine::DataAsset {
public:
    struct BaseLevelData {
        int version = 0;
        std::string date; // 2024-03-31

        std::string GetLevelTag() const;
        void SetLevelTag(int newVersion, Base::Date newDate);
    };
    struct ABTestVariant {
        std::string name, description, levelVariant;
        int version = 0;
        std::string date;
    };
    struct ABTestExperimentData {
        std::string name, baseVersion;
        std::vector<ABTestVariant> variants;

        std::string GetAssetTag(const ABTestVariant& variant) const;
        std::string GetLevelTag(const ABTestVariant& variant) const;
    };

    const BaseLevelData& BaseLevel() const { return m_baseLevel; }
    const std::vector<ABTestExperimentData>& ABTestExperiments() const { return m_abTestExperiments; }
    RegexAttribute::Messages Validate() const; // what no tag may hold

private:
    BaseLevelData m_baseLevel;
    std::vector<ABTestExperimentData> m_abTestExperiments;

    BOOST_DESCRIBE_CLASS(LevelABTestData, (Engine::DataAsset), (), (), (m_baseLevel, m_abTestExperiments))
};
BOOST_DESCRIBE_STRUCT(LevelABTestData::BaseLevelData, (), (version, date))
BOOST_DESCRIBE_STRUCT(LevelABTestData::ABTestVariant, (), (name, description, levelVariant, version, date))
BOOST_DESCRIBE_STRUCT(LevelABTestData::ABTestExperimentData, (), (name, baseVersion, variants))

} // namespace Dunmere
