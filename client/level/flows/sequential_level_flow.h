#pragma once

#include "client/common.h"
#include "client/level/flows/base_level_flow.h"

namespace Highfold {

// Which level comes next, and the operation that records that it was won: the next level of the saga, and after its end
// one of the levels that go on without end.
class RadadedorMetaGameLevelFlowHandler : public IMetaGameLevelFlowHandler {
public:
    RadadedorMetaGameLevelFlowHandler();

    void OnEnterLevel() override {}
    void OnLevelStarted(const Gamelogic&) override {}
    void OnLevelCompleted(const Gamelogic* gamelogic) override;
    void OnLevelFailed(const Gamelogic&) override {}

    // After the end of the saga it follows the player's progress, before that it stays.
    std::int32_t LevelId() const override;
    std::string LocationId() const override { return ""; }
    std::optional<::Location> Location() const override { return {}; }
    bool IsLocationUnlocked() const override { return true; }
    GenericList<ConsumableBalance> EntryFee() const override;
    bool IsFreePreGameBooster(const PreGameBooster& booster) const override {
        return booster.source == PreGameBooster::Source::Reward;
    }
    GenericList<std::string> ValidMetaCollectibles() const override { return {}; }

private:
    std::int32_t m_levelId;
};

// Plays one level after the other. It names the level that was next when it was made.
class SequentialLevelFlow : public Dunmere::BaseLevelFlow {
public:
    explicit SequentialLevelFlow(Ref<Dunmere::Player> player);

    int LevelNumber() const { return m_levelNumber; }
    std::string ToString() const override { return "SequentialLevelFlow"; }
    bool Equals(const ILevelFlow& other) const override;
    bool IsActive() const override { return false; }
    bool ShouldStart() const override { return false; }
    Ref<Kesmar::UI::Popup> EntryPointClicked(Dunmere::IGameFlow& gameFlow) override;
    bool IsFreePreGameBooster(const PreGameBooster& booster) const override {
        return IsFreeOnLevel(booster, m_levelNumber);
    }

private:
    int m_levelNumber;
};

// The flow that the world offers: the next level in order.
class RadadedorLevelFlow : public SequentialLevelFlow {
public:
    using SequentialLevelFlow::SequentialLevelFlow;

    static void GetFlows(std::vector<std::shared_ptr<ILevelFlow>>& list); // appends those for the present progress

    std::string ToString() const override { return "RadadedorLevelFlow"; }
};

} // namespace Highfold
