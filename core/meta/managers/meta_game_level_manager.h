#pragma once

#include "core/board/config/session_configuration.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/shuffle_state.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

class Gamelogic;
class IMetaGameLevelFlowHandler;
class MetaGame;
class MetaGameHost;
struct LevelConfiguration;
struct LevelPoolState;

// Enters and ends levels.
class MetaGameLevelManager {
public:
    // What the rules engine plays.
    struct Session {
        SessionConfiguration sessionConfig;
        std::shared_ptr<const LevelConfiguration> levelConfig;
    };

    struct Results {
        bool isCompleted = false;
        int64_t score = 0;
        int64_t stars = 0;                      // always 0
        std::optional<ItemBundle> levelRewards; // always none: the operation for the level gives them
    };

    explicit MetaGameLevelManager(MetaGame& metaGame);

    // Boosters that the player cannot pay for are dropped; nothing is paid here.
    Session EnterLevel(IMetaGameLevelFlowHandler& handler, const GenericList<PreGameBooster>& boosters,
                       bool isCheatSession);
    // Without an engine the level counts as won. A lost level can be ended again, a won one cannot.
    Results LevelCompleted(IMetaGameLevelFlowHandler& handler, const Gamelogic* gamelogic);
    void IncreaseLevelFailures();
    LevelPoolState& GetLevelPoolState(const std::string& poolId);
    ShuffleState InitShuffle();

private:
    SessionConfiguration CreateLevelSession(const IMetaGameLevelFlowHandler& handler, const LevelConfiguration& level,
                                            const GenericList<PreGameBooster>& boosters);
    bool HasLevelTutorials(const LevelConfiguration& level) const;

    MetaGame& m_metaGame;
    MetaGameHost& m_state;
};

} // namespace Core::GameShared
