#pragma once

#include "client/framework/components/behaviour.h"

namespace Dunmere {

// Beside a button: the back key presses it. If it lies in a popup, only while that is the topmost one.
class BackButtonHandler : public Kesmar::Behaviour {
public:
    void OnEnable() override;
    void disable() override;

private:
    bool HandleBackButton();

    bool m_validatePopup = true;

    BOOST_DESCRIBE_CLASS(BackButtonHandler, (Kesmar::Behaviour), (), (), (m_validatePopup))
};

} // namespace Dunmere
