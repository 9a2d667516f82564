/*
 * Declares the settings of the client around the board as plain data with defaults, and describes
 * each structure to Boost.Describe so that generic code can reach the fields by name.
 * ClientConfiguration is the root: optional sections such as shop or ads may be absent, while
 * lists, simple values and the core settings exist from the start. Tutorials hang on triggers,
 * whose placement decides which of their fields count; CleanUp resets some that do not. A field
 * has to be both declared and listed in its description.
 */
#pragma once

#include "base/describe.h"
#include "base/ordered_map.h"
#include "core/board/config/core_configuration.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/range.h"
#include "core/meta/config/progression_rewards.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace Core::GameShared {

// When the player is asked for the permission to be tracked.
struct TrackingAuthorizationParameters {
    // The macro below repeats the enumerators by hand. One that is added here but not there
    // compiles, yet has no name for code that works by description.
    enum class PermissionRequestPlacement : int32_t { None = 0, AfterLogin = 1, AfterLevelComplete = 2 };
    BOOST_DESCRIBE_NESTED_ENUM(PermissionRequestPlacement, None, AfterLogin, AfterLevelComplete)

    int32_t maximumRequestTimes = 0;
    PermissionRequestPlacement requestPlacement = PermissionRequestPlacement::None;
    int32_t afterLevel = 0;
    bool showCloseButton = false;
    bool skipCustomPopup = false;
};
// The empty parentheses stand for the base classes, of which there are none. The second list must
// name each field that generic code should see.
BOOST_DESCRIBE_STRUCT(TrackingAuthorizationParameters, (),
                      (maximumRequestTimes, requestPlacement, afterLevel, showCloseButton, skipCustomPopup))

// The steps of a new player's first minutes, as they are counted.
enum class FTUEStep : int32_t {
    // Lies outside the steps, which count from 0, so that having no step cannot be confused with
    // SplashPressPlay.
    None = -1,
    SplashPressPlay = 0,
    StartLevelClicked = 1,
    LevelLoaded = 2,
    LevelCompleted = 3,
    LevelCompleteClicked = 4,
};
BOOST_DESCRIBE_ENUM(FTUEStep, None, SplashPressPlay, StartLevelClicked, LevelLoaded, LevelCompleted,
                    LevelCompleteClicked)

// What a tutorial can make the player do.
enum class UIAction : int32_t {
    // The default of a tutorial item, which then forces no action.
    None = 0,
    EnterLevel = 1,
    ClosePopup = 2,
    ActivateHammer = 3,
    Pause = 4,
    ActivateSledgehammer = 5,
    ActivateGlove = 6,
    ActivateRocketBomb = 7,
    ActivateDisco = 8,
    ActivateDoublePlane = 9,
};
// Has to stand at namespace scope like the enum itself; enums inside a structure use the nested
// form of the macro.
BOOST_DESCRIBE_ENUM(UIAction, None, EnterLevel, ClosePopup, ActivateHammer, Pause, ActivateSledgehammer, ActivateGlove,
                    ActivateRocketBomb, ActivateDisco, ActivateDoublePlane)

// Settings of the client around the board.
struct ClientConfiguration {
    // A configuration built without a variant gets Improved, although Grimholt has the value 0.
    // The default comes from the initialiser, not from zeroed memory.
    struct MetaGameConfig {
        enum class Variant : int32_t { Grimholt = 0, MarketingTest = 1, Improved = 2 };
        BOOST_DESCRIBE_NESTED_ENUM(Variant, Grimholt, MarketingTest, Improved)

        Variant variant = Variant::Improved;
    };

    // Differs from the soft items by the tag, which is None unless set.
    struct HardIAPShopItemConfig {
        enum class Tag : int32_t { None = 0, MostPopular = 1, BestValue = 2 };
        BOOST_DESCRIBE_NESTED_ENUM(Tag, None, MostPopular, BestValue)

