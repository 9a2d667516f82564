/*
 * Offers two ways to play a level behind the same interface. The saga handler inherits location,
 * fee and booster rules from the quest handler and only adds its level id and the effect of a win.
 * The cheat handler stands alone and answers from the two values it was given.
 */
#pragma once

#include "core/meta/flows/quest_level_flow_handler.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

// Plays the next level of the saga under the rules in which levels drive quests.
class SagaMetaGameLevelFlowHandler : public QuestMetaGameLevelFlowHandler {
public:
    SagaMetaGameLevelFlowHandler(std::shared_ptr<MetaGame> metaGame, const Quest* quest);

    void OnLevelCompleted(const Gamelogic* gamelogic) override;
};

// Plays any level, free and without effect on the player.
class CheatMetaGameLevelFlowHandler : public IMetaGameLevelFlowHandler {
public:
    CheatMetaGameLevelFlowHandler(int32_t levelId, std::optional<GameShared::Location> location)
        : m_levelId(levelId), m_location(std::move(location)) {}

    // These stay empty because the interface declares them pure; the level flow can call them as
    // for any other handler.
    void OnEnterLevel() override {}
    void OnLevelStarted(const Gamelogic&) override {}
    void OnLevelCompleted(const Gamelogic*) override {}
    void OnLevelFailed(const Gamelogic&) override {}

    int32_t LevelId() const override { return m_levelId; }
    std::string LocationId() const override { return m_location ? m_location->id : ""; }
    std::optional<GameShared::Location> Location() const override { return m_location; }
    bool IsLocationUnlocked() const override { return true; }
    GenericList<ConsumableBalance> EntryFee() const override { return {}; }
    // Boosters from other sources are not free even here, although the entry fee is empty.
    bool IsFreePreGameBooster(const PreGameBooster& booster) const override {
        return booster.source == PreGameBooster::Source::Reward;
    }
    GenericList<std::string> ValidMetaCollectibles() const override { return {}; }

private:
    int32_t m_levelId;
    std::optional<GameShared::Location> m_location;
};

} // namespace Core::GameShared
