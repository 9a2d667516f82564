#pragma once

#include "base/callback.h"
#include "client/common.h"
#include "client/services/events/event_analytics.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/state/synced_save_data.h"
#include "core/wire/live_event.h"
#include "engine/drawing/assets/sprite.h"
#include "engine/loop/routine.h"
#include "engine/objects/event.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Engine {
class Button;
} // namespace Engine

// Live events run for some days. Each level that is won earns points, shown as tokens, and enough of them reach the
// next tier with its reward. Times are milliseconds since 1970, and are compared with the device's clock.
namespace Highfold::Events {

class IEventController;

using Rewards = GenericList<ConsumableBalance>;
using EventReward = Core::Wire::LiveEvent::Tier;

struct EVENT_TYPE {
    static constexpr const char* SINGLE_PLAYER = "SINGLE_PLAYER";
    static constexpr const char* LEADERBOARD = "LEADERBOARD"; // has no popup
};

// The scores between which a tier lies. Past the last tier both are 0.
struct TierRange {
    int previous = 0, next = 0;

    int Span() const { return next - previous; }
    bool operator==(const TierRange&) const = default;
};

// How a level was won.
struct ScoreUpdateData {
    int LevelTag = 0;     // 1: hard, 2: extreme
    int LevelAttempt = 0; // 1 for the first
};

class IScoreUpdate {
public:
    virtual ~IScoreUpdate() = default;
    virtual int UpdateScore(const ScoreUpdateData& data) const = 0; // the points that it earns; changes nothing
};

class IEvent {
public:
    virtual ~IEvent() = default;
    virtual std::string EventId() const = 0;
    virtual std::string EventType() const = 0;
    virtual std::string Theme() const = 0; // chooses the skin, and is the consumable type of its tokens
    virtual std::int64_t Start() const = 0;
    virtual std::int64_t End() const = 0;
    virtual std::int64_t LastUpdated() const = 0; // the version of its definition
    virtual int RequiredLevel() const = 0;
    virtual bool IsRunning() const = 0;
    virtual bool IsOver() const = 0;

    bool IsEligibleForEvent(int level) const { return level >= RequiredLevel(); }
    bool IsActiveAt(int level) const { return IsRunning() && IsEligibleForEvent(level); }
};

class ISinglePlayerEvent : public IEvent, public IScoreUpdate {
public:
    virtual int Score() const = 0;
    virtual void SetScore(int points) = 0;
    virtual int LastScoreAddition() const = 0; // what the last level has earned, until a badge has shown it
    virtual void SetLastScoreAddition(int points) = 0;

    virtual int LevelEarnings() const = 0; // points for each level
    virtual int FirstAttemptBonus() const = 0;
    virtual bool LevelTag() const = 0; // whether difficult levels earn more
    virtual int HardLevel() const = 0; // so many more
    virtual int ExtremeLevel() const = 0;

    virtual const std::vector<EventReward>& AllRewards() const = 0;
    virtual const std::vector<EventReward>& CompletionRewards() const = 0;
    virtual void SetClaimed(int index) = 0; // now
    virtual bool IsCompleted() const = 0;   // every tier is claimed
    virtual bool IsLastReward() const = 0;  // the last tier is the one to claim next

    // The tier that a score is on its way to. A score that equals a price has reached that tier.
    virtual TierRange TierProgressForScore(int points) const = 0;
    virtual Rewards NextRewardsForScore(int points) const = 0; // empty past the last tier
    TierRange TierProgress() const { return TierProgressForScore(Score()); }
    Rewards GetReward() const { return NextRewardsForScore(Score()); }

    // The first tier that a score has reached and that is not claimed; -1 when there is none.
    virtual int HasRewardIndexForScore(int points) const = 0;
    virtual Rewards NextAvailableReward() const = 0;
    int HasRewardIndex() const { return HasRewardIndexForScore(Score()); }
    bool HasRewardForScore(int points) const { return HasRewardIndexForScore(points) >= 0; }
    bool HasReward() const { return HasRewardForScore(Score()); }
};

using SinglePlayerEventPtr = std::shared_ptr<ISinglePlayerEvent>;
using EventList = std::vector<SinglePlayerEventPtr>;

// The look of a theme. Its texts are translated.
class IEventSkin {
public:
    virtual ~IEventSkin() = default;
    virtual std::string EventTheme() const = 0;

