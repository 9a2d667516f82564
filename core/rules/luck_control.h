/*
 * Declares one object with three roles: it hears game events, gives the cascader the types of
 * refill tiles and fills cells for the grid. Settings, random source, goal lists and counters are
 * fields of this one object, so the three roles can share them. Both tile pickers stand ready as
 * members, and a field of TilePickingBehaviour names one of them, CascadeLimiting at first.
 * SetVerticalRange limits what Shuffle may touch, so it belongs before that call.
 */
#pragma once

#include "core/board/generic_list.h"
#include "core/board/grid_control.h"
#include "core/rules/cascader.h"
#include "core/rules/game_event_manager.h"
#include "core/rules/tile_picker.h"

#include <cstdint>
#include <memory>

namespace Core::GameShared {

// Names are enough for these, since no member holds one by value. The two pickers are held by
// value and need their full header.
class GameRandom;
class MatchOpportunityGenerator;
class ShuffleHelper;
struct LuckConfiguration;

// Decides where new tiles come from and how lucky the board is. It caps the chains of matches that refills bring,
// plants matches that are one swap away in new boards, and shuffles a board without moves.
class LuckControl final : public GameEventManager::IEventListener,
                          public Cascader::INewTilePicker,
                          public GridControl::ITileFiller {
public:
    enum class LuckBehaviour : int32_t { None = 0, GoalMatches = 1, NonGoalMatches = 2, NoMatches = 3 };
    enum class TilePickingBehaviour : int32_t { Random = 0, CascadeLimiting = 1 };

    static constexpr int32_t SHUFFLE_ATTEMPTS = 5;
    static constexpr int32_t SHUFFLE_RANDOMIZE_ATTEMPTS = 5;

    LuckControl(const LuckConfiguration& config, Gamelogic& gamelogic, GridControl& gridControl);
    // Has to be defined where MatchOpportunityGenerator is a complete type, because destroying
    // m_matchOpportunityGenerator deletes one.
    ~LuckControl() override;
    void Dispose();

    void OnEvent(const GameEventManager::Event& event) override;
    void SetPreDefinedTiles(std::shared_ptr<RingBuffer<std::shared_ptr<const GroupedTileType>>> tiles) override;
    GenericList<std::shared_ptr<const GroupedTileType>> GetNewTileTypes(Grid& grid, const GenericList<Cell*>& cells,
                                                                        const GenericList<Cell*>& sources,
                                                                        SpawnType spawnType,
                                                                        Gamelogic& gamelogic) override;
    void FillTiles(const GenericList<Cell*>& cells) override;

    // The rows that a shuffle may touch, both included.
    void SetVerticalRange(int32_t yMin, int32_t yMax);
    void Shuffle();
    int32_t GetLevelProgress() const; // percent

private:
    // References are bound once, in the constructor, so what they refer to has to outlive this
    // object.
    const LuckConfiguration& m_config;
    Gamelogic& m_gamelogic;
    GridControl& m_gridControl;
    GridObjectFactory& m_tileFactory;
    GameRandom& m_random;
    RandomTilePicker m_randomTilePicker;
    CascadeLimitingTilePicker m_cascadeLimitingTilePicker;
    std::unique_ptr<MatchOpportunityGenerator> m_matchOpportunityGenerator;
    TilePickingBehaviour m_tilePickingBehaviour = TilePickingBehaviour::CascadeLimiting;
    GenericList<TileType> m_goalMatchables;
    GenericList<TileType> m_nonGoalMatchables;
    GenericList<TileType> m_otherGoalTiles;
    GenericList<LayerType> m_goalLayers;
    int32_t m_matchCounter = 0;
    int32_t m_cascadeMatchableLimit = 0;
    // Both ends count, so these starting values stand for one row, the bottom one, and not for an
    // empty range.
    int32_t m_yMin = 0;
    int32_t m_yMax = 0;
};

} // namespace Core::GameShared
