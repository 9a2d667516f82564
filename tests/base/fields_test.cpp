/*
 * Takes one record with a member of each supported kind through writing, reading, copying,
 * comparing and walking, and checks the exact text or the path of an error. The described types
 * tell Base which members and names exist, Everything::describe adds the rules for defaults, nulls
 * and second names, and Choice<Order> picks the class to build when an order is read. full() fills
 * the members with values at the edge of their ranges; a default Everything shows the rules at
 * work. The tests at the end use the JSON reader and writer more directly.
 */
#include "base/fields.h"

#include <cmath>
#include <gtest/gtest.h>
#include <limits>
#include <map>
#include <set>

namespace {

// Red and Crimson share the value 1, so a value cannot tell which name was meant. Writing gives
// the first one described, "Red".
enum class Colour : std::int16_t { None = -1, Red = 1, Green, Crimson = 1 };
BOOST_DESCRIBE_ENUM(Colour, None, Red, Green, Crimson)

struct Spot {
    std::int32_t x = 0, y = 0;
};
BOOST_DESCRIBE_STRUCT(Spot, (), (x, y))

struct Order {
    // Makes the class polymorphic: a Move can be deleted through a pointer to Order, and
    // dynamic_cast can tell what was read.
    virtual ~Order() = default;
    std::string command;
};
BOOST_DESCRIBE_STRUCT(Order, (), (command))

struct Move : Order {
    Spot to;
};
BOOST_DESCRIBE_STRUCT(Move, (Order), (to))

struct Tap : Order {
    std::int64_t count = 0;
};
BOOST_DESCRIBE_STRUCT(Tap, (Order), (count))

struct Root {
    // Not zero, so that a test can tell a kept default from a number set to nothing.
    std::uint8_t small = 7;
};
BOOST_DESCRIBE_STRUCT(Root, (), (small))

// One of every kind.
struct Everything : Root {
    bool flag = true;
    std::int8_t tiny = 0;
    std::uint16_t middle = 0;
    std::int64_t large = 0;
    std::uint64_t huge = 0;
    float single = 0;
    double twice = 0;
    std::string text = "none";
    Colour colour = Colour::None;
    std::vector<Spot> spots;
    std::optional<std::vector<std::int32_t>> maybeList;
    std::set<std::string> set;
    std::map<Colour, std::vector<float>> byColour;
    std::map<std::int32_t, std::string> byNumber;
    std::optional<Spot> maybeSpot;
    std::shared_ptr<Spot> shared;
    std::unique_ptr<Order> order;
    std::vector<std::shared_ptr<const Spot>> constants;
    std::vector<Everything> inner;
    Base::Date date;

    static bool isNought(const std::uint16_t& value) { return value == 0; }
    // Members left out here are missing from the text only while they hold their default or
    // satisfy the given test. An empty spots is written as null, whereas an empty set stays [].
    // The second names count only under Spelling::Second.
    static void describe(Base::Record& record) {
        record.leftOutAtDefault({"tiny", "maybeSpot", "inner", "constants"});
        record.leftOutWhen<isNought>("middle");
        record.emptyAsNull({"spots"});
        record.secondNames({{"flag", "isFlag"}, {"small", "Small"}});
    }
};
BOOST_DESCRIBE_STRUCT(Everything, (Root),
                      (flag, tiny, middle, large, huge, single, twice, text, colour, spots, maybeList, set, byColour,
                       byNumber, maybeSpot, shared, order, constants, inner, date))

Everything full() {
    Everything value;
    value.small = 255;
    value.flag = false;
    value.tiny = -128;
    value.middle = 65535;
    value.large = std::numeric_limits<std::int64_t>::min();
    value.huge = std::numeric_limits<std::uint64_t>::max();
    value.single = 0.1f;
    value.twice = 0.1;
    // A quote, a backslash, a line break and a control character need escaping; the two-byte ä is
    // to pass unchanged.
    value.text = "\"\\\n\x01 \xC3\xA4";
    value.colour = Colour::Crimson;
    value.spots = {{1, 2}, {-3, 4}};
    // Present but empty, which is written as [] and must not turn into the null of a missing list.
    value.maybeList.emplace();
    value.set = {"b", "a"};
    // No name belongs to 9, so this key is written as the number "9" and has to be read back from
    // it. The cast is valid because the enumeration has a fixed underlying type.
    value.byColour = {{Colour::Green, {1.5f}}, {Colour(9), {}}};
    value.byNumber = {{-5, "five"}};
    value.maybeSpot = Spot{5, 6};
    value.shared = std::make_shared<Spot>(Spot{7, 8});
    auto move = std::make_unique<Move>();
    move->command = "move";
    move->to = {9, 10};
    value.order = std::move(move);
    value.constants.push_back(std::make_shared<Spot>(Spot{11, 12}));
    // One inner record with plain defaults is enough to exercise the recursion.
    value.inner.resize(1);
    value.date = Base::Date::of(2024, 2, 29, 23, 59, 58).asUtc();
    return value;
}

} // namespace

