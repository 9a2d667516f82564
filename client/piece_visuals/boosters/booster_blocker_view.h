#pragma once

#include "client/framework/components/behaviour.h"

namespace Dunmere {

// On a piece that stops the effects of boosters. While it is enabled, the board knows it.
class BoosterBlockerView : public Kesmar::Behaviour {
public:
    void OnEnable() override { SetActive(true); }
    void disable() override { SetActive(false); }
    void SetActive(bool active); // on: only while it is enabled

private:
    BOOST_DESCRIBE_CLASS(BoosterBlockerView, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