        std::string id;
        int32_t bonus = 0;
        Tag tag = Tag::None;
    };
    struct SoftIAPShopItemConfig {
        std::string id;
        int32_t bonus = 0;
    };
    // Carries an id alone, so bonus and tag cannot be set through the highlighted and visible
    // lists.
    struct VisibleIAPShopItemConfig {
        std::string id;
    };
    // An offer with its trigger, times and looks in one flat record. The field names begin with
    // capitals, unlike those around them, and the description reports them exactly so; renaming
    // one changes the name that generic code sees.
    struct Offer {
        enum class Trigger : int32_t {
            GameStart = 0,
            LevelComplete = 1,
            LevelFailsInSession = 2,
            FailAfterLevel = 3,
            OutOfLives = 4,
            CoinBalanceUnder = 5,
        };
        BOOST_DESCRIBE_NESTED_ENUM(Trigger, GameStart, LevelComplete, LevelFailsInSession, FailAfterLevel, OutOfLives,
                                   CoinBalanceUnder)
        enum class Comparator : int32_t {
            Equal = 0,
            LessThan = 1,
            LessThanOrEqual = 2,
            GreaterThan = 3,
            GreaterThanOrEqual = 4,
        };
        BOOST_DESCRIBE_NESTED_ENUM(Comparator, Equal, LessThan, LessThanOrEqual, GreaterThan, GreaterThanOrEqual)

        std::string OfferID;
        std::string Title;
        Trigger TriggerType = Trigger::GameStart;
        // The only number that goes with the trigger, so how it is to be read depends on
        // TriggerType.
        int32_t TriggerValue = 0;
        std::string IapID;
        std::string ReferenceIapID;
        int32_t DurationSeconds = 0;
        int32_t CooldownSeconds = 0;
        // A mark that sits among the settings of the offer and starts as false.
        bool Shown = false;
        std::string OfferImage;
        std::string AssetBundle;
    };
    struct IapPromoRibbon {
        std::string name;
        std::string localization;
        std::string color;
    };
    // Each list is empty by default. The whole section is optional in ClientConfiguration, so a
    // missing shop can be told from one without items.
    struct ShopConfig {
        GenericList<HardIAPShopItemConfig> coinItems;
        GenericList<VisibleIAPShopItemConfig> highlightedShopItems;
        GenericList<VisibleIAPShopItemConfig> visibleShopItems;
        GenericList<Offer> offers;
        GenericList<IapPromoRibbon> iapPromoRibbons;
    };

    struct AdsConfig {
        // The order of entry has to survive, which a std::map would lose by sorting its keys. If
        // "b" with 1 to 50 is entered before "a" with 10 to 90, level 20 gets "b"; sorted keys
        // would give "a".
        Base::OrderedMap<Range> levelCompletedAdLevelRanges; // by placement; the first that fits is shown
    };
    struct AppRatingConfig {
        GenericList<int32_t> triggerLevels;
    };
    struct WinStreakConfig {
        bool showBadgeInWorldScene = false;
    };

    // A new kind of title card must also be added to IsTitleCard, which names the two existing
    // ones.
    enum class FTUEBlueprint : int32_t {
        None = 0,
        Character = 1,
        Tutorial = 2,
        Choice = 3,
        CharacterRight = 4,
        TitleCard = 5,
        SecretsTitleCard = 6,
    };
    BOOST_DESCRIBE_NESTED_ENUM(FTUEBlueprint, None, Character, Tutorial, Choice, CharacterRight, TitleCard,
                               SecretsTitleCard)
    enum class CloseTrigger : int32_t {
        // The value 0 and the default of an item, which therefore closes on a tap unless told
        // otherwise.
        Tap = 0,
        Gameplay = 1,
        SceneChange = 2,
        PopupOpened = 3,
        PopupClosed = 4,
        Action = 5,
        SceneStarted = 6,
    };
    BOOST_DESCRIBE_NESTED_ENUM(CloseTrigger, Tap, Gameplay, SceneChange, PopupOpened, PopupClosed, Action, SceneStarted)
    enum class IndicationTarget : int32_t {
        None = 0,
        MovesBar = 1,
        LevelButton = 2,
        // Bears the name of its own enum. That is allowed because a scoped enumerator is reached
        // only as IndicationTarget::IndicationTarget and does not hide the type.
        IndicationTarget = 3,
        Action = 4,
        LevelObjectives = 5,
        IngameLeftBar = 6,
        MetaCollectible = 7,
    };
    BOOST_DESCRIBE_NESTED_ENUM(IndicationTarget, None, MovesBar, LevelButton, IndicationTarget, Action, LevelObjectives,
                               IngameLeftBar, MetaCollectible)
    enum class CharacterExpression : int32_t {
        Neutral = 0,
        Happy = 1,
        Surprised = 2,
        Sad = 3,
        Angry = 4,
        Suspicious = 5,
        Excited = 6,
        Eureka = 7,
        Sheepish = 8,
        Sarcastic = 9,
        BrightSmile = 10,
        Embarrassed = 11,
        Afraid = 12,
        Worried = 13,
        Thoughtful = 14,
    };
    BOOST_DESCRIBE_NESTED_ENUM(CharacterExpression, Neutral, Happy, Surprised, Sad, Angry, Suspicious, Excited, Eureka,
                               Sheepish, Sarcastic, BrightSmile, Embarrassed, Afraid, Worried, Thoughtful)
    enum class CutsceneStyle : int32_t { None = 0, Darkness = 1, Flashback = 2, Silhouette = 3, Night = 4 };
    BOOST_DESCRIBE_NESTED_ENUM(CutsceneStyle, None, Darkness, Flashback, Silhouette, Night)
    enum class FTUEAlignment : int32_t { Middle = 0, Top = 1, Bottom = 2, TopHalf = 3, BottomHalf = 4 };
    BOOST_DESCRIBE_NESTED_ENUM(FTUEAlignment, Middle, Top, Bottom, TopHalf, BottomHalf)
    enum class FTUEInfoGraphic : int32_t { None = 0 };
    // With None as the sole enumerator, an item has no other named graphic to choose yet.
    BOOST_DESCRIBE_NESTED_ENUM(FTUEInfoGraphic, None)
    enum class FTUECharacter : int32_t { None = 0, Man = 1 };
    BOOST_DESCRIBE_NESTED_ENUM(FTUECharacter, None, Man)

