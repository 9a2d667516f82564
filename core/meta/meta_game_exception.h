#pragma once

#include "core/board/debug_util.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

// A broken rule of the meta game, with the error code that the game server gives it; 0 for none.
class MetaGameException : public Exception {
public:
    explicit MetaGameException(int32_t serverErrorCode = 0, const std::string& message = "")
        : Exception(message), m_serverErrorCode(serverErrorCode) {}
    explicit MetaGameException(const std::string& message) : MetaGameException(0, message) {}

    int32_t ServerErrorCode() const { return m_serverErrorCode; }

private:
    int32_t m_serverErrorCode;
};

} // namespace Core::GameShared
