#pragma once

#include "client/common.h"
#include "client/piece_visuals/boosters/lightning_booster_view.h"

namespace Dunmere {

class IConsumerVisuals;

// A consumer that sends bolts from its middle when it is full. They all look alike, whatever they strike.
class DamageRandomView : public LightningBoosterView {
public:
    void PostInit(MatchGroup group) override;
    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;

protected:
    int HitDelaySteps() const override;
    const LightningFX* GetLightningFx(MatchGroup group) const override;
    Vector3 LightningStartGridPosition() const override;

private:
    Ref<IConsumerVisuals> m_consumerVisuals; // or none

    BOOST_DESCRIBE_CLASS(DamageRandomView, (LightningBoosterView), (), (), ())
};

} // namespace Dunmere
