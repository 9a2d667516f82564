#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Kesmar::Platform {

// Runs other programs for the tools, and waits for them. Arguments are split at blanks, double quotes group them, and
// no shell sees them. A program that cannot be started is a std::runtime_error.
class ProcessRunner {
public:
    struct InvalidDataError : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    struct AuthenticationError : std::runtime_error { // a script says it with the exit code 100
        using std::runtime_error::runtime_error;
    };

    static constexpr const char* PythonBin = "python3";

    // A failure is logged with all that the program has printed. One that runs too long is ended, and that is thrown.
    static bool RunProcess(const std::string& workingDirectory, const std::string& command, std::string_view args,
                           float timeLimitSeconds = 45);
    static bool RunPythonProcess(const std::string& workingDirectory, const std::string& scriptName,
                                 const std::string& args) {
        return RunProcess(workingDirectory, PythonBin, scriptName + " " + args);
    }

    // A script of the folder `external/` beside the project's content, which is also where it runs unless another is
    // named.
    static void RunExternalScript(const std::string& scriptFileName, std::string_view cmdLine,
                                  const std::string& workingDir = {});
    static int RunExternalScriptForExitCode(const std::string& scriptFileName, std::string_view cmdLine,
                                            const std::string& workingDir = {});
    static std::string RunExternalScriptForOutput(const std::string& scriptFileName, std::string_view cmdLine,
                                                  const std::string& workingDir = {});
};

} // namespace Kesmar::Platform
