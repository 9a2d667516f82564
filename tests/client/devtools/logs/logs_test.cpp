/*
 * Checks that messages sent to the engine's log reach the console on screen, the files on disk and
 * the uploads to a server. The console tests tap through its panel in a running app and read back
 * what a TestServer has received. The collector tests mostly feed LogCollector directly and
 * compare its file and its lists. Console and LogCollector are singletons, so each test starts an
 * app first and asks for them afterwards.
 */
#include "base/fields.h"
#include "base/pack/crypto.h"
#include "client/data/player.h"
#include "client/devtools/cheats/debug_popup.h"
#include "client/devtools/logs/console.h"
#include "client/devtools/logs/log_collector.h"
#include "client/online/session/session_manager.h"
#include "client/support/synced_app.h"
#include "engine/content/files.h"
#include "engine/device/browser.h"
#include "engine/device/device.h"
#include "engine/interface/image.h"

#include <gtest/gtest.h>
#include <thread>

namespace Dunmere {

namespace {

using Engine::Files;
using Kesmar::UI::PopupHost;
namespace Log = Engine::Log;

// Overlapping matches count too, as the search goes on one byte after the last start: "aa" is
// found twice in "aaa".
int occurrences(std::string_view text, std::string_view part) {
    int count = 0;
    for (size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1)) ++count;
    return count;
}

std::string inPersistent(const std::string& name) { return Engine::Folders::persistent() + "/" + name; }

Ref<Engine::SceneObject> inConsole(std::string_view path) { return below(Console::Instance(), path); }

void pressInConsole(Engine::TestApp& app, std::string_view path) {
    tapAt(app, Console::Instance(), path);
    app.step();
}

// Until the popup that tells how it has ended. The file is read on another thread.
std::string uploadOutcome(Engine::TestApp& app) {
    // A popup that is already open ends the wait at once, so the one of an earlier upload has to
    // be closed first.
    runUntil(
        app, [] { return PopupHost::IsOpen<DebugPopup>(); }, 120);
    app.run(0.5f);
    return textAt(PopupHost::Get<DebugPopup>(), "Panel/Heading");
}

// The files of the last upload, in their order.
std::vector<std::pair<std::string, std::string>> uploadedFiles(const TestServer& server) {
    std::vector<std::pair<std::string, std::string>> files;
    for (const auto& request : server.requests()) {
        if (request.body.find("\"logItems\"") == std::string::npos) continue;
        // Each upload replaces the one before it, which leaves the last.
        files.clear();
        for (const auto& item : Base::fromJson<Core::Wire::PostLog>(request.body).logItems) {
            files.emplace_back(item.fileName, Base::Pack::fromBase64(item.content));
        }
    }
    return files;
}

} // namespace

