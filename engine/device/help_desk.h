#pragma once

#include "base/callback.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Engine {

// Pretends to be a help desk. It answers each request at once, with a second comment. The requests stay in a file of
// the device; the window that shows them is the app's.
class HelpDesk {
public:
    enum class Status { NotInitialised, Initialising, Initialised };
    using Fields = std::map<std::int64_t, std::string>;
    struct Request {
        int id = 0;
        std::string text;
        int comments = 0; // the player's own text is the first
    };

    static void initialise(); // done in a later frame; a second call does nothing
    static Status status();

    // They go with each request of this run, unseen by the player. They may hold tokens, so no file gets them.
    static void setHiddenFields(Fields fields);
    static const Fields& hiddenFields();

    static int send(std::string text); // gives the id

    // All requests of the player, in a later frame; none when that fails, as it does without a network.
    static void fetchRequests(Base::Callback<void(const std::optional<std::vector<Request>>&)> answered);

    // How many comments of a request the player has seen on this device; none for a request that it does not know.
    static std::optional<int> seenComments(int id);
    static void markAllSeen();

    // For tests.
    static int fetches();
};

} // namespace Engine
