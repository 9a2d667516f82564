#pragma once

#include "base/function_ref.h"
#include "client/common.h"
#include "client/data/account_type.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/backend/backend_ads.h"
#include "core/meta/rewards/purchases.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Core::GameShared {
enum class FTUEStep : std::int32_t;
}
namespace Highfold::Events {
class IEventController;
}
namespace Velcor {
struct Product;
struct PurchaseDetails;
struct PurchaseInfo;
} // namespace Velcor

namespace Dunmere {

class ILevelFlow;
namespace Network::Data {
struct EnterLevelResponse;
}

// Turns what happens in the game into named events with texts as parameters, and hands them to the backend. There is
// one function for each event. An event that cannot be made is logged as an error and disturbs nobody.
//
// What is counted lies in the player's save, so the functions are static. The component only listens to signals, knows
// the live events, and holds back what comes before the meta game.
class Analytics : public Kesmar::SingletonBehaviour<Analytics, Kesmar::SingletonScopeGame> {
public:
    class Args;
    using Text = std::optional<std::string>; // none: the parameter is left out
    using FTUEStep = Core::GameShared::FTUEStep;
    using InventoryGroup = Core::GameShared::InventoryGroup;

    // From where a level was entered, and how it was left
    enum class LevelEntryScreen : int {
        None = 0,
        Splash = 1,
        MapLocation = 2,
        LevelFailedRetry = 3,
        LevelExitRetry = 4,
        LevelFailedRetryRestart = 5,
    };
    enum class LevelExitScreen : int {
        None = 0,
        LevelCompleted = 1,
        LevelFailed = 2,
        LevelFailedRetry = 3,
        LevelFailedToMap = 4,
        LevelExitRetry = 5,
        LevelExitToMap = 6,
        LevelCompletedRematch = 7,
    };
    // For what something was paid
    enum class CurrencyUseTarget : int {
        None = 0,
        Energy = 1,
        Moves = 2,
        Level = 3,
        Activation = 4,
        Purchase = 5,
        Booster = 6,
        PowerUp = 7,
        SecretTile = 8,
        Stars = 9,
    };
    // How something was spent
    enum class CurrencyUseAction : int {
        None = 0,
        Purchase = 1,
        LevelEntry = 2,
        Activation = 3,
        Claim = 4,
    };
    // How something was gained
    enum class CurrencyGainAction : int {
        InitialBalance = 0,
        IAP = 1,
        Reward = 2,
        SinglePlayerReward = 3,
    };
    // Where it came from
    enum class CurrencyGainSource : int {
        InitialBalance = 0,
        Shop = 1,
        Purchase = 2,
        ProgressionRewardBox = 3,
        SecretsProgressionRewardBox = 4,
        Gameplay = 5,
        Collection = 6,
        Level = 7,
        Quest = 8,
        LevelUp = 9,
        ClientUpdate = 10,
        ExtraMovesAd = 11,
        GiftBoxAd = 12,
        Donation = 13,
        SecretsTokenTrack = 14,
        SecretsLeaderboardUnlock = 15,
        DailyLoginWeekly = 16,
        DailyLoginLongTerm = 17,
        StoryProgression = 18,
        PlayerCommReward = 19,
    };
    enum class ShopOpenSource : int {
        ShopButton = 0,
        OutOfMoves = 1,
        OutOfEnergy = 2,
        CraftingItem = 3,
        CraftingSlot = 4,
        CraftingSkip = 5,
        Encounter = 6,
        Inventory = 7,
        Collection = 8,
        Location = 9,
        ItemInfo = 10,
    };

    // What the player has done in the tutorials of the world. The names are sent as they stand.
    enum class EventFTUE : int {
        None = 0,
        lady_welcome = 1,
        first_hotspot_press = 2,
        tap_hud_star_tutorial = 3,
        tap_play_button = 4,
        tap_play_level_start = 5,
        second_hotspot_press = 6,
        tap_hud_stars_tutorial_no_lady = 7,
        watched_cutscene = 8,
        progress_lady_tutorial = 9,
        tap_play_next = 10,
        start_level_play_next = 11,
        return_main_screen = 12,
        collect_end_rewards = 13,
    };
    enum class OfferEntryPoint : int { OfferButton = 0, Trigger = 1 };
    enum class GDPREvent : int { TosShown = 0, TosAccepted = 1, TosUrlOpened = 2 };
    enum class AppRatingResponse : int { Yes = 0, Later = 1, Never = 2 };
    enum class ErrorType : int { SessionStartNetworkDisconnected = 0 };
    enum class LoginEntryPoint : int { Splash = 0, Settings = 1 };
    enum class LoadingTimeStep : int {
        EngineStart = 0,
        PlayerLogin = 1,
        SagaLoad = 2,
        Resume = 3,
        TosAndErasure = 4,
        Assets = 5,
    };

