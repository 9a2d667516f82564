#pragma once

#include "client/framework/components/landing_loop.h"
#include "client/framework/views/popup.h"
#include "engine/content/asset.h"

namespace Dunmere {

// This version of the game may not be played any more. The only way on leads to the store.
class ForceUpdatePopup : public Kesmar::UI::Popup {
public:
    void OpenStorePage();
    void Close() override {}

private:
    BOOST_DESCRIBE_CLASS(ForceUpdatePopup, (Kesmar::UI::Popup), (OpenStorePage), (), ())
};

} // namespace Dunmere

// Holds the landing loop with that popup when the configuration demands an update.
class ForceUpdateController : public Engine::DataAsset, public ILandingItem {
public:
    void Init() override {}
    bool RequireSequence() const override;
    Engine::Routine LandingSequence() override;
    bool IsBlocking() const override { return false; }

private:
    BOOST_DESCRIBE_CLASS(ForceUpdateController, (Engine::DataAsset), (), (), ())
};
