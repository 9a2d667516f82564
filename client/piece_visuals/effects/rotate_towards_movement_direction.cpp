/*
 * Compares the position in each late update with the one before, and turns the object about z
 * towards the difference. Enabling takes a new position, time and rotation, so the jump of a
 * reused object to its new place does not count as movement.
 */
#include "client/piece_visuals/effects/rotate_towards_movement_direction.h"

#include "engine/loop/time.h"
#include "engine/objects/transform.h"

#include <cmath>

void RotateTowardsMovementDirection::OnAwake() {
    m_startRotation = transform()->angles();
    RegisterLateUpdate();
}

void RotateTowardsMovementDirection::OnEnable() {
    m_previousPosition = transform()->position();
    m_startTime = Engine::Time::now();
    transform()->setAngles(m_startRotation);
}

void RotateTowardsMovementDirection::OnLateUpdate() {
    const Vector3 movement = transform()->position() - std::exchange(m_previousPosition, transform()->position());
    // Standing still gives no direction, so the last angle stays.
    if (movement.length() <= 0) return;
    Vector3 angles = transform()->angles();
    angles.z = std::atan2(movement.y, movement.x) / Engine::Degrees + m_offset;
    const float eased = m_easeInDuration > 0 ? float(Engine::Time::now() - m_startTime) / m_easeInDuration : 1;
    if (eased < 1) { // the shorter way round
        // From 170 to -170 the difference is -340, which becomes 20, so half way through the angle
        // is 180.
        const float turn = std::remainder(angles.z - m_startRotation.z, 360.f);
        angles.z = m_startRotation.z + turn * eased;
    }
    transform()->setAngles(angles);
}
