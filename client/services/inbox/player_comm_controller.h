#pragma once

#include "client/framework/components/landing_loop.h"
#include "client/services/inbox/player_comm_controller_logic.h"

namespace Puzzle::PlayerCommunication {

// The inbox as a landing item: an asset that names the feeds and opens the popups, and leaves the rest to its logic.
// `InitController` must come before the player starts, whose signal the logic must hear.
class PlayerCommController : public Kesmar::MVCConcept::Controller<PlayerCommControllerLogic>,
                             public IPlayerCommController,
                             public ILandingItem {
public:
    Ref<IPlayerCommPopup> CreateMessagePopup() override;
    Ref<IPlayerCommErrorPopup> CreateErrorPopup() override;
    const std::vector<std::string>& Feeds() const override { return m_feeds; }

    void Init() override;
    bool RequireSequence() const override { return true; } // the sync may not have answered yet
    Engine::Routine LandingSequence() override;
    bool IsBlocking() const override { return false; }

private:
    std::vector<std::string> m_feeds;

    BOOST_DESCRIBE_CLASS(PlayerCommController, (Kesmar::MVCConcept::Controller<>), (), (), (m_feeds))
};

} // namespace Puzzle::PlayerCommunication
