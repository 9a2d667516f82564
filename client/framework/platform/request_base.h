/*
 * Base for a typed request to a server: what is sent, the answer of type T and the error, if there
 * is one. The setters are virtual so that a derived request can react to its outcome.
 */
#pragma once

#include <string>
#include <utility>

namespace Kesmar::Networking {

enum class HttpRequestType : int { GET = 0, POST = 1, DELETE = 2 };

enum class GameRequestError : int {
    NoError = 0,
    VelcorError = 1,
    NotLoggedInError = 2,
    HttpError = 3,
    TimeoutError = 4,
    ServerError = 5,
    NotInitError = 6,
};

// One request and what came of it. T is the answer.
template<class T> class RequestBase {
public:
    virtual ~RequestBase() = default;

    std::string Url;
    std::string PostData;
    HttpRequestType Type = HttpRequestType::GET;
    // Value-initialised, so a plain number or pointer starts at zero. T needs a default
    // constructor.
    T Response{};
    GameRequestError ErrorCode = GameRequestError::NoError;
    std::string ErrorMessage;

    virtual void SetResponseData(T data) { Response = std::move(data); }
    virtual void SetErrorCode(GameRequestError errCode, std::string message) {
        ErrorCode = errCode;
        ErrorMessage = std::move(message);
    }
    // Does nothing here; a derived request can override it to fill PostData.
    virtual void PreparePostData(const std::string& nickname) { (void)nickname; }
};

} // namespace Kesmar::Networking
