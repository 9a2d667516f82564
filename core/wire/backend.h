#pragma once

#include "base/describe.h"

#include <cstdint>
#include <map>
#include <string>

// What the backend and its client say to each other. A request is a record that is posted as JSON to its `Path`, and
// that names its `Answer`. Any status but 200 comes with a `Refusal`. Records that the client hands on to the game
// spell their members with a capital, as the rest of the client does.
namespace Core::Wire {

inline constexpr const char* AccessTokenHeader = "Kesmar-Access-Token";
// HMAC-SHA256 of path and body under the client secret, in hexadecimal.
inline constexpr const char* SignatureHeader = "Velcor-Signature";

// Fetched with GET and without a token; a name follows.
inline constexpr const char* FilesPath = "/backend/files/";
inline constexpr const char* PagesPath = "/pages/";

using Texts = std::map<std::string, std::string>;

struct Done {};
BOOST_DESCRIBE_STRUCT(Done, (), ())

// A status may come from anybody on the way. Only a reason tells that it is the backend which has refused.
struct Refusal {
    enum class Reason : std::int32_t { Other, PlayerNotFound, PlayerDeleted, Banned, NotLinked };
    BOOST_DESCRIBE_NESTED_ENUM(Reason, Other, PlayerNotFound, PlayerDeleted, Banned, NotLinked)

    Reason reason = Reason::Other;
    std::string message;
    std::int32_t banCode = 0;
    std::int64_t bannedUntil = 0; // in seconds since 1970
};
BOOST_DESCRIBE_STRUCT(Refusal, (), (reason, message, banCode, bannedUntil))

} // namespace Core::Wire
