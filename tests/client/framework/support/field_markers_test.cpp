/*
 * Attaches markers to the fields of a described struct and checks that validation reports values
 * that break their pattern. BOOST_DESCRIBE makes the fields known by name, and the fieldMarkers
 * specialization ties rules to those names. Validation of a Wheel also covers its base, its vector
 * and the record behind its pointer.
 */
#include "client/framework/support/field_markers.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Dunmere::RegexAttribute;

namespace {

struct Prize {
    std::string name;
    int count = 1;
};
BOOST_DESCRIBE_STRUCT(Prize, (), (name, count))

struct Wheel : Prize {
    std::vector<Prize> prizes;
    std::shared_ptr<Prize> best;
    std::vector<std::string> notes;
};
BOOST_DESCRIBE_STRUCT(Wheel, (Prize), (prizes, best, notes))

} // namespace

// The specialization must stand before the first use that would instantiate the general template.
// A field may carry several markers, as name does here.
template<> inline std::vector<FieldMarker> Kesmar::fieldMarkers<Prize>() {
    return {{"name", RegexAttribute("^[a-z]*$", "Small letters only")},
            {"name", SuppressWarningAttribute(Warnings::EngineUpdate)},
            {"count", RegexAttribute("^[1-9]$", "One digit")}};
}

TEST(FieldMarkers, TellWhatIsWrongInARecord) {
    // Notes has no markers, so its capital letter and digit are no fault.
    Wheel wheel{{"wheel"}, {{"coin"}, {"gem"}}, nullptr, {"Anything 1"}};
    EXPECT_TRUE(RegexAttribute::Validate(wheel).empty());
    wheel.prizes = {{"Gem 1"}, {"Gem 1"}};
    // The 10 has two digits and breaks the pattern for count; it is found through the pointer.
    wheel.best = std::make_shared<Prize>(Prize{std::string(5000, 'a'), 10});
    const auto messages = RegexAttribute::Validate(wheel);
    EXPECT_EQ(messages.size(), 3);
    EXPECT_TRUE(messages.contains("[name] field has value as [Gem 1]. Small letters only.Pattern should be ^[a-z]*$"));
    EXPECT_TRUE(messages.contains("[count] field has value as [10]. One digit.Pattern should be ^[1-9]$"));

    // The marker belongs to Prize but is found through Wheel, which inherits the field.
    EXPECT_TRUE(SuppressWarningAttribute::Suppresses<Wheel>("name", Warnings::EngineUpdate));
    EXPECT_FALSE(SuppressWarningAttribute::Suppresses<Wheel>("count", Warnings::Any));
    EXPECT_TRUE(SuppressWarningAttribute().Suppresses(Warnings::EngineUpdate));
    EXPECT_FALSE(SuppressWarningAttribute(Warnings::None).Suppresses(Warnings::Any));
}
