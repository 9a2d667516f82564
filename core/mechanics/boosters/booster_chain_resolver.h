#pragma once

#include "core/board/config/booster_types.h"
#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"
#include "core/mechanics/boosters/activation_queue.h"
#include "core/mechanics/boosters/booster_component.h"

#include <cstdint>
#include <map>

namespace Core::GameShared {

class Cell;
class Gamelogic;
class LayerInstance;
class TileInstance;
struct CarpetSpread;

// How one booster hit on a cell works.
struct BoosterHitOptions {
    BoosterActivationDirection direction = BoosterActivationDirection::None;
    // Blockers beside the blast. Each is damaged by the first hit next to it, which takes it off the list.
    GenericList<TileInstance*>* neighborsToDamage = nullptr;
    // Carpet to spread when the booster itself spreads none.
    const GenericList<CarpetSpread>* carpetSpreadCells = nullptr;
    // Boosters that are hit join this chain; otherwise they are queued to fire after it.
    bool chainBoosters = true;
    // The caller closes the report of the hit, after reporting more inside it.
    bool leaveActionOpen = false;
    // What was hit already in this activation. Nothing in these lists is hit again, and every hit joins them.
    GenericList<Cell*>* damagedCells = nullptr;
    GenericList<TileInstance*>* damagedTiles = nullptr;
    GenericList<LayerInstance*>* damagedLayers = nullptr;
    MatchGroup damageGroup = MatchGroup::None;
};

// Fires boosters step by step, together with all that they set off.
class BoosterChainResolver {
public:
    explicit BoosterChainResolver(GameShared::Gamelogic* gamelogic);

    GameShared::Gamelogic* Gamelogic() const { return m_gamelogic; }
    // The rows that boosters reach, both included.
    void SetVerticalRange(int32_t yMin, int32_t yMax);

    bool IsEmpty() const { return m_ActiveBoosters.IsEmpty(); }
    bool IsActiveBooster(BoosterComponent* booster) const { return m_ActiveBoosters.Contains(booster); }

    // A booster that fires only after a cascade waits there when the chain does not follow one, and the other way
    // round.
    void Add(BoosterComponent* booster, bool isPostCascade);
    void TriggerBooster(BoosterComponent* booster);
    void TriggerBoosterAfterCascade(BoosterComponent* booster);
    // Runs the chain until every booster in it has fired.
    void Activate();

    // One hit of a booster on a cell; true when the cell stops booster effects.
    bool DamageCell(BoosterComponent* booster, Cell* cell, const BoosterHitOptions& options = {});
    // Hits every cell and tile once.
    void DamageCells(BoosterComponent* booster, const GenericList<Cell*>& cells, const BoosterHitOptions& options = {});
    void DamageNeighbors(Cell* cell, GenericList<TileInstance*>& neighborsToDamage, MatchGroup damageGroup);

    static bool PreventsCarpetSpread(const TileInstance* tile);

    // Cells that butterflies of one trigger have chosen in this chain.
    GenericList<Cell*>& GetReservedButterflyTargetCells(int32_t triggerId) {
        return m_reservedButterflyTargets[triggerId];
    }

private:
    struct TileHit {
        TileInstance* tile = nullptr; // none when the hit did not reach a tile
        bool preventsCarpetSpread = false;
    };

    void RunBooster(BoosterComponent* booster);
    void FinishActivation(BoosterComponent* booster);
    TileHit HitTile(BoosterComponent* booster, Cell* cell, const BoosterHitOptions& options);
    void HitLayer(BoosterComponent* booster, Cell* cell, TileInstance* hitTile, const BoosterHitOptions& options);
    void SpreadCarpet(const BoosterComponent* booster, Cell* cell, const BoosterHitOptions& options);
    void DamageNeighbor(Cell* neighborCell, GenericList<TileInstance*>& neighborsToDamage, MatchGroup damageGroup);

    GameShared::Gamelogic* m_gamelogic;
    std::map<int32_t, GenericList<Cell*>> m_reservedButterflyTargets;
    int32_t m_currentStep = 0;
    int32_t m_yMin = 0;
    int32_t m_yMax = 0;
    ActivationQueue<BoosterComponent> m_ActiveBoosters;
};

} // namespace Core::GameShared
