#pragma once

#include "core/mechanics/boosters/booster_component.h"

#include <cstdint>

namespace Core::GameShared {

// Strikes every tile of one colour at once. Combined with another booster it turns them into boosters of that kind
// and sets them off; two lightnings strike everything.
class BoosterLightningComponent : public BoosterComponent {
public:
    using BoosterComponent::BoosterComponent;

    ComponentType GetComponentType() const override { return ComponentType::BoosterLightning; }
    BoosterType GetBoosterType() const override { return BoosterType::Lightning; }
    BoosterCombinations GetCombination() const override;
    BoosterCombinations GetInitialCombination() const override;
    bool DestroyedByCombination() const override { return m_noEffect; }

    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    void OnCreated(Gamelogic* gamelogic) override;
    void ActivatedByTap(Gamelogic* gamelogic) override;
    // Waits for the next cascade.
    void ActivatedByBooster(Gamelogic* gamelogic, BoosterComponent* booster,
                            BoosterActivationDirection direction) override;
    void Combined(Gamelogic* gamelogic, BoosterComponent* booster, bool isSelected) override;
    void SwapTriggeredWith(Gamelogic* gamelogic, TileInstance* tile) override;
    void GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) override;

    void Reset() override;
    void StartActivation(Gamelogic* gamelogic) override;
    bool Step(BoosterChainResolver* chainResolver) override;

    // Adds the most frequent colour on screen to the colours that are struck. Ties are broken without a draw from the
    // game's generator; only a board without any colour needs one.
    void RandomizeGroup(Gamelogic* gamelogic);
    bool AffectsCell(const Cell* cell) const;
    bool AffectsTile(const TileInstance& tile) const;

protected:
    // Hits the cells on which no booster is placed.
    virtual void HitCells(BoosterChainResolver& chainResolver, const GenericList<Cell*>& affectedCells,
                          GenericList<TileInstance*>& neighborsToDamage,
                          const GenericList<LayerInstance*>& affectedLayers, MatchGroup damageGroup);
    // The colour of the boosters that it places.
    virtual MatchGroup SpawnedBoosterGroup() const;

    bool StrikesEverything() const;
    bool PlacesBoosters() const;

    GenericList<MatchGroup> m_groups;                     // the colours that are struck
    BoosterType m_replacementBooster = BoosterType::None; // what it was combined with
    bool m_noEffect = false;                              // absorbed in a combination

private:
    bool IsColorCandidate(const TileInstance& tile) const;
    MatchGroup DamageGroup() const;
    // Takes the cells that get a booster off the targets.
    void PlaceBoosters(BoosterChainResolver& chainResolver, GenericList<Cell*>& targets,
                       GenericList<TileInstance*>& neighborsToDamage, MatchGroup damageGroup);
    GenericList<Cell*> TakeSpawnCells(GenericList<Cell*>& targets) const;
    GenericList<Cell*> DrawSpawnCells(GameRandom& random, GenericList<Cell*>& targets) const;
    void SpawnBooster(Gamelogic& gamelogic, Cell* cell);
    TileType DrawSpawnedTileType(GameRandom& random) const;

    int32_t m_bombLineCleanerSpawnCap = -1; // none when 0 or less
    int32_t m_hitDelay = 0;
    int32_t m_activationStep = 0;
};

// A lightning that takes the layers under the tiles of its colour and leaves the tiles alone.
class BoosterLollipopComponent final : public BoosterLightningComponent {
public:
    using BoosterLightningComponent::BoosterLightningComponent;

    BoosterType GetBoosterType() const override { return BoosterType::Lollipop; }
    void Combined(Gamelogic* gamelogic, BoosterComponent* booster, bool isSelected) override;
    void GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) override;

protected:
    void HitCells(BoosterChainResolver& chainResolver, const GenericList<Cell*>& affectedCells,
                  GenericList<TileInstance*>& neighborsToDamage, const GenericList<LayerInstance*>& affectedLayers,
                  MatchGroup damageGroup) override;
    MatchGroup SpawnedBoosterGroup() const override;
};

} // namespace Core::GameShared
