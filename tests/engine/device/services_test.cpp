/*
 * Drives the pretended device services as a player would: a test makes a request, taps the button
 * of the sheet or lets time pass, and checks the answers that its callback collected. Answers come
 * in a later step of the app, not within the request, so a test has to step before it looks.
 * Services that remember something are tested with several apps in turn on one folder. The process
 * test runs real programs and needs no app.
 */
#include "base/pack/crypto.h"
#include "engine/content/files.h"
#include "engine/device/adverts.h"
#include "engine/device/browser.h"
#include "engine/device/device.h"
#include "engine/device/dialogs.h"
#include "engine/device/help_desk.h"
#include "engine/device/network.h"
#include "engine/device/notifications.h"
#include "engine/device/preferences.h"
#include "engine/device/process.h"
#include "engine/device/sign_in.h"
#include "engine/device/store.h"
#include "engine/device/tracking.h"
#include "engine/loop/time.h"
#include "support/accepted_picture.h"
#include "support/test_app.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

using namespace Engine;

namespace {

// A folder that several runs of the engine share.
struct DeviceFolder {
    // The process id keeps test processes that run at the same time apart. Declare the folder
    // before the apps that use it, so that it is removed after they have ended.
    const std::string path = std::filesystem::temp_directory_path() / ("device-test-" + std::to_string(::getpid()));
    ~DeviceFolder() { std::filesystem::remove_all(path); }
};

// The callback refers to the vector, which therefore has to outlive any request still waiting for
// its answer.
template<class T> auto keepIn(std::vector<T>& answers) {
    return [&answers](const T& answer) { answers.push_back(answer); };
}

std::vector<int> idsOf(const std::vector<Notification>& notifications) {
    std::vector<int> ids;
    for (const Notification& one : notifications) ids.push_back(one.id);
    return ids;
}

} // namespace

TEST(Dialogs, TakeAllTouchesAndKeysOverAnyScene) {
    TestApp app;
    // This touch begins before the dialog opens, so the game must see it canceled rather than be
    // left with a finger that is never lifted.
    app.press({100, 100});
    app.step();
    std::vector<Dialog::Answer> first, second;
    Dialogs::show({"Terms", "Agree?", "Accept", "Read"}, keepIn(first));
    app.step();
    EXPECT_EQ(Input::touches().at(0).phase, TouchPhase::Canceled);
    app.release();
    app.load("Empty"); // which has no event system

    app.press({100, 100});
    app.key(Key::Back);
    app.step();
    EXPECT_TRUE(Input::touches().empty());
    EXPECT_FALSE(Input::wentDown(Key::Back));
    app.release();

    // The empty last text means no second button. This dialog lies over the first, which can be
    // answered once this one is gone.
    Dialogs::show({"Erasure", "Soon", "Keep", ""}, keepIn(second));
    app.step();
    app.tapOn("Dialog/Panel/Buttons"); // the middle, where the second has its one button
    EXPECT_TRUE(first.empty());
    EXPECT_EQ(second, std::vector{Dialog::Answer::Confirm});
    app.tapOn("Dialog/Panel/Buttons/Other");
    EXPECT_EQ(first, std::vector{Dialog::Answer::Other});

    EXPECT_FALSE(Dialogs::isOpen());
    app.press({100, 100});
    app.step();
    EXPECT_TRUE(Input::pointerWentDown());
}

TEST(Dialogs, AnswerLaterAndNeverOnceDismissed) {
    TestApp app;
    std::vector<Dialog::Answer> answers;
    Dialogs::dismiss(Dialogs::show({"Shown", "", "Yes", ""}, keepIn(answers)));
    // From here on a script answers in place of a finger, yet dismissing a dialog still has to win
    // over its answer.
    Dialogs::setScript([](const Dialog&) { return Dialog::Answer::Other; });
    Dialogs::dismiss(Dialogs::show({"Scripted", "", "Yes", "No"}, keepIn(answers)));
    Dialogs::show({"Answered", "", "Yes", "No"}, keepIn(answers));
    // Even a scripted answer may not arrive within show, so that callers meet the same order as
    // with a real touch.
    EXPECT_TRUE(answers.empty());
    app.run(0.1f);
    EXPECT_EQ(answers, std::vector{Dialog::Answer::Other});
    EXPECT_FALSE(app.find("Dialog"));
    EXPECT_FALSE(Input::isTakenBySystem());
}

