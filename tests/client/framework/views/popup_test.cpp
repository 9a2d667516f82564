/*
 * Follows popups from opening to destruction: stacking, sorting, lookup by type, queued
 * successors, and touches or keys that arrive at awkward moments. Tests open popups through
 * PopupHost, whose shared instance keeps the stack, and the fixture turns the opened and closed
 * signals into one string, so that the order of events can be compared. PlainPopup has appeared by
 * the time Show returns, while SlowPopup leaves room to step in halfway. A closed popup is
 * destroyed later than its Close call, which is why several tests step the app before they look at
 * the handle.
 */
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/back_button_handler.h"
#include "client/framework/views/message_popup.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/spinner_popup.h"
#include "client/type_table.h"
#include "engine/input/event_system.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/text/text.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Engine::Ref;
using UI::Popup;
using UI::PopupHost;

// Runs callbacks from its own content at two moments inside Show: once the content is filled in,
// and before OnAppeared. This lets a test call the host again while it is still busy opening.
// Without such an entry Run does nothing, as most tests here rely on.
class PlainPopup : public Popup {
public:
    void SetContent(std::optional<ContentTable> content) override {
        Popup::SetContent(std::move(content));
        GetContent<Value>("whileFilled").Run();
    }
    Task CoAppear() override {
        GetContent<Value>("whileAppearing").Run();
        OnAppeared();
        // Makes this a coroutine without any wait, so appearing ends within the call that starts
        // it.
        co_return;
    }
    BOOST_DESCRIBE_CLASS(PlainPopup, (Popup), (), (), ())
};

// Takes 0.5 s to appear and 0.2 s to go. The base callback whileAppearing is not run here, since
// CoAppear is replaced as a whole. OnAppeared and OnDisappeared mark the end of each phase and so
// come after the wait.
class SlowPopup : public PlainPopup {
public:
    Task CoAppear() override {
        co_yield Co::Wait(0.5f);
        OnAppeared();
    }
    Task CoDisappear() override {
        co_yield Co::Wait(0.2f);
        OnDisappeared();
    }
    BOOST_DESCRIBE_CLASS(SlowPopup, (PlainPopup), (), (), ())
};

class Tip : public Popup {
    BOOST_DESCRIBE_CLASS(Tip, (Popup), (), (), ())
};

static const Engine::Types testTypes = {Engine::type<PlainPopup>(), Engine::type<SlowPopup>(), Engine::type<Tip>()};

namespace {
struct Popups : ::testing::Test {
    Engine::TestApp app{{.types = {&frameworkTypes, &testTypes}, .content = "tests/client/content"}};
    std::string told;

    Popups() {
        Engine::make("Events")->add<Engine::EventSystem>();
        Signals::Register<KesmarEvents::PopupOpened>([this](Ref<Popup> popup) { tell("+", popup); });
        Signals::Register<KesmarEvents::PopupClosed>([this](Ref<Popup> popup) { tell("-", popup); });
    }
    void tell(const char* what, Ref<Popup> popup) {
        const auto title = popup->GetContent<std::string>("title");
        // A popup without a title is told by its type, for example "+SlowPopup ".
        told += what + (title.empty() ? std::string(popup->type().shortName) : title) + " ";
    }

    // The popups that have a sorting of their own, from below.
    std::string sorted() {
        std::string names;
        for (const auto& popup : PopupHost::Instance()->GetAllOpen()) {
            if (!popup->canvas || !popup->canvas->hasOwnSorting()) continue;
            names += popup->GetContent<std::string>("title") + ":" + popup->canvas->sortingLayer() + " ";
        }
        return names;
    }
    Engine::Vector2 middle() { return {667, 375}; }
};
} // namespace

