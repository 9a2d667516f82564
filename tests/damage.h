/*
 * Makes damaged variants of a text that can be made again from the same seed. DamagedBytes edits
 * at random offsets, while DamagedJson has JsonParts find the values and edits whole values or
 * entries, handing a twelfth of its calls to DamagedBytes. Both work on their own copy and draw
 * from the caller's generator, so the seed and the order of the calls decide each result.
 */
#pragma once

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <random>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Damages sound files as broken disks, bad lines and lying peers do, and as nobody would think of.

// How many damaged files a test tries. LONG_TESTS=1 tries many more, and DAMAGE_SEED=2 others.
inline int DamageRounds(int few, int many) { return std::getenv("LONG_TESTS") ? many : few; }
inline std::mt19937 DamageRandom() {
    // Without the variable the seed is 1; a text that is no number gives 0, as atoi does. The
    // standard fixes the numbers of mt19937, so a seed gives the same ones on every platform.
    const char* seed = std::getenv("DAMAGE_SEED");
    return std::mt19937(seed ? unsigned(std::atoi(seed)) : 1);
}

// One value in a JSON text, at any depth.
struct JsonPart {
    std::size_t begin;
    std::size_t end;
    std::size_t entry; // where its key begins, or it itself without one
};

// Lists values in the order in which they begin, so a container comes before its contents. In
// {"a":[1]} the object spans 0 to 9, the array 5 to 8 with its entry at 1, and the number 6 to 7.
// Nothing is validated: either bracket closes whatever is open, and one too many ends the scan.
inline std::vector<JsonPart> JsonParts(std::string_view text) {
    std::vector<JsonPart> parts;
    std::vector<std::size_t> open;
    std::size_t key = text.npos;
    for (std::size_t at = 0; (at = text.find_first_not_of(" \n\r\t,:", at)) != text.npos;) {
        const char letter = text[at];
        if (letter == '}' || letter == ']') {
            if (open.empty()) break;
            parts[open.back()].end = ++at;
            open.pop_back();
            continue;
        }
        const bool opens = letter == '{' || letter == '[';
        std::size_t end = at + 1;
        if (letter == '"') {
            while (end < text.size() && text[end] != '"') end += text[end] == '\\' ? 2 : 1;
            // Skipping an escape can lead past the end of an unclosed string, hence the limit.
            end = std::min(end + 1, text.size());
        } else if (!opens) {
            end = std::min(text.find_first_of(" \n\r\t,}]", at), text.size());
        }
        const std::size_t next = text.find_first_not_of(" \n\r\t", end);
        if (letter == '"' && next != text.npos && text[next] == ':') {
            // Kept until the next value takes it as the start of its entry and resets it.
            key = at;
        } else {
            // An index survives the growth of the list, as a pointer would not. The `end` stored
            // for a container is provisional until its bracket closes.
            if (opens) open.push_back(parts.size());
            parts.push_back({at, end, std::min(std::exchange(key, text.npos), at)});
        }
        at = end;
    }
    // Containers that were never closed reach to the end, so text that is already damaged can
    // still be scanned.
    for (const std::size_t part : open) parts[part].end = text.size();
    return parts;
}

inline std::string DamagedBytes(std::string bytes, std::mt19937& random) {
    for (unsigned changes = 1 + random() % 3; changes > 0 && !bytes.empty(); --changes) {
        // The offset lies inside the text, as the string functions below need; a length that
        // reaches too far is cut off by them.
        const std::size_t at = random() % bytes.size(), length = random() % 64;
        switch (random() % 6) {
        case 0:
            bytes.resize(at);
            break;
        case 1:
            bytes.erase(at, length);
            break;
        case 2:
            bytes.insert(at, bytes.substr(random() % bytes.size(), length));
            break;
        case 3: // a length or an offset that leads anywhere
            // Near the end the text grows: at the last byte, one byte gives way to four.
            bytes.replace(at, 4, 4, "\0\x7F\xFF\x80"[random() % 4]);
            break;
        default:
            bytes[at] = char(bytes[at] ^ 1 << random() % 8);
            break;
        }
    }
    return bytes;
}