    // Times are seconds of the engine.
    struct ClientLevelInfo {
        float levelStartTime = 0, levelEndTime = 0;
        LevelEntryScreen entryScreen = LevelEntryScreen::None;
        LevelExitScreen exitScreen = LevelExitScreen::None;
        float avgFps = 0, medianFps = 0, maxFps = 0, minFps = 0;
    };
    struct LevelStartInfo {
        float levelLoadStartTime = 0, levelLoadEndTime = 0;
        float networkCallStartTime = 0, networkCallEndTime = 0;
    };
    // A line of the file by which the test automation checks that levels start and end in turn.
    struct LevelSummaryValidationStep {
        enum class Type : int { Start = 0, End = 1 };
        Type type = Type::Start;
        bool isCompleted = false;
        std::int32_t level = 0, levelMax = 0, attempt = 0;
    };

    static void Initialize(); // once there is a backend
    static void SetEventController(Ref<Highfold::Events::IEventController> controller);
    void OnDestroy() override;

    // Levels
    static void LevelStarted(const Gamelogic& gamelogic, const Network::Data::EnterLevelResponse& entry,
                             const ClientLevelInfo& clientLevelInfo, const LevelStartInfo& levelStartInfo);
    static void LevelEnded(const Gamelogic& gamelogic, const Network::Data::EnterLevelResponse& entry,
                           const ClientLevelInfo& clientLevelInfo);

    // Tutorials
    static void TutorialStarted(const std::string& tutorialId, int tutorialVersion, int funnelIndex, bool isOptional);
    static void TutorialExtraClicks(const std::string& tutorialId, int tutorialVersion, int funnelIndex,
                                    bool isOptional, int percentage);
    static void TutorialSkipped(const std::string& tutorialId, int tutorialVersion, int funnelIndex, bool isOptional);
    static void LogFTUEStep(FTUEStep step, bool logAlways);                   // else once for each account
    static void LogLevelFTUEStep(FTUEStep step, const ILevelFlow& levelFlow); // once for each account and level
    static void FTUE(EventFTUE eventFtue);

    // The story
    static void SkipDialogue(int actionId);
    // For each line of the action: how many seconds it stood, its words and its characters.
    static void LogDialogues(int actionId, const std::vector<float>& dialogues, const std::vector<int>& wordCount,
                             const std::vector<int>& characterCount);
    static void ChapterCompleted(int chapterId);
    static void EpisodeCompleted(int episodeId);
    static void CaseItemTooltipShown(int itemId);

    // What the player spends and gets. What is no currency is passed on to the functions for items.
    static void CurrencyUsed(const std::string& type, std::int64_t free, std::int64_t paid, CurrencyUseAction action,
                             CurrencyUseTarget target, std::int64_t amountGained, const Text& detail);
    static void ItemUsed(const ConsumableConfig& config, std::int64_t free, std::int64_t paid,
                         CurrencyUseTarget target);
    static void CurrencyGained(const std::string& type, std::int64_t free, std::int64_t paid, CurrencyGainAction action,
                               CurrencyGainSource source, const Text& detail);
    static void ItemGained(const ConsumableConfig& config, std::int64_t free, std::int64_t paid,
                           CurrencyGainSource source, const Text& detail);
    static CurrencyGainSource ItemBundleSourceToCurrencyGainSource(ItemBundle::SourceType sourceType); // or throws
    static CurrencyUseTarget GetCurrencyUseTargetFromInventoryGroup(InventoryGroup group);

