#pragma once

#include "client/common.h"
#include "client/framework/components/mvc_concept.h"
#include "engine/drawing/assets/sprite.h"
#include "engine/loop/routine.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Velcor {
class Session;
}

// The inbox shows the messages that the backend has for the player. It knows the game through these interfaces alone.
namespace Puzzle::PlayerCommunication {

class IPlayerCommModel;
class MessageData;

// What comes with a message.
struct PlayerCommReward {
    std::string type; // of a consumable
    std::int64_t amount = 0;
};
using PlayerCommRewards = std::vector<PlayerCommReward>;

class IPlayerCommPopupBase {
public:
    virtual ~IPlayerCommPopupBase() = default;
    virtual bool IsOpen() const = 0;
};

// Shows a message.
class IPlayerCommPopup : public IPlayerCommPopupBase {
public:
    virtual void SetupComm(std::shared_ptr<MessageData> data, Ref<IPlayerCommModel> model) = 0;
    virtual void Close() = 0;
};

// Shows its rewards.
class IPlayerCommRewardPopup : public IPlayerCommPopupBase {
public:
    virtual void Setup(const std::string& title, const std::string& subText, const PlayerCommRewards& rewards) = 0;
    virtual void Loading() = 0; // while they are being claimed
    virtual void Close() = 0;
};

// Says that they could not be claimed.
class IPlayerCommErrorPopup : public IPlayerCommPopupBase {
public:
    virtual void Setup(std::function<void()> onSupport) = 0;
};

// What the inbox needs of the player.
class IPlayerCommModel : public Kesmar::MVCConcept::IModel {
public:
    virtual Ref<Engine::Component> Behaviour() = 0;                               // hosts routines for the whole run
    virtual std::shared_ptr<Velcor::Session> Session() const = 0;                 // none in Offline
    virtual Ref<Engine::Sprite> GetRewardIcon(const std::string& type) const = 0; // none for an unknown one
    virtual void UpdatePlayerState(std::function<void()> flushComplete) = 0;      // from the game server
    virtual void ClaimReward() = 0; // rewards that were claimed on the backend arrive as bundles: takes them
    virtual Ref<IPlayerCommRewardPopup> CreateRewardPopup() = 0;
    virtual void AnimateReward(const PlayerCommRewards& rewards, std::function<void()> done) = 0; // into the HUD
    virtual Engine::Routine AnimateRewardSequence(PlayerCommRewards rewards) = 0;
    virtual void StartHelpDesk() = 0;
    virtual bool IsBusy() const = 0;      // with something that no letter may interrupt, such as a popup
    virtual void SetUI(bool visible) = 0; // hiding the HUD closes all popups too
};

// What the inbox's logic needs of its asset.
class IPlayerCommController {
public:
    virtual ~IPlayerCommController() = default;
    virtual Ref<IPlayerCommPopup> CreateMessagePopup() = 0;
    virtual Ref<IPlayerCommErrorPopup> CreateErrorPopup() = 0;
    virtual const std::vector<std::string>& Feeds() const = 0;
};

// The inbox has none but its popups.
class IPlayerCommView : public Kesmar::MVCConcept::IView {};

} // namespace Puzzle::PlayerCommunication