TEST_F(Popups, AreAStackOfWhichTheTopmostHasASorting) {
    const auto a = PopupHost::Show<PlainPopup>({{"title", "a"}});
    const auto b = PopupHost::Show<PlainPopup>({{"title", "b"}});
    EXPECT_EQ(told, "+a +b ");
    EXPECT_FALSE(a->IsAppearing());
    // Opening b takes the sorting from a, so a single name is left.
    EXPECT_EQ(sorted(), "b:Popup ");
    app.run(0.1f);
    EXPECT_EQ(sorted(), "b:Popup ");

    const auto critical =
        PopupHost::Show<MessagePopup>({{"title", "c"}, {"overrideSortingLayer", "CriticalPopup"}, {"sortingOrder", 7}});
    EXPECT_EQ(critical->canvas->sortingOrder(), 7);
    const auto tip = PopupHost::Show<Tip>({{"title", "tip"}});
    EXPECT_FALSE(tip->canvas);
    app.run(0.1f);
    // The tip is topmost but has no canvas, so the sorting stays with c, the highest popup that
    // can carry one.
    EXPECT_EQ(sorted(), "c:CriticalPopup ");
    EXPECT_EQ(PopupHost::PopupCount(), 4);
    EXPECT_EQ(PopupHost::TopmostPopup(), tip);

    told.clear();
    a->onClose.push_back([&] { told += "closed a "; });
    a->Queue<PlainPopup>({{"title", "next"}});
    b->Close();
    tip->Close();
    critical->Close();
    EXPECT_EQ(sorted(), "a:Popup ");
    a->Close();
    // The second Close must change nothing: "-a" and "closed a" stand once in the string below.
    a->Close();
    // For a the order is fixed: first the closed signal, then onClose, and last the queued popup
    // opens.
    EXPECT_EQ(told, "-b -tip -c -a closed a +next ");
    app.step();
    EXPECT_FALSE(a);

    // One beside the stack takes the sorting away and gives it back.
    const auto alone = PopupHost::Instantiate<PlainPopup>(std::string("text"));
    // The stack counts next alone; a popup made with Instantiate is not part of it, so sorted()
    // finds nobody below.
    EXPECT_EQ(PopupHost::PopupCount(), 1);
    EXPECT_EQ(sorted(), "");
    alone->Close();
    EXPECT_EQ(sorted(), "next:Popup ");
}

TEST_F(Popups, AreFoundByTheirType) {
    class Unknown : public Popup {};
    // Without a blueprint Show returns null, logs an error and sends no opened signal.
    EXPECT_FALSE(PopupHost::Show<Unknown>());
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "No popup blueprint defined for: "));
    EXPECT_EQ(told, "");

    const auto slow = PopupHost::Show<SlowPopup>();
    // Get accepts a derived type, so asking for PlainPopup finds the SlowPopup. IsOpen wants the
    // exact type. GetOrShow follows Get and opens no second popup.
    EXPECT_TRUE(PopupHost::Get<PlainPopup>() == slow && PopupHost::IsOpen<SlowPopup>());
    EXPECT_FALSE(PopupHost::IsOpen<PlainPopup>());
    EXPECT_EQ(PopupHost::GetOrShow<PlainPopup>(), slow);
    EXPECT_THROW(MessagePopup::Show(MessagePopup::MessageType(9)), std::runtime_error);

    Engine::destroyNow(slow->object()); // by somebody else
    // The host must notice a popup destroyed without Close and not keep a dead entry.
    EXPECT_TRUE(PopupHost::Empty());
}

TEST_F(Popups, KeepTheirPlaceOnlyOnALayerThatExists) {
    const ContentTable content{{"overrideSortingLayer", "Nowhere"}, {"message", "waits"}};
    const auto spinner = PopupHost::Show<Dunmere::SpinnerPopup>();
    spinner->SetContent(content);
    // The same unknown layer has two outcomes: the spinner is left without a sorting of its own,
    // the message popup keeps the one it has.
    EXPECT_FALSE(spinner->canvas->hasOwnSorting());
    const auto message = PopupHost::Show<MessagePopup>();
    message->SetContent(content);
    EXPECT_TRUE(message->canvas->hasOwnSorting());

    // In a build for players nobody reads what it waits for.
    spinner->SetMessage("something else");
    // The label is inactive, so the search has to include hidden objects. The text is written all
    // the same.
    const auto text = spinner->getInChildren<Engine::SdfText>(Engine::See::All);
    EXPECT_EQ(text->text(), "something else");
    EXPECT_FALSE(text->object()->isActive());
}

TEST_F(Popups, MayBeClosedWhileTheyAppear) {
    const auto popup = PopupHost::Show<SlowPopup>({{"title", "a"}});
    int closed = 0;
    popup->onClose.push_back([&] { ++closed; });
    app.run(0.4f);
    // Closed 0.4 s into an appearing of 0.5 s. After 0.15 s more the appearing would have ended at
    // 0.5 s, while the 0.2 s of disappearing still run. A late OnAppeared must not bring the popup
    // back.
    popup->Close();
    app.run(0.15f); // its appearing would be over now
    EXPECT_TRUE(popup->IsDisappearing());
    // Closing again on the way out neither starts the way anew nor calls onClose twice.
    popup->Close();
    app.run(0.5f);
    EXPECT_FALSE(popup);
    EXPECT_EQ(closed, 1);
}