TEST(Browser, OpensOnlyWebAndStorePages) {
    TestApp app;
    // One error each: a foreign scheme, something that reads like an option, a lone word, another
    // foreign scheme, a line break within a web address, and nothing.
    for (const char* address : {"file:///etc/passwd", "--help", "http", "javascript://x", "http://a\nb", ""}) {
        Browser::open(address);
    }
    EXPECT_EQ(app.log().texts(Log::Error).size(), 6u);
    Browser::open("market://details?id=a");
    // The case of the scheme does not matter, and a space is accepted where a line break is not.
    Browser::open("HTTPS://localhost/a b");
    EXPECT_EQ(Browser::opened().size(), 2u);
}

TEST(Browser, TellsTheAddressWhereItCannotBeOpened) {
    TestApp app;
    Browser::setAvailable(false);
    bool goesOn = false;
    // The callback has to wait until the dialog with the address is closed, or the game would go
    // on beneath it.
    Browser::open("https://localhost/pages/privacy", [&goesOn] { goesOn = true; });
    EXPECT_EQ(Dialogs::asked().at(0).text, "https://localhost/pages/privacy");
    EXPECT_FALSE(goesOn);
    app.tapOn("Dialog/Panel/Buttons/Confirm");
    EXPECT_TRUE(goesOn);
}

TEST(Pings, AreDoneOnlyWithAnAnswer) {
    TestApp app;
    Ping nowhere("");
    // An answer after 200 milliseconds is still out after 0.1 s and there after 1.1 s. No value
    // stands for a host that stays silent, and such a ping is not done.
    Ping::setScript([](const std::string& address) { return address == "near" ? std::optional(200) : std::nullopt; });
    Ping near("near"), silent("far");
    app.run(0.1f);
    EXPECT_FALSE(near.isDone());
    app.run(1);
    EXPECT_TRUE(near.isDone());
    EXPECT_EQ(near.time(), 200);
    EXPECT_FALSE(silent.isDone() || nowhere.isDone());
}

TEST(SignIn, TheDeviceHasOneAccountWithEachNetworkForGood) {
    const DeviceFolder folder;
    std::vector<SignIn::Answer> answers;
    // Returns the newest answer, so the tap has to run the app until that answer has arrived.
    const auto signInByTouch = [&](TestApp& app, const std::string& network, const std::string& button) {
        SignIn::request(network, keepIn(answers));
        app.tapOn("Dialog/Panel/Buttons/" + button);
        return answers.back();
    };
    SignIn::Account first;
    {
        TestApp app({.data = folder.path});
        EXPECT_EQ(signInByTouch(app, "One", "Other").outcome, SignIn::Outcome::Canceled);
        EXPECT_FALSE(SignIn::account("One"));
        first = signInByTouch(app, "One", "Confirm").account;
        // The user id is the hash of the token, so the same token gives the same id in any run.
        EXPECT_EQ(first.userId, Base::Pack::hex(Base::Pack::sha256(first.token)));
        EXPECT_NE(signInByTouch(app, "Two", "Confirm").account.token, first.token);
        SignIn::signOut("Two");
        EXPECT_TRUE(SignIn::account("One") && !SignIn::account("Two"));
        // Forgets who is signed in but not the accounts, which lie in a file of their own. Hence
        // the next run starts signed out and yet gets the same token for One.
        Preferences::removeAll();
        // The token may not stand in the file as plain text.
        EXPECT_EQ(Files::read(Folders::data() + "/pretend_accounts").value().find(first.token), std::string::npos);
    }
    TestApp app({.data = folder.path});
    EXPECT_FALSE(SignIn::account("One"));
    EXPECT_EQ(signInByTouch(app, "One", "Confirm").account.token, first.token);

    // Without dialogs nobody could choose a button, so the request has to answer with an error
    // instead of waiting for good.
    Dialogs::setSupported(false);
    SignIn::request("Two", keepIn(answers));
    app.step();
    EXPECT_EQ(answers.back().outcome, SignIn::Outcome::Error);
}

