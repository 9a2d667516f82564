#pragma once

#include "client/framework/components/landing_loop.h"
#include "engine/content/asset.h"

namespace Highfold::Shop {

// Opens the shop when bought goods wait to be shown and claimed: as the player comes to the world, and when they have
// arrived there, as soon as the player is free.
class ShopLandingItem : public Engine::DataAsset, public ILandingItem {
public:
    void Init() override;
    bool RequireSequence() const override;
    Engine::Routine LandingSequence() override;
    bool IsBlocking() const override { return false; }

private:
    void GoodsMayHaveArrived();

    BOOST_DESCRIBE_CLASS(ShopLandingItem, (Engine::DataAsset), (), (), ())
};

} // namespace Highfold::Shop
