#pragma once

#include "core/wire/billing.h"
#include "core/wire/inbox.h"
#include "server/data_file.h"
#include "server/database.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Server {

class Delivery;
class Games;

// The players' mail. What somebody gets follows from their progress; kept is only what they have done with it.
class Inbox {
public:
    struct Button {
        std::string name;   // "buttonA" or "buttonB"; also the name of its label among the texts
        std::string color;  // by which the game chooses its picture
        std::string action; // "close" or "webpage"
        std::string page;
    };

    struct Letter {
        std::string name;
        std::int32_t level = 0;        // that the player must have reached
        bool inEachChapter = false;    // after the first; its texts may hold "{chapter}"
        Translated<Wire::Texts> texts; // by element
        std::vector<Button> buttons;
        std::vector<Wire::Goods> gifts;
        std::string picture; // among the pages
        std::string survey;  // a page
    };

    struct Feed {
        std::string name;
        std::vector<Letter> messages; // oldest first
    };

    struct Content {
        std::int32_t firstLevel = 0; // before it, mail would disturb the tutorials
        std::vector<Letter> direct;  // oldest first
        std::vector<Feed> feeds;
    };

    Inbox(Database& database, Games& games, Delivery& delivery, const ServedFolder& data, const ServedFolder& pages);

    Wire::Mailbox Fetch(const std::string& player, const Wire::GetMail& asked, const std::string& origin);
    // A letter with gifts counts as read only once they are claimed, so that they cannot get lost.
    void MarkRead(const std::string& player, const Wire::AboutMail& mail);
    // The gifts become one bundle, once.
    void Claim(const std::string& player, const Wire::AboutMail& mail);

private:
    // A letter as one player has it.
    struct Copy {
        const Letter* letter;
        std::string id;
        std::int32_t chapter = 0;
    };

    bool IsDue(const Letter& letter, std::int32_t level) const;
    std::int32_t LevelOf(const std::string& player);
    std::vector<Copy> DirectLetters(const std::string& player);
    Copy DirectLetter(const std::string& player, const std::string& id);
    Wire::Mail Compose(const std::string& player, const Copy& copy, const std::string& locale,
                       const std::string& origin);
    void Receive(const std::string& player, const std::string& id);
    bool SetRead(const std::string& player, const std::string& id); // false when it had been

    Database& m_database;
    Games& m_games;
    Delivery& m_delivery;
    const ServedFolder& m_pages;
    const Content m_content;
};
BOOST_DESCRIBE_STRUCT(Inbox::Button, (), (name, color, action, page))
BOOST_DESCRIBE_STRUCT(Inbox::Letter, (), (name, level, inEachChapter, texts, buttons, gifts, picture, survey))
BOOST_DESCRIBE_STRUCT(Inbox::Feed, (), (name, messages))
BOOST_DESCRIBE_STRUCT(Inbox::Content, (), (firstLevel, direct, feeds))

} // namespace Server