TEST(TrackingPermission, IsAskedForOnlyWhileItIsNotDetermined) {
    using Status = TrackingPermission::Status;
    TestApp app;
    std::vector<Status> answers;
    // The prepared reply is Denied both times. It counts only for NotDetermined; a status that is
    // already settled comes back as it is.
    for (const Status before : {Status::NotDetermined, Status::Restricted}) {
        TrackingPermission::makeAvailable(before, Status::Denied);
        TrackingPermission::request(keepIn(answers));
        app.step();
    }
    EXPECT_EQ(answers, (std::vector{Status::Denied, Status::Restricted}));
}

TEST(Store, EachButtonOfTheSheetGivesOneAnswer) {
    using Outcome = Store::Outcome;
    TestApp app;
    Store::setOffersFaults(true);
    // Both Buy and Slow end in a purchase, but Slow keeps its answer back for a while.
    const std::pair<std::string, Outcome> cases[] = {{"Buttons/Buy", Outcome::Bought},
                                                     {"Buttons/Cancel", Outcome::Canceled},
                                                     {"Faults/Fail", Outcome::Failed},
                                                     {"Faults/Slow", Outcome::Bought}};
    std::set<std::string> transactions;
    for (const auto& [button, outcome] : cases) {
        std::vector<Store::Purchase> answers;
        Store::purchase({"coins", "500 coins", "$0.99"}, keepIn(answers));
        app.tapOn("StoreSheet/Panel/" + button);
        EXPECT_EQ(answers.empty(), button == "Faults/Slow");
        // Waits in every case, not just the slow one, so that a second answer would show up as
        // well.
        app.step(Store::SlowSeconds);
        ASSERT_EQ(answers.size(), 1u) << button;
        EXPECT_EQ(answers[0].outcome, outcome) << button;
        transactions.insert(answers[0].transactionId);
    }
    EXPECT_EQ(transactions.size(), 3u); // none, and two that differ

    Store::setOffersFaults(false);
    std::vector<Store::Purchase> answers;
    Store::purchase({"coins", "500 coins", "$0.99"}, keepIn(answers));
    // The part with the faults is still in the sheet but switched off.
    EXPECT_FALSE(app.find("StoreSheet/Panel/Faults")->isActive());
    app.key(Key::Back);
    app.run(0.1f);
    EXPECT_EQ(answers.at(0).outcome, Outcome::Canceled);
}

TEST(Adverts, OnlyAVideoThatRanToItsEndIsWatched) {
    using enum Adverts::Kind;
    using enum Adverts::Result;
    TestApp app;
    std::vector<Adverts::Result> results;
    // A poster does not count as watched even after 6 seconds; a video does after 5 but not after
    // 4.
    for (const auto& [kind, seconds] : {std::pair{Poster, 6.f}, {Video, 4.f}, {Video, 5.f}}) {
        EXPECT_TRUE(Adverts::show({"place", kind}, keepIn(results)));
        // There is one advert at a time. The refused one must not call back either, or there would
        // be more than four results.
        EXPECT_FALSE(Adverts::show({"other", kind}, keepIn(results)));
        app.step(seconds);
        app.tapOn("Advert/Close");
    }
    Adverts::show({"place", Video}, keepIn(results));
    // Hiding counts as closing and gives an answer; the second call finds nothing shown and gives
    // none.
    Adverts::hide();
    Adverts::hide();
    app.step();
    EXPECT_EQ(results, (std::vector{Closed, Closed, Watched, Closed}));
    EXPECT_FALSE(Adverts::isShown());
}

TEST(Notifications, AreScheduledUntilTheirTimeAlsoWhileTheAppIsClosed) {
    const DeviceFolder folder;
    const auto inHours = [](int id, int hours) {
        return Notifications::schedule({.id = id, .channel = "main", .fireTime = Time::local() + hours * Base::Hour});
    };
    {
        TestApp app({.data = folder.path});
        // Without its channel a notification is refused, which the id 0 tells.
        EXPECT_EQ(inHours(1, 1), 0);
        EXPECT_TRUE(app.log().has(Log::Error, "no notification channel"));
        Notifications::registerChannel({.id = "main"});
        inHours(1, 9);
        inHours(7, 5);
        inHours(8, 6);
        inHours(1, 1); // replaces the first
        // An id of 0 asks for a free one: 1 is taken, so it becomes 2.
        EXPECT_EQ(inHours(0, 2), 2);
        Notifications::cancel(8);
        // Concerns what is displayed and leaves the schedule alone, just as cancelAll below leaves
        // what is displayed.
        Notifications::dismissAll();
        EXPECT_EQ(idsOf(Notifications::scheduled()), (std::vector{1, 2, 7}));
    }
    TestApp app({.data = folder.path});
    // After three hours those due at one and two hours have appeared and 7 still waits. The newest
    // is 2; pressing it takes it off the display, so 1 remains.
    app.passTime(3 * 3600);
    Notifications::pressNewest();
    EXPECT_EQ(Notifications::startedFrom()->id, 2);
    Notifications::cancelAll();
    EXPECT_EQ(idsOf(Notifications::displayed()), std::vector{1});
    Notifications::dismiss(1);
    EXPECT_TRUE(Notifications::displayed().empty() && Notifications::scheduled().empty());
}

