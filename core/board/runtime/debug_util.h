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

class MetaGameLogger;

// The core's assertions, and its way to the host's log.
class DebugUtil {
public:
    // Where the message has to be put together, test first and throw an Exception, so that a good case builds no text.
    static void AssertTrue(bool statement, std::string_view message = {}) {
        if (!statement) [[unlikely]]
            Fail(message);
    }

    // The logger must stay. Without one nobody hears what the core has to tell.
    static void SetLogger(MetaGameLogger* logger) { s_logger = logger; }
    static bool HasLogger() { return s_logger; } // asked where the text itself takes time

    static void Print(std::string_view text);
    static void Warning(std::string_view text);
    static void Error(std::string_view text);
    static void PrintCritical(std::string_view text) { Error(text); }

private:
    [[noreturn]] static void Fail(std::string_view message);

    static inline MetaGameLogger* s_logger = nullptr;
};

} // namespace Core::GameShared
