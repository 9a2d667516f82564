/*
 * Opens a level session and closes it again, while a flow handler supplies the level and reacts to
 * the outcome. Entering loads the level, builds the session configuration and stores it in the
 * host; completing needs that stored session. A win removes the session and clears the failure
 * counters, whereas a loss leaves the session in place. The file also hands out level pool states,
 * which get their shuffle on first use.
 */
#include "core/meta/managers/meta_game_level_manager.h"

#include "core/board/config/level_configuration.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/flows/level_flow_handler.h"
#include "core/meta/managers/meta_game_inventory.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_host.h"
#include "core/rules/gamelogic.h"

#include <algorithm>

namespace Core::GameShared {

MetaGameLevelManager::MetaGameLevelManager(MetaGame& metaGame) : m_metaGame(metaGame), m_state(metaGame.State()) {}

MetaGameLevelManager::Session MetaGameLevelManager::EnterLevel(IMetaGameLevelFlowHandler& handler,
                                                               const GenericList<PreGameBooster>& boosters,
                                                               bool isCheatSession) {
    handler.OnEnterLevel();
    // The id is read after OnEnterLevel, so the handler can still settle its level in that call.
    const int32_t levelId = handler.LevelId();
    const auto level = m_state.LoadLevel(levelId);
    // Throws before the session is stored, so a failed load leaves an earlier session as it was.
    if (!level) throw Exception("Failed to load level: " + std::to_string(levelId));
    const SessionConfiguration session = CreateLevelSession(handler, *level, boosters);
    m_state.LevelSession = {session, m_state.Now(), isCheatSession};
    return {session, level};
}

SessionConfiguration MetaGameLevelManager::CreateLevelSession(const IMetaGameLevelFlowHandler& handler,
                                                              const LevelConfiguration& level,
                                                              const GenericList<PreGameBooster>& boosters) {
    const auto masterConfig = m_state.MasterConfig();
    SessionConfiguration session;
    // A level with fixed seeds is played with one of them, picked at random. The count serves as
    // the upper bound of an index, which relies on Random leaving that bound out.
    session.randomSeed = level.fixedSeeds.IsEmpty() ? m_state.RandomInt()
                                                    : level.fixedSeeds[m_state.Random(0, level.fixedSeeds.Count())];
    for (const PreGameBooster& booster : boosters) {
        const PreGameBoosterConfig* config = masterConfig->staticConfig.FindPreGameBooster(booster.id);
        // Boosters that the configuration does not know are dropped without an error.
        if (!config) continue;
        // Asked only for boosters that are not free. One without a price is then dropped, as there
        // is nothing to pay it with.
        const auto canPay = [&] { return config->price && m_metaGame.Inventory().CanPay(*config->price); };
        if (handler.IsFreePreGameBooster(booster) || canPay()) session.preGameBoosters.Add(booster);
    }
    session.validMetaCollectibles = handler.ValidMetaCollectibles();

    // A tutorial shows a board that it knows.
    const auto& tuner = masterConfig->clientConfig.core.dynamicTuner;
    if (tuner && !HasLevelTutorials(level)) session.dynamicTunerState = tuner->GetState(m_state, m_state);
    return session;
}

bool MetaGameLevelManager::HasLevelTutorials(const LevelConfiguration& level) const {
    using Trigger = ClientConfiguration::FTUETrigger;
    const auto masterConfig = m_state.MasterConfig();
    // Only triggers that fire after a move in this very level count, matched by the level's name;
    // other tutorials do not hold back the tuner.
    return masterConfig->clientConfig.ftueTriggers.FindIndex([&](const Trigger& trigger) {
        return trigger.placement == Trigger::Placement::Level && trigger.levelEvent == Trigger::LevelEvent::AfterMove &&
               trigger.levelPath == level.name;
    }) >= 0;
}

MetaGameLevelManager::Results MetaGameLevelManager::LevelCompleted(IMetaGameLevelFlowHandler& handler,
                                                                   const Gamelogic* gamelogic) {
    if (!m_state.LevelSession) throw Exception("Trying to complete non-existing level session");
    // Read now because a win resets the session below.
    const bool isCheatSession = m_state.LevelSession->isCheatSession;

    if (gamelogic && !gamelogic->IsLevelCompleted()) {
        // Only running out of moves counts as a failure, so leaving with moves left does not.
        // Cheat sessions are counted too, although their handler is not told.
        if (gamelogic->MovesLeft() == 0) IncreaseLevelFailures();
        if (!isCheatSession) handler.OnLevelFailed(*gamelogic);
        return {};
    }

    const int64_t score = gamelogic ? gamelogic->GetScore() : 0;
    // The handler runs before the reset, so it can still see the session and the number of
    // failures that led up to the win.
    if (!isCheatSession) handler.OnLevelCompleted(gamelogic);
    m_state.LevelSession.reset();
    m_state.CurrentLevelFailures = 0;
    m_state.NewDayCurrentLevelFailures = 0;
    m_state.IsNewDayStartAfterLevelFail = false;
    return {.isCompleted = true, .score = score};
}

void MetaGameLevelManager::IncreaseLevelFailures() {
    // The bounded sum stops at the limit of the type instead of overflowing.
    m_state.CurrentLevelFailures = BoundedSum(m_state.CurrentLevelFailures, 1);
    m_state.NewDayCurrentLevelFailures = BoundedSum(m_state.NewDayCurrentLevelFailures, 1);
}

LevelPoolState& MetaGameLevelManager::GetLevelPoolState(const std::string& poolId) {
    // Checked before the lookup below, which would otherwise create an entry for an unknown id.
    if (!m_state.MasterConfig()->progressionConfig.FindLevelPool(poolId))
        throw Exception("Missing level pool: " + poolId);
    LevelPoolState& pool = m_state.LevelPools[poolId];
    pool.id = poolId;
    // A prime of 0 marks a pool that has no shuffle yet. Later calls find another value and keep
    // the shuffle, so the pool's order stays the same.
    if (pool.shuffleState.prime == 0) pool.shuffleState = InitShuffle();
    return pool;
}

ShuffleState MetaGameLevelManager::InitShuffle() {
    const auto& primes = ShuffleState::SHUFFLE_PRIMES;
    return ShuffleState(primes.at(m_state.Random(0, static_cast<int32_t>(primes.size()))));
}

} // namespace Core::GameShared
