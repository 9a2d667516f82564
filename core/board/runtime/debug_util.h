#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

namespace Core::GameShared {

// A broken rule of the game or broken level data. The rules engine that threw it cannot go on.
class Exception : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// The core's assertions and its log hook.
class DebugUtil {
public:
    // Where the message has to be put together, test first and throw an Exception, so that a good case builds no text.
    static void AssertTrue(bool statement, std::string_view message = {}) {
        if (!statement) [[unlikely]]
            Fail(message);
    }

    // Places where the core has something to tell. Nobody listens yet.
    static void Print(std::string_view) {}
    static void Warning(std::string_view) {}
    static void Error(std::string_view) {}
    static void PrintCritical(std::string_view) {}

private:
    [[noreturn]] static void Fail(std::string_view message);
};

} // namespace Core::GameShared
