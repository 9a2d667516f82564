#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"

namespace Dunmere {

namespace Data {
class PowerUpData;
}

// Says what the aimed power-up does. It is not shown yet.
class PowerUpInfoTooltip : public Kesmar::Behaviour {
public:
    void SetPowerUp(Ref<Data::PowerUpData>) {}

private:
    BOOST_DESCRIBE_CLASS(PowerUpInfoTooltip, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
