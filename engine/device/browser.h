#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Hands web pages and pages of the app store to the device.
class Browser {
public:
    // Only "http://", "https://" and "market://": any other address is refused with an error in the log.
    static bool open(std::string_view address);

    static const std::vector<std::string>& opened(); // for tests, in which nothing else happens
};

} // namespace Engine
