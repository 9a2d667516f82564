#pragma once

#include "base/describe.h"

#include <string>

namespace Kesmar::Platform {

// What kind of device the game takes itself to run on, and where it keeps its files.
struct DeviceInfo {
    enum class DeviceFamily : int { Ios = 0, Android = 1, Pc = 2, Osx = 3, BlackBerry = 4 };

    static DeviceFamily ActiveDeviceFamily() { return DeviceFamily::Android; }
    static bool UsesTouchInput() { return true; } // a mouse counts as a finger
    static bool IsDesktop() { return false; }
    static std::string PersistentDataPath();
    static std::string TemporaryCachePath();
};
BOOST_DESCRIBE_ENUM(DeviceInfo::DeviceFamily, Ios, Android, Pc, Osx, BlackBerry)

} // namespace Kesmar::Platform
