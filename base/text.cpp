/*
 * Converts between UTF-8 and code points, changes the case of ASCII letters, and turns numbers
 * into text and back. Decoding goes through takeCodePoint(), which uses up at least one byte per
 * call, so that damaged text still comes to an end. Numbers go through std::to_chars and
 * std::from_chars, which do not depend on the locale.
 */
#include "base/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace Base {
namespace {

constexpr char32_t Replacement = 0xFFFD;

// The range from 0xD800 to 0xDFFF is left out: it belongs to the surrogates of UTF-16, which stand
// for no character alone.
bool isCodePoint(char32_t value) { return value <= 0x10FFFF && (value < 0xD800 || value > 0xDFFF); }

// Bytes from 0x80 on pass unchanged, so the case functions leave longer UTF-8 sequences whole.
char lowerLetter(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; }
char upperLetter(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c; }

// Takes the first character off the text; of an invalid sequence only one byte, so that the next character survives.
char32_t takeCodePoint(std::string_view& text) {
    // The text must not be empty.
    const auto first = static_cast<unsigned char>(text[0]);
    // The first byte tells the length. 0 stands for a continuation byte, which cannot begin a
    // character; bytes from 0xF8 on get 4 here and are refused below.
    const std::size_t length = first < 0x80 ? 1 : first < 0xC0 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
    // The smallest value that needs each length. It rules out longer spellings of short
    // characters: C0 80 would give 0, which is below 0x80.
    constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};

    // The mask keeps the payload of the first byte. For E2 82 AC it leaves 2; the next bytes add
    // six bits each, giving 0x82 and then 0x20AC.
    char32_t value = length == 1 ? first : first & (0x7Fu >> length);
    bool valid = length > 0 && length <= text.size() && first < 0xF8;
    for (std::size_t i = 1; valid && i < length; ++i) {
        const auto next = static_cast<unsigned char>(text[i]);
        valid = (next & 0xC0) == 0x80;
        value = value << 6 | (next & 0x3F);
    }
    valid = valid && value >= smallest[length] && isCodePoint(value);

    // A sequence cut off after E2 82 therefore yields two replacement characters, one for each
    // byte.
    text.remove_prefix(valid ? length : 1);
    return valid ? value : Replacement;
}

template<class T> std::to_chars_result write(char* begin, char* end, T number) {
    if constexpr (std::floating_point<T>) {
        // Without an exponent as long as the type holds every whole number exactly; very small ones are clearer with
        // it.
        const T size = std::abs(number);
        // This is 2^24 for float and 2^53 for double. So the float 16777215 is written in full and
        // 16777216 as 1.6777216e+07.
        const T exactWholes = T(std::uint64_t{1} << std::numeric_limits<T>::digits);
        // Zero is named because it lies below the lower bound and would otherwise get an exponent.
        const bool plain = size == 0 || (size >= T(1e-5) && size < exactWholes);
        return std::to_chars(begin, end, number, plain ? std::chars_format::fixed : std::chars_format::scientific);
    } else {
        return std::to_chars(begin, end, number);
    }
}

} // namespace

std::u32string codePoints(std::string_view text) {
    std::u32string result;
    // No character takes less than one byte, so this is room enough.
    result.reserve(text.size());
    while (!text.empty()) result += takeCodePoint(text);
    return result;
}

std::string utf8(std::u32string_view codePoints) {
    std::string result;
    const auto add = [&result](char32_t byte) { result += static_cast<char>(static_cast<unsigned char>(byte)); };
    for (char32_t c : codePoints) {
        // Replaced before the length is chosen, so a lone surrogate comes out as EF BF BD.
        if (!isCodePoint(c)) c = Replacement;
        if (c < 0x80) {
            add(c);
        } else if (c < 0x800) {
            add(0xC0 | c >> 6);
            add(0x80 | (c & 0x3F));
        } else if (c < 0x10000) {
            add(0xE0 | c >> 12);
            add(0x80 | (c >> 6 & 0x3F));
            add(0x80 | (c & 0x3F));
        } else {
            add(0xF0 | c >> 18);
            add(0x80 | (c >> 12 & 0x3F));
            add(0x80 | (c >> 6 & 0x3F));
            add(0x80 | (c & 0x3F));
        }
    }
    return result;
}

std::string lower(std::string_view text) {
    std::string result(text);
    std::ranges::transform(result, result.begin(), lowerLetter);
    return result;
}

std::string upper(std::string_view text) {
    std::string result(text);
    std::ranges::transform(result, result.begin(), upperLetter);
    return result;
}

bool equalIgnoringCase(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b, {}, lowerLetter, lowerLetter);
}

template<Number T> std::string toText(T number) {
    // Enough for the longest result: plain notation is limited to a range where a double needs
    // fewer than 30 characters.
    char buffer[64];
    return {buffer, write(buffer, buffer + sizeof buffer, number).ptr};
}

template<Number T> std::optional<T> toNumber(std::string_view text) {
    T number{};
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    // Text such as "12 " stops before its end, and an empty one or "300" for an unsigned char
    // gives an error. Blanks and a plus sign in front are not accepted either.
    if (error != std::errc{} || stop != end) return {};
    if constexpr (std::floating_point<T>) {
        // std::from_chars also reads "inf" and "nan".
        if (!std::isfinite(number)) return {};
    }
    return number;
}

// The templates are defined in this file, so other files can link to them just for the types
// listed here.
#define NUMBER(type)                                                                                                   \
    template std::string toText(type);                                                                                 \
    template std::optional<type> toNumber(std::string_view);
NUMBER(signed char)
NUMBER(unsigned char)
NUMBER(short)
NUMBER(unsigned short)
NUMBER(int)
NUMBER(unsigned int)
NUMBER(long)
NUMBER(unsigned long)
NUMBER(long long)
NUMBER(unsigned long long)
NUMBER(float)
NUMBER(double)
#undef NUMBER

} // namespace Base
