/*
 * Tests the popup for network errors and the status component that pings the game server, without
 * a real network. ProbedApp installs a function as the web server, which gives whatever its answer
 * field holds at that moment and counts the pings. A test first calls goOnline, because without a
 * server address nothing is probed, and then changes the answer between frames to choose when a
 * probe ends and how.
 */
#include "client/data/saves/game_settings.h"
#include "client/framework/views/popup_host.h"
#include "client/online/backend/server_settings.h"
#include "client/online/sync/network_error_popup.h"
#include "client/online/sync/network_status.h"
#include "client/support/world_app.h"
#include "engine/device/network.h"
#include "engine/web/web_request.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;
using Message = NetworkErrorPopup::Message;

namespace {

// A game in the world, whose server gives one answer to all probes.
struct ProbedApp : WorldApp {
    explicit ProbedApp(Engine::Drawing drawing = Engine::Drawing::Off) : WorldApp(drawing) {
        Engine::WebRequest::setServer([this](const Engine::WebRequest& request) {
            // The comparison adds 1 for the ping address alone; requests to other addresses get
            // the same answer but are not counted.
            probes += request.address == "http://127.0.0.1:9/gameserver/ping";
            return answer;
        });
    }
    Ref<NetworkStatus> goOnline() {
        // The address has to agree with the one compared in the server function above, or the
        // pings would go uncounted.
        ServerSettings::UseLocalServer("http://127.0.0.1:9");
        return find<NetworkStatus>();
    }

    // Empty stands for a server that has not answered yet. Tests empty it to hold a probe open and
    // fill it again to let the probe end.
    std::optional<Engine::WebAnswer> answer = Engine::WebAnswer{.status = 200, .body = "ok"};
    int probes = 0;
};

} // namespace

TEST(NetworkErrorPopup, EachKindHasItsTextsAndAWayOut) {
    ProbedApp app;
    for (int kind = 0; kind <= int(Message::DisconnectError); ++kind) {
        SCOPED_TRACE(kind);
        std::string answered;
        Kesmar::ContentTable content = *NetworkErrorPopup::GetMessageContent(Message(kind), AccountType::Apple);
        content["OnRetry"] = [&] { answered += "retry"; };
        content["OnCancel"] = [&] { answered += "cancel"; };
        const auto popup = PopupHost::Show<NetworkErrorPopup>(content);
        app.run(0.3f);
        for (const char* text : {"Panel/Title", "Panel/Message"}) {
            // A slash or a brace left in the text is taken as the sign of a text key or
            // placeholder that nothing has replaced.
            EXPECT_EQ(textAt(popup, text).find_first_of("/{"), std::string::npos) << textAt(popup, text);
        }
        EXPECT_EQ(textAt(popup, "Panel/Message").find("Apple") != std::string::npos,
                  kind >= int(Message::SignInCancel));

        // Kinds 1, 4, 5 and 6 ask a question, the others only give a notice. Of those that ask,
        // the odd ones, 1 and 5, are answered with No and must report a cancel; 4 and 6 get a Yes.
        // Confirming a notice counts as a retry too.
        const bool asks = kind == 1 || (kind >= 4 && kind <= 6);
        EXPECT_EQ(below(popup, "Panel/Question")->isActive(), asks);
        EXPECT_EQ(below(popup, "Panel/Notice")->isActive(), !asks);
        const bool declines = asks && kind % 2;
        tapAt(app, popup, declines ? "Panel/Question/No" : asks ? "Panel/Question/Yes" : "Panel/Notice/Confirm");
        EXPECT_EQ(answered, declines ? "cancel" : "retry");
        EXPECT_FALSE(popup);
    }
    EXPECT_THROW(NetworkErrorPopup::Show(Message(11)), std::runtime_error);
    EXPECT_EQ(app.probes, 0) << "there is no server to ask";
}

