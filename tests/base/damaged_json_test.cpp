// Outside JSON must give a record or an error, never a crash or a hang. LONG_TESTS=1 tries some hundred times more.
#include "base/fields.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <map>
#include <random>

namespace {

// Holds itself in a list and through a pointer, so that damaged text can nest records to any depth
// in two ways.
struct Node {
    std::string name;
    std::int16_t number = 0;
    float weight = 0;
    std::vector<Node> inner;
    std::map<std::int32_t, std::vector<std::string>> texts;
    std::optional<bool> flag;
    std::shared_ptr<Node> next;
};
BOOST_DESCRIBE_STRUCT(Node, (), (name, number, weight, inner, texts, flag, next))

const std::string sound = R"({"name":"a \u00e4 \ud83d\ude00 \"b\"","number":-12,"weight":1.25e-3,"flag":true,)"
                          R"("inner":[{"number":3,"texts":{"5":["x","y"],"-6":[]}},{"flag":null,"inner":[{}]}],)"
                          R"("next":{"name":"n","next":{"weight":3.4e38,"unknown":[[1,2],{"a":{}}]}}})";

// Starts from the sound text and applies one to four random changes: overwriting a byte, erasing
// up to eight, inserting a piece that is awkward for a parser, repeating up to 39 bytes of the
// text itself, or cutting off the end. The same state of random gives the same text.
std::string damaged(std::mt19937& random) {
    static const char* const pieces[] = {"[",        "]",          "{",           "}",     "\"",
                                         ",",        ":",          "null",        "1e400", "-",
                                         "\\u",      "\\ud800",    "\xC3",        "0",     "99999999999999999999",
                                         "[[[[[[[[", "{\"next\":", "\xEF\xBB\xBF"};
    std::string text = sound;
    const auto below = [&](std::size_t end) { return std::size_t(random() % end); };
    // A cut at position 0 leaves nothing, and below(0) would then divide by zero, so an empty text
    // ends the loop early.
    for (std::size_t changes = 1 + below(4); changes > 0 && !text.empty(); --changes) {
        const std::size_t at = below(text.size());
        switch (below(5)) {
        case 0:
            text[at] = char(random());
            break;
        case 1:
            text.erase(at, 1 + below(8));
            break;
        case 2:
            text.insert(at, pieces[below(std::size(pieces))]);
            break;
        case 3:
            text.insert(at, text.substr(below(text.size()), below(40)));
            break;
        default:
            text.resize(at);
            break;
        }
    }
    return text;
}

} // namespace

TEST(DamagedJson, GivesARecordOrAnError) {
    const int count = std::getenv("LONG_TESTS") ? 500000 : 3000;
    // The fixed seed makes a failure come back on the next run.
    std::mt19937 random(1);
    int read = 0;
    for (int i = 0; i < count; ++i) {
        const std::string text = damaged(random);
        try {
            const Node node = Base::fromJson<Node>(text);
            // What was read must also survive being written and read again; a JsonError thrown
            // here would be caught below and pass for refused input.
            const Node again = Base::fromJson<Node>(Base::toJson(node));
            ASSERT_EQ(Base::difference(node, again), std::nullopt) << text;
            ++read;
        } catch (const Base::JsonError&) {
        }
    }
    // With 3000 tries, more than 30 must be read and at least one refused. Otherwise the damage is
    // too heavy or too light to test anything.
    EXPECT_GT(read, count / 100) << "damage is so heavy that nothing gets past the parser";
    EXPECT_LT(read, count);
}
