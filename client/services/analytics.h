/*
 * Collects what the game reports about currency, the shop and the tutorials, and defines the enums
 * and records for it. The methods are static: some append to the one `Reports` object behind
 * `s_reported`, others have empty bodies and drop their arguments. `Reported` gives access to that
 * same object. Each kind of report has a list of its own, so the order of calls is kept within a
 * kind but not between kinds.
 */
#pragma once

#include "client/common.h"
#include "core/meta/rewards/purchases.h"
#include "core/meta/rewards/rewards.h"
#include "engine/loop/per_run.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Core::GameShared {
// The stated underlying type makes this declaration enough to pass the enum by value. It must
// agree with the type at the definition, or the two conflict.
enum class FTUEStep : std::int32_t;
} // namespace Core::GameShared

namespace Highfold::Events {
class IEventController;
}

namespace Dunmere {

// This type and the next are named here only in references, so a declaration is enough and their
// headers need not be included.
class ILevelFlow;
struct LevelEntryData;

// What the game reports about its play.
// TODO(first version): the records are filled already, but nothing is sent yet.
class Analytics {
public:
    using FTUEStep = Core::GameShared::FTUEStep;
    using InventoryGroup = Core::GameShared::InventoryGroup;

    // From where a level was entered, and how it was left
    enum class LevelEntryScreen : int {
        // Equal names do not promise equal numbers: `LevelFailedRetry` is 3 here and in
        // `LevelExitScreen`, but `LevelExitRetry` is 4 here and 5 there. Translate between the two
        // by name, not by a cast.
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
        // The numbers are separate from those of `CurrencyUseTarget`: `Purchase` is 1 here and 5
        // there, `Activation` 3 here and 4 there.
        None = 0,
        Purchase = 1,
        LevelEntry = 2,
        Activation = 3,
        Claim = 4,
    };
    // How something was gained
    enum class CurrencyGainAction : int {
        // There is no None in this enum or the next. A value left at zero therefore reads as an
        // initial balance.
        InitialBalance = 0,
        IAP = 1,
        Reward = 2,
        SinglePlayerReward = 3,
    };
    // Where it came from
    enum class CurrencyGainSource : int {
        // `ItemBundleSourceToCurrencyGainSource` can yield eight of these values; for the others
        // the caller has to name the source itself.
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
        // These names are repeated in the description at the end of the header, so a new value has
        // to be added there too.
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
        // A fresh record has zero for each number and None for both screens, so a field that was
        // not filled in cannot be told from a true zero.
        float levelStartTime = 0, levelEndTime = 0;
        LevelEntryScreen entryScreen = LevelEntryScreen::None;
        LevelExitScreen exitScreen = LevelExitScreen::None;
        float avgFps = 0, medianFps = 0, maxFps = 0, minFps = 0;
    };
    struct LevelStartInfo {
        // Two pairs of times, for the loading and for the network call. Each length is end minus
        // start, and a pair left at its defaults gives 0.
        float levelLoadStartTime = 0, levelLoadEndTime = 0;
        float networkCallStartTime = 0, networkCallEndTime = 0;
    };

    // The empty bodies let callers report already. The arguments are still worked out before they
    // are dropped, so a call costs what its arguments cost.
    static void Initialize() {}
    static void SetEventController(Ref<Highfold::Events::IEventController>) {}
    static void Error(ErrorType) {}
    static void LoadingTime(LoadingTimeStep, float /*startTime*/, float /*endTime*/) {}
    static void LevelStarted(const Gamelogic&, const LevelEntryData&, const ClientLevelInfo&) {}
    static void LevelEnded(const Gamelogic&, const LevelEntryData&, const ClientLevelInfo&) {}
    static void LogLevelFTUEStep(FTUEStep, const ILevelFlow&) {}
    static void LogFTUEStep(FTUEStep, bool /*logAlways*/) {}
    static void TutorialStarted(const std::string& /*tutorialId*/, int /*tutorialVersion*/, int /*funnelIndex*/,
                                bool /*isOptional*/) {}
    static void TutorialExtraClicks(const std::string& /*tutorialId*/, int /*tutorialVersion*/, int /*funnelIndex*/,
                                    bool /*isOptional*/, int percentage) {
        // Of the five arguments only the percentage is kept, so the list does not tell which
        // tutorial an entry belongs to.
        Reported().extraClickPercentages.push_back(percentage);
    }
    static void FTUE(EventFTUE eventFtue) { s_reported->ftue.push_back(eventFtue); }
    static void LogLevelInputs(const std::string& /*inputs*/) {} // for developers
    static void UiAction(const std::string& /*action*/, const std::string& /*actionSub1*/,
                         const std::string& /*uiElement*/, const std::string& /*originElement*/) {}

    static void CurrencyUsed(const std::string& type, std::int64_t free, std::int64_t paid, CurrencyUseAction action,
                             CurrencyUseTarget target, std::int64_t amountGained, const std::string& detail);
    static void CurrencyGained(const std::string& type, std::int64_t free, std::int64_t paid, CurrencyGainAction action,
                               CurrencyGainSource source, const std::string& detail);
    static void ShopOpened(ShopOpenSource source, const std::string& detail);
    static CurrencyGainSource ItemBundleSourceToCurrencyGainSource(ItemBundle::SourceType sourceType); // or throws
    static CurrencyUseTarget GetCurrencyUseTargetFromInventoryGroup(InventoryGroup group);

    // The calls about the economy, kept for tests in the place of being sent.
    struct Use {
        std::string type;
        // These numbers have no default, so make a record with all its fields in braces, as
        // `CurrencyUsed` does. A plain `Use use;` would leave them unset.
        std::int64_t free, paid;
        CurrencyUseAction action;
        CurrencyUseTarget target;
        std::int64_t amountGained;
        std::string detail;
        // Compares each field, `detail` included, so an expected record must match to the letter.
        bool operator==(const Use&) const = default;
    };
    struct Gain {
        std::string type;
        std::int64_t free, paid;
        CurrencyGainAction action;
        CurrencyGainSource source;
        std::string detail;
        bool operator==(const Gain&) const = default;
    };
    struct ShopOpening {
        ShopOpenSource source;
        std::string detail;
        bool operator==(const ShopOpening&) const = default;
    };
    struct Reports {
        std::vector<Use> uses;
        std::vector<Gain> gains;
        std::vector<ShopOpening> shopOpenings;
        std::vector<int> extraClickPercentages;
        std::vector<EventFTUE> ftue;
    };
    // The reference is not const: a caller may also empty the lists, and the next caller sees the
    // change.
    static Reports& Reported() { return *s_reported; }

private:
    // `inline` lets the header define this one object for all the source files that include it.
    static inline Engine::PerRun<Reports> s_reported;
};
// Boost.Describe knows only the names listed here. An enumerator that is added above but not in
// these lists has no descriptor, so a lookup of its name through the library does not find it.
BOOST_DESCRIBE_ENUM(Analytics::LoginEntryPoint, Splash, Settings)
BOOST_DESCRIBE_ENUM(Analytics::ShopOpenSource, ShopButton, OutOfMoves, OutOfEnergy, CraftingItem, CraftingSlot,
                    CraftingSkip, Encounter, Inventory, Collection, Location, ItemInfo)

} // namespace Dunmere
