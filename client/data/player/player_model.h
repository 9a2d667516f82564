/*
 * Declares the component that gives the inbox one object for two interfaces, so that a single Init
 * serves both.
 */
#pragma once

#include "client/common.h"
#include "client/services/inbox/inbox_interfaces.h"
#include "client/services/inbox/nimbus_controller.h"
#include "engine/objects/scene_object.h"

namespace Dunmere {
class Player;
}

// The player as the inbox sees them. It stands beside the `Player`, and announces itself when it starts.
class PlayerModel : public Engine::Component,
                    public Puzzle::PlayerCommunication::IPlayerCommModel,
                    public Highfold::NimbusSystem::INimbusModel {
public:
    using PlayerCommRewards = Puzzle::PlayerCommunication::PlayerCommRewards;

    // Call it right after adding the component, as Player::OnAwake does. GetRewardIcon,
    // UpdatePlayerState and ClaimReward use the player without checking for it.
    void Init(Ref<Dunmere::Player> player);

    Ref<Engine::Component> Behaviour() override { return this; }
    std::shared_ptr<Velcor::Session> Session() const override;
    Ref<Engine::Sprite> GetRewardIcon(const std::string& type) const override;
    void UpdatePlayerState(std::function<void()> flushComplete) override;
    void ClaimReward() override;
    Ref<Puzzle::PlayerCommunication::IPlayerCommRewardPopup> CreateRewardPopup() override;
    // The callback may be empty, and may run before this method returns if there is no HUD.
    void AnimateReward(const PlayerCommRewards& rewards, std::function<void()> done) override;
    // It is a coroutine that ends when the animation is done or the HUD is gone.
    Engine::Routine AnimateRewardSequence(PlayerCommRewards rewards) override;
    void StartHelpDesk() override;
    bool IsBusy() const override;
    void SetUI(bool visible) override;

private:
    void start() override;

    // Empty until Init has run.
    Ref<Dunmere::Player> m_player;

    BOOST_DESCRIBE_CLASS(PlayerModel, (Engine::Component), (), (), ())
};
