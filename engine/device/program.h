#pragma once

#include <exception>
#include <functional>

namespace Engine {

// This program, as the system sees it.
class Program {
public:
    static int processId();

    // The one who is told of an exception that nobody catches, on its thread, before the program dies. None: nobody.
    static void onUnhandledException(std::function<void(const std::exception&)> listener);
};

} // namespace Engine
