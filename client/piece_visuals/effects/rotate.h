/*
 * Updates are registered only between OnEnable and disable, so a disabled object keeps its last
 * angle.
 */
#pragma once

#include "client/common.h"
#include "client/framework/tasks/game_time_manager.h"

// Turns evenly about one axis.
class Rotate : public Kesmar::Behaviour {
public:
    enum class Axis : int { X = 0, Y = 1, Z = 2 };
    BOOST_DESCRIBE_NESTED_ENUM(Axis, X, Y, Z)

    void OnAwake() override;
    void OnEnable() override;
    void disable() override { UnregisterUpdate(); }
    void OnUpdate() override;

private:
    Axis m_axis = Axis::Z;
    float m_speed = 1; // degrees a second, clockwise
    GameTimeManager::Group m_clock = GameTimeManager::Group::None;

    // Taken from the object in OnAwake and put back by each OnEnable, so it is not among the
    // described members below.
    Vector3 m_startAngles;

    BOOST_DESCRIBE_CLASS(Rotate, (Kesmar::Behaviour), (), (), (m_axis, m_speed, m_clock))
};
