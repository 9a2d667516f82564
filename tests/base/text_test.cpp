/*
 * Checks the conversions between UTF-8 and code points, the ASCII-only change of case, and numbers
 * written as text and read back. expectExact sends a number through toText and toNumber and wants
 * the same value again; expectLimits uses it for both ends of a type and adds one text beyond each
 * end. Random bit patterns then do the same for floating-point numbers. Input that is not wholly a
 * number must give none, not a partial result.
 */
#include "base/text.h"

#include <bit>
#include <cmath>
#include <cstdint>
#include <gtest/gtest.h>
#include <limits>
#include <random>

namespace {

using namespace std::string_literals;

template<class T> void expectExact(T number) { EXPECT_EQ(Base::toNumber<T>(Base::toText(number)), number); }

// The values beyond the limits come as text because T could not hold them. lowest() is used since
// min() of a floating-point type is its smallest positive normal number.
template<class T> void expectLimits(const std::string& belowLowest, const std::string& aboveHighest) {
    expectExact(std::numeric_limits<T>::lowest());
    expectExact(std::numeric_limits<T>::max());
    EXPECT_FALSE(Base::toNumber<T>(belowLowest));
    EXPECT_FALSE(Base::toNumber<T>(aboveHighest));
}

TEST(Text, CodePointsOfEveryLengthGoBothWays) {
    // Covers one to four bytes and the edges where mistakes are likely: D7FF and E000 lie on
    // either side of the surrogates, FFFF is the last with three bytes, and 10FFFF is the last of
    // all.
    const std::u32string points = U"a\u00e9\u0416\u4f60\ud7ff\ue000\uffff\U0001f600\U0010ffff";
    const std::string text =
        "a\xC3\xA9\xD0\x96\xE4\xBD\xA0\xED\x9F\xBF\xEE\x80\x80\xEF\xBF\xBF\xF0\x9F\x98\x80\xF4\x8F\xBF\xBF";
    EXPECT_EQ(Base::codePoints(text), points);
    EXPECT_EQ(Base::utf8(points), text);
    // Half of a surrogate pair and a number beyond the last code point have no UTF-8 form and are
    // each replaced.
    EXPECT_EQ(Base::utf8(std::u32string{0xD800, 0x110000}), Base::utf8(U"\uFFFD\uFFFD"));
}

TEST(Text, DamagedUtf8KeepsItsValidCharacters) {
    // One bad byte gives one replacement character, and the "b" after it must not be swallowed,
    // even where C3 promises a second byte.
    for (const std::string& damaged : {
             "\x80"s,          // a byte from the middle
             "\xC3"s,          // cut off by the next character
             "\xF8"s, "\xFF"s, // no first byte at all
         })
        EXPECT_EQ(Base::codePoints("a" + damaged + "b"), U"a\uFFFDb");
    // Here each byte of the bad sequence is replaced on its own: C0 AF gives two replacement
    // characters, and the three bytes of F0 9F 98 give three.
    for (const std::string& damaged : {
             "\xC0\xAF"s, "\xE0\x80\xAF"s, // '/' written too long
             "\xED\xA0\x80"s,              // half of a surrogate pair
             "\xF4\x90\x80\x80"s,          // beyond the last code point
             "\xF0\x9F\x98"s,              // cut off
         })
        EXPECT_EQ(Base::codePoints(damaged + "b"), std::u32string(damaged.size(), U'\uFFFD') + U'b');
    EXPECT_EQ(Base::codePoints("\xF0\x9F\x98"), U"\uFFFD\uFFFD\uFFFD");
}

TEST(Text, CaseIsThatOfAsciiLettersOnly) {
    // The signs next to the letters in ASCII must stay as they are. "[" and "{" lie 32 apart, just
    // like "A" and "a", so a careless change of case would mix them up.
    EXPECT_EQ(Base::lower("[ÄZA@z{"), "[Äza@z{");
    EXPECT_EQ(Base::upper("`äzaZ{"), "`äZAZ{");
    EXPECT_TRUE(Base::equalIgnoringCase("Content-Type", "content-tYPE"));
    EXPECT_FALSE(Base::equalIgnoringCase("content", "content-type"));
    EXPECT_FALSE(Base::equalIgnoringCase("[", "{"));
}

TEST(Text, NumbersAreWrittenShortAndReadable) {
    EXPECT_EQ(Base::toText(0.1f), "0.1");
    EXPECT_EQ(Base::toText(0.1), "0.1");
    // Stays without an exponent although "1e+05" would be shorter; 1.1e10 below does get one.
    EXPECT_EQ(Base::toText(100000.0f), "100000");
    EXPECT_EQ(Base::toText(-2.5), "-2.5");
    EXPECT_EQ(Base::toText(1.1e10f), "1.1e+10");
    EXPECT_EQ(Base::toText(1e300), "1e+300");
    EXPECT_EQ(Base::toText(0.000001), "1e-06");
    // An int8_t is often a character type, but has to be written as a number.
    EXPECT_EQ(Base::toText(std::int8_t{-128}), "-128");
    EXPECT_EQ(Base::toText(std::uint64_t{18446744073709551615u}), "18446744073709551615");
}

TEST(Text, NumbersOfEveryTypeReachTheirLimitsAndNotBeyond) {
    expectLimits<std::int8_t>("-129", "128");
    expectLimits<std::uint8_t>("-1", "256");
    expectLimits<std::int16_t>("-32769", "32768");
    expectLimits<std::uint16_t>("-1", "65536");
    expectLimits<std::int32_t>("-2147483649", "2147483648");
    expectLimits<std::uint32_t>("-1", "4294967296");
    expectLimits<std::int64_t>("-9223372036854775809", "9223372036854775808");
    expectLimits<std::uint64_t>("-1", "18446744073709551616");
    expectLimits<float>("-1e39", "1e39");
    expectLimits<double>("-1e309", "1e309");
}

TEST(Text, EveryFloatComesBackTheSame) {
    std::mt19937_64 random(1);
    for (int i = 0; i < 20000; ++i) {
        const std::uint64_t bits = random();
        // One draw serves twice: all 64 bits as a double, and the low 32 as a float. Infinities
        // and NaN are skipped, and NaN would not even equal itself.
        if (const auto number = std::bit_cast<double>(bits); std::isfinite(number)) expectExact(number);
        if (const auto number = std::bit_cast<float>(static_cast<std::uint32_t>(bits)); std::isfinite(number))
            expectExact(number);
    }
}

TEST(Text, WhatIsNoNumberIsRefused) {
    // Spaces, a plus sign, a hexadecimal prefix and trailing characters are refused alike for
    // whole and floating-point numbers.
    for (const char* text : {"", " 1", "1 ", "1x", "+1", "--1", "0x10", "1,5", "-", "."}) {
        EXPECT_FALSE(Base::toNumber<int>(text)) << text;
        EXPECT_FALSE(Base::toNumber<double>(text)) << text;
    }
    for (const char* text : {"nan", "inf", "-infinity", "1e", "1.5.2"})
        EXPECT_FALSE(Base::toNumber<float>(text)) << text;
    // Even a fraction of zero is too much for a whole number read from text.
    EXPECT_FALSE(Base::toNumber<int>("1.0"));
}

} // namespace
