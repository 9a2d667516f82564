/*
 * Fetches the player's mail, keeps it as typed messages and tells the backend what the player did
 * with them. Sync sends the request and Take replaces the whole cache with the answer, building
 * messages with MessageOf and their elements with ElementOfItsKind. The operations on one message
 * share CallAbout, which tells direct mail from feed mail by the object's dynamic type. Failed
 * requests pass through AsInboxError, which logs them and picks the error code.
 */
#include "client/online/backend/player_comm.h"

#include "base/clock.h"
#include "client/online/backend/session.h"
#include "engine/log/log.h"

#include <algorithm>
#include <limits>

namespace Velcor {

// The wire uses 0 for something that has not happened; it becomes the default Date. 1000 becomes
// one second after the start of 1970.
static Base::Date DateOrNever(std::int64_t milliseconds) {
    return milliseconds != 0 ? Base::Epoch + milliseconds * Base::Millisecond : Base::Date();
}

// Fills only the fields that differ by kind; MessageOf sets the common ones. What a wire field
// means depends on the type: `amount` is a quantity for a reward and a size for an asset.
static std::shared_ptr<PlayerComm::ContentElement> ElementOfItsKind(const Core::Wire::MailElement& sent) {
    using enum PlayerComm::ContentElementType;
    switch (sent.type) {
    case Link: {
        auto link = std::make_shared<PlayerComm::LinkContentElement>();
        link->Url = sent.value;
        return link;
    }
    case Text: {
        auto text = std::make_shared<PlayerComm::TextContentElement>();
        text->Value = sent.value;
        return text;
    }
    case Reward: {
        auto reward = std::make_shared<PlayerComm::RewardContentElement>();
        reward->ProductName = sent.value;
        reward->ProductQuantity = sent.amount;
        reward->ClaimTime = sent.done;
        return reward;
    }
    case Asset: {
        auto asset = std::make_shared<PlayerComm::AssetContentElement>();
        asset->Id = sent.name;
        asset->CdnUrl = sent.value;
        asset->MimeType = sent.format;
        asset->Size = sent.amount;
        return asset;
    }
    case Survey: {
        auto survey = std::make_shared<PlayerComm::SurveyContentElement>();
        survey->Id = sent.name;
        survey->Url = sent.value;
        survey->CompletionTime = DateOrNever(sent.done);
        return survey;
    }
    // An element of a type without a case still reaches the game, with its name and properties.
    default:
        return std::make_shared<PlayerComm::CustomContentElement>();
    }
}

template<class Kind> static std::shared_ptr<Kind> MessageOf(const Core::Wire::Mail& mail) {
    auto message = std::make_shared<Kind>();
    message->Name = mail.name;
    message->Id = mail.id;
    message->Properties = mail.properties;
    // Mail does not run out.
    message->Schedule = {DateOrNever(mail.received), Base::Date::ofTicks(std::numeric_limits<std::int64_t>::max())};
    for (const Core::Wire::MailElement& sent : mail.elements) {
        const auto element = ElementOfItsKind(sent);
        element->Name = sent.name;
        element->Type = sent.type;
        // A custom element brings its own type name in `format`; the others are named after their
        // enum value, such as "Reward".
        const bool isCustom = sent.type == PlayerComm::ContentElementType::Custom;
        element->TypeDefinitionName = isCustom ? sent.format : std::string(Base::enumName(sent.type));
        element->Properties = sent.properties;
        message->ContentElements.push_back(element);
    }
    return message;
}

// `logged` is kept as a bare pointer until the answer comes, so it must be a text that lives on,
// as the literals passed here do.
static auto AsInboxError(const char* logged, PlayerComm::ErrorCallback error) {
    return [logged, error = std::move(error)](const RequestFailure& why) {
        using enum PlayerComm::ErrorCode;
        Engine::Log::warning(logged + why.message);
        error(why.Choose(ErrorNetwork, ErrorInvalidParameters, ErrorOther), why.message);
    };
}

void PlayerComm::Feed::MovePosition(std::int64_t position) {
    // A lower position changes nothing: 5 after 7 leaves 7. The messages get copies, since
    // MarkedAsRead compares against the message's own FeedStatePosition.
    Position = std::max(Position, position);
    for (const auto& message : Messages) message->FeedStatePosition = Position;
}

void PlayerComm::Sync(SuccessCallback success, ErrorCallback error) {
    Require(success, error);
    const auto session = LiveSession();
    Call(
        Core::Wire::GetMail{BackendLocale(session ? session->Parameters().Locale : ""), m_feedNames, m_limit},
        [this, success](const Core::Wire::Mailbox& mailbox) {
            Take(mailbox);
            success();
        },
        AsInboxError("FetchMessages failed with error: ", error));
}

// Rebuilds the cache from nothing rather than merging. Messages the game still holds stay alive
// through their shared pointers, but are no longer updated from here.
void PlayerComm::Take(const Core::Wire::Mailbox& mailbox) {
    m_lastSyncTime = Base::now();
    m_directMessages.clear();
    for (const Core::Wire::Mail& mail : mailbox.direct) {
        const auto& message = m_directMessages.emplace_back(MessageOf<DirectMessage>(mail));
        message->MessageReceiveTime = DateOrNever(mail.received);
        message->ReadTime = DateOrNever(mail.read);
    }
    m_feeds.clear();
    for (const Core::Wire::MailFeed& sent : mailbox.feeds) {
        Feed feed{.Name = sent.name, .Id = sent.name};
        for (const Core::Wire::Mail& mail : sent.messages) {
            const auto& message = feed.Messages.emplace_back(MessageOf<FeedMessage>(mail));
            message->FeedId = feed.Id;
            message->FeedPosition = mail.position;
            message->CreationTime = DateOrNever(mail.received);
        }
        // Comes after the messages are in, because MovePosition writes to those present. With a
        // readPosition of 7, messages at 5 and 7 count as read and one at 9 does not.
        feed.MovePosition(sent.readPosition);
        m_feeds.push_back(std::move(feed));
    }
}

const PlayerComm::DirectMessages& PlayerComm::GetDirectMessages() const {
    Require();
    return m_directMessages;
}

// The pointer leads into m_feeds, so it is good only until the next Sync is answered.
const PlayerComm::FeedMessages* PlayerComm::GetFeedMessages(const std::string& feedName) const {
    Require();
    const auto feed = std::ranges::find(m_feeds, feedName, &Feed::Name);
    return feed != m_feeds.end() ? &feed->Messages : nullptr;
}

template<class Request>
void PlayerComm::CallAbout(const Message& message, LogTexts texts, SuccessCallback success, ErrorCallback error) {
    const auto* const ofFeed = dynamic_cast<const FeedMessage*>(&message);
    // Without a live session the kind is not looked at, and Call gets the text for that case.
    if (LiveSession() && !ofFeed && !dynamic_cast<const DirectMessage*>(&message)) {
        Engine::Log::warning(std::string(texts.operation) + ": Invalid message object");
        return Queue([error] { error(ErrorCode::ErrorInvalidParameters, "Invalid message object"); });
    }
    Call(
        Request{{message.Id, message.Name, ofFeed ? ofFeed->FeedId : ""}},
        [success](const Core::Wire::Done&) { success(); }, AsInboxError(texts.failed, error), texts.withoutSession);
}

void PlayerComm::MarkMessageAsRead(const Message& message, SuccessCallback success, ErrorCallback error) {
    Require(success, error);
    const char* failed = "MarkDirectMessageAsRead failed with error: ";
    if (const auto* const ofFeed = dynamic_cast<const FeedMessage*>(&message)) {
        failed = "MarkFeedReadPosition failed with error: ";
        // Takes copies of the id and position, since the message may be gone when the answer
        // comes. The feed is looked up anew because a Sync in between rebuilds m_feeds and may
        // drop it.
        success = [this, id = ofFeed->FeedId, position = ofFeed->FeedPosition, success] {
            const auto feed = std::ranges::find(m_feeds, id, &Feed::Id);
            if (feed != m_feeds.end()) feed->MovePosition(position);
            success();
        };
    }
    CallAbout<Core::Wire::MarkRead>(message, {"MarkMessageAsRead", SessionDisposedText, failed}, success, error);
}

void PlayerComm::ClaimMessageReward(const Message& message, SuccessCallback success, ErrorCallback error) {
    Require(success, error);
    const LogTexts texts{"ClaimMessageReward",
                         "ClaimDirectMessageReward: can't perform request - session was disposed!",
                         "ClaimReward failed with error: "};
    CallAbout<Core::Wire::ClaimGifts>(message, texts, success, error);
}

void PlayerComm::ReportViewEvent(const Message& message, SuccessCallback success, ErrorCallback error) {
    Require(success, error);
    const LogTexts texts{"ReportViewEvent", "Report: can't perform request - session was disposed!",
                         "Report Event failed with error: "};
    CallAbout<Core::Wire::ReportView>(message, texts, success, error);
}

} // namespace Velcor
