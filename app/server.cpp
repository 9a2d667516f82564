/*
 * Runs the local server until a signal ends it, or schedules the erasure of one player and
 * returns. main reads the arguments, prepares the state folder and passes it to Serve or Erase.
 * Serve blocks its signals, takes the lock, and only then opens the responder and the listener;
 * once it is told to end, it gives them back in reverse order. Errors are thrown and printed by
 * main.
 */
#include "base/clock.h"
#include "base/disk.h"
#include "base/pack/settings.h"
#include "base/text.h"
#include "base/user_folders.h"
#include "server/accounts.h"
#include "server/listener.h"
#include "server/responder.h"

#include <csignal>
#include <cstdio>
#include <optional>
#include <string>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <unistd.h>

constexpr const char* Help =
    R"(The game's server and backend, for this machine alone. It prints its address once it listens.

    server [--data FOLDER] [--port NUMBER] [--delivered FOLDER] [--cheats] [--parent PID]
    server [--data FOLDER] --erase CUSTOMER

--data       keeps settings and state below this folder, as it does for the game
--port       in place of 9000; when it is taken, a free one is chosen
--delivered  what games fetch, in place of the build's folder delivered/
--cheats     applies the operations of the developer tools too
--parent     ends the server together with the process that has started it
--erase      schedules the erasure of a player in 14 days, also while the server runs
)";

struct Arguments {
    std::string data, delivered = BUILD_FOLDER "/delivered", erase;
    int port = 9000;
    // Zero means that no parent was given, and Serve then skips the check for it.
    pid_t parent = 0;
    bool cheats = false;
};

static std::optional<Arguments> ReadArguments(int count, char** texts) {
    Arguments arguments;
    for (int i = 1; i < count; ++i) {
        const std::string name = texts[i];
        if (name == "--cheats") {
            arguments.cheats = true;
            continue;
        }
        // Every option but --cheats takes a value that is not empty. A lone --help therefore fails
        // here too, and main tells it apart afterwards.
        const std::string value = ++i < count ? texts[i] : "";
        if (value.empty()) return std::nullopt;
        if (name == "--data") {
            arguments.data = value;
        } else if (name == "--delivered") {
            arguments.delivered = value;
        } else if (name == "--erase") {
            arguments.erase = value;
        } else if (const auto port = Base::toNumber<std::uint16_t>(value); port && name == "--port") {
            arguments.port = *port;
        } else if (const auto parent = Base::toNumber<pid_t>(value); parent && name == "--parent") {
            arguments.parent = *parent;
        } else {
            return std::nullopt;
        }
    }
    return arguments;
}

// Opens the database without taking server.lock, so that it also works beside a running server.
static void Erase(const std::string& stateFolder, const std::string& customer) {
    Server::Database database(stateFolder);
    if (!Server::Accounts(database).ScheduleErasure(customer)) throw std::runtime_error("No player has this id.");
    std::puts("The player will be erased in 14 days, unless they cancel that in the game.");
}

static void Serve(const std::string& stateFolder, const Base::Settings& settings, const Arguments& arguments) {
    sigset_t endings;
    sigemptyset(&endings);
    // Blocked signals wait until sigwait at the end takes them. Left alone they would end the
    // process on the spot, without running the destructors of the listener, the responder and the
    // lock.
    for (const int ending : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&endings, ending);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr); // before there are threads, so that none of them gets one
    // Writing to a connection that the other side has closed then gives an error, and does not end
    // the server.
    std::signal(SIGPIPE, SIG_IGN);
    if (arguments.parent != 0) {
        // The signal is asked for before the parent is compared. If the parent ends before this
        // call, getppid gives another process; if it ends later, SIGTERM arrives. The other way
        // round, an end between the two steps would be missed.
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        if (getppid() != arguments.parent) return; // it has ended already
    }

    // Held until Serve returns, and declared first so that it is released after the listener and
    // the responder are gone.
    const auto lock = Base::Disk::Lock::tryToTake(stateFolder + "/server.lock");
    if (!lock) throw std::runtime_error("The database in " + stateFolder + " is in use by another server.");
    Server::Responder responder(
        {.stateFolder = stateFolder,
         .deliveredFolder = arguments.delivered,
         .dataFolder = BUILD_FOLDER "/content/server",
         .clientId = settings.development.clientId,
         .clientSecret = settings.development.clientSecret,
         .allowsCheats = arguments.cheats,
         .log = [](const std::string& line) { std::fprintf(stderr, "Server: %s\n", line.c_str()); }});
    const Server::Listener listener(responder, arguments.port);
    // Printed from the listener and not from the arguments, because another port may have been
    // chosen.
    std::puts(listener.Address().c_str());
    // Output into a pipe is buffered, and a program that waits for the address would not get it
    // without this.
    std::fflush(stdout);
    int ending = 0;
    sigwait(&endings, &ending);
}

int main(int count, char** texts) {
    const auto arguments = ReadArguments(count, texts);
    if (!arguments) {
        std::puts(Help);
        // The help counts as a success when it was asked for and as an error when the arguments
        // were wrong.
        return count == 2 && std::string(texts[1]) == "--help" ? 0 : 1;
    }
    try {
        // Set before the first folder is made, so that new files and folders are open to their
        // owner alone.
        umask(077);
        Base::setClock(Base::systemTime);
        const auto folders = Base::UserFolders::of(arguments->data);
        const std::string stateFolder = folders.data + "/server";
        Base::Disk::makeFolders(stateFolder);
        if (arguments->erase.empty()) {
            Serve(stateFolder, Base::Settings::load(folders.config), *arguments);
        } else {
            Erase(stateFolder, arguments->erase);
        }
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
