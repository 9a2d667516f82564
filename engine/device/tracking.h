#pragma once

#include "base/callback.h"

#include <string>
#include <vector>

// The services through which a device tells others about the player. Here they only note what they are told.
namespace Engine {

// The player's permission to be followed across apps. This device has none to ask for, and counts as authorised.
class TrackingPermission {
public:
    enum class Status { NotDetermined, Restricted, Denied, Authorized };

    static bool isAvailable();
    static Status status();
    static void request(Base::Callback<void(Status)> answered); // in a later frame

    // For tests: a device that has the permission, and what its player answers as long as it is not determined.
    static void makeAvailable(Status now, Status answer);
    static int requests();
};

// Tells who has brought a player to the app.
class Attribution {
public:
    static void logEvent(std::string name);
    static void logPostInstallEvent(std::string name);

    static const std::vector<std::string>& events();
    static const std::vector<std::string>& postInstallEvents();
};

class CrashReports {
public:
    static void reportUnhandledExceptions(bool asksForAttachments);

    static bool asksForAttachments();
};

} // namespace Engine
