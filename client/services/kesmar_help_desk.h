#pragma once

#include <functional>
#include <map>
#include <string>

// What goes with a request for help.
struct HelpDeskReportContext {
    std::map<std::string, std::string> Params;
};

// Where the player asks for help.
// TODO(first version): there is no help desk, and so it never has a message.
class KesmarHelpDesk {
public:
    static bool IsHelpDeskAvailable() { return false; }
    static void ShowHelpCenter(bool /*isCoppaUser*/) {}
    static void UpdateContext(HelpDeskReportContext&) {}
    static void CheckForNewMessages(const std::function<void(bool hasNew)>& callback) { callback(false); }
};
