#pragma once

#include <functional>

// Where the player asks for help.
// TODO(first version): there is no help desk, and so it never has a message.
class KesmarHelpDesk {
public:
    static bool IsHelpDeskAvailable() { return false; }
    static void CheckForNewMessages(const std::function<void(bool hasNew)>& callback) { callback(false); }
};
