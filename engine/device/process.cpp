/*
 * Runs another program, collects its two outputs and waits until it has ended or its time is up.
 * `spawn` starts it with its outputs led into two pipes; `run` reads both until they end and then
 * takes the exit status. A `Pipe` owns its descriptors and marks a closed one with -1, which
 * `poll` ignores.
 */
#include "engine/device/process.h"

#include <array>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <system_error>
#include <unistd.h>
#include <utility>

namespace Engine {

namespace {

// One output of the child.
class Pipe {
public:
    Pipe() {
        // Both ends close on exec, so a program started meanwhile by another thread cannot hold
        // them open and delay the end of the output.
        if (::pipe2(m_ends, O_CLOEXEC) != 0) m_ends[0] = m_ends[1] = -1;
    }
    ~Pipe() {
        close(m_ends[0]);
        close(m_ends[1]);
    }
    Pipe(const Pipe&) = delete;

    int readEnd() const { return m_ends[0]; } // below 0 when all has been read
    int writeEnd() const { return m_ends[1]; }
    void closeWriteEnd() { close(m_ends[1]); }

    void readInto(std::string& text) {
        std::array<char, 16384> bytes;
        const ssize_t count = ::read(m_ends[0], bytes.data(), bytes.size());
        if (count > 0) text.append(bytes.data(), std::size_t(count));
        // A count of 0 means that nobody holds the write end any more. An interrupted read leaves
        // the pipe open for the next round.
        if (count == 0 || (count < 0 && errno != EINTR)) close(m_ends[0]);
    }

private:
    static void close(int& end) {
        if (end >= 0) ::close(std::exchange(end, -1));
    }
    int m_ends[2];
};

} // namespace

// The child leads a group of its own, so that its children can be ended with it. Gives the number of an error, or 0.
static int spawn(const Process& process, const Pipe& output, const Pipe& errors, pid_t& child) {
    if (process.arguments.empty()) return EINVAL;
    if (output.writeEnd() < 0 || errors.writeEnd() < 0) return EMFILE;
    std::vector<char*> arguments;
    for (const std::string& argument : process.arguments) arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    // The copies made by `dup2` do not close on exec, so the child keeps these and loses the
    // originals.
    posix_spawn_file_actions_adddup2(&files, output.writeEnd(), STDOUT_FILENO);
    posix_spawn_file_actions_adddup2(&files, errors.writeEnd(), STDERR_FILENO);
    if (!process.folder.empty()) posix_spawn_file_actions_addchdir_np(&files, process.folder.c_str());
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    // The group is left at its default of 0, which gives it the child's own number: `run` needs
    // that for `kill(-child, ...)`.
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETPGROUP);
    const int error = ::posix_spawnp(&child, arguments.front(), &files, &attributes, arguments.data(), environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    return error;
}

Process::Result Process::run() const {
    using Clock = std::chrono::steady_clock; // the child does not run on the engine's time
    const auto deadline = Clock::now() + std::chrono::duration<double>(timeLimit);
    Result result;
    Pipe output, errors;
    pid_t child = 0;
    if (const int error = spawn(*this, output, errors, child)) {
        result.errors = std::generic_category().message(error);
        return result;
    }
    // While we hold a write end ourselves, the pipe never reports its end.
    output.closeWriteEnd();
    errors.closeWriteEnd();

    result.end = End::Exited;
    // The loop reaches `waitpid` only when both pipes are closed, and a child that it reaps ends
    // the loop, so `child` is still ours when it is killed.
    int status = 0;
    // Both are read together: a child hangs while either pipe is full.
    while (output.readEnd() >= 0 || errors.readEnd() >= 0 || ::waitpid(child, &status, WNOHANG) == 0) {
        if (timeLimit > 0 && Clock::now() > deadline) {
            ::kill(-child, SIGKILL);
            ::waitpid(child, &status, 0);
            result.end = End::TimedOut;
            break;
        }
        pollfd ends[] = {{output.readEnd(), POLLIN, 0}, {errors.readEnd(), POLLIN, 0}};
        // Waits 10 milliseconds at most, so that the time limit is noticed even when the child is
        // silent.
        if (::poll(ends, 2, 10) <= 0) continue;
        // Any event leads to a read, because a hang-up may come without POLLIN.
        if (ends[0].revents) output.readInto(result.output);
        if (ends[1].revents) errors.readInto(result.errors);
    }
    // An exit with 3 gives 3; a child killed by SIGKILL gives 128 + 9 = 137.
    result.exitCode = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
    return result;
}

} // namespace Engine