// Gives the position in Classes of the type to build, so the numbers returned must follow the
// order of the tuple. As an explicit specialization it has to stand before the first use that
// would instantiate the template.
template<> struct Base::Choice<Order> {
    using Classes = std::tuple<Move, Tap>;
    static int index(JsonView content) {
        // An absent command gives a false view, which is tested before its text is asked for; the
        // order then fails as unknown.
        const JsonView command = content["command"];
        if (command && command.text() == "move") return 0;
        if (command && command.text() == "tap") return 1;
        content.fail("unknown command");
    }
};

TEST(Fields, EveryKindIsWrittenReadCopiedAndCompared) {
    const Everything value = full();
    const std::string text = Base::toJson(value);
    // Members of the base class come first, then the others as described. The comparison ends
    // before "inner", so the date, which comes later, is covered only by reading back below.
    EXPECT_EQ(text.substr(0, text.find(",\"inner\"")),
              R"({"small":255,"flag":false,"tiny":-128,"middle":65535,"large":-9223372036854775808,)"
              R"("huge":18446744073709551615,"single":0.1,"twice":0.1,"text":"\"\\\n\u0001 ä","colour":"Red",)"
              R"("spots":[{"x":1,"y":2},{"x":-3,"y":4}],"maybeList":[],"set":["a","b"],)"
              R"("byColour":{"Green":[1.5],"9":[]},"byNumber":{"-5":"five"},"maybeSpot":{"x":5,"y":6},)"
              R"("shared":{"x":7,"y":8},"order":{"command":"move","to":{"x":9,"y":10}},"constants":[{"x":11,"y":12}])");

    for (const bool indented : {false, true}) {
        const auto back = Base::fromJson<Everything>(Base::toJson(value, {.indented = indented}));
        EXPECT_EQ(Base::difference(value, back), std::nullopt);
        EXPECT_TRUE(dynamic_cast<Move*>(back.order.get()));
    }

    Everything copied;
    Base::copy(copied, value);
    EXPECT_EQ(Base::difference(value, copied), std::nullopt);
    copied.shared->x = 1; // a copy of its own
    // Only the first difference in member order is reported. Once spots changes as well, its path
    // replaces "shared/x", because spots is described earlier.
    EXPECT_EQ(Base::difference(value, copied), "shared/x");
    copied.spots[1].y = 0;
    EXPECT_EQ(Base::difference(value, copied), "spots/1/y");

    int spots = 0;
    Base::walk(copied, [&](const Base::Type& type, void* inside) {
        // Adds one to x in each Spot that the walk reaches and counts those then above zero: the
        // first in spots, maybeSpot, shared, the target of the Move and the one in constants. The
        // second in spots goes from -3 to -2 and does not count.
        if (&type == &Base::typeOf<Spot>) spots += ++static_cast<Spot*>(inside)->x > 0;
    });
    EXPECT_EQ(spots, 5); // all but (-3, 0)
    EXPECT_EQ(copied.spots[0].x, 2);
}

TEST(Fields, DefaultsAndEmptyValuesFollowTheRulesOfTheRecord) {
    EXPECT_EQ(
        Base::toJson(Everything(), {.spelling = Base::Spelling::Second}),
        R"({"Small":7,"isFlag":true,"large":0,"huge":0,"single":0,"twice":0,"text":"none","colour":"None",)"
        R"("spots":null,"maybeList":null,"set":[],"byColour":{},"byNumber":{},"shared":null,"order":null,"date":"0001-01-01T00:00:00"})");

    // Covers lenient reading: an unknown member is skipped, the later of two equal names wins, an
    // enumeration may come as its number, and 1e3 is accepted for an integer because its value is
    // whole. A null empties the text instead of leaving "none".
    const auto read = Base::fromJson<Everything>(
        R"({"unknown":[{}], "spots":null, "text":null, "small":null, "tiny":3, "tiny":4, "colour":2, "large":1e3})");
    EXPECT_EQ(read.text, "");
    EXPECT_EQ(read.small, 7) << "a number cannot be nothing and keeps its value";
    EXPECT_EQ(read.tiny, 4);
    EXPECT_EQ(read.colour, Colour::Green);
    EXPECT_EQ(read.large, 1000);
    EXPECT_FALSE(read.maybeList);
    // Under the second spelling "flag" is just an unknown name, so the member keeps its default of
    // true.
    EXPECT_EQ(Base::fromJson<Everything>(R"({"Small":1,"flag":false})", Base::Spelling::Second).flag, true);
}

