#pragma once

#include "client/services/inbox/message_data.h"
#include "engine/loop/per_run.h"
#include "engine/objects/event.h"

namespace Puzzle::PlayerCommunication {

// Fetches the unread messages when the world starts, shows them one after another at its landing, and hands out their
// rewards. It lives as long as its controller, so for the whole run.
class PlayerCommControllerLogic
    : public Kesmar::MVCConcept::ControllerLogic<IPlayerCommController, IPlayerCommModel, IPlayerCommView> {
public:
    enum class ServerResponse : int { Waiting = 0, Success = 1, Failed = 2 };

    // The download of a message's image has ended, with the image or without it.
    static inline Engine::PerRun<Engine::Event<const MessageData&>> RaiseTextureReady;

    PlayerCommControllerLogic();
    ~PlayerCommControllerLogic() override;

    void InitPlayerComm(); // begins a sync
    Engine::Routine ProcessMessagesSequence();
    void ProcessMessage(const MessageData& data); // tells the backend that it is read, and claims its rewards
    void ClearPlayerComm();
    void Dispose();

private:
    void ModelCreated(Ref<IPlayerCommModel> model);
    void TakeUnreadMessages();
    void AddMessage(std::shared_ptr<const MessageData::Message> message, const std::string& feed);
    static Engine::Routine GetTextureSequence(MessageData* data);
    Engine::Routine MessageSequence(std::shared_ptr<MessageData> data);
    Engine::Routine RewardSequence(PlayerCommRewards rewards);

    std::shared_ptr<Velcor::PlayerComm> m_playerComm;
    // None until the message that is shown has sent its claim. Each claim has its own, so a late answer reaches no
    // other.
    std::shared_ptr<ServerResponse> m_response;
    std::vector<std::shared_ptr<MessageData>> m_messageData; // the last is shown first
    bool m_syncDone = false;
    std::weak_ptr<const void> m_landing; // held by the sequence that has its turn, however that ends
};

} // namespace Puzzle::PlayerCommunication
