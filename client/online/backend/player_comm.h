/*
 * Models an inbox whose messages and elements come in several kinds, and declares the service that
 * fills it. A Message holds elements of mixed kinds, and ElementsOfKind picks those of one kind by
 * their dynamic type. Sync must have succeeded before the getters have anything to give. The
 * operations on a message tell the backend, and marking one of a feed as read also moves the read
 * position in the cache.
 */
#pragma once

#include "base/date.h"
#include "client/online/backend/async_service.h"
#include "core/wire/inbox.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Velcor {

// The player's inbox: direct messages and those of feeds, as they were at the last `Sync`.
class PlayerComm : public SessionService {
public:
    enum class ErrorCode : std::int32_t { ErrorNetwork = 0, ErrorInvalidParameters = 1, ErrorOther = 2 };
    using SuccessCallback = std::function<void()>;
    using ErrorCallback = std::function<void(ErrorCode, const std::string& message)>;
    using ContentElementType = Core::Wire::ElementType;

    struct ContentElement {
        // Also makes the type polymorphic, which the dynamic_cast in ElementsOfKind needs.
        virtual ~ContentElement() = default;
        std::string Name;
        ContentElementType Type = ContentElementType::Custom;
        std::string TypeDefinitionName;
        Core::Wire::Texts Properties;
    };
    struct LinkContentElement : ContentElement {
        std::string Url;
    };
    struct TextContentElement : ContentElement {
        std::string Value;
    };
    struct RewardContentElement : ContentElement {
        std::string ProductName;
        std::int64_t ProductQuantity = 0;
        std::int64_t ClaimTime = 0; // in milliseconds since 1970

        bool IsClaimed() const { return ClaimTime != 0; }
        bool IsClaimable() const { return !IsClaimed(); }
    };
    // The game fetches it by itself.
    struct AssetContentElement : ContentElement {
        std::string Id;
        std::string CdnUrl;
        std::string MimeType;
        std::int64_t Size = 0;
    };
    struct SurveyContentElement : ContentElement {
        std::string Id;
        std::string Url;
        // The default Date as long as the survey is not completed.
        Base::Date CompletionTime;
    };
    struct CustomContentElement : ContentElement {};

    struct Message {
        struct Period {
            Base::Date Start, End;
        };

        virtual ~Message() = default;
        std::string Name;
        std::string Id;
        std::vector<std::shared_ptr<const ContentElement>> ContentElements;
        Period Schedule;
        Core::Wire::Texts Properties;

        // Keeps the order of ContentElements. The pointers are borrowed, so hold on to the message
        // while using them. Links have no getter of their own below, but this finds them when
        // asked for LinkContentElement.
        template<class Element> std::vector<const Element*> ElementsOfKind() const {
            std::vector<const Element*> elements;
            for (const auto& element : ContentElements) {
                if (const auto* wanted = dynamic_cast<const Element*>(element.get())) elements.push_back(wanted);
            }
            return elements;
        }
        auto GetTextContentElements() const { return ElementsOfKind<TextContentElement>(); }
        auto GetRewardContentElements() const { return ElementsOfKind<RewardContentElement>(); }
        auto GetAssetContentElements() const { return ElementsOfKind<AssetContentElement>(); }
        auto GetSurveyContentElements() const { return ElementsOfKind<SurveyContentElement>(); }
        auto GetCustomContentElements() const { return ElementsOfKind<CustomContentElement>(); }
    };
    struct DirectMessage : Message {
        Base::Date MessageReceiveTime;
        Base::Date ReadTime;

        // A ReadTime sent as 0 is the default Date, which is not later than itself, so the message
        // is unread.
        bool MarkedAsRead() const { return ReadTime > Base::Date(); }
    };
    struct FeedMessage : Message {
        std::string FeedId;
        std::int64_t FeedPosition = 0;
        Base::Date CreationTime;
        std::int64_t FeedStatePosition = 0; // how far the feed has been read

        // With the feed read up to 7, a message at 7 is read and one at 8 is not. There is one
        // mark for the feed, so reading a message marks the earlier ones too.
        bool MarkedAsRead() const { return FeedPosition <= FeedStatePosition; }
    };
    using DirectMessages = std::vector<std::shared_ptr<DirectMessage>>; // newest first
    using FeedMessages = std::vector<std::shared_ptr<FeedMessage>>;     // likewise

    struct Feed {
        std::string Name;
        std::string Id;
        Core::Wire::Texts Properties;
        FeedMessages Messages;
        std::int64_t Position = 0;

        void MovePosition(std::int64_t position); // never back
    };

    // The feed names and the limit are fixed for the object's life, and each Sync sends them.
    PlayerComm(const std::shared_ptr<Session>& session, std::vector<std::string> feedNames, std::uint32_t limit = 50)
        : SessionService("Velcor.PlayerComm", session), m_feedNames(std::move(feedNames)), m_limit(limit) {}

    void Sync(SuccessCallback success, ErrorCallback error);
    // Empty before the first Sync. The reference stays good, but the next Sync replaces what it
    // shows.
    const DirectMessages& GetDirectMessages() const;
    const FeedMessages* GetFeedMessages(const std::string& feedName) const; // none for a feed that is not cached
    // The default Date until a Sync has succeeded; a failed one leaves the earlier time and the
    // cached messages alone.
    Base::Date LastSyncTime() const { return m_lastSyncTime; }

    void MarkMessageAsRead(const Message& message, SuccessCallback success, ErrorCallback error);
    // The rewards become a bundle in the player's state on the game server.
    void ClaimMessageReward(const Message& message, SuccessCallback success, ErrorCallback error);
    void ReportViewEvent(const Message& message, SuccessCallback success, ErrorCallback error);

private:
    // What an operation on a message logs.
    struct LogTexts {
        const char* operation;
        const char* withoutSession;
        const char* failed;
    };

    // Request is the wire type of the operation. It is built from the message's id, its name and
    // the id of its feed, which is empty for direct mail.
    template<class Request>
    void CallAbout(const Message& message, LogTexts texts, SuccessCallback success, ErrorCallback error);
    void Take(const Core::Wire::Mailbox& mailbox);

    const std::vector<std::string> m_feedNames;
    const std::uint32_t m_limit;
    DirectMessages m_directMessages;
    std::vector<Feed> m_feeds;
    Base::Date m_lastSyncTime;
};
BOOST_DESCRIBE_ENUM(PlayerComm::ErrorCode, ErrorNetwork, ErrorInvalidParameters, ErrorOther)

} // namespace Velcor