    virtual Ref<Engine::Sprite> Token() const = 0;
    virtual std::string TokenId() const = 0; // its name in the sheet "tmp_event"
    virtual Ref<Engine::Sprite> Background() const = 0;
    virtual Ref<Engine::Sprite> Banner() const = 0;
    virtual Ref<Engine::Sprite> PopupBackground() const = 0;
    virtual Ref<Engine::Sprite> GrandPrizeBanner() const = 0;
    virtual Ref<Engine::Sprite> Mascot() const = 0;
    virtual Ref<Engine::SceneObject> MascotObject() const = 0; // a template in place of the picture; may be none
    virtual Ref<Engine::Sprite> Badge() const = 0;             // these three make the badge in the world
    virtual Ref<Engine::Sprite> BadgeBackground() const = 0;
    virtual Ref<Engine::Sprite> TimerImg() const = 0;
    virtual Ref<Engine::Sprite> HangingBackground() const = 0; // of the badge on a level's popup

    virtual std::string Title() const = 0;
    virtual std::string TokenName() const = 0;
    virtual std::string InfoText() const = 0;
    virtual std::string GuidanceText() const = 0; // "{0}" stands for the points that a tier spans
    virtual std::string BasicRewardText() const = 0;
    virtual std::string FinalRewardText() const = 0;

    virtual std::string Validate() const = 0; // names what is missing
    std::string TextKey(const std::string& name) const { return "EVENTS/" + EventTheme() + "/" + name; }
};

struct EventBadgeInfo {
    SinglePlayerEventPtr ev;
    int score = 0; // inside the present tier
    int tier = 0;  // the points that it spans
    Ref<IEventSkin> skin;
    Ref<Engine::Sprite> rewardSprite; // none for a chest; in the world, the plate of the timer
    std::int64_t amount = 0;
    bool timerReward = false; // the amount counts minutes
    std::function<void(const std::string& eventId)> onPress;
};

struct ProgressBarInfo {
    struct Reward {
        Ref<Engine::Sprite> sprite;
        std::int64_t amount = 0;
    };

    int score = 0, tier = 0; // as on a badge
    Ref<IEventSkin> skin;
    std::vector<Reward> rewards;
    bool timerReward = false;
};

// What the events know of the player.
class IEventModel {
public:
    using EventList = Events::EventList;
    using Tiers = GenericList<Core::GameShared::GameEventState::EventReward>;

    virtual ~IEventModel() = default;

    virtual EventList& SinglePlayerEvents() = 0; // the live list; what is saved does not change with it
    virtual void SetSinglePlayerEvents(EventList events) = 0;
    virtual int CurrentPlayerLevel() const = 0;
    virtual int CurrentPlayerEndLevel() const = 0; // the one before
    virtual Ref<Engine::Sprite> GetRewardImage(const std::string& type) const = 0;
    virtual void PlayLevelMeta() = 0;         // the next level, from the world
    virtual int LevelTag() const = 0;         // of the next level. 1: hard, 2: extreme, else 0
    virtual int LevelAttempts() const = 0;    // at it
    virtual int LevelTagEndLevel() const = 0; // of the level that was won last
    virtual bool CurrentLevelHasTutorial() const = 0;
    virtual bool IsBusy() const = 0; // with something that no event may interrupt, such as a popup
    virtual Core::GameShared::IMetaGameSyncedSaveData& GameEventState() = 0;
    // Presents the reward of a tier, until the player has taken it.
    virtual Engine::Routine ProcessReward(std::string title, std::string subText, bool isLastReward, Rewards items) = 0;
    virtual Ref<Engine::Component> Behaviour() = 0; // hosts routines for the whole run
    virtual void SendRewardAnalytics(const Rewards& items) = 0;

    // Each applies an operation, which the queue takes to the game server.
    virtual void SendEventJoin(const std::string& eventId, const std::string& eventType, const Tiers& tiers,
                               std::int64_t lastUpdated) = 0;
    virtual void SendEventUpdate(const std::string& eventId, int points) = 0;
    virtual void SendEventEnd(const std::string& eventId) = 0;
    virtual void SendEventClaim(const std::string& eventId, int rewardIndex) = 0; // which gives its items
};

class IEventBadge {
public:
    using OnReward = std::function<Engine::Routine()>;
    using InfoSource = std::function<std::optional<EventBadgeInfo>(const SinglePlayerEventPtr&)>;

    virtual ~IEventBadge() = default;

    virtual void InitBadge(const EventBadgeInfo& info) = 0;                // with progress and reward
    virtual void InitBadgeMeta(const EventBadgeInfo& info) = 0;            // without
    virtual void ShowBadge(const std::optional<EventBadgeInfo>& info) = 0; // none hides it
    virtual bool ShowBadge(const SinglePlayerEventPtr& event, int currentLevelNumber,
                           const IEventController& controller) = 0;
    virtual void UpdateTimer(const std::string& text) = 0;
    virtual void DisableBadgeAnimation() = 0;
    virtual void RemoveBadge() = 0; // its event has stopped running

