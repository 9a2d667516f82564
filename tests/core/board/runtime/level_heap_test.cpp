/*
 * Checks that a heap destroys its objects in reverse order of making when it goes out of scope,
 * and that pointers it gave out stay valid while it grows.
 */
#include "core/board/runtime/level_heap.h"

#include <gtest/gtest.h>
#include <stdexcept>
#include <string>
#include <vector>

using Core::GameShared::LevelHeap;

namespace {

struct Noted {
    Noted(std::vector<std::string>& log, std::string name, bool fails = false) : log(log), name(std::move(name)) {
        if (fails) throw std::runtime_error("not made");
    }
    ~Noted() { log.push_back(name); }

    std::vector<std::string>& log;
    std::string name;
};

} // namespace

TEST(LevelHeap, DestroysEveryFinishedObjectOnceNewestFirst) {
    // Declared outside the block, because the destructors still write to it when the heap goes.
    std::vector<std::string> log;
    {
        LevelHeap heap;
        heap.Make<Noted>(log, "first");
        // An object whose constructor throws was never finished, so its destructor must not run
        // and add "broken".
        EXPECT_THROW(heap.Make<Noted>(log, "broken", true), std::runtime_error);
        heap.Make<Noted>(log, "second");
        EXPECT_TRUE(log.empty());
    }
    EXPECT_EQ(log, (std::vector<std::string>{"second", "first"}));
}

TEST(LevelHeap, KeepsAddressesWhileItGrows) {
    LevelHeap heap;
    std::vector<int*> numbers;
    for (int i = 0; i < 100'000; ++i) numbers.push_back(heap.Make<int>(i));
    for (int i = 0; i < 100'000; ++i) ASSERT_EQ(*numbers[i], i);
}
