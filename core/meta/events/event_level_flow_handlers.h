/*
 * Declares the two handlers that tie level play to an event. The end-game handler implements the
 * level flow directly, while the secrets handler extends the one for quests and adds the result of
 * the level. That result is passed in through setters before OnLevelCompleted, which takes no
 * tokens or label itself.
 */
#pragma once

#include "core/board/config/level_configuration.h"
#include "core/meta/config/level_packs.h"
#include "core/meta/flows/quest_level_flow_handler.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

class EndGameEvent;
class SecretsEvent;

// Plays the levels of an end-game event. Once the event is destroyed there is no level left.
class EndGameMetaGameLevelFlowHandler : public IMetaGameLevelFlowHandler {
public:
    // An event id that leads to no event gives a handler without levels: LevelId returns -1 and
    // the level callbacks do nothing.
    EndGameMetaGameLevelFlowHandler(std::shared_ptr<MetaGame> metaGame, const std::string& eventId,
                                    std::shared_ptr<const LevelDifficultyPool> pool);

    std::shared_ptr<EndGameEvent> GetEndGameEvent() const; // none once it is destroyed

    void OnEnterLevel() override;
    void OnLevelStarted(const Gamelogic&) override {}
    void OnLevelCompleted(const Gamelogic* gamelogic) override;
    // Neither starting nor losing a level reaches the event; entering and winning do.
    void OnLevelFailed(const Gamelogic&) override {}

    int32_t LevelId() const override;
    std::string LocationId() const override;
    std::optional<GameShared::Location> Location() const override;
    bool IsLocationUnlocked() const override { return true; }
    GenericList<ConsumableBalance> EntryFee() const override;
    bool IsFreePreGameBooster(const PreGameBooster& booster) const override;
    GenericList<std::string> ValidMetaCollectibles() const override { return {}; }

private:
    // Has to stay declared before m_endGameEvent. Members are initialized in this order, and the
    // event is looked up through this one.
    std::shared_ptr<MetaGame> m_metaGame;
    std::shared_ptr<EndGameEvent> m_endGameEvent;
    // Shared, because the pool is needed at each call of LevelId and so has to live as long as the
    // handler.
    std::shared_ptr<const LevelDifficultyPool> m_pool;
};

// Plays the levels of a secrets event. Whoever ends a level first says what it brought.
class SecretsMetaGameLevelFlowHandler : public QuestMetaGameLevelFlowHandler {
public:
    // The pool is used during construction and not kept, so it may be destroyed afterwards.
    SecretsMetaGameLevelFlowHandler(std::shared_ptr<MetaGame> metaGame, const Quest* quest,
                                    std::shared_ptr<SecretsEvent> secretsEvent, const LevelFTUEDifficultyPool* pool);

    std::shared_ptr<SecretsEvent> GetSecretsEvent() const; // none once it is destroyed
    int32_t CollectedSecretTokens() const { return m_collectedSecretTokens; }
    // Replaces the number rather than adding to it. It is not reset after a level, so a handler
    // used again needs a new value.
    void SetCollectedSecretTokens(int32_t tokens) { m_collectedSecretTokens = tokens; }
    void SetLevelDifficultyLabel(LevelDifficultyLabel label) { m_difficultyLabel = label; }

    void OnLevelCompleted(const Gamelogic* gamelogic) override;
    GenericList<std::string> ValidMetaCollectibles() const override;

private:
    std::shared_ptr<SecretsEvent> m_secretsEvent;
    int32_t m_collectedSecretTokens = 0;
    LevelDifficultyLabel m_difficultyLabel = LevelDifficultyLabel::None;
};

} // namespace Core::GameShared
