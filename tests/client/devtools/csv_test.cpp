/*
 * Tests the CSV writer, the line splitter and the readers on small card records described with
 * Boost.Describe. Nested records are flattened into columns in member order, so a Trick fills
 * player, suit, rank, isWon and share. The default values matter too: a reader leaves them in
 * fields it could not fill, and linesOf shows them by writing the records back.
 */
#include "client/devtools/csv/csv.h"

#include <gtest/gtest.h>
#include <sstream>

namespace {

enum class Suit { Clubs, Hearts };
BOOST_DESCRIBE_ENUM(Suit, Clubs, Hearts)
struct Card {
    Suit suit = Suit::Clubs;
    // Read and written as a number, not as a character; its limit of 127 is what makes 128 fail
    // below.
    std::int8_t rank = 2;
};
BOOST_DESCRIBE_STRUCT(Card, (), (suit, rank))
struct Trick {
    std::string player = "nobody";
    Card card;
    bool isWon = false;
    float share = 0;
};
BOOST_DESCRIBE_STRUCT(Trick, (), (player, card, isWon, share))
struct Round {
    std::vector<int> bids;
    // When set, it adds the columns suit and rank; when null, WriteObject throws.
    std::shared_ptr<Card> trump;
};
BOOST_DESCRIBE_STRUCT(Round, (), (bids, trump))

std::string linesOf(const std::vector<Trick>& tricks) {
    std::ostringstream text;
    for (const Trick& trick : tricks) CSV::WriteObject(text, trick);
    return text.str();
}

} // namespace

TEST(Csv, WritesRecordsListsAndQuotedValues) {
    Round round{{1, 2}, std::make_shared<Card>(Card{Suit::Hearts, 9})};
    std::ostringstream text;
    CSV::WriteTitles(text, Base::recordOf<Round>());
    CSV::WriteObject(text, round);
    CSV::WriteKeyValuePairs(text, round);
    CSV::WriteLine(text, {"plain", "a,b", "say \"so\"", Kesmar::Value(), 3});
    EXPECT_EQ(text.str(), "bids,suit,rank\n"
                          "\"1,2\",Hearts,9\n"
                          "bids,\"1,2\"\nsuit,Hearts\nrank,9\n"
                          "plain,\"a,b\",\"say \"\"so\"\"\",,3\n");
    round.trump.reset();
    EXPECT_THROW(CSV::WriteObject(text, round), std::invalid_argument);
}

TEST(Csv, SplitsLines) {
    // No fields come back for a line without a comma outside quotes, or with a quote left open. A
    // quote amid a cell drops the text before it.
    const std::pair<const char*, CSV::Fields> cases[] = {
        {"alone", {}},
        {"\"a,b\"", {}},
        {"a,,b", {"a", "", "b"}},
        {"a,b,", {"a", "b", ""}},
        {"\"a,b\",c\"\"d", {"a,b", "c\"d"}},
        {"\"\",a", {"\"", "a"}},
        {"x,bro\"ken,a", {"ken", "a"}},
        {"a,\"open", {}},
    };
    for (const auto& [line, fields] : cases) EXPECT_EQ(CSV::SplitLine(line), fields) << line;
}

TEST(Csv, ReadsWhatItCanAndTellsOfTheRest) {
    testing::internal::CaptureStdout();
    // The blank line still makes a record, all defaults. Enum names are case-sensitive, so
    // "hearts" is reported and Bo keeps Clubs.
    const auto tricks = CSV::Deserialize<Trick>("Ann,Hearts,+07,TRUE,0.25,spare\r\n\nBo,hearts,x\r", false);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "CSV format error (enum): hearts\nCSV format error (int8_t): x\n");
    EXPECT_EQ(linesOf(tricks), "Ann,Hearts,7,True,0.25\nnobody,Clubs,2,False,0\nBo,Clubs,2,False,0\n");
    // Text that is no number is just reported, but a number out of range throws.
    EXPECT_THROW(CSV::Deserialize<Trick>("Ann,Hearts,128", false), std::exception);
}

TEST(Csv, TheLastRecordOfAKeyCounts) {
    const char* text = "player,suit\nAnn,Clubs\nBo,Clubs\nAnn,Hearts\n";
    const auto tricks = CSV::Deserialize<std::string, Trick>(text, "player");
    ASSERT_EQ(tricks.size(), 2u);
    EXPECT_EQ(tricks.at("Ann").card.suit, Suit::Hearts);
    // The key type has to suit the column: player holds text, so int is refused.
    EXPECT_THROW((CSV::Deserialize<int, Trick>(text, "player")), std::invalid_argument);
    EXPECT_THROW((CSV::Deserialize<int, Trick>(text, "seat")), std::invalid_argument);
}