TEST(Fields, WrongContentIsRefusedWithItsPath) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"small":256})", "small: number out of range"},
        {R"({"small":-1})", "small: number out of range"},
        {R"({"tiny":-129})", "tiny: number out of range"},
        {R"({"large":9223372036854775808})", "large: number out of range"},
        {R"({"large":1.5})", "large: number out of range"},
        {R"({"huge":-1})", "huge: number out of range"},
        {R"({"single":1e39})", "single: number out of range"},
        {R"({"twice":1e999})", "Invalid JSON: number overflow"},
        {R"({"flag":1})", "flag: expected true or false"},
        {R"({"text":1})", "text: expected a text"},
        {R"({"colour":"Mauve"})", "colour: unknown name \"Mauve\""},
        {R"({"colour":40000})", "colour: number out of range"},
        {R"({"spots":[{},{"x":"1"}]})", "spots/1/x: expected a whole number"},
        {R"({"spots":{}})", "spots: expected a list"},
        {R"({"inner":[{"byColour":{"Mauve":[]}}]})", "inner/0/byColour/Mauve: unknown key"},
        {R"({"byNumber":{"4294967296":""}})", "byNumber/4294967296: number out of range"},
        {R"({"order":{"command":"jump"}})", "order: unknown command"},
        {R"({"date":"2023-02-29"})", "date: expected a date"},
        {R"([])", "expected an object"},
        {R"({"text":"a)", "Invalid JSON: "},
        {"{\"text\":\"\xFF\"}", "Invalid JSON: "},
        {"{} {}", "Invalid JSON: "},
        {"", "Invalid JSON: "},
    };
    // The reason need only occur somewhere in the message, as the parser may add details. A path
    // joins member names, list positions and map keys with slashes. 1e999 has no path since it
    // already fails in the parser, whereas 1e39 is a valid number that is too large only for a
    // float.
    for (const auto& [text, reason] : cases) {
        try {
            Base::fromJson<Everything>(text);
            ADD_FAILURE() << "accepted " << text;
        } catch (const Base::JsonError& error) {
            EXPECT_NE(std::string(error.what()).find(reason), std::string::npos) << text << " gave " << error.what();
        }
    }
    // Nesting is limited to 256 levels; one more is refused even though the brackets match.
    EXPECT_THROW(Base::JsonDocument(std::string(257, '[') + std::string(257, ']')), Base::JsonError);
    EXPECT_NO_THROW(Base::JsonDocument(std::string(256, '[') + std::string(256, ']')));
    Everything endless;
    // JSON has no way to write infinity, so the writer has to throw.
    endless.single = INFINITY;
    EXPECT_THROW(Base::toJson(endless), Base::JsonError);
}

TEST(Fields, FloatsAreShortAndReadBackEqual) {
    std::uint32_t bits = 1;
    for (int i = 0; i < 20000; ++i) {
        // Steps through scattered bit patterns; the unsigned product wraps round at 32 bits by
        // definition. Comparing bits instead of values below also tells -0 from 0.
        bits = bits * 1664525 + 1013904223;
        const float value = std::bit_cast<float>(bits);
        if (!std::isfinite(value)) continue;
        std::string text;
        Base::JsonWriter(text).real(value);
        ASSERT_EQ(std::bit_cast<std::uint32_t>(Base::JsonDocument(text).root().real32()), bits) << text;
    }
}

TEST(Json, AByteOrderMarkIsSkippedAndLongIntegersStayExact) {
    const Base::JsonDocument document("\xEF\xBB\xBF{\"a\":[9007199254740993,-0]}");
    EXPECT_EQ(document.root()["a"].size(), 2u);
    // This is 2^53 + 1, the first whole number that a double cannot hold, so a detour through
    // floating point would show.
    EXPECT_EQ((*document.root()["a"].begin()).integer(), 9007199254740993);
    EXPECT_FALSE(document.root()["b"]);
}

TEST(Json, BrokenCharactersAreWrittenSoThatTheyCanBeReadAgain) {
    // C3 announces a second byte, but "(" cannot be one. Only the broken byte is replaced; the
    // bracket and the ä stay.
    EXPECT_EQ(Base::toJson(std::string("\xC3(ä")), "\"\uFFFD(ä\"");
}

TEST(Json, IndentedTextKeepsPlainListsOnOneLine) {
    Everything value;
    value.byColour = {{Colour::Red, {1, 2.5f}}};
    value.spots = {{1, 2}};
    const std::string text = Base::toJson(value, {.indented = true});
    // A list of numbers stays on one line, while a list of objects is spread out with two more
    // spaces for each level.
    EXPECT_NE(text.find("\n    \"Red\": [1, 2.5]\n"), std::string::npos) << text;
    EXPECT_NE(text.find("\n    {\n      \"x\": 1,\n"), std::string::npos) << text;
    EXPECT_NE(text.find("\"set\": [],"), std::string::npos) << text;
}
