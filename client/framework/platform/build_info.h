#pragma once

#include "base/describe.h"

#include <string>

namespace Velcor {

// The store through which purchases are paid.
enum class Provider : int {
    Default = 0,
    Simulator = 1,
    GooglePlay = 2,
    Itunes = 3,
    MicrosoftStore = 4,
    Amazon = 5,
    EngineDistributionPortal = 6,
    Steam = 7,
};
BOOST_DESCRIBE_ENUM(Provider, Default, Simulator, GooglePlay, Itunes, MicrosoftStore, Amazon, EngineDistributionPortal,
                    Steam)

} // namespace Velcor

// What the build has written about itself into the text "gameConfig". It never holds a secret, because it is logged.
struct BuildInfo {
    enum class Environment : int { Local = 0, Development = 1, Staging = 2, Production = 3, Offline = 4 };

    static constexpr const char* DISTRIBUTION_CHANNEL_APPLE = "apple";
    static constexpr const char* DISTRIBUTION_CHANNEL_GOOGLE_PLAY = "googleplay";

    std::string buildRevision;
    std::string buildVersion;
    bool cheats = false; // developer tools
    Environment serverEnvironment = Environment::Local;
    std::string branch;
    std::string commitShort;
    bool enableAutomation = false;
    std::string distributionChannel;
    bool offlineAssets = false; // only the content that the app brings
    Velcor::Provider paymentProvider = Velcor::Provider::Default;
    bool uploadAssetBundles = false;
    int automationSpeedIndex = 0;
    std::string automationConfig;

    // Read once a run. Null, with an error in the log, when the text is missing.
    static const BuildInfo* Get();
    static void Use(const std::string& text); // for this run, in place of what the build has written
    static void UseLocalEnvironment();        // for this run, with the content that its server delivers
    static bool IsProduction();
    static bool HasCheats(const char* what); // whether developer tools may run; without them it warns of the attempt

    std::string VersionWithoutEnv() const { return buildVersion + "." + buildRevision; }
    std::string Version() const; // marked with the environment and the tools of the running build
};
BOOST_DESCRIBE_ENUM(BuildInfo::Environment, Local, Development, Staging, Production, Offline)
BOOST_DESCRIBE_STRUCT(BuildInfo, (),
                      (buildRevision, buildVersion, cheats, serverEnvironment, branch, commitShort, enableAutomation,
                       distributionChannel, offlineAssets, paymentProvider, uploadAssetBundles, automationSpeedIndex,
                       automationConfig))
