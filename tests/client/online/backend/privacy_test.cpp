/*
 * Plays the player's part in the dialogs for terms and erasure, in the privacy page and in the
 * tracking permission, with scripted buttons and a recorded browser. A dialog is first
 * initialised, which asks the server for its state, and then shown, which waits for a button. The
 * tests compare what each step tells, also when the server fails, time runs out or the dialog is
 * disposed while it is open.
 */
#include "client/online/backend/backend_fixture.h"
#include "client/online/backend/erasure_dialog.h"
#include "client/online/backend/tos_dialog.h"
#include "client/online/backend/tracking_authorization.h"
#include "engine/device/browser.h"
#include "engine/device/dialogs.h"
#include "engine/device/tracking.h"

namespace {

using Engine::Dialog;
using Engine::Dialogs;
using Velcor::ErasureDialog;
using Velcor::TosDialog;

class BackendPrivacy : public BackendFixture {
protected:
    BackendPrivacy() { logIn(); }

    static void press(Dialog::Answer button) {
        Dialogs::setScript([button](const Dialog&) { return button; });
    }
    // Tells "ready" followed by the names of the states: the terms hand over one, as in
    // "readyTosStateNotAccepted", the erasure none. The dialog is returned after a failure too.
    template<class Kind> std::shared_ptr<Kind> initialised(const std::string& expected) {
        const auto dialog = make<Kind>("de_DE");
        dialog->Initialize(
            [this](auto... state) { tell(std::string("ready") + (std::string(Base::enumName(state)) + ... + "")); },
            failed());
        EXPECT_EQ(outcome(), expected);
        return dialog;
    }
    void scheduleErasure() { server.responder().ScheduleErasure(session->GetCurrentPlayer()->CustomerId()); }
};

TEST_F(BackendPrivacy, TheTermsCanBeReadAndAreAcceptedOnce) {
    // Without Initialize nothing is known about the terms, and Show says so instead of asking the
    // player.
    make<TosDialog>("")->Show(failed());
    EXPECT_EQ(outcome(), "TosStateUnknown");

    const auto dialog = initialised<TosDialog>("readyTosStateNotAccepted");
    // This button opens the terms in the browser and accepts nothing.
    press(Dialog::Answer::Other);
    dialog->Show(failed());
    EXPECT_EQ(outcome(), "TosStateNotAccepted");
    EXPECT_EQ(Dialogs::asked().back().confirm, "Einverstanden");
    EXPECT_EQ(Engine::Browser::opened().back(), "http://127.0.0.1:9000/pages/terms?locale=de");

    press(Dialog::Answer::Confirm);
    server.fail("answer", TestServer::gone(), 1);
    // In the first round the answer does not reach the server: the player is told of the
    // acceptance all the same, but a new dialog still finds the terms open. The second round gets
    // through and is stored.
    for (const char* stored : {"readyTosStateNotAccepted", "readyTosStateAccepted"}) {
        dialog->Show(failed());
        EXPECT_EQ(outcome(), "TosStateAccepted");
        initialised<TosDialog>(stored);
    }
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Failed to update answer: "));
}

TEST_F(BackendPrivacy, DialogsTellWhyTheyCannotBeShown) {
    initialised<ErasureDialog>("NotScheduledError: Not scheduled");
    server.fail("", TestServer::answer(200, "{}"));
    initialised<TosDialog>("OtherError: Missing tos consent!");
    server.fail("", TestServer::answer(400));
    initialised<TosDialog>("OtherError: Refused with status 400");
    server.fail("", TestServer::gone());
    initialised<TosDialog>("NetworkError: Could not connect to the server: Couldn't connect to server");
    initialised<ErasureDialog>("NetworkError: Could not connect to the server: Couldn't connect to server");
    // The server is still gone, yet the missing support is what gets told.
    Dialogs::setSupported(false);
    initialised<TosDialog>("OtherError: Not supported");
    initialised<ErasureDialog>("OtherError: Not supported");
}

TEST_F(BackendPrivacy, AnErasureIsCancelledUnlessItIsTooLate) {
    press(Dialog::Answer::Confirm);
    scheduleErasure();
    auto dialog = initialised<ErasureDialog>("ready");
    dialog->Show(done());
    EXPECT_EQ(outcome(), "done");
    EXPECT_NE(Dialogs::asked().back().text.find("19.3.2024"), std::string::npos);
    EXPECT_FALSE(dialog->IsErased());
    initialised<ErasureDialog>("NotScheduledError: Not scheduled");

    scheduleErasure();
    // Fourteen days are 1,209,600 seconds. The dialog is prepared 60 seconds before they are over
    // and confirmed 60 seconds after, so the state it has read is out of date by then.
    app.passTime(14 * 86'400 - 60);
    dialog = initialised<ErasureDialog>("ready");
    app.passTime(120);
    dialog->Show(done());
    // Being too late is no failure of Show; only IsErased tells the two endings apart.
    EXPECT_EQ(outcome(), "done");
    EXPECT_TRUE(dialog->IsErased());
    initialised<ErasureDialog>("AlreadyErasedError: Player was already erased");
}

TEST_F(BackendPrivacy, ADisposedDialogLeavesTheScreen) {
    scheduleErasure();
    const auto terms = initialised<TosDialog>("readyTosStateNotAccepted");
    const auto erasure = initialised<ErasureDialog>("ready");
    terms->Show(failed());
    erasure->Show(done());
    EXPECT_EQ(outcome(), "");
    EXPECT_TRUE(Dialogs::isOpen());
    // Begun right before the disposal: neither this nor the open erasure dialog may call back,
    // while the terms still tell their state.
    erasure->Initialize(done(), failed());
    terms->Dispose();
    erasure->Dispose();
    EXPECT_EQ(outcome(), "TosStateNotAccepted");
    EXPECT_FALSE(Dialogs::isOpen());
}

TEST_F(BackendPrivacy, ThePrivacyPageGetsNothingButWhatIsAsked) {
    Velcor::PrivacyWeb::Open(*session, "en_US", {{"from", "a&b"}});
    // The ampersand in the value is escaped, or b would become a parameter of its own.
    EXPECT_EQ(Engine::Browser::opened().back(), "http://127.0.0.1:9000/pages/privacy?locale=en-US&from=a%26b");
}

TEST_F(BackendPrivacy, TrackingIsAskedForOnlyWhereTheDeviceHasThePermission) {
    using Permission = Engine::TrackingPermission;
    const auto tracking = std::make_shared<Velcor::TrackingAuthorization>();
    tracking->RequestAuthorization(failed());
    EXPECT_EQ(outcome(), "Authorized");
    // Where the device has no such permission, the answer is "Authorized" and nobody is asked.
    EXPECT_EQ(Permission::requests(), 0);

    Permission::makeAvailable(Permission::Status::NotDetermined, Permission::Status::Denied);
    tracking->RequestAuthorization(failed());
    EXPECT_EQ(outcome(), "Denied");
    tracking->RequestAuthorization(failed());
    // Disposed before the next pump, so the second request never calls back.
    tracking->Dispose();
    EXPECT_EQ(outcome(), "");
}

} // namespace