    // What a tutorial shows, one item after the other.
    struct Tutorial {
        // Each field has a default, so an item needs to set only what departs from it: no
        // blueprint, closing on a tap, neutral expression, aligned to the bottom.
        struct Item {
            FTUEBlueprint tutorialBlueprint = FTUEBlueprint::None;
            std::string text;
            // May stay empty, and the type sets no limit on the number of entries.
            GenericList<std::string> choices;
            CloseTrigger closeTrigger = CloseTrigger::Tap;
            IndicationTarget indicationTarget = IndicationTarget::None;
            bool pauseGame = false;
            bool resetHighlights = false;
            // Independent of autoAction, which is a separate switch and is not derived from this
            // value.
            UIAction forcedAction = UIAction::None;
            bool autoAction = false;
            std::string character;
            CharacterExpression expression = CharacterExpression::Neutral;
            CutsceneStyle style = CutsceneStyle::None;
            // This and iconCharacter are the two texts that CleanUp empties when they are blank,
            // so a test for empty is enough afterwards. The text and the character are left as
            // they are, white space included.
            std::string location;
            std::string iconCharacter;
            int32_t iconItem = 0;
            // Bottom is 2, not the zero value, which would be Middle.
            FTUEAlignment alignment = FTUEAlignment::Bottom;
            FTUEInfoGraphic infoGraphic = FTUEInfoGraphic::None;

            // Clears the names that hold only white space.
            void CleanUp();
        };

        // Belongs to the type and not to a single tutorial, so it takes no room in an object and
        // is not in the description.
        static constexpr int32_t OPTION_COUNT = 2;

        std::string name;
        bool isOptionalForAnalytics = false;
        bool alwaysShow = false;
        bool isSkippable = false;
        // None means that closing the tutorial triggers no step.
        FTUEStep onCloseStepToTrigger = FTUEStep::None;
        // If this is empty, the CleanUp of the trigger drops the whole tutorial, even when its
        // name or switches are set.
        GenericList<Item> items;
    };

    // Starts a tutorial.
    struct FTUETrigger {
        // Decides which fields survive CleanUp: grid and move belong to Level, metaCollectible to
        // MetaCollectible. LevelStart is a placement of its own and does not keep a move.
        enum class Placement : int32_t {
            None = 0,
            Level = 1,
            QuestPhaseIntro = 2,
            QuestPhaseOutro = 3,
            Manual = 4,
            CaseEndIntro = 5,
            CaseEndOutro = 6,
            LevelStart = 7,
            MetaCollectible = 8,
            SecretsEndIntro = 9,
            SecretsEndOutro = 10,
        };
        BOOST_DESCRIBE_NESTED_ENUM(Placement, None, Level, QuestPhaseIntro, QuestPhaseOutro, Manual, CaseEndIntro,
                                   CaseEndOutro, LevelStart, MetaCollectible, SecretsEndIntro, SecretsEndOutro)
        enum class ManualTriggerCondition : int32_t { None = 0, GameStart = 1 };
        BOOST_DESCRIBE_NESTED_ENUM(ManualTriggerCondition, None, GameStart)
        enum class LevelEvent : int32_t { AfterMove = 0 };
        // As AfterMove is the only value, the placement alone settles for now whether grid and
        // move are kept. An added event would lose both in CleanUp unless the condition there is
        // widened.
        BOOST_DESCRIBE_NESTED_ENUM(LevelEvent, AfterMove)

