#pragma once

#include "core/meta/flows/level_flow_handler.h"

#include <cstdint>
#include <memory>
#include <string>

namespace Core::GameShared {

class MetaGame;
class MetaGameHost;
struct MasterConfiguration;
struct Quest;

// Plays a level for a quest at its location. Start and end change nothing here; derived handlers say what they do.
class QuestMetaGameLevelFlowHandler : public IMetaGameLevelFlowHandler {
public:
    // The quest is one of the host's present configuration, or none.
    QuestMetaGameLevelFlowHandler(std::shared_ptr<MetaGame> metaGame, const Quest* quest);

    void OnEnterLevel() override {}
    void OnLevelStarted(const Gamelogic&) override {}
    void OnLevelCompleted(const Gamelogic*) override {}
    void OnLevelFailed(const Gamelogic&) override {}

    int32_t LevelId() const override { return m_levelId; }
    std::string LocationId() const override;
    std::optional<GameShared::Location> Location() const override { return m_location; }
    bool IsLocationUnlocked() const override;
    GenericList<ConsumableBalance> EntryFee() const override;
    bool IsFreePreGameBooster(const PreGameBooster& booster) const override;
    GenericList<std::string> ValidMetaCollectibles() const override { return {}; }

protected:
    std::shared_ptr<MetaGame> m_metaGame;
    MetaGameHost& m_state;
    std::shared_ptr<const MasterConfiguration> m_masterConfig; // keeps the quest
    const Quest* m_quest;
    std::optional<GameShared::Location> m_location;
    int32_t m_levelId = 0;
};

} // namespace Core::GameShared
