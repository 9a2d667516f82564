/*
 * Checks the letters of the content file at the start, then works out which of them a player has,
 * turns them into mails and notes what is read or claimed. Direct letters are derived anew on each
 * call from the player's level and chapter, while the database holds only when a copy was received
 * and read. A feed has one read position per player instead. Fetching writes too, since composing
 * a mail notes its receipt.
 */
#include "server/inbox.h"

#include "core/board/runtime/bounded_math.h"
#include "server/delivery.h"
#include "server/games.h"
#include "server/shop.h"

#include <algorithm>
#include <set>

namespace Server {

// CheckLetter makes sure that each language has these texts and one for each button, so Compose
// can use at() on them.
constexpr const char* LetterTexts[] = {"titleText", "bodyTitleText", "bodyText"};

static void CheckLetter(const Inbox::Letter& letter, const std::string& field, const ServedFolder& pages) {
    const auto requirePage = [&](const std::string& page, const char* member) {
        // A page called "rules" needs the file rules.en.html. An empty name means that there is no
        // page.
        Require(page.empty() || pages.Read(page + "." + FallbackLanguage + ".html"), field + member, "is no page");
    };
    // InLanguageOf falls back to the English entry without asking whether it exists, so Compose
    // depends on this check.
    Require(letter.texts.contains(FallbackLanguage), field + "/texts", "has no English");
    for (const auto& [language, texts] : letter.texts) {
        const std::string place = field + "/texts/" + language + "/";
        for (const char* name : LetterTexts) Require(texts.contains(name), place + name, "is missing");
        for (const auto& button : letter.buttons)
            Require(texts.contains(button.name), place + button.name, "is missing");
    }
    Require(!letter.buttons.empty(), field + "/buttons", "is empty");
    for (const auto& button : letter.buttons) requirePage(button.page, "/buttons/page");
    requirePage(letter.survey, "/survey");
    Require(letter.picture.empty() || pages.Read(letter.picture), field + "/picture", "is not among the pages");
    Require(letter.gifts.size() <= 3, field + "/gifts", "has more than the three that the game shows");
    RequireGoods(letter.gifts, field + "/gifts");
}

static void CheckLetters(const Inbox::Content& content, const ServedFolder& pages) {
    std::set<std::string> names;
    const auto check = [&](const Inbox::Letter& letter, const std::string& field) {
        // One set serves direct letters and feed messages alike, because both use their name in
        // the key (player, id) of the letters table. With the same name, two would share their
        // times.
        Require(!letter.name.empty() && names.insert(letter.name).second, field, "needs a name of its own");
        CheckLetter(letter, field, pages);
    };
    for (const Inbox::Letter& letter : content.direct) check(letter, "direct/" + letter.name);
    for (const Inbox::Feed& feed : content.feeds) {
        const std::string field = "feeds/" + feed.name + "/messages";
        // A feed has one read position for all its messages: it would pass over a gift, or a message that comes late.
        Require(std::ranges::is_sorted(feed.messages, {}, &Inbox::Letter::level), field + "/level", "must ascend");
        for (const Inbox::Letter& letter : feed.messages) {
            check(letter, field + "/" + letter.name);
            Require(letter.gifts.empty(), field + "/" + letter.name + "/gifts", "are for direct letters only");
        }
    }
}

Inbox::Inbox(Database& database, Games& games, Delivery& delivery, const ServedFolder& data, const ServedFolder& pages)
    : m_database(database), m_games(games), m_delivery(delivery), m_pages(pages),
      m_content(ReadDataFile<Content>(data, "inbox.json", [&](const Content& read) { CheckLetters(read, pages); })) {}

// Who gets what

bool Inbox::IsDue(const Letter& letter, std::int32_t level) const {
    // The higher threshold decides: with a first level of 5, a letter for level 3 comes at level
    // 5.
    return level >= std::max(m_content.firstLevel, letter.level);
}

std::int32_t Inbox::LevelOf(const std::string& player) {
    const auto game = m_games.Find(player);
    // A progress of 7 means level 8. Without a stored game the level is -1, below any threshold
    // from 0 up.
    return game ? Core::GameShared::BoundedSum(game->state.SagaProgress, 1) : -1;
}

std::vector<Inbox::Copy> Inbox::DirectLetters(const std::string& player) {
    const std::int32_t level = LevelOf(player);
    const auto& progression = m_delivery.Configuration().progressionConfig;
    // Takes off the 1 that LevelOf has added, and stops at the last configured level: with 100
    // levels, a player at level 131 is looked up with 100.
    const auto place = progression.GetChapterLevel(std::min(level - 1, progression.GetTotalLevelCount()));
    std::vector<Copy> copies;
    for (const Letter& letter : m_content.direct) {
        if (!IsDue(letter, level)) continue;
        if (!letter.inEachChapter) copies.push_back({&letter, letter.name});
        // Copies begin with the second chapter: a player in chapter 4 gets "name-2", "name-3" and
        // "name-4", one in chapter 1 gets none. Each copy has its own id, and so its own times and
        // gifts.
        for (std::int32_t chapter = 2; letter.inEachChapter && place && chapter <= place->chapterNumber; ++chapter) {
            copies.push_back({&letter, letter.name + "-" + std::to_string(chapter), chapter});
        }
    }
    return copies;
}

Inbox::Copy Inbox::DirectLetter(const std::string& player, const std::string& id) {
    // The list is worked out again, so an id from a request counts only if it names a copy that is
    // due now. The copy's pointer leads into m_content and outlives the list.
    for (const Copy& copy : DirectLetters(player)) {
        if (copy.id == id) return copy;
    }
    throw Refused(400, "The player has no such message");
}

void Inbox::Receive(const std::string& player, const std::string& id) {
    // A row that exists is left alone, so the time of the first receipt stays, however often the
    // mail is fetched.
    m_database.Run("INSERT OR IGNORE INTO letters (player, id, received) VALUES (?, ?, ?)",
                   {player, id, NowInMilliseconds()});
}

static std::string WithChapter(std::string text, std::int32_t chapter) {
    constexpr std::string_view Mark = "{chapter}";
    // The search goes on from the number just put in, which cannot contain the mark, so the loop
    // ends.
    for (std::size_t at = text.find(Mark); at != text.npos; at = text.find(Mark, at)) {
        text.replace(at, Mark.size(), std::to_string(chapter));
    }
    return text;
}

Wire::Mail Inbox::Compose(const std::string& player, const Copy& copy, const std::string& locale,
                          const std::string& origin) {
    using Type = Wire::ElementType;
    const Letter& letter = *copy.letter;
    const auto& translation = InLanguageOf(locale, letter.texts);
    const Wire::Texts& texts = translation.second;
    const auto address = [&](const std::string& page) {
        // Uses the language that was found, not the one asked for: if a letter has no German,
        // "de-DE" gives English texts and a page with locale=en.
        return origin + Wire::PagesPath + page + "?locale=" + translation.first;
    };

    Wire::Mail mail{.id = copy.id, .name = letter.name};
    // Must come before the query, which on a first fetch would otherwise find no row and leave
    // both times unset.
    Receive(player, copy.id);
    m_database.Each("SELECT received, read FROM letters WHERE player = ? AND id = ?", {player, copy.id},
                    [&](const Database::Row& row) {
                        mail.received = row.Number(0);
                        mail.read = row.Number(1);
                    });
    for (const char* name : LetterTexts)
        mail.elements.push_back({name, Type::Text, WithChapter(texts.at(name), copy.chapter)});
    for (const Button& button : letter.buttons) {
        Wire::Texts properties{{"Label", texts.at(button.name)}, {"Color", button.color}, {"Action", button.action}};
        if (!button.page.empty()) properties["Url"] = address(button.page);
        mail.elements.push_back(
            {.name = button.name, .type = Type::Custom, .format = "Button", .properties = properties});
    }
    for (const Wire::Goods& gift : letter.gifts) {
        // A letter with gifts becomes read only by Claim, as MarkRead passes over it, so its read
        // time also tells when the gifts were taken.
        mail.elements.push_back({"gift", Type::Reward, gift.type, gift.amount, mail.read});
    }
    if (const auto picture = m_pages.Read(letter.picture)) {
        mail.elements.push_back({.name = letter.picture,
                                 .type = Type::Asset,
                                 .value = origin + Wire::PagesPath + letter.picture,
                                 .amount = std::int64_t(picture->bytes.size()),
                                 .format = MediaTypeOf(letter.picture)});
    }
    if (!letter.survey.empty()) mail.elements.push_back({letter.survey, Type::Survey, address(letter.survey)});
    return mail;
}

static void KeepNewest(std::vector<Wire::Mail>& mails, std::uint32_t limit) {
    // The last in the list counts as the newest. Of five mails with a limit of 3, the fifth,
    // fourth and third remain, in this order.
    std::ranges::reverse(mails);
    if (mails.size() > limit) mails.resize(limit);
}

Wire::Mailbox Inbox::Fetch(const std::string& player, const Wire::GetMail& asked, const std::string& origin) {
    Wire::Mailbox mailbox;
    // All due copies are composed before the cut, so those beyond the limit are noted as received
    // too.
    for (const Copy& copy : DirectLetters(player))
        mailbox.direct.push_back(Compose(player, copy, asked.locale, origin));
    KeepNewest(mailbox.direct, asked.limit);

    const std::int32_t level = LevelOf(player);
    for (const Feed& feed : m_content.feeds) {
        if (std::ranges::find(asked.feeds, feed.name) == asked.feeds.end()) continue;
        const auto position =
            m_database.Number("SELECT position FROM feed_positions WHERE player = ? AND feed = ?", {player, feed.name});
        Wire::MailFeed sent{.name = feed.name, .readPosition = position.value_or(0)};
        for (const Letter& letter : feed.messages) {
            // The check at the start has made sure that levels ascend within a feed, so no later
            // message can be due either.
            if (!IsDue(letter, level)) break;
            sent.messages.push_back(Compose(player, {&letter, letter.name}, asked.locale, origin));
            // Positions count from 1, as in MarkRead, and 0 means that nothing is read. They are
            // given before KeepNewest turns the list round and shortens it.
            sent.messages.back().position = std::int64_t(sent.messages.size());
        }
        KeepNewest(sent.messages, asked.limit);
        mailbox.feeds.push_back(std::move(sent));
    }
    return mailbox;
}

// What players do with it

bool Inbox::SetRead(const std::string& player, const std::string& id) {
    // The letter may be marked without having been fetched, and the update needs a row. Its
    // condition on `read` lets only the first call change something and return true.
    Receive(player, id);
    return m_database.Run("UPDATE letters SET read = ? WHERE player = ? AND id = ? AND read = 0",
                          {NowInMilliseconds(), player, id}) > 0;
}

void Inbox::MarkRead(const std::string& player, const Wire::AboutMail& mail) {
    if (mail.feed.empty()) {
        // A letter with gifts stays unread here. Marked as read, it would look claimed, and Claim
        // would hand out nothing.
        if (DirectLetter(player, mail.id).letter->gifts.empty()) SetRead(player, mail.id);
        return;
    }
    const auto feed = std::ranges::find(m_content.feeds, mail.feed, &Feed::name);
    if (feed == m_content.feeds.end()) throw Refused(400, "There is no such feed");
    const auto letter = std::ranges::find(feed->messages, mail.id, &Letter::name);
    if (letter == feed->messages.end()) throw Refused(400, "The feed has no such message");
    // The third message gives position 3. Taking the maximum keeps the position from going back
    // when an older message is marked later.
    m_database.Run("INSERT INTO feed_positions VALUES (?, ?, ?)"
                   " ON CONFLICT DO UPDATE SET position = max(position, excluded.position)",
                   {player, mail.feed, std::int64_t(letter - feed->messages.begin() + 1)});
}

void Inbox::Claim(const std::string& player, const Wire::AboutMail& mail) {
    const Letter* const letter = mail.feed.empty() ? DirectLetter(player, mail.id).letter : nullptr;
    if (!letter || letter->gifts.empty()) throw Refused(400, "The message has no gifts");
    // Marking comes before the gifts and decides on them: a repeated claim ends here without an
    // error and adds nothing. Mark and gifts are separate writes, so only a transaction around the
    // call keeps them together if storing the game throws.
    if (!SetRead(player, mail.id)) return;
    Games::Game game = m_games.Find(player).value();
    AddBundle(game.state, "Gift-" + mail.id, Core::GameShared::ItemBundle::SourceType::Donation, mail.id,
              letter->gifts);
    m_games.Store(player, game);
}

} // namespace Server
