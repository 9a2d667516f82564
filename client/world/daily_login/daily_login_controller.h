#pragma once

#include "client/framework/components/landing_loop.h"
#include "engine/content/asset.h"

namespace Highfold::DailyLogin {

// Offers the reward of the day at each arrival in the world, as long as the game server's bundle waits for its claim.
class DailyLoginController : public Engine::DataAsset, public ILandingItem {
public:
    void Init() override {}
    bool RequireSequence() const override;
    Engine::Routine LandingSequence() override;
    bool IsBlocking() const override { return false; }

private:
    BOOST_DESCRIBE_CLASS(DailyLoginController, (Engine::DataAsset), (), (), ())
};

} // namespace Highfold::DailyLogin
