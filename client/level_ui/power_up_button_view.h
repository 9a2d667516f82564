#pragma once

#include "client/framework/behaviour.h"
#include "core/mechanics/power_up_config.h"

namespace Dunmere {

class GameScene;

// Aims a power-up. For now it shows none and cannot be pressed.
class PowerUpButtonView : public Kesmar::Behaviour {
public:
    void SetPowerUp(const Core::GameShared::PowerUpConfig&, Engine::Ref<GameScene>) {}

private:
    BOOST_DESCRIBE_CLASS(PowerUpButtonView, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
