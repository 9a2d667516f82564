#pragma once

#include "client/online/backend/player_comm.h"
#include "client/services/inbox/inbox_interfaces.h"

#include <optional>

namespace Puzzle::PlayerCommunication {

class PlayerCommControllerLogic;

// A button of a message. Pressing it runs the action, if there is one, and closes the popup.
struct ButtonData {
    std::string label;
    std::string color; // names a sprite of the popup
    std::function<void(const ButtonData& pressed)> action;
    std::string url;
};

// A message of the backend as the inbox shows it. It owns its image and the download of it.
class MessageData {
public:
    using Message = Velcor::PlayerComm::Message;

    MessageData(std::shared_ptr<const Message> message, PlayerCommControllerLogic& logic, std::string feed);
    MessageData(const MessageData&) = delete;
    MessageData& operator=(const MessageData&) = delete;
    ~MessageData() { Dispose(); }

    bool IsValid() const;
    bool HasRewards() const { return rewards.has_value(); }
    void PutAway(); // without a button: it counts as read, unless it has gifts or is to come again
    void Dispose();

    std::string titleText, bodyTitleText, bodyText;
    std::string url;
    std::string assetCdnUri;
    Ref<Engine::Sprite> assetImage; // none until it has arrived
    std::optional<ButtonData> buttonA, buttonB;
    const std::shared_ptr<const Message> message;
    const std::string feedType;
    std::string counter;                      // "2/5"
    std::optional<PlayerCommRewards> rewards; // empty when all are claimed, none when it never had any
    Engine::Routine download;

private:
    using CustomElements = std::vector<const Velcor::PlayerComm::CustomContentElement*>;

    std::optional<ButtonData> GetButtonData(const CustomElements& elements, const std::string& key);

    PlayerCommControllerLogic& m_logic;
};

} // namespace Puzzle::PlayerCommunication
