/*
 * Fires an event at listeners that count, throw or destroy an object, and tells from a running
 * total and the log which of them were called.
 */
#include "engine/objects/event.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {
class Counter : public Component {
public:
    void count(int amount) { told += amount; }
    static inline int told = 0;
};
} // namespace

TEST(Events, ForgetListenersWhoseObjectsAreGone) {
    TestApp app;
    Counter::told = 0;
    Event<int> event;
    const auto a = make("a")->add<Counter>(), b = make("b")->add<Counter>();
    const auto listener = [](const auto& counter) { return Event<int>::Listener::of<&Counter::count>(counter); };
    event.add(listener(a));
    event.add([](int) { throw std::runtime_error("broken"); });
    event.add(listener(b));
    event.fire(1);
    EXPECT_EQ(Counter::told, 2);

    event.remove(listener(b));
    event.add([object = a->object()](int) { destroyNow(object); });
    // The listener of a comes before the one that destroys its object, so it still counts: 2 + 10
    // = 12. The next fire finds it gone.
    event.fire(10);
    EXPECT_EQ(Counter::told, 12);
    event.fire(100);
    EXPECT_EQ(Counter::told, 12);
    EXPECT_EQ(app.log().texts(Log::Exception), std::vector<std::string>(3, "broken"));
}
