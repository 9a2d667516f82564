#pragma once

#include "client/common.h"
#include "client/data/player.h"
#include "client/level/flows/level_flow.h"
#include "core/board/config/session_configuration.h"

namespace Dunmere {

// The economy of a level: the first move costs the entry fee and the boosters that were taken along, and a win gives
// the fee back. Which level it is, and what it changes in the meta game, says an inner handler.
class BaseLevelFlow : public ILevelFlow, public std::enable_shared_from_this<BaseLevelFlow> {
public:
    using Handler = IMetaGameLevelFlowHandler;
    using Session = MetaGameLevelManager::Session;

    BaseLevelFlow(Ref<Player> player, std::shared_ptr<Handler> metaFlowHandler, std::shared_ptr<IEventFlow> eventFlow);

    bool ShouldLogLevelCompletedFTUEStep() const override { return true; }
    std::string PlayerCharacterId() const override { return "CHR_Player"; }

    bool IsInitialized() const override { return m_isInitialized; }
    int Priority() const override { return LevelFlows::Priorities::Default; }
    int BlockingPriority() const override { return LevelFlows::Priorities::ChoiceGroup; }
    std::shared_ptr<IEventFlow> EventFlow() const override { return m_eventFlow; }
    bool CanShowHUD() const override { return true; }
    bool ShouldHideOnDispose() const override { return true; }
    bool ShouldCompleteLevelSession() const override { return true; }
    ::GameState GameState() const override { return ::GameState::Normal; }
    Ref<Kesmar::UI::Popup> EntryPointClicked(IGameFlow&) override { return nullptr; }
    Running InitWorldScene(IGameFlow& gameFlow, const WorldSceneData& data, bool isPrimaryFlow) final;
    Running TryStartFlow(IGameFlow& gameFlow) override;
    Running ResumeFlow(IGameFlow& gameFlow) override;
    Running HideFlow(IGameFlow&) override { return nullptr; }
    Running TryCompleteFlow(IGameFlow&) override { return nullptr; }
    void WorldSceneEntryFlowFinished(IGameFlow&) override {}

    void InitLevelStartPopup(Ref<LevelStartPopup> popup) override;
    Running LevelStartPopupAppear(Ref<LevelStartPopup>, bool, bool& hasFTUE) override;
    Running LevelStartPopupDisappear(Ref<LevelStartPopup>) override { return nullptr; }
    bool InterruptLeavingLevel(Ref<Kesmar::UI::Popup> popup) override;
    void LeaveLevelCanceled() override;
    void ReloadCurrentLevel(Boosters boosters, std::shared_ptr<GameScene::Data> gameData) override;
    void StartNextLevel(Boosters boosters, Analytics::LevelEntryScreen entryScreen,
                        Ref<Engine::Texture> cachedBackgroundTexture, Ref<Engine::Texture> loadingScreenTexture,
                        Ref<Engine::Material> loadingScreenMaterial, bool cheatAllBoosters) override;
    void InitIngameLevelNumberBadge(Ref<LevelNumberBadge>) override {}
    Boosters GetAdditionalPreGameBoosters() override;
    void SetLevelCompletedFlow(const ILevelFlow& flow) override;
    Rewards DefaultLevelCompletionRewards() const override { return {}; }
    Rewards LevelCompletionRewards() const override;
    std::int64_t GetCurrentMetaCollectibleAmount(const std::string& type) const override;
    int SagaLevelNumber() const override { return m_player->CurrentLevelNumber(); }
    std::string IngameUILevelNumber() const override; // as the level's badge shows it
    bool ShowLevelStartObjectivesBanner() const override { return true; }
    bool ShowTutorialFinger() const override { return true; }
    ::LevelDifficultyLabel LevelDifficultyLabel() override;

    std::string AnalyticsGameMode() const override { return "undefined"; }
    std::string AnalyticsLevelPack() const override { return "map"; }
    int AnalyticsLevelNumber() const override { return 0; }
    std::string AnalyticsLevelLabel() const override { return "undefined"; }

    // Whether the program has ended in a level that had cost its fee. It tells so once, and only outside a level.
    static bool TakeLostEntryFee();

    // For the meta game
    void OnEnterLevel() override;
    void OnLevelStarted(const Gamelogic& gamelogic) override;
    void OnLevelCompleted(const Gamelogic* gamelogic) override;
    void OnLevelFailed(const Gamelogic& gamelogic) override;
    std::int32_t LevelId() const override { return m_metaFlowHandler ? m_metaFlowHandler->LevelId() : 0; }
    std::string LocationId() const override { return m_metaFlowHandler->LocationId(); }
    std::optional<::Location> Location() const override { return m_metaFlowHandler->Location(); }
    bool IsLocationUnlocked() const override { return m_metaFlowHandler->IsLocationUnlocked(); }
    GenericList<ConsumableBalance> EntryFee() const override { return m_metaFlowHandler->EntryFee(); }
    bool IsFreePreGameBooster(const PreGameBooster& booster) const override;
    GenericList<std::string> ValidMetaCollectibles() const override {
        return m_metaFlowHandler->ValidMetaCollectibles();
    }

protected:
    virtual Session EnterLevel(const Boosters& boosters);
    virtual void LoadGameScene(const Session& session, Analytics::LevelEntryScreen entryScreen,
                               Ref<Engine::Texture> cachedBackgroundTexture, Ref<Engine::Texture> loadingScreenTexture,
                               Ref<Engine::Material> loadingScreenMaterial);
    std::shared_ptr<GameScene::Data> MakeSceneData(const Session& session, std::optional<::Location> location);
    virtual Running OnInitWorldScene(IGameFlow&, const WorldSceneData&, bool /*isPrimaryFlow*/) { return nullptr; }
    // Offers the level again, at its location.
    virtual Task CoInitSceneStartQuestPopup(IGameFlow* gameFlow, LevelEndReason reason, bool lostLife);
    virtual Rewards CalculateActualLevelCompleteRewards(const Gamelogic* gamelogic);

    // Runs a task of this flow in the world. The flow lives as long as the task.
    Running Run(IGameFlow& gameFlow, Task task);
    static bool ShouldZoomIn(LevelEndReason reason); // the player has just come, and not out of a level
    bool IsCheatBooster(const std::string& id) const;
    bool IsFreeOnLevel(const PreGameBooster& booster, int levelNumber) const; // also if the level unlocks it

    Ref<Player> m_player;

private:
    bool CanPayEntryFee() const;
    bool PayEntryFee();
    void PayPreGameBoosters();
    void RefundEntryFee();
    bool IsUnlimitedPreGameBooster(const std::string& type) const;
    std::int64_t CalculateLevelCompleteBoosterCoins(const Gamelogic* gamelogic) const;

    std::shared_ptr<IEventFlow> m_eventFlow; // none, as long as no event has one
    std::shared_ptr<Handler> m_metaFlowHandler;
    bool m_isInitialized = false;
    std::optional<::LevelDifficultyLabel> m_levelDifficultyLabel;
    std::int64_t m_timestamp = 0; // when the level was started, in seconds since 1970
    Boosters m_preGameBoosters;   // that the level begins with
    Boosters m_cheatBoosters;
    Rewards m_actualLevelCompletionRewards;
};

} // namespace Dunmere