TEST(HelpDesk, AnswersEachRequestOnceThereIsANetwork) {
    TestApp app;
    std::vector<std::optional<std::vector<HelpDesk::Request>>> answers;
    Network::setReachability(Reachability::None);
    HelpDesk::initialise();
    // Offline this is answered with no value, which differs from an empty list of requests.
    HelpDesk::fetchRequests(keepIn(answers));
    app.run(2);
    EXPECT_EQ(HelpDesk::status(), HelpDesk::Status::Initialising);
    EXPECT_FALSE(answers.at(0));

    Network::setReachability(std::nullopt);
    app.run(2);
    const int id = HelpDesk::send("Help");
    HelpDesk::fetchRequests(keepIn(answers));
    app.step();
    const int comments = answers.at(1).value().at(0).comments;
    // A new request already has a comment that counts as unseen until everything is marked.
    EXPECT_LT(HelpDesk::seenComments(id), comments);
    HelpDesk::markAllSeen();
    EXPECT_EQ(HelpDesk::seenComments(id), comments);
}

TEST(Processes, GiveBothOutputsAndAreEndedAtTheirLimit) {
    // The child first writes 300000 bytes of errors, more than a pipe usually holds. A parent that
    // read the output to its end first would wait for a child that is itself stuck. The argument
    // with a space and a semicolon must arrive as $0 unchanged, and pwd shows the folder given.
    const auto loud =
        Process{{"sh", "-c", "head -c 300000 /dev/zero >&2; pwd; echo \"$0\"; exit 100", "a b;"}, "/"}.run();
    EXPECT_EQ(loud.end, Process::End::Exited);
    EXPECT_EQ(loud.exitCode, 100);
    EXPECT_EQ(loud.output, "/\na b;\n");
    EXPECT_EQ(loud.errors.size(), 300000u);
    EXPECT_EQ(Process{{"no such program"}}.run().end, Process::End::NotStarted);
    EXPECT_EQ((Process{.arguments = {"sleep", "600"}, .timeLimit = 0.05f}.run().end), Process::End::TimedOut);
}

TEST(SystemSheets, TakeAPressOnlyOnceTheyHaveBeenSeen) {
    TestApp app;
    std::vector<Store::Purchase> answers;
    Store::purchase({"coins", "500 coins", "$0.99"}, keepIn(answers));
    // After 0.1 s the sheet can be found but is too new to take a press; after a further 0.5 s the
    // same press counts.
    app.run(0.1f);
    const Vector2 buy(app.find("StoreSheet/Panel/Buttons/Buy")->transform()->position());
    app.tapHastily(buy); // the second press of a double click on the price
    app.run(0.5f);
    EXPECT_TRUE(answers.empty());
    app.tapHastily(buy);
    app.run(0.1f);
    EXPECT_EQ(answers.size(), 1u);
}

TEST(SystemSheets, LookAsAccepted) {
    TestApp app(Drawing::InMemory);
    // Sets the language, since words in another one would not match the accepted picture.
    device().language = "en";
    Adverts::show({"place", Adverts::Kind::Video}, {});
    app.step(2);
    expectAccepted(*app.picture(), "advert");
    Store::purchase({"coins", "A purse of 500 coins", "$0.99"}, {});
    app.run(0.5f);
    expectAccepted(*app.picture(), "store_sheet");
    app.key(Key::Back);
    device().language = "de";
    app.run(0.5f);
    SignIn::request("Network", {});
    app.run(0.5f);
    expectAccepted(*app.picture(), "dialog");
}