// Mostly it is still JSON, in which something is out of range, missing, repeated, of another type or in a wrong place.
inline std::string DamagedJson(std::string text, std::mt19937& random) {
    using Values = std::vector<std::string>;
    static const Values numbers = {"-1",    "0",          "1",           "2",
                                   "255",   "65536",      "2147483647",  "-2147483648",
                                   "0.5",   "1e300",      "1e400",       "9223372036854775807",
                                   "-9e18", "4294967296", "-2147483647", "-9223372036854775808"};
    static const Values texts = {"\"\"",
                                 "\"x\"",
                                 "\"2147483647\"",
                                 "\"-1\"",
                                 "\"9999-12-31T23:59:59Z\"",
                                 "\"{0} {1} %s %n\"",
                                 "\"../../escaped\"",
                                 "\"'; DROP TABLE players; --\"",
                                 "\"a\\r\\nb\""};
    static const Values others = {"null", "true", "false", "[]", "{}", "[null]", "[[]]"};
    const auto below = [&](std::size_t end) { return std::size_t(random() % end); };
    const auto kind = [&](const JsonPart& part) {
        const char letter = text[part.begin];
        return letter == '-' || (letter >= '0' && letter <= '9') ? '0' : letter;
    };

    if (below(12) == 0) return DamagedBytes(std::move(text), random);
    for (std::size_t changes = 1 + below(3); changes > 0; --changes) {
        // Found anew for each change, because the one before has shifted the offsets.
        const std::vector<JsonPart> parts = JsonParts(text);
        if (parts.empty()) return others[below(others.size())];
        const JsonPart part = parts[below(parts.size())];
        const std::string value = text.substr(part.begin, part.end - part.begin);
        const std::string entry = text.substr(part.entry, part.end - part.entry);
        const auto replace = [&](const std::string& other) { text.replace(part.begin, value.size(), other); };
        switch (below(10)) {
        case 0: { // a value of any type
            // Each of the three lists has a chance of one in three.
            const Values& values = below(3) == 0 ? numbers : below(2) == 0 ? texts : others;
            replace(values[below(values.size())]);
            break;
        }
        case 1:
        case 2: { // an extreme of its own type
            const Values& values = kind(part) == '0' ? numbers : kind(part) == '"' ? texts : others;
            replace(values[below(values.size())]);
            break;
        }
        case 3: // a number that may well be allowed
            // From -4 to 35. A value that is no number stays as it is, and the round changes
            // nothing.
            if (kind(part) == '0') replace(std::to_string(int(below(40)) - 4));
            break;
        case 4:
        case 5:
        case 6: { // what stands elsewhere, mostly of the same type. It may be what this is in.
            JsonPart other = parts[below(parts.size())];
            // After 20 more draws the last one is taken, whatever its kind. The limit on its
            // length below curbs growth when a value is replaced by a container that holds it.
            for (int tries = 20; tries > 0 && kind(other) != kind(part); --tries) other = parts[below(parts.size())];
            if (other.end - other.begin < 20'000) replace(text.substr(other.begin, other.end - other.begin));
            break;
        }
        case 7: {
            // The comma after the entry goes with it: {"a":1,"b":2} without its first entry is
            // {"b":2}. Without its last it is {"a":1,}, which is no longer JSON.
            const std::size_t comma = text.find_first_not_of(" \n\r\t", part.end);
            const bool isFollowed = comma != text.npos && text[comma] == ',';
            text.erase(part.entry, (isFollowed ? comma + 1 : part.end) - part.entry);
            break;
        }
        case 8: { // twice, or as often as nobody expects
            std::string repeated;
            // Three times in four there is one copy, otherwise about 20,000 characters of them: an
            // entry of 9 characters and its comma come 2,000 times. An entry of 20,000 or more
            // then gets none.
            for (std::size_t times = below(4) ? 1 : 20'000 / (entry.size() + 1); times > 0; --times) {
                repeated += entry + ",";
            }
            text.insert(part.entry, repeated);
            break;
        }
        default: {
            // Usually one array around the value, otherwise up to 399 nested ones; a depth of 0
            // leaves the value alone.
            const std::size_t depth = below(4) ? 1 : below(400);
            replace(std::string(depth, '[') + value + std::string(depth, ']'));
            break;
        }
        }
    }
    return text;
}
