/*
 * Runs the inbox from sync to reward. InitPlayerComm asks the backend for messages, and the answer
 * fills m_messageData with the unread ones that can be shown while their images load. At the
 * landing, ProcessMessagesSequence waits for m_syncDone, takes the list and shows one message at a
 * time. A pressed button calls ProcessMessage, which puts the state of the claim into m_response;
 * the sequence reads it once the popup is closed and goes on to the rewards.
 */
#include "client/services/inbox/player_comm_controller_logic.h"

#include "base/text.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/views/popup.h"
#include "client/online/backend/session.h"
#include "engine/web/web_request.h"

#include <functional>
#include <stdexcept>
#include <utility>

namespace Puzzle::PlayerCommunication {

using Kesmar::UI::Localizer;
using ModelSignal = Kesmar::MVCConcept::ModelCreated<IPlayerCommModel>;
using Velcor::PlayerComm;

static constexpr std::uint32_t MostMessages = 50;
static constexpr float ImageTimeout = 30; // seconds
// 32 << 20 is 33,554,432, the limit for the answer of an image request.
static constexpr std::size_t LargestImage = 32 << 20;

static void LogInbox(const std::string& text) { Engine::Log::info("[PlayerComm] " + text); }

// With the first argument bound, this fits the failure callbacks of PlayerComm.
static void LogIssue(const std::string& what, PlayerComm::ErrorCode code, const std::string& text) {
    LogInbox(what + " issue " + std::string(Base::enumName(code)) + " - " + text);
}

PlayerCommControllerLogic::PlayerCommControllerLogic() {
    Signals::Register<ModelSignal, &PlayerCommControllerLogic::ModelCreated>(this);
}

PlayerCommControllerLogic::~PlayerCommControllerLogic() {
    Signals::Unregister<ModelSignal, &PlayerCommControllerLogic::ModelCreated>(this);
    Dispose();
}

// Only checks the model that was announced and does not store it.
void PlayerCommControllerLogic::ModelCreated(Ref<IPlayerCommModel> model) {
    Engine::Log::info("[EventController] Register model");
    if (!model) throw std::runtime_error("Missing IEventModel Object");
}

void PlayerCommControllerLogic::ClearPlayerComm() {
    // Disposed before it is let go, because the failure callback of its sync shares ownership and
    // asks IsDisposed later.
    if (m_playerComm) m_playerComm->Dispose();
    m_playerComm = nullptr;
}

void PlayerCommControllerLogic::Dispose() {
    ClearPlayerComm();
    // Data that nobody else holds is destroyed here, which also stops its download.
    m_messageData.clear();
}

// Fetching

void PlayerCommControllerLogic::InitPlayerComm() {
    Dispose(); // the world may have been left before its landing
    const auto session = Model()->Session();
    // Without a session or a player there is nothing to fetch. That counts as done, or the landing
    // would wait for an answer that never comes.
    m_syncDone = !session || !session->GetCurrentPlayer();
    if (m_syncDone) return;

    m_playerComm = std::make_shared<PlayerComm>(session, m_controller->Feeds(), MostMessages);
    const auto answered = [this] {
        m_syncDone = true;
        TakeUnreadMessages();
    };
    // Holding the service keeps it alive for the IsDisposed test, even after m_playerComm points
    // to a newer one.
    const auto failed = [this, service = m_playerComm](PlayerComm::ErrorCode code, const std::string& text) {
        if (service->IsDisposed()) return; // a newer sync has replaced it, and that one ends the wait
        LogIssue("Message", code, text);
        // A failed sync also ends the wait; the landing then finds no messages and leaves.
        m_syncDone = true;
    };
    m_playerComm->Sync(answered, failed);
}

void PlayerCommControllerLogic::TakeUnreadMessages() {
    const auto take = [this](const auto& messages, const std::string& feed, const char* whenRead) {
        for (const auto& message : messages) {
            if (message->MarkedAsRead()) {
                LogInbox(whenRead + message->Name);
            } else {
                AddMessage(message, feed);
            }
        }
    };
    for (const std::string& feed : m_controller->Feeds()) {
        // A feed without an entry gives null and is passed over.
        if (const auto* messages = m_playerComm->GetFeedMessages(feed))
            take(*messages, feed, "Message already delivered ");
    }
    // Added last, so direct messages are shown first: the landing goes through the list from its
    // end.
    take(m_playerComm->GetDirectMessages(), "DirectMessage", "Direct message already delivered ");
}

void PlayerCommControllerLogic::AddMessage(std::shared_ptr<const MessageData::Message> message,
                                           const std::string& feed) {
    const auto data = std::make_shared<MessageData>(std::move(message), *this, feed);
    // IsValid also refuses missing texts or buttons, so this log line covers those cases too.
    if (!data->IsValid()) return LogInbox("Discard message, wrong reward information");
    m_messageData.push_back(data);
    if (data->assetCdnUri.empty()) return;
    // The data owns this routine. A shared pointer in it would make the two own each other, and
    // neither would be freed.
    data->download = GetTextureSequence(data.get());
    // Starts before the landing, so the image may arrive before or after its popup opens.
    Engine::start(Model()->Behaviour(), data->download);
}

// The data stops this before it goes.
Engine::Routine PlayerCommControllerLogic::GetTextureSequence(MessageData* data) {
    const auto request = std::make_shared<Engine::WebRequest>("GET", data->assetCdnUri);
    request->timeout = ImageTimeout;
    request->maxAnswer = LargestImage;
    request->send();
    co_yield request;
    // A failed download is only logged; the message stays in the list and is shown without its
    // image.
    if (!request->error().empty()) {
        Engine::Log::info(request->error());
    } else if (const auto texture = request->texture()) {
        LogInbox("Texture ready");
        data->assetImage =
            Engine::makeAsset<Engine::Sprite>(data->message->Name, texture, Engine::Rect{{}, texture->size()});
    }
    // Fires after a failure as well, so a listener need not wait for an image that will not come.
    RaiseTextureReady->fire(*data);
}

// Showing

namespace {

// A popup of a sequence. Popups outlive the scene and sequences do not, so it is closed when its sequence ends.
template<class Popup> class OwnedPopup {
public:
    explicit OwnedPopup(Ref<Popup> popup) : m_popup(popup) {}
    // A copy would destroy the same popup a second time.
    OwnedPopup(const OwnedPopup&) = delete;
    ~OwnedPopup() {
        // The inbox's interfaces give no access to the object, so the popup is reached through its
        // UI class. One that is already gone gives null.
        const auto popup = Engine::as<Kesmar::UI::Popup>(m_popup);
        // A popup that is already disappearing is left to finish by itself.
        if (popup && !popup->IsDisappearing()) Engine::destroy(popup->object());
    }

    explicit operator bool() const { return bool(m_popup); } // somebody may have closed all popups
    bool IsOpen() const { return m_popup && m_popup->IsOpen(); }
    const Ref<Popup>& operator->() const { return m_popup; }

private:
    const Ref<Popup> m_popup;
};

} // namespace

Engine::Routine PlayerCommControllerLogic::ProcessMessagesSequence() {
    // Two landings can overlap. The second waits, and then finds that nothing is left.
    while (!m_landing.expired()) co_yield Engine::NextFrame();
    // Its value is never read, only its lifetime counts: it goes with this routine's frame, even
    // if the routine is stopped halfway, and so lets the next landing in.
    const auto turn = std::make_shared<const bool>();
    m_landing = turn;

    Model()->ClaimReward(); // of earlier messages, whose rewards have arrived only since
    while (!m_syncDone) co_yield Engine::NextFrame();
    // Leaves before the HUD is touched, so a landing without messages changes nothing on the
    // screen.
    if (m_messageData.empty()) co_return;
    while (Model()->IsBusy()) co_yield Engine::NextFrame(); // the world is free to use while the sync is under way
    // The sequence now owns the messages. A new sync clears m_messageData without taking away the
    // one on show, and an overlapping landing finds the list empty.
    const auto messages = std::exchange(m_messageData, {});

    Model()->SetUI(false);
    for (std::size_t shown = 1; shown <= messages.size(); ++shown) {
        // Counts from the end: with three messages, the first shown has index 2 and counter "1/3",
        // the last has index 0 and "3/3".
        const auto& data = messages[messages.size() - shown];
        data->counter = Base::toText(shown) + "/" + Base::toText(messages.size());
        const Engine::Routine showing = MessageSequence(data);
        co_yield showing;
        // Frees the image now; the list would otherwise keep each one until the last message is
        // closed.
        data->Dispose();
    }
    Model()->SetUI(true);
}

Engine::Routine PlayerCommControllerLogic::MessageSequence(std::shared_ptr<MessageData> data) {
    LogInbox("Open " + data->message->Name);
    // Clears the previous message's claim. Otherwise closing this one without a claim would start
    // a reward sequence with the old answer.
    m_response = nullptr;
    const OwnedPopup popup(m_controller->CreateMessagePopup());
    popup->SetupComm(data, Model());
    while (popup.IsOpen()) co_yield Engine::NextFrame();
    LogInbox("Close " + data->message->Name);
    if (!m_response) co_return; // rewards that were not claimed come again with their message

    // The rewards exist here, because ProcessMessage sets a response only for data that has them.
    const Engine::Routine rewarding = RewardSequence(*data->rewards);
    co_yield rewarding;
}

Engine::Routine PlayerCommControllerLogic::RewardSequence(PlayerCommRewards rewards) {
    const OwnedPopup popup(Model()->CreateRewardPopup());
    // The answer may already be there, and then the loading state is skipped.
    if (*m_response == ServerResponse::Waiting) popup->Loading();
    while (*m_response == ServerResponse::Waiting) co_yield Engine::NextFrame();

    if (*m_response == ServerResponse::Failed) {
        // The error popup is opened before the reward popup is closed. The sequence waits for it
        // and ends without animating or taking anything.
        const OwnedPopup error(m_controller->CreateErrorPopup());
        error->Setup([model = Model()] { model->StartHelpDesk(); });
        // The player may have closed the popup during the wait, so it is tested again here and
        // below.
        if (popup) popup->Close();
        while (error.IsOpen()) co_yield Engine::NextFrame();
        co_return;
    }
    if (popup) popup->Setup(Localizer::Localize("REWARD/title"), Localizer::Localize("REWARD/message"), rewards);
    while (popup.IsOpen()) co_yield Engine::NextFrame();
    // The rewards fly only after their popup has closed.
    const Engine::Routine flying = Model()->AnimateRewardSequence(rewards);
    co_yield flying;
    // If the sequence is stopped before this point, the call at the start of the next landing
    // takes the rewards.
    Model()->ClaimReward();
}

void PlayerCommControllerLogic::ProcessMessage(const MessageData& data) {
    // Reading and viewing are reported separately, and their outcome is only logged; neither holds
    // up the claim.
    m_playerComm->MarkMessageAsRead(
        *data.message, [] { LogInbox("Successfully marked message as read"); },
        std::bind_front(LogIssue, "Message read"));
    m_playerComm->ReportViewEvent(
        *data.message, [] { LogInbox("Successfully marked message as viewed"); },
        std::bind_front(LogIssue, "Message view"));
    if (!data.HasRewards()) return;

    // Set before the claim is sent, as both callbacks copy the pointer. The button's action runs
    // before its popup closes, so MessageSequence finds the response in place.
    m_response = std::make_shared<ServerResponse>(ServerResponse::Waiting);
    const auto claimed = [model = Model(), response = m_response] {
        LogInbox("Successfully marked message reward as claimed");
        // A successful claim is not yet Success: the state stays Waiting until the player's state
        // has been updated too, and the reward popup keeps loading for that long.
        model->UpdatePlayerState([response] { *response = ServerResponse::Success; });
    };
    const auto failed = [response = m_response](PlayerComm::ErrorCode code, const std::string& text) {
        LogIssue("Message claim", code, text);
        *response = ServerResponse::Failed;
    };
    m_playerComm->ClaimMessageReward(*data.message, claimed, failed);
}

} // namespace Puzzle::PlayerCommunication