TEST_F(Popups, EndAtOnceWithCloseAll) {
    const auto popup = PopupHost::Show<SlowPopup>();
    popup->onClose.push_back([&] { told += "never"; });
    // Popup is a parameter and so is copied into the coroutine's frame. The flag is held by
    // reference and must outlive the coroutine, which ends during the run(1) below.
    const auto wait = [](Ref<Popup> popup, bool& isOver) -> Task {
        co_yield Co::Wait(popup);
        isOver = true;
    };
    bool isOver = false;
    RunCoroutine(PopupHost::Instance()->object(), wait(popup, isOver));
    PopupHost::CloseAll();
    // CloseAll skips the 0.2 s of disappearing: the handle is empty at once, and neither onClose
    // nor the closed signal is heard.
    EXPECT_TRUE(!popup && PopupHost::Empty());
    app.run(1);
    EXPECT_TRUE(isOver);
    EXPECT_EQ(told, "+SlowPopup ");
}

TEST_F(Popups, AreClosedByTouchesAndTheBackKey) {
    const auto a = PopupHost::Show<PlainPopup>({{"title", "a"}});
    const auto b = PopupHost::Show<SlowPopup>({{"title", "b"}});
    // The word template is needed because popup has a deduced type here.
    const auto title = [](const auto& popup) { return popup->template getInChildren<Engine::SdfText>()->text(); };
    EXPECT_EQ(title(a) + title(b), "ab");
    app.step();
    app.tap(middle()); // its buttons are off while it appears, and cover those below
    app.key(Engine::Key::Back);
    app.run(0.5f);
    // Neither the tap nor the key got through to a, although a had long appeared: b on top
    // swallows both.
    EXPECT_EQ(told, "+a +b ");
    app.tap(middle());
    app.run(0.3f);
    EXPECT_EQ(told, "+a +b -b ");

    PopupHost::Show<PlainPopup>({{"title", "c"}});
    app.step();
    app.key(Engine::Key::Back);
    app.step();
    // One press of Back closes one popup, the topmost, so a needs another.
    EXPECT_EQ(told, "+a +b -b +c -c ");
    app.key(Engine::Key::Back);
    app.step();
    EXPECT_TRUE(PopupHost::Empty());

    const auto last = PopupHost::Show<PlainPopup>();
    last->getInChildren<Engine::Button>()->click.add([] { PopupHost::CloseAll(); });
    last->onClose.push_back([] { FAIL(); });
    // Takes the button's own Close away, so that CloseAll is what answers the tap. Close would
    // call onClose and fail the test. CloseAll destroys the popup while its button is still
    // handling the click.
    last->getInChildren<Engine::Button>()->click.remove(Base::Callback<void()>::of<&Popup::Close>(last));
    app.step();
    app.tap(middle());
    EXPECT_FALSE(last);
}

TEST_F(Popups, TakeNoPressFromAFingerThatCameBeforeTheyWereSeen) {
    app.press(middle(), 0); // a swipe that goes on
    app.step();
    const auto popup = PopupHost::Show<PlainPopup>();
    app.step(1 / 3.f); // it took long to make
    app.release(0);
    app.step();
    // Three fingers come down within about 0.3 s of the popup's first frames. Two lift after 0.1
    // s, the third is held for over a second and lifts late. None may close the popup: the moment
    // a finger came down counts, not the moment it lifts.
    for (int finger = 1; finger < 4; ++finger) {
        app.press(middle(), finger);
        app.run(0.1f);
        if (finger < 3) app.release(finger);
    }
    app.run(1);
    app.release(3);
    app.step();
    EXPECT_FALSE(popup->IsDisappearing());
    app.tapHastily(middle());
    EXPECT_FALSE(popup);
}

TEST_F(Popups, MayCloseAllOrShowAnotherWhileTheyOpen) {
    for (const char* moment : {"whileFilled", "whileAppearing"}) {
        // The popup is gone before Show is done with it, so Show has to return an empty handle and
        // not a dead popup.
        EXPECT_FALSE(PopupHost::Show<PlainPopup>({{moment, [] { PopupHost::CloseAll(); }}}));
        EXPECT_TRUE(PopupHost::Empty());

        // The inner b opens while a is still opening. It must end up above a, and a must not take
        // the sorting back when its own opening goes on.
        PopupHost::Show<PlainPopup>({{"title", "a"}, {moment, [] { PopupHost::Show<PlainPopup>({{"title", "b"}}); }}});
        EXPECT_EQ(sorted(), "b:Popup ");
        PopupHost::TopmostPopup()->object()->send("Close"); // as content does
        EXPECT_EQ(sorted(), "a:Popup ");
        PopupHost::CloseAll();
    }
}