        std::string id;
        Placement placement = Placement::None;
        // CleanUp leaves quest, chapter, levelPath and manualCondition alone whatever the
        // placement, so a value found here does not prove that it applies.
        int32_t quest = 0;
        int32_t chapter = 0;
        std::string levelPath; // name of the level
        std::string metaCollectible;
        ManualTriggerCondition manualCondition = ManualTriggerCondition::None;
        // Set back to 0 together with move, which makes a cleared value look the same as a real 0.
        // Check the placement before reading either.
        int32_t grid = 0;
        int32_t move = 0;
        LevelEvent levelEvent = LevelEvent::AfterMove;
        int32_t funnelIndex = 0;
        int32_t order = 0;
        // Tutorial has to be complete at this point, so its definition must stay above this
        // structure. After CleanUp a value here means that there is at least one item.
        std::optional<Tutorial> tutorial;

        // Clears what does not apply to the placement.
        void CleanUp();
    };
    struct FTUEStepIndex {
        // Starts at a real step, 0, and not at None, so an entry that sets no step counts as
        // SplashPressPlay.
        FTUEStep step = FTUEStep::SplashPressPlay;
        int32_t index = 0;
        std::string locationId;
        int32_t level = 0;
    };

    // The level of the saga that opens a feature.
    struct FeatureUnlockLevel {
        // Compared exactly, case included. If an id occurs twice, GetFeatureUnlockLevel answers
        // with the first entry.
        std::string id;
        int32_t saga = 0;
    };
    struct DeviceSafeAreaOverride {
        // A pattern and not a plain name, so characters with a meaning in regular expressions need
        // escaping.
        std::string regex; // matches models of devices
        float top = 0;
        float bottom = 0;
    };
    struct FTUE {
        std::string ftueGroup;
        // Starts at -1, which keeps an unset value apart from 0.
        int32_t playButtonLevel = -1;
    };
    struct LocalNotificationConfig {
        // On by default, but only within a section that exists; localNotificationConfig itself has
        // no value until it is set.
        bool notificationsEnabled = true;
        GenericList<int32_t> triggerLevels;
    };

    // Test the optional sections for a value before use. An absent one is not the same as one
    // filled with defaults: without metaGame there is no variant at all, not even Improved.
    std::optional<MetaGameConfig> metaGame;
    std::optional<ShopConfig> shop;
    std::optional<AdsConfig> ads;
    std::optional<AppRatingConfig> appRating;
    std::optional<WinStreakConfig> winStreakConfig;
    std::optional<TrackingAuthorizationParameters> trackingAuthorizationParameters;
    float moveSuggestionDelay = 0;      // seconds
    int32_t loginAgainAfterMinutes = 0; // a longer pause restarts the login
    std::optional<RewardConfig> progressRewards;
    GenericList<FTUETrigger> ftueTriggers;
    // Keyed by text and not by FTUEStep, so the compiler does not check the names.
    std::map<std::string, int32_t> ftueStepIndices;
    int32_t levelsIncludedInFTUESteps = 0;
    float questHintInitialDelay = 0;
    float questHintRepeatDelay = 0;
    GenericList<FeatureUnlockLevel> featureUnlockLevels;
    bool isPlayerGroupB = false;
    bool showFacebookLogin = false;
    // A different field from helpDeskEnabled further down. Each is described under its own name,
    // and setting one leaves the other unchanged.
    bool isHelpDeskEnabled = false;
    // True by default, unlike most switches around it, so leaving it out keeps tagging on.
    bool levelTaggingEnabled = true;
    int32_t giftBoxMinimumLevel = 4;
    int32_t velcorPurchaseTimeout = 10;
    bool secretsEnabled = true;
    bool secretsLeaderboardAlwaysUnlocked = false;
    int32_t secretsLeaderboardUnlockTokensCount = 100;
    int32_t dayCheckHourOffset = 0; // hour at which a new day begins
    // Held by value and not as an optional, so it can be read without a test.
    CoreConfiguration core;
    bool autoWinFtueLevels = false;
    // Has its own switch in autoWinFtueLevels; the two are set independently, and both start out
    // as off or 0.
    int32_t autoWinFtueLevelsCount = 0;
    int32_t downloadSizeMBWithoutPermissionCheck = 30;
    bool helpDeskEnabled = false;
    int32_t endOfContentLevelLimit = 300; // the last ordinary level
    bool facebookSignInEnabled = false;
    bool appleSignInEnabled = false;
    bool googleSignInEnabled = false;
    GenericList<DeviceSafeAreaOverride> safeAreaOverrides;
    // A separate list next to ftueTriggers, so a change to one does not show in the other by
    // itself.
    GenericList<FTUETrigger> combinedFTUETriggers; // with those of the chapters
    std::optional<FTUE> ftueConfig;
    std::optional<LocalNotificationConfig> localNotificationConfig;

