#pragma once

#include "base/clock.h"
#include "base/describe.h"
#include "client/common.h"
#include "client/services/analytics/analytics.h"
#include "core/meta/config/client_configuration.h"
#include "core/meta/i_meta_game.h"

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Dunmere {

// What analytics counts for one account.
struct AnalyticsData {
    using FTUEStep = Core::GameShared::FTUEStep;
    struct LevelFTUEStep {
        std::string locationId;
        std::int32_t level = 0;
        FTUEStep step = FTUEStep::None;
    };

    std::int64_t configTimestamp = 0; // of the master configuration, in milliseconds since 1970
    Base::Date firstStartTime = Base::now();
    std::int32_t iapPurchases = 0;
    std::set<FTUEStep> loggedFTUESteps;
    std::vector<LevelFTUEStep> loggedLevelFTUESteps;
    std::int32_t moreOffersClicks = 0;
    std::int32_t sessionTotalNetworkRequests = 0; // of all sessions, like the next one
    std::int32_t sessionSuccessfulNetworkRequests = 0;
    std::int32_t sessionsWithNoNetwork = 0;
    std::int32_t levelAttempts = 0; // since the last level that was won
    std::int32_t lastStartedTable = 0;
    std::string lastStartedLevel;
    std::int32_t playthrough = 1;
};
BOOST_DESCRIBE_STRUCT(AnalyticsData::LevelFTUEStep, (), (locationId, level, step))
BOOST_DESCRIBE_STRUCT(AnalyticsData, (),
                      (configTimestamp, firstStartTime, iapPurchases, loggedFTUESteps, loggedLevelFTUESteps,
                       moreOffersClicks, sessionTotalNetworkRequests, sessionSuccessfulNetworkRequests,
                       sessionsWithNoNetwork, levelAttempts, lastStartedTable, lastStartedLevel, playthrough))

// How often the player has been asked to rate the app.
struct AppRatingData {
    bool shown = false;
    std::int32_t attempts = 0;
    std::string version;
    Base::Date time = Base::now();
};
BOOST_DESCRIBE_STRUCT(AppRatingData, (), (shown, attempts, version, time))

// What has come of asking for the permission to track.
struct TrackingState {
    bool allowTracking = false;
    std::int32_t lastCheckedLevelNumber = 0;
    std::int32_t requestedTimes = 0;
};
BOOST_DESCRIBE_STRUCT(TrackingState, (), (allowTracking, lastCheckedLevelNumber, requestedTimes))

// A message of the inbox that the backend has not yet been told of.
struct MessageToConsume {
    std::string id;
    std::int32_t retries = 0;

    MessageToConsume() = default;
    explicit MessageToConsume(std::string message) : id(std::move(message)), retries(2) {}
};
BOOST_DESCRIBE_STRUCT(MessageToConsume, (), (id, retries))

// The account to return to when the connection of another one is interrupted.
struct RollbackData {
    std::string playerId;
    std::string refreshToken;
};
BOOST_DESCRIBE_STRUCT(RollbackData, (), (playerId, refreshToken))

// What the game notes about the player on this device alone. Some members are only carried from save to save.
struct LocalData {
    std::int32_t tessikIndex = 0; // which test bot has played last
    AnalyticsData analytics;
    std::optional<AppRatingData> appRating;
    TrackingState appTracking;
    std::set<std::string> tutorialNamesShown;
    std::set<std::string> forcedMovesShown; // names of levels
    std::int32_t loadingHintIndex = 0;
    std::int32_t localNotificationQuestionAnsweredLevel = -1;
    bool localNotificationsEnabled = false;
    bool localNotificationsDontAskAgainEnabled = false;
    std::int32_t splashScreenOpened = 0;
    Base::TimeSpan serverTimeOffset;
    std::map<std::string, std::int64_t> highscores; // by the level's name
    std::string lastCompletedLevel;                 // won or not, like the next one
    std::int32_t levelsCompleted = 0;
    std::vector<MessageToConsume> messagesToConsume;
    bool hasSeenIntro = false;
    bool halfResolution = false;
    std::set<std::string> oldQuests;       // ids of those that the player has been offered
    std::set<std::string> questListQuests; // ids of those that the list shows
    std::string lastVisitedLocation;
    bool hasAllowedDownloads = false;
    std::map<std::string, Analytics::ShopOpenSource> iapShopSources; // by the product's virtual name
    std::set<std::int32_t> viewedCollectionItems;
    GameState gameState = GameState::Normal; // as it was announced last
    std::string triggeredOfferJson;
    std::string triggeredOfferTimingsJson;
    bool isConsentGiven = false;
    bool isScheduledForErasure = false;
    std::optional<RollbackData> sessionRollbackData; // while an account is being connected
    bool isEndOfContentStartShown = false;
    std::int32_t endOfLevelContentProgress = 0; // levels won since the content ended last
    std::int32_t endOfStoryContentShownActionId = 0;
};
BOOST_DESCRIBE_STRUCT(LocalData, (),
                      (tessikIndex, analytics, appRating, appTracking, tutorialNamesShown, forcedMovesShown,
                       loadingHintIndex, localNotificationQuestionAnsweredLevel, localNotificationsEnabled,
                       localNotificationsDontAskAgainEnabled, splashScreenOpened, serverTimeOffset, highscores,
                       lastCompletedLevel, levelsCompleted, messagesToConsume, hasSeenIntro, halfResolution, oldQuests,
                       questListQuests, lastVisitedLocation, hasAllowedDownloads, iapShopSources, viewedCollectionItems,
                       gameState, triggeredOfferJson, triggeredOfferTimingsJson, isConsentGiven, isScheduledForErasure,
                       sessionRollbackData, isEndOfContentStartShown, endOfLevelContentProgress,
                       endOfStoryContentShownActionId))

} // namespace Dunmere
