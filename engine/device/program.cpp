/*
 * Gives the process number, and puts a handler before the usual termination that tells one
 * listener of the exception first.
 */
#include "engine/device/program.h"

#include <cstdlib>
#include <unistd.h>
#include <utility>

namespace Engine {

static std::function<void(const std::exception&)> unhandledExceptionListener;
static std::terminate_handler usualTermination = nullptr;

static void tellAndTerminate() {
    try {
        if (const auto thrown = std::current_exception()) std::rethrow_exception(thrown);
    } catch (const std::exception& exception) {
        try {
            if (unhandledExceptionListener) unhandledExceptionListener(exception);
        } catch (...) { // the first one is the news
        }
    } catch (...) { // it has no text
    }
    // Reached even if the listener throws. `abort` follows in case the usual handler returns.
    if (usualTermination) usualTermination();
    std::abort();
}

int Program::processId() { return int(::getpid()); }

void Program::onUnhandledException(std::function<void(const std::exception&)> listener) {
    unhandledExceptionListener = std::move(listener);
    // Installed once: a second time `tellAndTerminate` would be kept as the usual handler and call
    // itself without end.
    if (!usualTermination) usualTermination = std::set_terminate(tellAndTerminate);
}

} // namespace Engine
