#pragma once

#include <string>
#include <vector>

namespace Engine {

// Another program, for tools. No shell sees its arguments.
//   const Process::Result result = Process{.arguments = {"git", "status"}, .timeLimit = 45}.run();
struct Process {
    std::vector<std::string> arguments; // the first is the program, which is looked for along the PATH
    std::string folder{};               // in which it runs; none: ours
    float timeLimit = 0;                // in seconds, after which it is ended with its children; 0: none

    enum class End { Exited, NotStarted, TimedOut };
    struct Result {
        End end = End::NotStarted;
        int exitCode = -1;          // 128 plus the number of the signal that killed it
        std::string output, errors; // of one that was not started, the reason
    };
    Result run() const; // comes back when it has ended; any thread may call it
};

} // namespace Engine
