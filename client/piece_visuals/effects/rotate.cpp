/*
 * Lowers one local angle each frame by the step of the chosen clock times the speed.
 */
#include "client/piece_visuals/effects/rotate.h"

#include "client/piece_visuals/effects/time_step.h"
#include "engine/objects/transform.h"

void Rotate::OnAwake() { m_startAngles = transform()->localAngles(); }

void Rotate::OnEnable() {
    transform()->setLocalAngles(m_startAngles); // a pooled object begins each life like its first
    RegisterUpdate();
}

void Rotate::OnUpdate() {
    const Vector3 angles = transform()->localAngles();
    const float turn = TimeStepOf(m_clock) * m_speed;
    // The other two angles become 0, so of the start angles only the one about m_axis outlasts the
    // first update. At speed 90 a step of 0.1 takes z from 0 to -9.
    switch (m_axis) {
    case Axis::X:
        return transform()->setLocalAngles({angles.x - turn, 0, 0});
    case Axis::Y:
        return transform()->setLocalAngles({0, angles.y - turn, 0});
    case Axis::Z:
        return transform()->setLocalAngles({0, 0, angles.z - turn});
    }
}
