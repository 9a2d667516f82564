#pragma once

#include "core/wire/backend.h"

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>

namespace Server {

namespace Wire = Core::Wire;

// What the server reads of a request over HTTP.
struct Request {
    std::string method;
    std::string origin; // the server's own address, with which those in the answer begin
    std::string target; // path and query
    std::string accessToken;
    std::string signature;
    std::string body;
};

struct Answer {
    int status = 200;
    std::string contentType = "application/json";
    std::string body;
};

// Ends a request and undoes what it has changed. The client may log the message, so it quotes nothing secret.
struct Refused : std::runtime_error {
    using Reason = Wire::Refusal::Reason;

    Refused(int status, const std::string& message, Reason reason = Reason::Other)
        : std::runtime_error(message), status(status), reason(reason) {}

    int status;
    Reason reason;
};

using Log = std::function<void(const std::string& line)>;

std::int64_t NowInMilliseconds(); // since 1970
std::int64_t NowInSeconds();

// "de" of "de-DE"
std::string LanguageOf(const std::string& locale);

} // namespace Server
