#pragma once

#include "core/mechanics/boosters/booster_component.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Core::GameShared {

// Hits the cells right around it when it takes off and then lands on the cells that matter most for the level.
// Combined with another booster, it brings that one along.
class BoosterButterflyComponent : public BoosterComponent {
public:
    static constexpr int32_t DAMAGE_DISTANCE = 1;

    using BoosterComponent::BoosterComponent;

    ComponentType GetComponentType() const override { return ComponentType::BoosterButterfly; }
    BoosterType GetBoosterType() const override { return BoosterType::Butterfly; }
    BoosterCombinations GetCombination() const override;
    bool DestroyedByCombination() const override { return m_noEffect; }

    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    void OnPreCreated(Gamelogic* gamelogic) override;
    void OnCreated(Gamelogic* gamelogic) override;
    void Combined(Gamelogic* gamelogic, BoosterComponent* booster, bool isSelected) override;
    // The cells hit at take-off. Where it will land is not told beforehand.
    void GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) override;

    void Reset() override;
    void StartActivation(Gamelogic* gamelogic) override;
    bool Step(BoosterChainResolver* chainResolver) override;

    // All butterflies of one lightning choose different cells.
    void SpawnedByLightning(const BoosterComponent& lightningBooster);
    // Chooses where to land. The cells are reserved for the rest of the chain.
    GenericList<Cell*> GetTargetObjects(Gamelogic* gamelogic);
    virtual int32_t GetTargetCount(Gamelogic* gamelogic) const;

    BoosterType ReplacementBooster() const { return m_replacementBooster; }
    BoosterActivationDirection LineCleanerDirection() const { return m_lineCleaneredReplacementDirection; }

    // The setting that holds the steps before take-off.
    static std::string GetExplodeDelayStepsKey(const CoreConfiguration& coreConfig);

    // Set before the butterfly is reported as created.
    bool skipActivationDamage = false;
    bool lowerDetectablePriority = false;
    bool ignoreButterflyMultiplier = false;

protected:
    int32_t m_targetCount = 0; // for one activation

private:
    void DoActivationDamage(BoosterChainResolver& chainResolver);
    void Land(BoosterChainResolver& chainResolver, Cell* cell);
    void SpawnComboButterfly(Gamelogic& gamelogic, Cell* cell);
    void SpawnBooster(Gamelogic& gamelogic, Cell* cell);
    TileType SpawnedTileType() const;

    BoosterType m_replacementBooster = BoosterType::None; // what it was combined with
    BoosterActivationDirection m_lineCleaneredReplacementDirection = BoosterActivationDirection::None;
    std::optional<Point> m_combinedLocation; // where the other booster stood
    bool m_noEffect = false;                 // absorbed in a combination
    bool m_isDoubleButterfly = false;
    int32_t m_targetMultiplier = 1; // activations that fly at once
    int32_t m_randomSeed = 0;
    std::optional<Point> m_activationPoint; // where it takes off; none: the owner's cell
    int32_t m_explodeDelay = 0;
    int32_t m_hitDelay = 0;
    int32_t m_activationStep = 0;
    int32_t m_normalTargetCount = 0;
    int32_t m_comboTargetCount = 0; // of the butterflies that a combination leaves behind
    int32_t m_doubleComboTargetCount = 0;
    int32_t m_triggerId = 0; // whose reserved cells it shares; 0: those of its own tile
};

} // namespace Core::GameShared
