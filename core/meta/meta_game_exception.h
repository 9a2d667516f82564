#pragma once

#include "core/board/runtime/debug_util.h"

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

// The player cannot pay a price.
class MissingConsumablesException : public MetaGameException {
public:
    explicit MissingConsumablesException(const std::string& message = "") : MetaGameException(400, message) {}
};

// The player has got further than the content that there is.
class PastEndOfContentException : public MetaGameException {};

// What a look-up found, or an exception in place of a crash. Where the rules name an error for the case, test first and
// throw that.
template<class Pointer> auto& Required(const Pointer& found, const char* what) {
    if (!found) throw Exception(std::string("Missing ") + what);
    return *found;
}

} // namespace Core::GameShared
