/*
 * Connects the flow of a level to the event that the level belongs to. Both handlers hold their
 * event but reach it through a getter that gives null once it is no longer alive, so calls that
 * come late do nothing or return a neutral value. The end-game handler joins the event on entering
 * a level and asks for the level anew each time. The secrets handler picks its level once, when it
 * is built, and joins on completion, just before it applies the operation with the collected
 * tokens.
 */
#include "core/meta/events/event_level_flow_handlers.h"

#include "core/board/config/consumable_type.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/events/end_game_event.h"
#include "core/meta/events/secrets_event.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/operations/event_level_operations.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

// Turns an event that is over into null, so that callers need a single check for both a missing
// and a finished event.
template<class Event> static std::shared_ptr<Event> Alive(const std::shared_ptr<Event>& event) {
    return event && event->IsAlive() ? event : nullptr;
}

// The event is looked up through m_metaGame because the parameter has already been moved from and
// is empty by then.
EndGameMetaGameLevelFlowHandler::EndGameMetaGameLevelFlowHandler(std::shared_ptr<MetaGame> metaGame,
                                                                 const std::string& eventId,
                                                                 std::shared_ptr<const LevelDifficultyPool> pool)
    : m_metaGame(std::move(metaGame)), m_endGameEvent(m_metaGame->EventManager().GetEvent<EndGameEvent>(eventId)),
      m_pool(std::move(pool)) {}

std::shared_ptr<EndGameEvent> EndGameMetaGameLevelFlowHandler::GetEndGameEvent() const { return Alive(m_endGameEvent); }

void EndGameMetaGameLevelFlowHandler::OnEnterLevel() {
    // Runs on every entry to a level, not just the first.
    if (const auto event = GetEndGameEvent()) event->TryJoinEvent();
}

void EndGameMetaGameLevelFlowHandler::OnLevelCompleted(const Gamelogic* gamelogic) {
    if (const auto event = GetEndGameEvent()) event->OnLevelCompleted(gamelogic);
}

int32_t EndGameMetaGameLevelFlowHandler::LevelId() const {
    const auto event = GetEndGameEvent();
    // The id follows the event's progress, so it can differ before and after a win. It is -1 when
    // the event is over.
    return event ? event->GetNextLevelId(m_pool.get()) : -1;
}

std::string EndGameMetaGameLevelFlowHandler::LocationId() const {
    const auto event = GetEndGameEvent();
    return event ? event->LocationId() : "";
}

std::optional<Location> EndGameMetaGameLevelFlowHandler::Location() const {
    // The type needs its namespace here, because inside the class the plain name means this
    // method. The location is returned even when the event is over, then with an empty id.
    return GameShared::Location{.id = LocationId()};
}

GenericList<ConsumableBalance> EndGameMetaGameLevelFlowHandler::EntryFee() const {
    return m_metaGame->State().MasterConfig()->economyConfig.levelEntryFee;
}

bool EndGameMetaGameLevelFlowHandler::IsFreePreGameBooster(const PreGameBooster& booster) const {
    // Boosters that came as a reward cost nothing; those from other sources are not free here.
    return booster.source == PreGameBooster::Source::Reward;
}

SecretsMetaGameLevelFlowHandler::SecretsMetaGameLevelFlowHandler(std::shared_ptr<MetaGame> metaGame, const Quest* quest,
                                                                 std::shared_ptr<SecretsEvent> secretsEvent,
                                                                 const LevelFTUEDifficultyPool* pool)
    : QuestMetaGameLevelFlowHandler(std::move(metaGame), quest), m_secretsEvent(std::move(secretsEvent)) {
    // Works only because m_secretsEvent is already set in the initializer list; the getter would
    // give null otherwise.
    const auto event = GetSecretsEvent();
    m_levelId = event ? event->GetNextLevelId(pool) : -1;
}

std::shared_ptr<SecretsEvent> SecretsMetaGameLevelFlowHandler::GetSecretsEvent() const { return Alive(m_secretsEvent); }

void SecretsMetaGameLevelFlowHandler::OnLevelCompleted(const Gamelogic* gamelogic) {
    const auto event = GetSecretsEvent();
    if (!event) return;
    // Joining comes before the operation, which is the reverse of a flow that joins on entry: a
    // player who does not complete a level is not joined by this handler.
    event->TryJoinEvent();
    // Sends the tokens and the label as they were last set. If nobody set them, the operation gets
    // 0 tokens and the label None.
    m_metaGame->OperationManager().Apply<SecretsLevelCompleteOperation>(
        event->Id(), m_collectedSecretTokens, m_difficultyLabel, gamelogic ? &gamelogic->GameStats() : nullptr);
}

GenericList<std::string> SecretsMetaGameLevelFlowHandler::ValidMetaCollectibles() const {
    return {ConsumableType::SecretToken};
}

} // namespace Core::GameShared