TEST(NetworkErrorPopup, ShowsTheCodeWhenAllProbesHaveEnded) {
    ProbedApp app;
    app.goOnline();
    const_cast<Base::Settings&>(GameSettings()).probeAddresses = {"backend", "silent"};
    // One host answers the device's ping, the other never does, so the popup has to wait for a
    // time-out before it can show its code.
    Engine::Ping::setScript(
        [](const std::string& host) { return host == "backend" ? std::optional(20) : std::nullopt; });
    const auto popup = NetworkErrorPopup::Show(Message::ConnectionError);
    app.run(4);
    EXPECT_TRUE(below(popup, "Panel/Spinner")->isActive());
    EXPECT_EQ(textAt(popup, "Panel/Code"), "");
    // After 4 seconds the silent host still keeps the spinner turning, after 5.2 it has been given
    // up; the time-out must lie between the two.
    app.run(1.2f);
    EXPECT_FALSE(below(popup, "Panel/Spinner")->isActive());
    // The session's owner woke up in Offline, so it has not looked whether the device is reachable.
    EXPECT_TRUE(textAt(popup, "Panel/Code").starts_with("05522-11-")) << textAt(popup, "Panel/Code");
    EXPECT_TRUE(app.log().has(Engine::Log::Info, "[InternetErrorState] Pinging silent timed out"));

    NetworkErrorPopup::Show(Message::ConnectionError)->Close(); // in the middle of its probes
    app.run(6);
}

TEST(NetworkErrorPopup, MayBeClosedInTheFrameInWhichItsProbesEnd) {
    ProbedApp app;
    app.goOnline();
    bool hasEnded = false;
    // Each round lets one more frame pass between the server's answer and the release of the
    // button. The loop stops at the first round whose code was already there before the release,
    // so by then the release has been tried at each frame up to the end of the probes.
    for (int frames = 0; frames < 20 && !hasEnded; ++frames) { // between the server's answer and the touch
        const auto answer = std::exchange(app.answer, std::nullopt);
        const auto popup = NetworkErrorPopup::Show(Message::ConnectionError);
        app.run(0.4f); // before that a press does not count
        app.press(onScreen(below(popup, "Panel/Notice/Confirm")));
        app.step();
        app.answer = answer;
        for (int frame = 0; frame < frames; ++frame) app.step();
        hasEnded = textAt(popup, "Panel/Code") != "";
        app.release();
        app.step();
        ASSERT_FALSE(popup);
    }
    EXPECT_TRUE(hasEnded);
    EXPECT_EQ(app.log().texts(Engine::Log::Error), std::vector<std::string>());
}

TEST(NetworkStatus, TellsTheAnswersOfTheServerApartAndLogsOnlyChanges) {
    using enum NetworkStatus::PingStates;
    ProbedApp app;
    const auto status = app.goOnline();
    // The flag changes while the component is disabled, so it is already set when the component is
    // enabled again.
    status->setEnabled(false);
    status->RunPingAutomatically = true;
    status->setEnabled(true);
    const std::pair<Engine::WebAnswer, NetworkStatus::PingStates> cases[] = {
        {{.status = 200, .body = "ok"}, Ok},
        {{.status = 200, .body = "ok"}, Ok},
        {{.status = 200, .body = "OK"}, ResponseNotOk},
        {{.status = 503, .body = "ok"}, HttpError},
        {{.status = 0, .error = "Refused"}, NoNetwork}};
    for (const auto& [answer, state] : cases) {
        app.answer = answer;
        app.run(1);
        EXPECT_EQ(status->PingState, state);
        app.step(3.5f);
        // Without an answer in between, the next case would begin with a probe that the old answer
        // had already settled.
        app.answer.reset();
        app.run(1);
    }
    const auto isState = [](const std::string& line) { return line.starts_with("[InternetErrorState] State: "); };
    // Five cases but four lines: the second answer repeats the first and changes nothing. "OK" in
    // capitals does count as another state than "ok".
    EXPECT_EQ(std::ranges::count_if(app.log().texts(Engine::Log::Info), isState), 4);

    NetworkErrorPopup::Show(Message::ConnectionError); // ends the automatic probes
    app.answer = Engine::WebAnswer{.status = 200, .body = "ok"};
    app.run(1);
    // Taken after the popup's own probe has had its second; the 7 seconds that follow must add
    // none.
    const int probes = app.probes;
    app.step(6);
    app.run(1);
    EXPECT_EQ(app.probes, probes);
}