    // Shop and adverts
    static void IAPPurchased(const Velcor::Product* product, const Velcor::PurchaseDetails* details,
                             const std::string& purchaseId); // fails without a product; the details may be none
    static void IAPPurchaseFailed(const Velcor::PurchaseInfo& info, const std::string& error);
    static void ShopOpened(ShopOpenSource source, const Text& detail);
    static void OutOfCoins(ShopOpenSource source, const Text& detail);
    static void OfferShown(const std::string& offerId, OfferEntryPoint entryPoint);
    static void SurveyShown(const std::string& id);
    static void VideoAdShown(const std::string& uniqueId, const std::string& placement, bool finished,
                             Velcor::Ads::RewardResult result, float seconds);

    // The start, accounts and consents
    static void Error(ErrorType type);
    static void NetworkProviderLogin(LoginEntryPoint entryPoint, AccountType accountType,
                                     NetworkProviderManagerResult result);
    static void GDPR(GDPREvent gdprEvent, const Text& locale = {});
    static void TrackingPermissionRequest(bool ingameResponse, bool nativeResponse);
    static void LoadingTime(LoadingTimeStep step, float startTime, float endTime);

    // Everything else
    static void UiAction(const Text& action, const Text& actionSub1, const Text& actionSub2, const Text& uiElement,
                         const Text& originElement);
    static void UiAction(const Text& action, const Text& actionSub1, const Text& uiElement, const Text& originElement);
    static void AppRate(AppRatingResponse response, int shownTimes);
    static void LogAudioSession(const std::map<std::string, std::string>& eventParams);
    static void LevelUp();
    static void SecretsIntroShown();
    static void SecretTileRevealed(int secretNumber, const std::string& secretName, int tileCount,
                                   std::int64_t requiredTokens);
    static void SecretRevealed(int secretNumber, const std::string& secretName);

    // Four files for developers, written only in builds with cheats: their paths, and what they hold if they exist.
    static std::string AnalyticsLogFile();
    static std::string AnalyticsFunnelLogFile();
    static std::string AnalyticsLevelSummaryValidationFile();
    static std::string LevelInputsLogFile();
    static std::optional<std::string> GetLogBytes();
    static std::optional<std::string> GetFunnelLogBytes();
    static std::optional<std::string> GetLevelSummaryValidationBytes();
    static std::optional<std::string> GetLevelInputLogBytes();
    static void LogLevelInputs(const std::string& inputs);
    static void ClearLogs();

private:
    static void Log(const std::string& eventName, const Args& args);
    static void Log(const std::string& eventName);
    // Logs the event with the player's state and what `add` puts beside it.
    static void Report(const std::string& eventName, Base::FunctionRef<void(Args& args)> add);
    static void LogSingular(const std::string& eventName);
    static void LogSingularWith48H(const std::string& eventName);
    void ProgressIncreased();
    void FacebookLogin();

    static bool PutOffUntilMetaGame(std::function<void()> callback); // false if it exists already
    Task CoWaitForMetaGame(std::function<void()> callback);

    static void WriteToLog(const std::string& text);
    static void LogFunnelStep(const std::string& step);
    static void LogLevelSummaryValidation(const LevelSummaryValidationStep& step);

    Ref<Highfold::Events::IEventController> EventController;

    BOOST_DESCRIBE_CLASS(Analytics, (Kesmar::Behaviour), (), (), ())
};
BOOST_DESCRIBE_ENUM(Analytics::LoginEntryPoint, Splash, Settings)
BOOST_DESCRIBE_ENUM(Analytics::ShopOpenSource, ShopButton, OutOfMoves, OutOfEnergy, CraftingItem, CraftingSlot,
                    CraftingSkip, Encounter, Inventory, Collection, Location, ItemInfo)
BOOST_DESCRIBE_ENUM(Analytics::EventFTUE, None, lady_welcome, first_hotspot_press, tap_hud_star_tutorial,
                    tap_play_button, tap_play_level_start, second_hotspot_press, tap_hud_stars_tutorial_no_lady,
                    watched_cutscene, progress_lady_tutorial, tap_play_next, start_level_play_next, return_main_screen,
                    collect_end_rewards)
BOOST_DESCRIBE_ENUM(Analytics::LevelSummaryValidationStep::Type, Start, End)
BOOST_DESCRIBE_STRUCT(Analytics::LevelSummaryValidationStep, (), (type, isCompleted, level, levelMax, attempt))

} // namespace Dunmere
