#pragma once

#include "client/common.h"
#include "client/level/game_scene.h"
#include "client/services/analytics/analytics.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/flows/level_flow_handler.h"
#include "core/meta/i_meta_game.h"

#include <memory>
#include <string>

namespace Kesmar::UI {
class Popup;
}

namespace Dunmere {

class IEventFlow;
class IGameFlow;
class LevelStartPopup;
struct WorldSceneData;

// What stands behind one way into a level: which level it is, what it costs and gives, and what the world shows before
// and after. The world makes the flows; the one that is played travels to the level and back.
//
// Tasks that a flow returns may be none: then there is nothing to wait for.
class ILevelFlow : public IMetaGameLevelFlowHandler {
public:
    using Boosters = GenericList<PreGameBooster>;
    using Rewards = std::optional<MetaGameRewards>;

    virtual std::string ToString() const = 0; // the name of its class
    virtual bool Equals(const ILevelFlow& other) const = 0;

    virtual bool ShouldLogLevelCompletedFTUEStep() const = 0;
    virtual std::string PlayerCharacterId() const = 0;

    // In the world
    virtual bool IsInitialized() const = 0; // since the world has opened
    virtual bool IsActive() const = 0;
    virtual bool ShouldStart() const = 0;
    virtual int Priority() const = 0;
    virtual int BlockingPriority() const = 0; // flows up to this priority wait while it is active
    virtual std::shared_ptr<IEventFlow> EventFlow() const = 0;
    virtual bool CanShowHUD() const = 0;
    virtual bool ShouldHideOnDispose() const = 0;
    virtual bool ShouldCompleteLevelSession() const = 0;
    virtual ::GameState GameState() const = 0;
    virtual Ref<Kesmar::UI::Popup> EntryPointClicked(IGameFlow& gameFlow) = 0;
    virtual Running InitWorldScene(IGameFlow& gameFlow, const WorldSceneData& data, bool isPrimaryFlow) = 0;
    virtual Running TryStartFlow(IGameFlow& gameFlow) = 0;
    virtual Running ResumeFlow(IGameFlow& gameFlow) = 0;
    virtual Running HideFlow(IGameFlow& gameFlow) = 0;
    virtual Running TryCompleteFlow(IGameFlow& gameFlow) = 0;
    virtual void WorldSceneEntryFlowFinished(IGameFlow& gameFlow) = 0;

    // Around the level
    virtual void InitLevelStartPopup(Ref<LevelStartPopup> popup) = 0;
    virtual Running LevelStartPopupAppear(Ref<LevelStartPopup> popup, bool fadeBackground, bool& hasFTUE) = 0;
    virtual Running LevelStartPopupDisappear(Ref<LevelStartPopup> popup) = 0;
    virtual bool InterruptLeavingLevel(Ref<Kesmar::UI::Popup> popup) = 0; // true: leaves when it wants to
    virtual void LeaveLevelCanceled() = 0;
    virtual void ReloadCurrentLevel(Boosters boosters, std::shared_ptr<GameScene::Data> gameData) = 0;
    // The loading screen and the level show the pictures, if there are any.
    virtual void StartNextLevel(Boosters boosters, Analytics::LevelEntryScreen entryScreen,
                                Ref<Engine::Texture> cachedBackgroundTexture, Ref<Engine::Texture> loadingScreenTexture,
                                Ref<Engine::Material> loadingScreenMaterial, bool cheatAllBoosters) = 0;
    virtual void InitIngameLevelNumberBadge(Ref<LevelNumberBadge> badge) = 0;
    virtual Boosters GetAdditionalPreGameBoosters() = 0;
    virtual void SetLevelCompletedFlow(const ILevelFlow& flow) = 0; // shows what that one has won
    virtual Rewards DefaultLevelCompletionRewards() const = 0;
    virtual Rewards LevelCompletionRewards() const = 0; // those of the level that was won, else the default ones
    virtual std::int64_t GetCurrentMetaCollectibleAmount(const std::string& type) const = 0;
    virtual int SagaLevelNumber() const = 0;
    virtual std::string IngameUILevelNumber() const = 0;
    virtual bool ShowLevelStartObjectivesBanner() const = 0;
    virtual bool ShowTutorialFinger() const = 0;
    virtual ::LevelDifficultyLabel LevelDifficultyLabel() = 0;

    // As the analytics names it
    virtual std::string AnalyticsGameMode() const = 0;
    virtual std::string AnalyticsLevelPack() const = 0;
    virtual int AnalyticsLevelNumber() const = 0;
    virtual std::string AnalyticsLevelLabel() const = 0;
};

namespace LevelFlows {

// Which flow goes first in the world: the highest.
struct Priorities {
    static constexpr int Fallback = 1;
    static constexpr int ChoiceQuest = 2;
    static constexpr int ChoiceGroup = 3;
    static constexpr int Default = 4;
    static constexpr int QuestGroup = 5;
    static constexpr int EndGameEvent = 6;
    static constexpr int EventResults = 7;
};

} // namespace LevelFlows
} // namespace Dunmere
