#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "engine/math/vector.h"

// Turns its object the way it moves.
class RotateTowardsMovementDirection : public Kesmar::Behaviour {
public:
    void OnAwake() override;
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    float m_offset = 0;         // in degrees, of a picture that does not look to the right
    float m_easeInDuration = 0; // in seconds after it has been enabled

    Vector3 m_previousPosition;
    Vector3 m_startRotation; // three angles
    double m_startTime = 0;

    BOOST_DESCRIBE_CLASS(RotateTowardsMovementDirection, (Kesmar::Behaviour), (), (), (m_offset, m_easeInDuration))
};