    virtual SinglePlayerEventPtr Event() const = 0; // none before it has an info
    std::string EventId() const { return Event() ? Event()->EventId() : ""; }
    std::string EventTheme() const { return Event() ? Event()->Theme() : ""; }
    std::int64_t EventEndTimestamp() const { return Event() ? Event()->End() : 0; }
    virtual Ref<Engine::Button> ClickHandler() const = 0;
    virtual Ref<Engine::Transform> Transform() const = 0; // where tokens land

    // Counts up what the last level has earned, and waits for `onReward` at each tier that is reached.
    virtual Engine::Routine StartProgressionSequence(OnReward onReward, InfoSource getBadgeInfo,
                                                     std::function<void()> onComplete) = 0;
    virtual Engine::Routine AnimateReward() = 0;
    virtual Engine::Routine RemoveReward() = 0;
};

// The badges of one scene.
class IEventView {
public:
    virtual ~IEventView() = default;

    virtual void ShowBadgeMeta(const std::vector<EventBadgeInfo>& infos) = 0;
    virtual Ref<IEventBadge> CreateBadge() = 0;
    virtual void SetBadgePopup(Ref<IEventBadge> badge) = 0;
    virtual void RemoveBadgePopup(Ref<IEventBadge> badge) = 0;

    Engine::Event<> RaiseDestroy;
    Engine::Event<std::string> RaiseEventCleaning; // the id of an event whose badge has gone
};

class IEventPopup {
public:
    virtual ~IEventPopup() = default;
    virtual void Init(std::shared_ptr<IEvent> event, Ref<IEventController> controller) = 0;
    virtual void ClosePopup() = 0; // tells the controller
    virtual void ShowNewTooltip() = 0;
};

class IEventController {
public:
    using LevelReady = Base::Callback<void()>;

    virtual ~IEventController() = default;

    virtual IEventModel& Model() const = 0; // throws before the player has started
    virtual Ref<IEventView> View() const = 0;
    virtual void RegisterEventLevelReady(LevelReady callback) = 0; // a level has started, and its events are known
    virtual void UnregisterEventLevelReady(const LevelReady& callback) = 0;

    // Those that run and that the player may take part in, the earliest first.
    virtual EventList CurrentActiveEvents() const = 0;
    virtual EventList ActiveEventsLevelStart() const = 0; // as the last level began
    virtual SinglePlayerEventPtr CurrentSinglePlayerEvent() const = 0;

    virtual std::vector<Ref<IEventSkin>> Skins() const = 0;
    virtual Ref<IEventSkin> DefaultSkin() const = 0; // for a theme that has none
    virtual Ref<IEventSkin> GetSkinForEvent(const std::string& theme) const = 0;
    virtual Ref<IEventSkin> GetSkinForEvent(const IEvent& event) const = 0;

    // A badge shows the state before the last level, and counts up from there. None past the last tier.
    virtual std::optional<EventBadgeInfo> GetBadgeInfoForEvent(const SinglePlayerEventPtr& event) const = 0;
    virtual std::optional<EventBadgeInfo> GetStartPopupBadgeInfo(int playerLevel) const = 0;
    virtual std::optional<EventBadgeInfo> GetCompletedPopupBadgeInfo() const = 0;
    // Past the last tier it is that tier, full, with the oldest reward that is not claimed.
    virtual ProgressBarInfo GetProgressBarInfo(const ISinglePlayerEvent& event) const = 0;

    // The badges that tokens can fly to.
    virtual void AddBadge(Ref<IEventBadge> badge) = 0;
    virtual void RemoveBadge(Ref<IEventBadge> badge) = 0;
    virtual Ref<IEventBadge> TryGetBadgeForEvent(const std::string& theme) const = 0;
    virtual void SetBadgePopup(Ref<IEventBadge> badge) = 0; // also lets the view count its time down
    virtual void RemoveBadgePopup(Ref<IEventBadge> badge) = 0;

    virtual void BadgePress(const std::string& eventId) = 0; // opens the event's popup
    virtual Ref<IEventPopup> CreatePopup(const Engine::Class& type) = 0;
    virtual Ref<IEventPopup> CurrentPopup() const = 0;
    virtual void SetCurrentPopup(Ref<IEventPopup> popup) = 0;

    virtual void TryClaimReward(const SinglePlayerEventPtr& event) = 0;               // the caller has presented it
    virtual int GetLevelCompleteScore(const IScoreUpdate& rule) const = 0;            // what winning this level earns
    virtual bool ShowLossAversion(const ISinglePlayerEvent& event) const = 0;         // that is something
    virtual bool ShowLossRewardAversion(const SinglePlayerEventPtr& event) const = 0; // that reaches a tier

    virtual std::vector<EventAnalytics> GetEventAnalytics() const = 0; // of the events of the last level
};

} // namespace Highfold::Events
