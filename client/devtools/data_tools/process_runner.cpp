/*
 * Starts programs and scripts, waits for their end and turns the outcome into what each caller
 * wants: a bool, an exit code, the output or an exception. The public calls go through
 * RunToItsEnd, which splits the arguments and throws when the program did not start or ran too
 * long. What is left for them to judge is the exit code.
 */
#include "client/devtools/data_tools/process_runner.h"

#include "client/devtools/project_folder.h"
#include "engine/device/process.h"
#include "engine/log/log.h"

#include <filesystem>
#include <sstream>

namespace Kesmar::Platform {

using Engine::Process;

// Quotes may begin or end inside a word and are dropped themselves: a "b c"d "" gives the
// arguments a, b cd and an empty one. There is no escape for a quote, and one left open reaches to
// the end of the text.
static void AddArguments(Process& process, std::string_view text) {
    bool isInWord = false, isInQuotes = false;
    for (const char c : text) {
        if ((c == ' ' || c == '\t') && !isInQuotes) {
            isInWord = false;
            continue;
        }
        // A word begins at its first character even if that is a quote, which is how "" becomes an
        // empty argument.
        if (!std::exchange(isInWord, true)) process.arguments.emplace_back();
        if (c == '"') {
            isInQuotes = !isInQuotes;
        } else {
            process.arguments.back() += c;
        }
    }
}

// The arguments are added behind those already set, so the first one is still the program and can
// be named in the errors. A nonzero exit code is not an error here.
static Process::Result RunToItsEnd(Process process, std::string_view args) {
    AddArguments(process, args);
    Process::Result result = process.run();
    const std::string& program = process.arguments.front();
    if (result.end == Process::End::NotStarted)
        throw std::runtime_error("Cannot start " + program + ": " + result.errors);
    if (result.end == Process::End::TimedOut) throw std::runtime_error(program + " ran too long, and was ended");
    return result;
}

// Empty lines are left out, and each other line ends with a line break, including the last.
static std::string LinesUnder(std::string heading, const std::string& text) {
    std::istringstream lines(text);
    heading += '\n';
    for (std::string line; std::getline(lines, line);) {
        if (!line.empty()) heading += line + '\n';
    }
    return heading;
}

bool ProcessRunner::RunProcess(const std::string& workingDirectory, const std::string& command, std::string_view args,
                               float timeLimitSeconds) {
    const auto result =
        RunToItsEnd({.arguments = {command}, .folder = workingDirectory, .timeLimit = timeLimitSeconds}, args);
    if (result.exitCode == 0) return true;
    Engine::Log::error("Error running command: " + command + "\n" + LinesUnder("stdout:", result.output) + "\n" +
                       LinesUnder("stderr:", result.errors));
    return false;
}

// The path is made absolute because the script may run in another folder, where a relative one
// would lead elsewhere. No time limit is set here, so the default of Process applies.
static Process::Result RunScript(const std::string& fileName, std::string_view cmdLine, const std::string& workingDir) {
    const auto folder = std::filesystem::absolute(Dunmere::ProjectFolder::Data() + "/../external").lexically_normal();
    return RunToItsEnd({.arguments = {ProcessRunner::PythonBin, folder / fileName},
                        .folder = workingDir.empty() ? folder.string() : workingDir},
                       cmdLine);
}

static std::string ScriptFailure(const Process::Result& result) {
    return "FAILED cmdLine.\nExit code: " + std::to_string(result.exitCode) + "\nOUT: " + result.output +
           "\nERR: " + result.errors;
}

void ProcessRunner::RunExternalScript(const std::string& scriptFileName, std::string_view cmdLine,
                                      const std::string& workingDir) {
    const auto result = RunScript(scriptFileName, cmdLine, workingDir);
    if (result.exitCode != 0) throw InvalidDataError(ScriptFailure(result));
}

int ProcessRunner::RunExternalScriptForExitCode(const std::string& scriptFileName, std::string_view cmdLine,
                                                const std::string& workingDir) {
    const auto result = RunScript(scriptFileName, cmdLine, workingDir);
    // The code goes back to the caller, so a failure is only logged.
    if (result.exitCode != 0) Engine::Log::error(ScriptFailure(result));
    return result.exitCode;
}

std::string ProcessRunner::RunExternalScriptForOutput(const std::string& scriptFileName, std::string_view cmdLine,
                                                      const std::string& workingDir) {
    auto result = RunScript(scriptFileName, cmdLine, workingDir);
    // Must come before the general check, which would also catch 100.
    if (result.exitCode == 100) throw AuthenticationError(ScriptFailure(result));
    if (result.exitCode != 0) throw InvalidDataError(ScriptFailure(result));
    // The output is a member of a local, which a plain return would copy.
    return std::move(result.output);
}

} // namespace Kesmar::Platform
