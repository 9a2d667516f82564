#pragma once

#include "client/board_view/visuals/armature_visuals.h"
#include "client/common.h"

#include <vector>

namespace Dunmere {

enum class ThunderCloudAnimations : int { None, Idle1, Idle2, Rumble, Strike };

// A storm cloud that elevators rise to. When one arrives, a rumble runs through all clouds of the board; when the cloud
// is activated, a bolt shoots down its column.
class ElevatorThunderTargetVisuals : public ArmatureVisuals<ThunderCloudAnimations> {
public:
    enum class ThunderState : int { None, Idle, Rumble, Strike };
    BOOST_DESCRIBE_NESTED_ENUM(ThunderState, None, Idle, Rumble, Strike)

    // Nothing that happens on the board moves a cloud.
    struct Animations : IAnimations {
        using Type = ThunderCloudAnimations;

        ArmatureVisualsAnimation idle, idle2, rumble, strike;

        Animations() { idle.loop = idle2.loop = true; }
        const ArmatureVisualsAnimation* GetAnimation(Type type) const override;
        Type Idle() const override { return Type::Idle1; }
        Type Damaged() const override { return Type::None; }
        Type Collected() const override { return Type::None; }
        Type Cleared() const override { return Type::None; }
        Type Replaced() const override { return Type::None; }
        Type Cascading() const override { return Type::None; }
        Type Cascaded() const override { return Type::None; }
    };

    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void PostInit(MatchGroup group) override;
    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;

    void ElevatorArrived();
    void Rumble(Point origin); // the later, the farther that column is

    // For developers
    void TestStrike();
    void TestRumble();

private:
    ThunderCloudAnimations Idle() const; // neighbours differ
    std::vector<Ref<ElevatorThunderTargetVisuals>> AllElevatorTargetVisuals() const;
    void SetState(ThunderState state);
    void Rest();

    Task CoRumble(float delay);
    Task CoStrikeAnimation(); // until it is ready to fire
    Task CoCleanupStrikeAnimation(Running animationTask);
    Task CoFireObject(Ref<Engine::SceneObject> blueprint, int x, int y);
    Task CoTestStrike();

    // Set by the template
    Animations m_animations;
    Ref<Engine::SceneObject> m_activationFx;
    float m_moveDuration = 0;        // of that effect
    float m_rumbleChainDelay = 0.1f; // for each column
    float m_strikeDelay = 0.4f;

    ThunderState m_state = ThunderState::None;
    bool m_readyToStrikeFlag = false;

    BOOST_DESCRIBE_CLASS(ElevatorThunderTargetVisuals, (ArmatureVisualsBase), (TestStrike, TestRumble), (),
                         (m_animations, m_activationFx, m_moveDuration, m_rumbleChainDelay, m_strikeDelay))
};
BOOST_DESCRIBE_STRUCT(ElevatorThunderTargetVisuals::Animations, (), (idle, idle2, rumble, strike))

} // namespace Dunmere
