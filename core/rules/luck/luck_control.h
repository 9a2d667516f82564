#pragma once

#include "core/board/config/luck_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/runtime/generic_list.h"
#include "core/rules/luck/match_opportunity_generator.h"
#include "core/rules/luck/tile_picker.h"

#include <cstdint>
#include <memory>

namespace Core::GameShared {

class ShuffleHelper;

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
    void Dispose();

    void OnEvent(const GameEventManager::Event& event) override;
    void SetPreDefinedTiles(std::shared_ptr<RingBuffer<Descriptor>> tiles) override;
    void GetNewTileTypes(const GenericList<Cell*>& cells, const GenericList<Cell*>& sources, SpawnType spawnType,
                         GenericList<Descriptor>& types) override;
    void FillTiles(const GenericList<Cell*>& cells) override;

    // The rows that a shuffle may touch, both included.
    void SetVerticalRange(int32_t yMin, int32_t yMax);
    void Shuffle();
    int32_t GetLevelProgress() const; // percent

    // For planting opportunities. Every draw takes one number from the game's random source.
    int32_t GetMatchCount();
    int32_t GetMatchSize();
    LuckBehaviour GetBehaviour(int32_t progress);
    int32_t MaxGoalMatchOpportunities() const { return m_config.maxGoalMatchOpportunities; }
    // An empty cell that suits the behaviour: matches that are to miss the goals must not hit any beside them.
    bool CanFillTile(const Cell& cell, LuckBehaviour behaviour) const;
    GenericList<TileType> GetValidMatchTileTypes(LuckBehaviour behaviour, int32_t tileGroup, int32_t amount) const;
    TileType GetRandomMatchableType(const GenericList<TileType>& types, int32_t amount);
    void FillTileOfType(Cell* cell, TileType type);
    void FillNonMatchingTile(Cell* cell);

private:
    void InitObjectTypeLists();
    int32_t GetCascadeLimit();
    GenericList<TileType> GetMatchableTypes(const GenericList<TileType>& types, int32_t tileGroup,
                                            int32_t amount) const;
    bool IsNextToOtherGoal(const Cell& cell) const;
    void FillTile(Cell* cell, const Descriptor& type);
    // By the weights of the cell's tile group or, when that has nothing to give, of all.
    Descriptor GetRandomInitTile(const Cell& cell);
    void FillNonMatchingTiles(const GenericList<Cell*>& cells, bool avoidMatchOpportunities, SpawnType spawnType);
    GenericList<Cell*> TryShuffle(ShuffleHelper& helper, bool forceMove);
    // Lays out tiles of the shuffle. False when a cell or the tiles are left over.
    bool FillNonMatchingTiles(GenericList<Cell*>& cells, ShuffleHelper& helper);
    void ReportShuffled(const GenericList<Cell*>& cells);

    const LuckConfiguration& m_config;
    Gamelogic& m_gamelogic;
    GridControl& m_gridControl;
    GridObjectFactory& m_tileFactory;
    GameRandom& m_random;
    RandomTilePicker m_randomTilePicker;
    CascadeLimitingTilePicker m_cascadeLimitingTilePicker;
    MatchOpportunityGenerator m_matchOpportunityGenerator;
    TilePickingBehaviour m_tilePickingBehaviour = TilePickingBehaviour::CascadeLimiting;
    GenericList<TileType> m_goalMatchables;
    GenericList<TileType> m_nonGoalMatchables;
    GenericList<TileType> m_otherGoalTiles;
    GenericList<LayerType> m_goalLayers;
    int32_t m_matchCounter = 0;
    int32_t m_cascadeMatchableLimit = 0;
    int32_t m_yMin = 0;
    int32_t m_yMax = 0;
};

} // namespace Core::GameShared
