/*
 * Answers a quest level's questions about place and price from the quest, the configuration and
 * the meta game. A null quest is allowed and gives an empty location id.
 */
#include "core/meta/flows/quest_level_flow_handler.h"

#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_host.h"

namespace Core::GameShared {

// The parameter is moved from first, so the later initializers must go through m_metaGame, which
// the class declares before them.
QuestMetaGameLevelFlowHandler::QuestMetaGameLevelFlowHandler(std::shared_ptr<MetaGame> metaGame, const Quest* quest)
    : m_metaGame(std::move(metaGame)), m_state(m_metaGame->State()), m_masterConfig(m_state.MasterConfig()),
      m_quest(quest) {
    const std::string locationId = quest ? quest->locationId : "";
    // Copied into the handler; an unknown location leaves it unset.
    if (const auto* location = m_masterConfig->progressionConfig.FindLocation(locationId)) m_location = *location;
}

std::string QuestMetaGameLevelFlowHandler::LocationId() const { return m_quest ? m_quest->locationId : ""; }

bool QuestMetaGameLevelFlowHandler::IsLocationUnlocked() const { return m_metaGame->IsLocationUnlocked(LocationId()); }

GenericList<ConsumableBalance> QuestMetaGameLevelFlowHandler::EntryFee() const {
    return m_state.MasterConfig()->economyConfig.levelEntryFee;
}

bool QuestMetaGameLevelFlowHandler::IsFreePreGameBooster(const PreGameBooster& booster) const {
    return booster.source == PreGameBooster::Source::Reward;
}

} // namespace Core::GameShared
