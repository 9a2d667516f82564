#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Hands web pages and pages of the app store to the device. Where no browser can be opened, a dialog tells the address.
class Browser {
public:
    // Only "http://", "https://" and "market://": any other address is refused with an error in the log. `goOn` runs
    // at the end: inside the call, or when the player has closed that dialog.
    static void open(
        std::string_view address, std::function<void()> goOn = [] {});

    static const std::vector<std::string>& opened(); // for tests, in which nothing else happens
    static void setAvailable(bool available);        // also for them
};

} // namespace Engine
