/*
 * Holds plain client settings and describes them to Boost.Describe, so that generic code can go
 * through their fields by name; there is no logic here.
 */
#pragma once

#include "base/describe.h"
#include "core/board/core_configuration.h"
#include "core/board/generic_list.h"
#include "core/board/range.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace Core::GameShared {

// When the player is asked for the permission to be tracked.
struct TrackingAuthorizationParameters {
    // The enumerators are listed again in the macro below; one left out there has no name in the
    // description.
    enum class PermissionRequestPlacement : int32_t { None = 0, AfterLogin = 1, AfterLevelComplete = 2 };
    BOOST_DESCRIBE_NESTED_ENUM(PermissionRequestPlacement, None, AfterLogin, AfterLevelComplete)

    int32_t maximumRequestTimes = 0;
    PermissionRequestPlacement requestPlacement = PermissionRequestPlacement::None;
    int32_t afterLevel = 0;
    bool showCloseButton = false;
    bool skipCustomPopup = false;
};
// A new field must be added here too, or code that works by description passes over it.
BOOST_DESCRIBE_STRUCT(TrackingAuthorizationParameters, (),
                      (maximumRequestTimes, requestPlacement, afterLevel, showCloseButton, skipCustomPopup))

// Settings of the client around the board.
struct ClientConfiguration {
    // Needs its own description further down, as that of ClientConfiguration names only the member
    // that holds it.
    struct AdsConfig {
        std::map<std::string, Range> levelCompletedAdLevelRanges; // by placement
    };

    // Starts a tutorial.
    struct FTUETrigger {
        std::string id;
    };

    // Without a value until set, which differs from a section that is present but empty.
    std::optional<AdsConfig> ads;
    std::optional<TrackingAuthorizationParameters> trackingAuthorizationParameters;
    GenericList<FTUETrigger> ftueTriggers;
    CoreConfiguration core;
    GenericList<FTUETrigger> combinedFTUETriggers; // with those of the chapters
};
BOOST_DESCRIBE_STRUCT(ClientConfiguration::AdsConfig, (), (levelCompletedAdLevelRanges))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::FTUETrigger, (), (id))
BOOST_DESCRIBE_STRUCT(ClientConfiguration, (),
                      (ads, trackingAuthorizationParameters, ftueTriggers, core, combinedFTUETriggers))

} // namespace Core::GameShared
