/*
 * Holds the helpers for random draws, hashing, parsing, time and shuffling to fixed numbers, so
 * that the same input keeps giving the same result. Expected values are either written out or
 * taken from a second generator that started with the same seed. Failures count as behaviour too:
 * several tests compare the message of the exception, and one checks that a refused draw leaves
 * the generator untouched.
 */
#include "core/board/config/piece_types.h"
#include "core/board/runtime/fnv_hash32.h"
#include "core/board/runtime/game_random.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/board/runtime/shuffle_state.h"
#include "core/board/runtime/weighted_draw.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace Core::GameShared;

namespace {

using Numbers = GenericList<int32_t>;

// Only Exception is turned into its text; any other type passes through and fails the test. The
// closing text lets a missing exception show up as a plain mismatch.
std::string MessageOf(auto&& action) {
    try {
        action();
    } catch (const Exception& error) {
        return error.what();
    }
    return "nothing thrown";
}

TEST(GameRandom, DrawsTheKnownNumbers) {
    struct Case {
        int32_t seed;
        Numbers draws;
        int32_t state;
    };
    // The state is compared after the last draw of a row, and that draw is the state divided by
    // 65536, rounded down: 2531011 gives 38 and 505908858 gives 7719.
    for (const Case& test : {Case{0, {38}, 2531011}, Case{1, {41}, 2745024}, Case{-5, {22}, 1460946},
                             Case{0, {38, 7719}, 505908858}, Case{12345, {7584, 19164, 25795, 22125}, 1449997005}}) {
        GameRandom random(test.seed);
        for (const int32_t draw : test.draws) EXPECT_EQ(random.Next(), draw) << test.seed;
        EXPECT_EQ(random.GetSeed(), test.state) << test.seed;
    }
}

TEST(GameRandom, RangeDrawsOnceAlsoForASingleValueAndNeverAfterAnError) {
    GameRandom random(12345);
    // Only one answer is possible, yet a number is used up: 7584, the first for this seed. The
    // next call therefore gets 19164 and returns -3 + 64 = 61.
    EXPECT_EQ(random.Range(5, 5), 5);
    EXPECT_EQ(random.Range(-3, 97), -3 + 19164 % 100);
    EXPECT_EQ(random.Range(0, 32767), 25795);

    const int32_t state = random.GetSeed();
    // A span of 32767 still works above, and one more is refused.
    EXPECT_EQ(MessageOf([&] { random.Range(0, 32768); }), "Random min max error: 0,32768");
    EXPECT_EQ(MessageOf([&] { random.Range(1, 0); }), "Random min max error: 1,0");
    // This span does not fit into int32_t, so it must not slip through as a small or negative
    // number.
    EXPECT_EQ(MessageOf([&] { random.Range(INT32_MIN, INT32_MAX); }), "Random min max error: -2147483648,2147483647");
    EXPECT_EQ(random.GetSeed(), state);
}

TEST(GameRandom, ExclusionMapsTheDrawOntoWhatIsLeft) {
    for (int32_t seed = 0; seed < 40; ++seed) {
        GameRandom random(seed);
        GameRandom same(seed);
        // From 0 to 6 without 1, 2 and 5, the numbers 0, 3, 4 and 6 are left. A single draw from 0
        // to 3 picks among them, so a draw of 1 gives 3.
        EXPECT_EQ(random.GetRandomWithExclusion(0, 7, {1, 2, 5}), (Numbers{0, 3, 4, 6})[same.Range(0, 4)]);
    }
}

TEST(GameRandom, WeightsThatAreTooHeavyTogetherAreRefused) {
    GameRandom random(1);
    const auto draw = [&](const Numbers& weights) {
        return DrawByWeight(weights, random, [](int32_t weight) { return weight; });
    };
    EXPECT_EQ(draw({0, 7, 0}), 1);
    // The sum passes the limit of int32_t. The message shows that it stops at the maximum instead
    // of wrapping to a negative number, and Range then refuses it.
    EXPECT_EQ(MessageOf([&] { draw({70, INT32_MAX}); }), "Random min max error: 0,2147483647");
}

TEST(FNVHash32, GivesTheKnownValues) {
    const auto hashOf = [](auto&& feed) {
        FNVHash32 hash;
        feed(hash);
        return hash.Value();
    };
    // Without input the value is the FNV offset basis, 2166136261, read as a signed number.
    EXPECT_EQ(hashOf([](FNVHash32&) {}), -2128831035);
    EXPECT_EQ(hashOf([](FNVHash32& hash) { hash.InputInt(1); }), -76958204);
    EXPECT_EQ(hashOf([](FNVHash32& hash) { hash.InputLong(-1); }), 1823345245);
    EXPECT_EQ(hashOf([](FNVHash32& hash) { hash.InputString("foobar"); }), static_cast<int32_t>(0xBF9CF968));
}

TEST(PrimitiveHashtable, ReadsTextsAsTheComponentNeedsThem) {
    struct Case {
        const char* text;
        int32_t asInt;
        float asFloat;
        bool asBool;
    };
    PrimitiveHashtable table;
    // Whole numbers may have spaces around them and one sign; what cannot be read, or does not
    // fit, gives -1. A float needs digits on both sides of a point or comma, otherwise it is 0,
    // even for "7". The fraction is added to the whole part, so "-1.5" gives -1 + 0.5 = -0.5.
    for (const Case& test :
         {Case{" -12 ", -12, 0, false}, Case{"+3", 3, 0, false}, Case{"abc", -1, 0, false}, Case{"", -1, 0, false},
          Case{"2147483648", -1, 0, false}, Case{"7", 7, 0, false}, Case{"0.25", -1, 0.25F, false},
          Case{"1,5", -1, 1.5F, false}, Case{"2.05", -1, 2.05F, false}, Case{"-1.5", -1, -0.5F, false},
          Case{".5", -1, 0, false}, Case{" TRUE", -1, 0, true}, Case{"+-3", -1, 0, false}}) {
        table.SetString("key", test.text);
        EXPECT_EQ(table.GetInt("key"), test.asInt) << test.text;
        EXPECT_EQ(table.GetFloat("key"), test.asFloat) << test.text;
        EXPECT_EQ(table.GetBool("key"), test.asBool) << test.text;
    }
    // Keys are case-sensitive, and a missing one throws, unlike a text that cannot be read.
    EXPECT_EQ(MessageOf([&] { table.GetInt("Key"); }), "Key not found:Key");
}

TEST(PortableCompatibility, ParsesListsOfNumbersWithoutGaps) {
    EXPECT_EQ(PortableCompatibility::ParseInts("3,14,-2"), (Numbers{3, 14, -2}));
    EXPECT_THROW(PortableCompatibility::ParseInts("1,,2"), Exception);
    EXPECT_THROW(PortableCompatibility::ParseInt(" "), Exception);
    EXPECT_EQ(PortableCompatibility::ParseInt(""), 0);
}

TEST(PortableCompatibility, FindsEnumeratorsByNameAndByNumbersThatHaveAName) {
    const auto direction = PortableCompatibility::StringToEnum<EffectDirection>;
    EXPECT_EQ(direction("Vertical"), EffectDirection::Vertical);
    EXPECT_EQ(direction("3"), EffectDirection::Up);
    // Case counts in names, and a number is accepted only if an enumerator has that value.
    for (const char* unknown : {"vertical", "8", ""}) EXPECT_THROW(direction(unknown), Exception) << unknown;
}

TEST(PortableCompatibility, TimeDifferencesAreCutTowardsZeroAndStopAtTheLimits) {
    const auto at = [](int64_t milliseconds) { return PortableCompatibility::DateTimeFromTimeStamp(milliseconds); };
    EXPECT_EQ(PortableCompatibility::TimeDifferenceSeconds(at(0), at(1900)), 1);
    // Rounding down would give -2 here.
    EXPECT_EQ(PortableCompatibility::TimeDifferenceSeconds(at(0), at(-1900)), -1);
    EXPECT_EQ(PortableCompatibility::TimeDifferenceMinutes(at(0), at(119'000)), 1);
    // A purchase that never happened is simply long ago.
    EXPECT_EQ(PortableCompatibility::TimeDifferenceSeconds(Base::Date(), at(0)), INT32_MAX);
    EXPECT_EQ(PortableCompatibility::TimeStampFromDateTime(Base::Date::of(1970, 1, 2)), 86'400'000);
    // 100,000,000 ms is one day of 86,400,000 and a rest, which is dropped.
    EXPECT_EQ(PortableCompatibility::TimeTruncatedToDay(at(100'000'000)), at(86'400'000));
}

TEST(PortableCompatibility, MinimumAndMaximumTakeTheSecondForANotANumber) {
    // Every comparison with NaN is false, so the second argument is returned, and swapping the
    // arguments would change the result.
    EXPECT_EQ(PortableCompatibility::Min(NAN, 1.0F), 1.0F);
    EXPECT_TRUE(std::isnan(PortableCompatibility::Max(1.0F, NAN)));
    // With the lower limit above the upper one, the lower limit wins.
    EXPECT_EQ(PortableCompatibility::Clamp(5, 10, 0), 10);
}

TEST(ShuffleState, VisitsEveryPositionOnce) {
    ShuffleState state(105253);
    Numbers visited;
    for (int32_t i = 0; i < 10; ++i) {
        visited.Add(state.GetCurrent(10));
        state.Next(10);
    }
    // 105253 % 10 = 3, so each step moves on by 3 and wraps at 10. As 3 and 10 share no divisor,
    // all ten positions come up before one repeats.
    EXPECT_EQ(visited, (Numbers{3, 6, 9, 2, 5, 8, 1, 4, 7, 0}));
    EXPECT_EQ(state.count, 10);
    // A length equal to the seed would make every step 0, and a length of 0 has no positions at
    // all.
    EXPECT_THROW(state.GetCurrent(105253), Exception);
    EXPECT_THROW(state.GetCurrent(0), Exception);
}

} // namespace
