/*
 * Builds the tags for levels and level assets by joining fields of the records with fixed
 * separators. The patterns at the top are bound to fields by name, and Validate checks the whole
 * object against them and logs what it finds. The tag methods do no checking of their own.
 */
#include "client/data/configuration/level_ab_test_data.h"

#include "client/framework/support/date_time_utils.h"
#include "core/board/runtime/debug_util.h"
#include "engine/device/device.h"

using Dunmere::LevelABTestData;
using Dunmere::RegexAttribute;

// The underscore is left out because the tags put it between their parts. An empty part passes.
static const RegexAttribute TagPart("^[A-Za-z0-9.-]*$", "Letters, digits, dots and hyphens only");
static const RegexAttribute Day("^([0-9]{4}-[0-9]{2}-[0-9]{2})?$", "A day like 2024-03-31");

template<> std::vector<Kesmar::FieldMarker> Kesmar::fieldMarkers<LevelABTestData::BaseLevelData>() {
    return {{"date", Day}};
}
// Only text that goes into a tag is marked here; description and levelVariant do not.
template<> std::vector<Kesmar::FieldMarker> Kesmar::fieldMarkers<LevelABTestData::ABTestVariant>() {
    return {{"name", TagPart}, {"date", Day}};
}
template<> std::vector<Kesmar::FieldMarker> Kesmar::fieldMarkers<LevelABTestData::ABTestExperimentData>() {
    return {{"name", TagPart}, {"baseVersion", TagPart}};
}

namespace Dunmere {

// Device version 1.4, version 3 and date 2024-03-31 give "1.4_v3_2024-03-31".
std::string LevelABTestData::BaseLevelData::GetLevelTag() const {
    return Engine::device().version + "_v" + std::to_string(version) + "_" + date;
}

void LevelABTestData::BaseLevelData::SetLevelTag(int newVersion, Base::Date newDate) {
    version = newVersion;
    date = Kesmar::DateTimeUtils::ToDateString(newDate);
}

// Holds neither version nor date, so a variant keeps its asset tag when those change: base 1.4,
// experiment "speed" and variant "b" give "LevelAssets-1.4_speed_b".
std::string LevelABTestData::ABTestExperimentData::GetAssetTag(const ABTestVariant& variant) const {
    return "LevelAssets-" + baseVersion + "_" + name + "_" + variant.name;
}

std::string LevelABTestData::ABTestExperimentData::GetLevelTag(const ABTestVariant& variant) const {
    return name + "_" + baseVersion + "_v" + std::to_string(variant.version) + "_" + variant.date + "_" + variant.name;
}

RegexAttribute::Messages LevelABTestData::Validate() const {
    const RegexAttribute::Messages messages = RegexAttribute::Validate(*this);
    for (const std::string& message : messages) Core::GameShared::DebugUtil::Error(message);
    return messages;
}

} // namespace Dunmere
