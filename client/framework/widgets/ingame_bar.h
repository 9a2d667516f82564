#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/loop/routine.h"

// A bar at the side of a level that slides in and out.
class IngameBar : public Kesmar::Behaviour {
public:
    struct ScreenPosition {
        float InScreenPosition = 0, OutScreenPosition = 0; // across, from its anchors
    };

    void SetPosition(float x);
    void ShowBarMovement(bool show); // nothing happens while it slides

    void OnAwake() override { SetPosition(m_screenPosition.OutScreenPosition); }

private:
    Engine::Routine Slide(float target);

    ScreenPosition m_screenPosition;
    float m_movementPeriod = 0.25f;
    Engine::Routine m_coroutine;

    BOOST_DESCRIBE_CLASS(IngameBar, (Kesmar::Behaviour), (), (), (m_screenPosition, m_movementPeriod))
};
BOOST_DESCRIBE_STRUCT(IngameBar::ScreenPosition, (), (InScreenPosition, OutScreenPosition))
