#pragma once

#include "client/common.h"
#include "client/framework/graphics/particle_utils.h"
#include "client/framework/tasks/game_time_manager.h"

#include <optional>

// Moves its object evenly.
class Move : public Kesmar::Behaviour {
public:
    float TimeScale = 1;

    void OnEnable() override;
    void disable() override { Stop(); }
    void OnUpdate() override;
    void Stop() { UnregisterUpdate(); }

    Vector3 Speed() const { return {m_xSpeed, m_ySpeed, m_zSpeed}; } // units a second
    void SetSpeed(Vector3 speed);
    GameTimeManager::Group Clock() const { return m_clock; }
    void SetClock(GameTimeManager::Group clock) { m_clock = clock; }

private:
    float m_xSpeed = 0, m_ySpeed = 0, m_zSpeed = 0;
    GameTimeManager::Group m_clock = GameTimeManager::Group::None; // none: the time of the engine
    bool m_isFirstUpdate = true;                                   // which does not move it yet

    BOOST_DESCRIBE_CLASS(Move, (Kesmar::Behaviour), (), (), (m_xSpeed, m_ySpeed, m_zSpeed, m_clock))
};

// Stops a Move on the same object when it comes to the edge of a box.
class MoveStopper : public Kesmar::Behaviour {
public:
    struct Bounds {
        Vector2 min, max;
    };

    void OnStart() override;
    void OnEnable() override;
    void OnLateUpdate() override;
    void SetBounds(Bounds bounds) { m_bounds = bounds; } // as told to the parent

private:
    void StopMoving();

    // Set by the template
    Ref<Engine::SceneObject> m_fxOnStop;
    std::vector<Ref<Engine::SceneObject>> m_hideOnStop;
    bool m_stopEmission = false;

    std::optional<Bounds> m_bounds;
    Ref<Move> m_move;
    bool m_isActive = true;
    Kesmar::ParticleUtils::Systems m_particleSystems; // that it has stopped
    std::vector<Kesmar::ParticleUtils::EmissionSettings> m_particleSystemSettings;

    BOOST_DESCRIBE_CLASS(MoveStopper, (Kesmar::Behaviour), (), (), (m_fxOnStop, m_hideOnStop, m_stopEmission))
};
