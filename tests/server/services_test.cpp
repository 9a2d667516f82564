/*
 * Runs the server inside the test process and questions it as a game would. Ask sends a typed
 * request, Post and Get give the bare answer, and Sync and ReachLevel use the operations that
 * carry a player's progress. Requests go out in the name of the fixture's current player, so a
 * test changes sides by swapping that member. The server takes its data files in when it is built:
 * after an edit to them a test has to call Restart.
 */
#include "base/disk.h"
#include "build_folder.h"
#include "core/wire/billing.h"
#include "core/wire/delivery.h"
#include "core/wire/inbox.h"
#include "core/wire/privacy.h"
#include "damage.h"
#include "server/support/server_fixture.h"

#include <filesystem>

namespace {

using namespace Core::Wire;

class ServerServices : public ServerFixture {
protected:
    Mailbox Fetch(std::uint32_t limit = 50) { return Ask(GetMail{"de-AT", {"News", "Unknown"}, limit}); }
    std::vector<Mail> Direct(const std::string& name) {
        std::vector<Mail> letters = Fetch().direct;
        std::erase_if(letters, [&](const Mail& letter) { return letter.name != name; });
        return letters;
    }

    // The server gets data files of its own, with one text changed.
    void ChangeData(const std::string& file, const std::string& from, const std::string& to) {
        // The assignment inside the call points the options at the test's own folder before that
        // folder is cleared. Each call thus starts from intact originals, and the changes of two
        // calls do not add up.
        std::filesystem::remove_all(options.dataFolder = folder + "/data");
        std::filesystem::copy(InBuild("content/server"), options.dataFolder, std::filesystem::copy_options::recursive);
        std::string text = *Base::Disk::read(options.dataFolder + "/" + file);
        // Changes the first occurrence. The text has to be there: otherwise find gives npos and
        // replace throws std::out_of_range.
        Base::Disk::write(options.dataFolder + "/" + file, text.replace(text.find(from), from.size(), to));
    }
};

TEST_F(ServerServices, DeliversListedFilesOnly) {
    Base::Disk::write(options.deliveredFolder + "/pack.zip", "abc");
    // The third name leads out of the delivered folder to the server's own database, which does
    // exist, so a mere check for existence would list it.
    const auto assets = Ask(DescribeAssets{{"pack.zip", "missing", "../server/state.sqlite"}}).assets;
    ASSERT_EQ(assets.size(), 1u);
    // The MD5 of "abc".
    EXPECT_EQ(assets[0].Hash, "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(assets[0].CdnUrl, std::string(Origin) + "/backend/files/pack.zip");
    EXPECT_EQ(Get("/backend/files/pack.zip").body, "abc");
    // The second target holds an absolute path after the prefix: joined with std::filesystem's
    // operator/, it would replace the folder instead of extending it.
    for (const std::string& target : std::vector<std::string>{
             "/backend/files/../server/state.sqlite", "/backend/files/" + folder + "/server/state.sqlite",
             "/backend/files/", "/backend/files/..", "/pages/../inbox.json", "/pages/nothing"}) {
        EXPECT_EQ(Get(target).status, 404) << target;
    }
}

TEST_F(ServerServices, ANewVersionOfTheTermsAsksAgain) {
    const Consent terms = Ask(GetConsents{"de-DE"}).consents.at(0);
    EXPECT_EQ(terms.Sections.size(), 4u);
    EXPECT_EQ(Post(AnswerConsent{"tos", "0", ConsentAnswer::Yes}).status, 400);
    Ask(AnswerConsent{"tos", terms.Version, ConsentAnswer::Yes});
    // The answer belongs to the player and not to a language: given to the German text, it is
    // found again under the unknown "xx".
    EXPECT_EQ(Ask(GetConsents{"xx"}).consents.at(0).Answer, ConsentAnswer::Yes);

    // Puts "new" before the first version in the file, so "1" would become "new1". The stored
    // answer outlives the restart in the state folder and then belongs to an old version.
    ChangeData("consents.json", R"("version": ")", R"("version": "new)");
    Restart();
    EXPECT_EQ(Ask(GetConsents()).consents.at(0).Answer, ConsentAnswer::Obsolete);
}

TEST_F(ServerServices, EveryAddressThatItNamesLeadsToAPageInThePlayersLanguage) {
    ReachLevel(40);
    std::vector<std::string> addresses = {std::string(Origin) + "/pages/licences?locale=de",
                                          std::string(Origin) + "/pages/privacy?locale=de-DE"};
    for (const Consent& consent : Ask(GetConsents{"de"}).consents) {
        for (const ConsentSection& section : consent.Sections) addresses.push_back(section.Url);
    }
    const Mailbox mailbox = Fetch();
    for (const Mail& mail : mailbox.feeds.at(0).messages) {
        for (MailElement element : mail.elements) {
            // The address is in the value or in the property, and joining them works while one is
            // empty. The element is a copy because operator[] adds a missing key.
            if (element.type != ElementType::Text) addresses.push_back(element.value + element.properties["Url"]);
        }
    }
    std::erase(addresses, "");
    // Without this count the loop below would also pass if the server named too few addresses.
    EXPECT_EQ(addresses.size(), 6u);
    for (const std::string& address : addresses) {
        const Server::Answer page = Get(address.substr(std::string(Origin).size()));
        // A picture has no language, so the PNG signature is enough for it.
        EXPECT_TRUE(page.body.starts_with("\x89PNG") || page.body.find("lang=\"de\"") != std::string::npos) << address;
    }
    EXPECT_NE(Get("/pages/terms?locale=ja").body.find("lang=\"en\""), std::string::npos);
}

TEST_F(ServerServices, MailWaitsForLevelEightAndAGiftIsGivenOnce) {
    ReachLevel(7);
    EXPECT_TRUE(Fetch().direct.empty());
    EXPECT_EQ(Post(ClaimGifts{{"Welcome"}}).status, 400);

    ReachLevel(8);
    Ask(MarkRead{{"Welcome"}});
    // Marking does nothing to a mail whose gift is still unclaimed; the claim itself marks it as
    // read.
    EXPECT_EQ(Direct("Welcome").at(0).read, 0);
    // The count before the claim is also the index of the bundle that the claim appends.
    const int before = Sync().state->Bundles.Count();
    Ask(ClaimGifts{{"Welcome"}});
    EXPECT_NE(Direct("Welcome").at(0).read, 0);
    const auto bundle = Sync().state->Bundles[before];
    EXPECT_EQ(bundle->source, Core::GameShared::ItemBundle::SourceType::Donation);
    EXPECT_EQ(bundle->consumables->Count(), 3);

    // Using the bundle up takes it out of the state. The second claim must not bring it back, so
    // the count returns to its old value.
    SyncText(R"({"operations":[{"id":99,"type":"ClaimBundle","metaVersion":9,"bundleId":")" + bundle->id + "\"}]}");
    Ask(ClaimGifts{{"Welcome"}});
    EXPECT_EQ(Sync().state->Bundles.Count(), before);
}

TEST_F(ServerServices, EachNewChapterBringsAGiftAndAFeedIsReadOnlyForwards) {
    ReachLevel(10);
    EXPECT_TRUE(Direct("NewChapter").empty());
    ReachLevel(11);
    EXPECT_EQ(Direct("NewChapter").at(0).elements.at(1).value, "Für unterwegs");
    ReachLevel(45); // the last of chapter 3
    const std::vector<Mail> gifts = Direct("NewChapter");
    // Reaching chapters 2 and 3 brought one gift each, and the newer comes first.
    ASSERT_EQ(gifts.size(), 2u);
    EXPECT_EQ(gifts[0].id, "NewChapter-3");
    EXPECT_EQ(Fetch(1).direct.size(), 1u);

    const MailFeed news = Fetch().feeds.at(0);
    const auto newest = std::int64_t(news.messages.size());
    ASSERT_GT(newest, 1);
    EXPECT_EQ(news.messages[0].position, newest);
    // The list runs from the newest down, so later requests name older mails. The read position
    // has to stay at the highest one.
    for (const Mail& mail : news.messages) Ask(MarkRead{{mail.id, mail.name, "News"}});
    EXPECT_EQ(Fetch().feeds.at(0).readPosition, newest);
}

TEST_F(ServerServices, KeepsTheNewestReports) {
    PostEvents batch;
    for (int number = 0; number < 10'005; ++number) batch.events.push_back({std::to_string(number), "event"});
    Ask(batch);
    // Repeats an id that is already kept. Of 10,005 events the first five, 0 to 4, are dropped;
    // had the repeated one been stored too, the front would be 6.
    Ask(PostEvents{{batch.events.back()}});
    const auto kept = server->AnalyticsEvents();
    EXPECT_EQ(kept.size(), 10'000u);
    EXPECT_EQ(kept.front().id, "5");

    // The twenty newest logs are kept, so the 21st pushes out number 1. "YWJj" is Base64 for
    // "abc".
    for (int id = 1; id <= 21; ++id) EXPECT_EQ(Ask(PostLog{"Log", {{.content = "YWJj"}}}).id, id);
    EXPECT_EQ(Get("/dashboard/apps/game/tools/gamelogs/1").status, 404);
    EXPECT_TRUE(Get("/dashboard/apps/game/tools/gamelogs/2").body.ends_with("abc"));
    EXPECT_EQ(Get("/dashboard/apps/other/tools/gamelogs/2").status, 404);
}

TEST_F(ServerServices, AWrongDataFileStopsTheStartWithFileAndField) {
    const struct {
        const char *file, *from, *to, *named;
    } cases[] = {
        {"catalogue.json", "CoinPack2", "coinpack1", "products/coinpack1"},
        {"catalogue.json", "\"amount\": 500", "\"amount\": -5", "products/0/items/0/amount"},
        {"events.json", "\"price\": 75", "\"price\": 30", "events/NightMarket/rewards/price"},
        {"events.json", "\"days\": 3", "\"days\": 0", "days"},
        {"inbox.json", "\"buttonA\": \"Auspacken\"", "\"button\": \"Auspacken\"", "direct/Welcome/texts/de/buttonA"},
        {"inbox.json", "TownNews.png", "Gone.png", "TownEvents/picture"},
    };
    for (const auto& wrong : cases) {
        // Starts from a fresh copy, so each start meets one fault and the message can't stem from
        // an earlier case.
        ChangeData(wrong.file, wrong.from, wrong.to);
        try {
            Restart();
            ADD_FAILURE() << wrong.to;
        } catch (const std::runtime_error& error) {
            const std::string text = error.what();
            EXPECT_TRUE(text.find(wrong.file) != text.npos && text.find(wrong.named) != text.npos) << text;
        }
    }
}

// LONG_TESTS=1 tries fifty times as many.
TEST_F(ServerServices, DamagedRequestsHarmNobodyElse) {
    ReachLevel(12);
    Ask(Link{{"facebook", "theirs"}});
    const std::string theirPurchase = Ask(Purchase{"Bundle1", "theirs"}).purchaseId;
    Sync();
    // All that the current player can see, as one text. It reads the player at the time of the
    // call, so it has to run under the same player both times.
    const auto seen = [&] {
        return Base::toJson(Sync()) + Base::toJson(Fetch()) + Post(GetWallet()).body + Post(GetConsents()).body;
    };
    const std::string before = seen();
    // From here on requests come from a second player; the first is kept in "other" until the end.
    const SessionGrant other = std::exchange(player, Register());
    ReachLevel(12);

    std::vector<std::pair<std::string, std::string>> sound;
    const auto add = [&](const auto&... asked) { (sound.emplace_back(asked.Path, Base::toJson(asked)), ...); };
    // Several requests reach for what belongs to the first player: the linked account, the receipt
    // and the purchase id. Register is qualified because the fixture's method of that name hides
    // the type.
    add(Core::Wire::Register{"game"}, LogIn{"game", "", {"google", R"({"accessToken":"t"})"}},
        Restore{player.refreshToken}, Link{{"facebook", "theirs"}}, Unlink{"facebook"},
        AnswerConsent{"tos", "1", ConsentAnswer::Yes}, GetConsents{"de"}, DescribeAssets{{"masterConfig.json"}},
        Purchase{"Bundle1", "theirs"}, Consume{theirPurchase}, GetMail{"de", {"News"}, 5},
        MarkRead{{"TownEvents", "", "News"}}, ClaimGifts{{"Welcome"}}, ReportView{{"Welcome"}},
        PostEvents{{{"1", "event"}}}, PostLog{"Log", {{.content = "YWJj"}}});
    sound.emplace_back("/gameserver/player/profile", R"({"nick":"Maren","avatar":2})");
    for (const char* operation :
         {R"("type":"SagaLevel","sagaProgress":12,"levelDifficulty":1,"levelCompleteBoosters":{"BoosterBomb":2})",
          R"("type":"InventoryDeposit","consumable":"Coins","amount":5)", R"("type":"Version")",
          R"("type":"SinglePlayerJoin","eventId":"e","rewards":[{"price":1,"items":[{"type":"Coins","amount":1}]}])",
          R"("type":"SinglePlayerClaim","eventId":"e","index":0)", R"("type":"GiftBox","sourceId":"s")",
          R"("type":"CutsceneWatched","actionId":1,"leads":[1])"}) {
        sound.emplace_back("/gameserver/operation/wallet",
                           std::string(R"({"operations":[{"id":1,"metaVersion":9,"timestamp":@,)") + operation + "}]}");
    }

    // A fixed seed gives the same damage in each run, so a failure can be repeated.
    std::mt19937 random(1);
    int refused = 0;
    const int count = std::getenv("LONG_TESTS") ? 30'000 : 600;
    for (int round = 0; round < count; ++round) {
        auto [path, body] = sound[std::size_t(round) % sound.size()];
        // The round's number serves as the timestamp, so later operations carry later times.
        if (const std::size_t at = body.find('@'); at != body.npos) body.replace(at, 1, std::to_string(round));
        body = DamagedJson(body, random);
        // Request signs the body after the damage, so the signature fits and the damaged text
        // itself is put to the test.
        const Server::Answer answer = server->Respond(Request("POST", path, body));
        ASSERT_TRUE(answer.status == 200 || answer.status / 100 == 4) << path << body << logged;
        // A refusal must not quote the refresh token. A successful answer may hold it, so there
        // npos is compared with itself.
        ASSERT_EQ(answer.status == 200 ? std::string::npos : answer.body.find(player.refreshToken.substr(0, 9)),
                  std::string::npos);
        refused += answer.status != 200;
    }
    // Shows that the damage matters: of 600 requests more than 150 have to be refused.
    EXPECT_GT(refused, count / 4);
    EXPECT_NO_THROW(Sync());
    player = other;
    EXPECT_EQ(seen(), before);
    EXPECT_EQ(Ask(Restore{other.refreshToken}).networks.size(), 1u);
}

} // namespace
