#pragma once

#include "core/mechanics/boosters/activation_delay.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/mechanics/boosters/line_arm.h"

#include <array>
#include <cstdint>
#include <optional>

namespace Core::GameShared {

// Clears its row or its column, one cell further to both sides with every step.
class BoosterLineCleanerComponent final : public BoosterComponent {
public:
    // What a combination made of it: a row and a column, three of each, or nothing.
    enum class CombinationType : int32_t { None = 0, Cross = 1, Wide = 2, Destroy = 3 };

    using BoosterComponent::BoosterComponent;

    ComponentType GetComponentType() const override { return ComponentType::BoosterLineCleaner; }
    BoosterType GetBoosterType() const override { return BoosterType::LineCleaner; }
    BoosterCombinations GetCombination() const override;
    BoosterActivationDirection ActivationDirection() const override { return m_direction; }
    bool DestroyedByCombination() const override { return m_combination == CombinationType::Destroy; }

    BoosterActivationDirection Direction() const { return m_direction; }
    CombinationType GetCombinationType() const { return m_combination; }

    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    void Combined(Gamelogic* gamelogic, BoosterComponent* booster, bool isSelected) override;
    bool WillRotateIfCombined(Gamelogic* gamelogic, BoosterComponent* booster, bool isSelected) const override;
    // Sorted by the distance from the booster.
    void GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) override;

    void Reset() override;
    void StartActivation(Gamelogic* gamelogic) override;
    bool Step(BoosterChainResolver* chainResolver) override;
    bool EndActivation() override;

private:
    // The two arms of the line itself, then those of the lines beside it.
    using Arms = std::array<LineArm, 6>;

    bool ClearsRow() const;
    bool ClearsColumn() const;
    Point Centre() const;
    void StartArms(const Grid& grid);
    void StepArms(BoosterChainResolver& chainResolver, Arms& arms, BoosterActivationDirection direction);
    bool AreBlocked(const Arms& arms) const;
    int32_t ArmsInUse() const;

    BoosterActivationDirection m_direction = BoosterActivationDirection::Horizontal;
    CombinationType m_combination = CombinationType::None;
    std::optional<Point> m_activationPoint; // none: the owner's cell
    int32_t m_activationStep = 0;           // how far the arms have come
    ActivationDelay m_delay;
    Arms m_horizontalArms;
    Arms m_verticalArms;
    BoosterHits m_hits;
};

} // namespace Core::GameShared
