#pragma once

#include "core/wire/backend.h"

#include <cstdint>
#include <string>
#include <vector>

// Times are in milliseconds since 1970, and 0 for what has not happened.
namespace Core::Wire {

enum class ElementType : std::int32_t { Link = 0, Text = 1, Reward = 2, Asset = 3, Survey = 4, Custom = 5 };
BOOST_DESCRIBE_ENUM(ElementType, Link, Text, Reward, Asset, Survey, Custom)

// A part of a message.
struct MailElement {
    std::string name;
    ElementType type = ElementType::Text;
    std::string value;       // the text, the address, or what the reward gives
    std::int64_t amount = 0; // of a reward; the bytes of an asset
    std::int64_t done = 0;   // when the reward was claimed or the survey completed
    std::string format;      // an asset's media type, or the kind of a custom element
    Texts properties;
};
BOOST_DESCRIBE_STRUCT(MailElement, (), (name, type, value, amount, done, format, properties))

struct Mail {
    std::string id;
    std::string name;
    std::vector<MailElement> elements;
    Texts properties;
    std::int64_t received = 0;
    std::int64_t read = 0;     // of a direct message
    std::int64_t position = 0; // in a feed, from 1
};
BOOST_DESCRIBE_STRUCT(Mail, (), (id, name, elements, properties, received, read, position))

struct MailFeed {
    std::string name;
    std::int64_t readPosition = 0;
    std::vector<Mail> messages; // newest first
};
BOOST_DESCRIBE_STRUCT(MailFeed, (), (name, readPosition, messages))

struct Mailbox {
    std::vector<Mail> direct; // newest first
    std::vector<MailFeed> feeds;
};
BOOST_DESCRIBE_STRUCT(Mailbox, (), (direct, feeds))

struct GetMail {
    static constexpr const char* Path = "/backend/inbox/messages";
    using Answer = Mailbox;
    std::string locale;
    std::vector<std::string> feeds;
    std::uint32_t limit = 0; // for the direct messages, and for each feed
};
BOOST_DESCRIBE_STRUCT(GetMail, (), (locale, feeds, limit))

// A request about one message.
struct AboutMail {
    using Answer = Done;
    std::string id;
    std::string name;
    std::string feed; // empty for a direct one
};
BOOST_DESCRIBE_STRUCT(AboutMail, (), (id, name, feed))

struct MarkRead : AboutMail {
    static constexpr const char* Path = "/backend/inbox/read";
};
BOOST_DESCRIBE_STRUCT(MarkRead, (AboutMail), ())

struct ClaimGifts : AboutMail {
    static constexpr const char* Path = "/backend/inbox/claim";
};
BOOST_DESCRIBE_STRUCT(ClaimGifts, (AboutMail), ())

struct ReportView : AboutMail {
    static constexpr const char* Path = "/backend/inbox/viewed";
};
BOOST_DESCRIBE_STRUCT(ReportView, (AboutMail), ())

} // namespace Core::Wire