    // 0 for a feature that is open from the start.
    int32_t GetFeatureUnlockLevel(std::string_view featureId) const;
    // Static, because the answer depends on the blueprint alone; a caller needs no configuration
    // at hand.
    static bool IsTitleCard(FTUEBlueprint blueprint) {
        return blueprint == FTUEBlueprint::TitleCard || blueprint == FTUEBlueprint::SecretsTitleCard;
    }
};
// The descriptions stand after the closing brace because they need the finished types. Each nested
// structure has its own, since describing the outer one does not reach into the types of its
// members.
BOOST_DESCRIBE_STRUCT(ClientConfiguration::MetaGameConfig, (), (variant))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::HardIAPShopItemConfig, (), (id, bonus, tag))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::SoftIAPShopItemConfig, (), (id, bonus))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::VisibleIAPShopItemConfig, (), (id))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::Offer, (),
                      (OfferID, Title, TriggerType, TriggerValue, IapID, ReferenceIapID, DurationSeconds,
                       CooldownSeconds, Shown, OfferImage, AssetBundle))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::IapPromoRibbon, (), (name, localization, color))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::ShopConfig, (),
                      (coinItems, highlightedShopItems, visibleShopItems, offers, iapPromoRibbons))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::AdsConfig, (), (levelCompletedAdLevelRanges))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::AppRatingConfig, (), (triggerLevels))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::WinStreakConfig, (), (showBadgeInWorldScene))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::Tutorial::Item, (),
                      (tutorialBlueprint, text, choices, closeTrigger, indicationTarget, pauseGame, resetHighlights,
                       forcedAction, autoAction, character, expression, style, location, iconCharacter, iconItem,
                       alignment, infoGraphic))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::Tutorial, (),
                      (name, isOptionalForAnalytics, alwaysShow, isSkippable, onCloseStepToTrigger, items))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::FTUETrigger, (),
                      (id, placement, quest, chapter, levelPath, metaCollectible, manualCondition, grid, move,
                       levelEvent, funnelIndex, order, tutorial))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::FTUEStepIndex, (), (step, index, locationId, level))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::FeatureUnlockLevel, (), (id, saga))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::DeviceSafeAreaOverride, (), (regex, top, bottom))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::FTUE, (), (ftueGroup, playButtonLevel))
BOOST_DESCRIBE_STRUCT(ClientConfiguration::LocalNotificationConfig, (), (notificationsEnabled, triggerLevels))
BOOST_DESCRIBE_STRUCT(ClientConfiguration, (),
                      (metaGame, shop, ads, appRating, winStreakConfig, trackingAuthorizationParameters,
                       moveSuggestionDelay, loginAgainAfterMinutes, progressRewards, ftueTriggers, ftueStepIndices,
                       levelsIncludedInFTUESteps, questHintInitialDelay, questHintRepeatDelay, featureUnlockLevels,
                       isPlayerGroupB, showFacebookLogin, isHelpDeskEnabled, levelTaggingEnabled, giftBoxMinimumLevel,
                       velcorPurchaseTimeout, secretsEnabled, secretsLeaderboardAlwaysUnlocked,
                       secretsLeaderboardUnlockTokensCount, dayCheckHourOffset, core, autoWinFtueLevels,
                       autoWinFtueLevelsCount, downloadSizeMBWithoutPermissionCheck, helpDeskEnabled,
                       endOfContentLevelLimit, facebookSignInEnabled, appleSignInEnabled, googleSignInEnabled,
                       safeAreaOverrides, combinedFTUETriggers, ftueConfig, localNotificationConfig))

} // namespace Core::GameShared

// Spares every file that includes this header its own instantiation of the large record. The one
// definition is in the source file; without it the program would not link. It stands outside the
// namespace because recordOf belongs to Base.
extern template const Base::Record& Base::recordOf<Core::GameShared::ClientConfiguration>();
