/*
 * Checks when two callbacks count as equal, that a call reaches the overriding operation, and that
 * a callback turns false once its object is gone. An Object owns a life token, and callbackHandle
 * returns a Handle that watches this token without owning it. A plain Listener has no token, yet
 * callbacks can be made from it too.
 */
#include "base/callback.h"

#include <gtest/gtest.h>
#include <new>
#include <string>

namespace Room {

// Objects that others may still want to call after their end.
struct Object {
    std::shared_ptr<int> life = std::make_shared<int>();
};

struct Handle {
    std::weak_ptr<int> life;
    std::shared_ptr<int> lock() const { return life.lock(); }
    bool operator==(const Handle& other) const {
        // When neither token orders before the other, both share one control block. This still
        // tells two objects apart after they have ended, when lock() gives null for either.
        return !life.owner_before(other.life) && !other.life.owner_before(life);
    }
};

Handle callbackHandle(const Object* object) { return {object->life}; }

template<class T> struct Ref {
    T* object;
    T* operator->() const { return object; }
};

} // namespace Room

namespace {

struct Listener {
    virtual ~Listener() = default;
    virtual bool back() { return false; }
    virtual bool forward() { return false; }
    void count(int& calls) { ++calls; }
};

struct Popup : Room::Object, Listener {
    bool back() override { return true; }
};

using Back = Base::Callback<bool()>;

TEST(Callback, EqualsWhatCallsTheSameOperationOfTheSameObject) {
    Popup popup, other;
    Listener* const listener = &popup;
    const Back back = Back::of<&Listener::back>(&popup);
    EXPECT_EQ(back, Back::of<&Listener::back>(&popup));
    EXPECT_EQ(back, Back::of<&Listener::back>(Room::Ref<Popup>{&popup}));
    EXPECT_NE(back, Back::of<&Listener::forward>(&popup));
    EXPECT_NE(back, Back::of<&Listener::back>(&other));
    EXPECT_NE(back, Back());
    EXPECT_EQ(Back(), Back::of<&Listener::back>(static_cast<Listener*>(nullptr)));
    EXPECT_EQ(Back::of<&Listener::back>(listener), Back::of<&Listener::back>(listener));

    const auto yes = [] { return true; };
    const Back lambda = yes;
    const Back copy = lambda;
    EXPECT_EQ(lambda, copy);
    // A lambda's callback equals its own copies, but not a second callback made from the same yes.
    EXPECT_NE(lambda, Back(yes));
    EXPECT_NE(lambda, back);
    EXPECT_NE(back, lambda);
}

TEST(Callback, CallsTheOverridingOperationAndPassesArgumentsOn) {
    Popup popup;
    EXPECT_TRUE(Back::of<&Listener::back>(&popup)());

    int calls = 0;
    Base::Callback<void(int&)>::of<&Listener::count> (&popup)(calls);
    EXPECT_EQ(calls, 1);

    const Base::Callback<int(std::unique_ptr<int>)> take = [](std::unique_ptr<int> value) { return *value; };
    EXPECT_EQ(take(std::make_unique<int>(7)), 7);
    EXPECT_FALSE(Back()());
}

TEST(Callback, OfAnObjectThatIsGoneIsNoneAndNotThatOfItsSuccessor) {
    // Both popups are built in these same bytes, so the successor has the address of the first and
    // only the life token can tell them apart.
    alignas(Popup) unsigned char place[sizeof(Popup)];
    auto* popup = new (place) Popup;
    const Back old = Back::of<&Listener::back>(popup);
    EXPECT_TRUE(old);
    popup->~Popup();
    EXPECT_FALSE(old);
    EXPECT_FALSE(old());

    popup = new (place) Popup;
    const Back successor = Back::of<&Listener::back>(popup);
    EXPECT_FALSE(old);
    EXPECT_NE(old, successor);
    EXPECT_EQ(old, Back(old));
    popup->~Popup();
}

TEST(Callback, MayBeOverwrittenWhileItRuns) {
    Base::Callback<std::string()> callback;
    // The assignment replaces the very callback that is running, and text is read after it, so the
    // captured string has to outlast that step.
    callback = [&callback, text = std::string(100, 'x')] {
        callback = {};
        return text;
    };
    EXPECT_EQ(callback(), std::string(100, 'x'));
    EXPECT_FALSE(callback);
}

} // namespace