TEST(LogConsole, ListsTheNewestAndWritesDownAll) {
    WorldApp app({.showsCheats = true});
    const auto isRed = [] { return inConsole("Safe/Toggle")->get<Engine::Image>()->colour().g == 0; };
    for (int i = 0; i < 600; ++i) Log::warning("Line number " + std::to_string(i));
    EXPECT_FALSE(isRed());
    // These are 45 characters but 46 bytes, as é takes two in UTF-8. A cut by bytes would show in
    // both lengths checked below.
    const std::string accents = std::string(44, 'e') + "é";
    Log::warning(accents);
    Log::error(accents + std::string(10'000, 'x'));
    EXPECT_TRUE(app.log().has(Log::Error, accents));
    EXPECT_TRUE(isRed());
    EXPECT_EQ(occurrences(*Files::read(Console::CACHE_PATH()), " [Warning]\n\nLine number "), 600);

    pressInConsole(app, "Safe/Toggle");
    EXPECT_FALSE(isRed());
    const auto list = inConsole("Safe/Panel/List/View")->get<Engine::ScrollView>();
    list->setNormalisedPosition(Engine::Axis::Vertical, 1);
    app.step();
    auto rows = list->getAllInChildren<Engine::SdfText>();
    // Between 26 and 49 rows may exist, since 26 × 28 = 728 is the first to exceed 700. The list
    // holds far more messages, so the same rows are filled anew as it scrolls.
    EXPECT_LT(rows.size(), 50u);
    EXPECT_GT(rows.size() * 28, 700u); // pixels
    const int oldest = std::stoi(rows[0]->text().substr(12));
    // The 600 numbered lines and the two accented ones make 602, so a first row of 102 leaves 500
    // in the list.
    EXPECT_NEAR(oldest, 102, 20); // opening it logs too
    EXPECT_EQ(rows[9]->text(), "Line number " + std::to_string(oldest + 9));
    Log::warning("Another one");
    // This is the same row object with no step in between: the new message pushes out the oldest,
    // and the row shows the next one.
    EXPECT_EQ(rows[0]->text(), "Line number " + std::to_string(oldest + 1));

    list->setNormalisedPosition(Engine::Axis::Vertical, 0);
    app.step();
    rows = list->getAllInChildren<Engine::SdfText>();
    const auto whole = std::ranges::find(rows, accents, [](const auto& row) { return row->text(); });
    ASSERT_NE(whole, rows.end());
    // The long error was logged right after the plain line, so it is the next row.
    EXPECT_EQ(whole[1]->text(), accents + " [...]");
    app.tap(onScreen(whole[1]->object()));
    const std::string& detail = inConsole("Safe/Panel/Detail/View/Text")->get<Engine::Text>()->text();
    // 45 + 9,955 = 10,000 characters are shown of 10,045.
    EXPECT_NE(detail.find("é" + std::string(10'000 - 45, 'x') + "\n[truncated]"), std::string::npos);
    pressInConsole(app, "Safe/Panel/Detail/Back");
    pressInConsole(app, "Safe/Toggle");
    EXPECT_FALSE(Console::Instance()->Show());
    enterLevelFromWorld(app); // it covers nothing any more
    app.untilTurn();
}

TEST(LogConsole, AnUploadShowsTheGameAndHoldsNoToken) {
    TestServer server;
    SyncedApp app(server, {.drawing = Engine::Drawing::InMemory, .screen = {400, 225}, .showsCheats = true});
    PlayerData& data = Player::Instance()->Data();
    data.facebookAccessToken = data.appleIdentityToken = data.googleIdentityToken = "top-secret";
    data.player->sessionToken = "top-secret";
    data.localData.sessionRollbackData = RollbackData{"1", "top-secret"};
    // Taken before the console opens, to tell below that the screenshot shows the game.
    const Engine::Colour game = app.picture()->sample({0.5f, 0.5f});
    pressInConsole(app, "Safe/Toggle");
    pressInConsole(app, "Safe/Panel/List/Buttons/SendLog");
    ASSERT_EQ(uploadOutcome(app), "Log Sent");
    EXPECT_FALSE(Console::Instance()->Show());

    const auto files = uploadedFiles(server);
    std::string names;
    for (const auto& [name, bytes] : files) {
        // These two are left out of the compared order but are still searched for tokens.
        if (name != "analytics_log.txt" && name != "funnel_log.txt") names += name + " ";
        const auto session = SessionManager::Instance();
        for (const std::string& token : {std::string("top-secret"), session->GetRefreshToken()}) {
            EXPECT_EQ(bytes.find(token), std::string::npos) << name;
        }
    }
    ASSERT_EQ(names, "screenshot.jpg game_log.txt player_data.json MasterConfiguration.json info.txt ");
    // The tokens are missing only in what is sent; the game's own data must keep them.
    EXPECT_EQ(data.appleIdentityToken, "top-secret");
    const auto picture = Engine::Texture::decode("sent", files[0].second);
    // The screen of 400 × 225 is brought to a height of 480: 480 × 400 / 225 = 853.3, cut to 853.
    EXPECT_EQ(picture->size(), Vector2(853, 480));
    EXPECT_NEAR(picture->sample({0.5f, 0.5f}).r, game.r, 0.12f);
    Engine::destroy(picture);

    tapAt(app, PopupHost::TopmostPopup(), "Panel/Buttons/Confirm2");
    EXPECT_EQ(Engine::Browser::opened(), std::vector{SessionManager::GetGameLogURL(1)});
}

TEST(LogConsole, SendsTheEndOfTheLastRunAndSaysWhenTheServerIsGone) {
    TestServer server;
    const TestFolder folder;
    // Both runs share the folder, so the second finds what the first has logged.
    const GameOptions options{.data = folder.path(), .showsCheats = true};
    {
        // This run ends with the block. None came before it, so the button for the previous log is
        // hidden.
        SyncedApp app(server, options);
        EXPECT_FALSE(inConsole("Safe/Panel/List/Buttons/Previous")->isActiveSelf());
        Log::info(std::string(300'000, '.') + "last words");
    }
    SyncedApp app(server, options);
    pressInConsole(app, "Safe/Toggle");
    pressInConsole(app, "Safe/Panel/List/Buttons/Previous/Short");
    ASSERT_EQ(uploadOutcome(app), "Log Sent");
    const std::string sent = uploadedFiles(server).at(1).second;
    // 102,400 bytes are 100 × 1024. The last words are among them, so it is the beginning of the
    // log that is cut off.
    EXPECT_EQ(sent.size(), 102'400u);
    EXPECT_EQ(occurrences(sent, "last words"), 1);
    // Otherwise the next uploadOutcome would read the heading of this popup again.
    PopupHost::CloseAll();

    server.fail("", TestServer::gone());
    // Starts at 0, so that -1 can only come from the callback.
    std::int64_t id = 0;
    Console::Instance()->SendShortLogWith({}, [&](std::int64_t answer) { id = answer; });
    EXPECT_EQ(uploadOutcome(app), "Log Send Failed");
    EXPECT_EQ(id, -1);
    tapAt(app, PopupHost::TopmostPopup(), "Panel/Buttons/Confirm");
    app.run(0.5f);
    EXPECT_TRUE(PopupHost::Empty());
}

TEST(LogConsole, AFileThatCannotBeWrittenStopsNothing) {
    WorldApp app({.showsCheats = true});
    Files::remove(Console::CACHE_PATH());
    // A folder in the file's place makes writing to that path fail.
    Files::makeFolders(Console::CACHE_PATH());
    Log::info("Only in memory");
    pressInConsole(app, "Safe/Toggle");
    pressInConsole(app, "Safe/Panel/List/Buttons/SendLog");
    EXPECT_EQ(uploadOutcome(app), "Error");
    EXPECT_EQ(PopupHost::PopupCount(), 1);
}

class CollectedLogs : public testing::Test {
protected:
    void add(Log::Type type, int first, int last) {
        for (int i = first; i <= last; ++i) collector.OnLogMessage("m" + std::to_string(i), "", type);
    }
    // A missing file counts as nothing written.
    int written() const { return occurrences(Files::read(file).value_or(""), " | m"); }

    // Members are built in this order: the app has to run before the collector is asked, and the
    // collector is needed for the file's name.
    Engine::TestApp app;
    LogCollector& collector = LogCollector::Instance();
    const std::string file = inPersistent(collector.GetCurrentSessionFileName());
};

TEST_F(CollectedLogs, WritesInBatchesAndAtEveryErrorAndLosesNothingWhenThatFails) {
    add(Log::Warning, 1, 8);
    EXPECT_EQ(written(), 0);
    add(Log::Warning, 9, 10);
    // Nine lines are in the file; the tenth still waits in memory.
    EXPECT_EQ(written(), 9);
    EXPECT_FALSE(collector.HasUnreportedException());

    Files::remove(file);
    Files::makeFolders(file);
    // An error is written at once, so the folder in the file's place is felt here as an exception.
    EXPECT_ANY_THROW(add(Log::Error, 11, 11));
    Files::removeFolder(file);
    collector.OnLogMessage("mü", "here", Log::Assert);
    // These are m10, m11 and mü: the first two have outlived the failed write. The nine before
    // them went with the removed file.
    EXPECT_EQ(written(), 3);
    EXPECT_TRUE(Files::read(file)->ends_with(" | Assert | mü\nhere\n"));
    EXPECT_EQ(collector.GetErrorLog(0), "m11\n\n\nmü\nhere\n\n");
    // Eight characters are m11, three line breaks, m and ü; the two bytes of ü stay together.
    EXPECT_EQ(collector.GetErrorLog(8), "m11\n\n\nmü");
}

TEST_F(CollectedLogs, KeepsAllWarningsAndTheNewestInformation) {
    add(Log::Warning, 0, 0);
    add(Log::Info, 1, 40);
    const auto important = collector.ImportantLogs();
    // The warning and the newest 16 of 40 informations, m40 down to m25, with the newest first.
    ASSERT_EQ(important.size(), 17u);
    EXPECT_EQ(important[0].message + important[15].message + important[16].message, "m40m25m0");
    // Of 41 messages in batches of nine, 4 × 9 = 36 are written and five wait.
    EXPECT_EQ(written(), 36);
}

TEST_F(CollectedLogs, OldRunsGoByTheTimeInTheirNames) {
    for (int day = 1; day <= 6; ++day) {
        // The leading number falls from 8 to 3 while the days rise, so sorting by whole names
        // would turn the order round.
        Files::write(inPersistent(std::to_string(9 - day) + "_2001-01-0" + std::to_string(day) + "-00-00-00.log"),
                     std::to_string(day));
    }
    Engine::device().isDevelopment = true;
    LogCollector::RuntimeInitialize();
    EXPECT_EQ(collector.ReadAllSavedLogs(), (std::vector<std::string>{"6", "5", "4", "3"}));
    Log::warning("m of this run");
    EXPECT_EQ(collector.ExportAll().at(0).fileName, collector.GetCurrentSessionFileName());
    // A single warning would still wait for its batch, so the export must have written it down.
    EXPECT_EQ(written(), 1);
}

TEST(LogCollector, OnlyAnUploadThatArrivesRemovesEarlierRuns) {
    TestServer server;
    SyncedApp app(server);
    const std::string earlier = inPersistent("1_2001-01-01-00-00-00.log");
    Files::write(earlier, "long ago");
    // The callbacks hold the local outcome by reference, so this waits for one of them before it
    // returns.
    const auto post = [&] {
        std::string outcome;
        LogCollector::Instance().PostToVelcor(
            SessionManager::Instance()->GameLogs().get(), false, [&](std::int64_t) { outcome = "sent"; },
            [&](const std::string&) { outcome = "failed"; });
        runUntil(app, [&] { return !outcome.empty(); });
        return outcome;
    };
    server.fail("", TestServer::gone());
    EXPECT_EQ(post(), "failed");
    EXPECT_TRUE(Files::exists(earlier));
    server.heal();
    EXPECT_EQ(post(), "sent");
    EXPECT_FALSE(Files::exists(earlier));
    EXPECT_TRUE(uploadedFiles(server).at(0).first.starts_with("short_"));
}

TEST(LogCollector, HearsOfAnExceptionThatEndsTheProgram) {
    Engine::TestApp app;
    const auto die = [] {
        LogCollector::Instance().Activate();
        // An exception that leaves a thread's function calls std::terminate, so the process ends
        // before join returns.
        std::thread([] { throw std::runtime_error("nobody catches me"); }).join();
    };
    // The death test runs die() in a process of its own, and the file is what that process leaves
    // behind to look at.
    const std::string file = inPersistent(LogCollector::Instance().GetCurrentSessionFileName());
    EXPECT_DEATH(die(), "");
    EXPECT_EQ(occurrences(Files::read(file).value_or(""), " | Exception | nobody catches me"), 1);
}

} // namespace Dunmere
