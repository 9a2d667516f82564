#pragma once

#include "core/board/config/meta_collectible_config.h"
#include "core/board/runtime/game_random.h"
#include "core/board/runtime/shuffle_state.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace Core::GameShared {

class Gamelogic;

// Lets new tiles carry items of the meta game. It draws from a random source of its own, so that the board is the same
// with and without them.
class MetaCollectibleControl final : public GameEventManager::IEventListener {
public:
    explicit MetaCollectibleControl(Gamelogic& gamelogic);
    void Dispose();

    void OnEvent(const GameEventManager::Event& event) override;
    // Gives what is missing to the guaranteed minimum of a won level.
    void LevelCompleted();
    // Takes them off everything on the board.
    void RemoveMetaCollectibles();

private:
    // How often one type came up so far.
    class CollectibleState {
    public:
        CollectibleState(Gamelogic& gamelogic, GameRandom& random, const MetaCollectibleSpawnConfig& config)
            : m_gamelogic(gamelogic), m_random(random), m_config(config) {}

        bool CanBeAssigned(const TileInstance& tile) const;
        // Whether this tile gets one. Counts it then.
        bool Evaluate(int32_t movesMade, int32_t movesLeft);
        int64_t GetMinThresholdBonus();

    private:
        static constexpr int32_t SHUFFLE_LENGTH = 100;

        int64_t GetCollectedCount() const;

        Gamelogic& m_gamelogic;
        GameRandom& m_random;
        const MetaCollectibleSpawnConfig& m_config;
        int32_t m_count = 0;
        std::optional<ShuffleState> m_shuffleState; // walks the percentages, each once in a hundred draws
    };

    void AssignMetaCollectible(TileInstance& tile);

    std::map<std::string, CollectibleState> m_collectibleStates;
    Gamelogic& m_gamelogic;
    GameRandom m_random;
};

} // namespace Core::GameShared
