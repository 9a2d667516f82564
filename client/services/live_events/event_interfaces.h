#pragma once

#include "client/common.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/state/synced_save_data.h"
#include "engine/drawing/assets/sprite.h"
#include "engine/loop/routine.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// Live events run for some days. Each level that is won earns points, shown as tokens, and enough of them reach the
// next tier with its reward.
//
// TODO(first version): but for the model, interfaces and records have only what the popups around a level use.
namespace Highfold::Events {

using Rewards = GenericList<ConsumableBalance>;

class IEvent {
public:
    virtual ~IEvent() = default;
    virtual std::string Theme() const = 0; // chooses the skin, and is the consumable type of its tokens
};

class ISinglePlayerEvent : public IEvent {
public:
    virtual int LevelEarnings() const = 0; // points for each level
    virtual bool LevelTag() const = 0;     // whether difficult levels earn more
    virtual int HardLevel() const = 0;     // so many more
    virtual int ExtremeLevel() const = 0;

    virtual int LastScoreAddition() const = 0; // what the last level has earned, until a badge has shown it
    virtual void SetLastScoreAddition(int points) = 0;

    virtual bool HasReward() const = 0; // a tier is reached and not yet claimed
    virtual Rewards NextAvailableReward() const = 0;
    virtual bool IsLastReward() const = 0;
};

using SinglePlayerEventPtr = std::shared_ptr<ISinglePlayerEvent>;

// The look of a theme. Its texts are translated.
class IEventSkin {
public:
    virtual ~IEventSkin() = default;
    virtual std::string EventTheme() const = 0;
    virtual Ref<Engine::Sprite> Token() const = 0;
    virtual std::string TokenId() const = 0; // its name in the sheet "tmp_event"
    virtual std::string Title() const = 0;
    virtual std::string BasicRewardText() const = 0;
    virtual std::string FinalRewardText() const = 0;
};

struct EventBadgeInfo {
    SinglePlayerEventPtr ev;
    int score = 0; // inside the present tier
    int tier = 0;  // the points that it spans
    Ref<IEventSkin> skin;
};

struct ProgressBarInfo {
    int score = 0, tier = 0; // as on a badge
    Ref<IEventSkin> skin;
};

// What the events know of the player.
class IEventModel {
public:
    using EventList = std::vector<SinglePlayerEventPtr>;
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
    virtual void ShowBadge(const std::optional<EventBadgeInfo>& info) = 0; // none hides it
    virtual void DisableBadgeAnimation() = 0;
    // Counts up what the last level has earned, and waits for `onReward` at a tier that is reached.
    virtual Engine::Routine StartProgressionSequence(int targetScore, OnReward onReward, InfoSource getBadgeInfo) = 0;
    virtual Engine::Routine AnimateReward() = 0;
    virtual Engine::Routine RemoveReward() = 0;
};

class IEventController {
public:
    virtual ~IEventController() = default;

    virtual IEventModel& Model() = 0;
    virtual std::vector<std::shared_ptr<IEvent>> ActiveEventsLevelStart() const = 0; // as the last level began
    virtual SinglePlayerEventPtr CurrentSinglePlayerEvent() const = 0;
    virtual Ref<IEventSkin> GetSkinForEvent(const IEvent& event) const = 0;

    // A badge shows the state before the last level, and counts up from there.
    virtual std::optional<EventBadgeInfo> GetBadgeInfoForEvent(const SinglePlayerEventPtr& event) const = 0;
    virtual std::optional<EventBadgeInfo> GetStartPopupBadgeInfo(int playerLevel) const = 0;
    virtual std::optional<EventBadgeInfo> GetCompletedPopupBadgeInfo() const = 0;
    virtual void SetBadgePopup(Ref<IEventBadge> badge) = 0; // tokens can fly to it from now on
    virtual void RemoveBadge(Ref<IEventBadge> badge) = 0;
    virtual ProgressBarInfo GetProgressBarInfo(const ISinglePlayerEvent& event) const = 0;

    virtual void TryClaimReward(const SinglePlayerEventPtr& event) = 0;
    virtual int GetLevelCompleteScore(const ISinglePlayerEvent& event) const = 0;     // what winning this level earns
    virtual bool ShowLossAversion(const ISinglePlayerEvent& event) const = 0;         // that is something
    virtual bool ShowLossRewardAversion(const SinglePlayerEventPtr& event) const = 0; // that reaches a tier
};

} // namespace Highfold::Events
