/*
 * Pins down the exact results of four containers, down to which item ends where, and not merely
 * that a result is valid. Lists start from a known order and are compared whole, so a lost,
 * doubled or misplaced item shows. Rules for filtering and sorting are handed in both as objects
 * and as functions. Where random numbers matter, a second generator with the same seed replays the
 * draws and shows how many were used.
 */
#include "core/board/runtime/enum_dictionary.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/object_pool.h"
#include "core/board/runtime/ring_buffer.h"

#include <gtest/gtest.h>
#include <numeric>

using namespace Core::GameShared;

namespace {

using Numbers = GenericList<int32_t>;

// Filled has to set the length first, because iota only overwrites items that are already there. A
// count of 0 gives an empty list.
Numbers Ascending(int32_t count) {
    auto numbers = Numbers::Filled(count, 0);
    std::iota(numbers.begin(), numbers.end(), 0);
    return numbers;
}

struct OddFilter : IFilter<int32_t> {
    bool Filter(int32_t number) const override { return number % 2 != 0; }
};

struct DescendingOrder : ICompare<int32_t> {
    int32_t Compare(int32_t a, int32_t b) const override { return b - a; }
};

// The subtraction fits only because the tests compare small numbers; far apart values would
// overflow and turn the sign.
int32_t CompareAscending(int32_t a, int32_t b) { return a - b; }

TEST(GenericList, FindsWithFilterObjectsAndFunctions) {
    const Numbers numbers{2, 3, 4, 5, 6};
    EXPECT_EQ(numbers.Find(OddFilter()), 3);
    EXPECT_EQ(numbers.FindLast(OddFilter()), 5);
    // The numbers 2, 3 and 4 pass, so the last hit stands at index 2.
    EXPECT_EQ(numbers.FindLastIndex([](int32_t n) { return n < 5; }), 2);
    EXPECT_EQ(numbers.FindAll(OddFilter()), (Numbers{3, 5}));

    const auto none = [](int32_t n) { return n > 6; };
    // Without a hit, Find returns the default of the item type: 0 for numbers, nullptr for
    // pointers. Where 0 can be a real item, only the -1 of FindIndex tells the two apart.
    EXPECT_EQ(numbers.Find(none), 0);
    EXPECT_EQ(numbers.FindIndex(none), -1);
    EXPECT_EQ(GenericList<int32_t*>().Find([](int32_t*) { return true; }), nullptr);
}

TEST(GenericList, ChangesInPlace) {
    Numbers numbers{1, 2, 1};
    // Of the two ones the rear one goes, which leaves {1, 2}; the front one would have left {2,
    // 1}.
    EXPECT_TRUE(numbers.RemoveLast(1));
    EXPECT_FALSE(numbers.Remove(7));
    numbers.InsertRange(1, {8, 9});
    EXPECT_EQ(numbers, (Numbers{1, 8, 9, 2}));
    // Index 4 equals the count, so this appends and gives {1, 8, 9, 2, 5}. The next call removes 2
    // and 1 and passes over 6, which is not in the list.
    numbers.Insert(4, 5);
    numbers.Remove(Numbers{2, 1, 6});
    EXPECT_EQ(numbers, (Numbers{8, 9, 5}));
    // A second argument that reaches past the end is cut to what is there, and a negative one
    // gives an empty list instead of an error.
    EXPECT_EQ(numbers.Range(1, 100), (Numbers{9, 5}));
    EXPECT_EQ(numbers.Range(1, -1), Numbers());
}

TEST(GenericList, RefusesIndexesOutsideAndStaysAsItWas) {
    Numbers numbers{1, 2};
    EXPECT_THROW(numbers[2], std::out_of_range);
    EXPECT_THROW(numbers[-1] = 0, std::out_of_range);
    EXPECT_THROW(numbers.RemoveAt(2), std::out_of_range);
    EXPECT_THROW(numbers.Insert(3, 0), std::out_of_range);
    EXPECT_THROW(numbers.AddRange(numbers), Exception);
    EXPECT_EQ(numbers, (Numbers{1, 2}));
}

// Boards depend on where equal items end, so these orders must never change.
TEST(GenericList, SortBreaksTiesInItsOwnFixedWay) {
    Numbers numbers = Ascending(17);
    // An answer of 0 makes every order count as sorted, so the result shows nothing but the swaps
    // of the algorithm itself.
    numbers.Sort([](int32_t, int32_t) { return 0; });
    EXPECT_EQ(numbers, (Numbers{0, 14, 13, 12, 11, 10, 9, 15, 8, 6, 5, 4, 3, 2, 1, 7, 16}));

    // Layers in a match are sorted before every hit by an order that never finds two equal; the last one is hit.
    const auto hitOrder = [](int32_t count) {
        Numbers layers = Ascending(count);
        Numbers hits;
        while (layers.Count() > 0) {
            // The list is not reset between sorts, so each one starts from what the last one left.
            // With three layers, {0, 1, 2} becomes {2, 1, 0} and layer 0 is hit; {2, 1} becomes
            // {1, 2} and layer 2 is hit; layer 1 remains. Counted from one, that is 1, 3, 2.
            layers.Sort([](int32_t, int32_t) { return 1; });
            hits.Add(layers[layers.Count() - 1] + 1);
            layers.RemoveAt(layers.Count() - 1);
        }
        return hits;
    };
    EXPECT_EQ(hitOrder(2), (Numbers{1, 2}));
    EXPECT_EQ(hitOrder(3), (Numbers{1, 3, 2}));
    EXPECT_EQ(hitOrder(4), (Numbers{4, 1, 3, 2}));
}

TEST(GenericList, SortOrdersEveryLengthAndPattern) {
    GameRandom random(1);
    // Starting at 0 covers the empty list. The generator lives outside the loop, so the shuffles
    // carry on from each other instead of starting from the same seed.
    for (int32_t count = 0; count < 300; ++count) {
        const Numbers ordered = Ascending(count);
        Numbers numbers = ordered;
        numbers.Shuffle(random);
        numbers.Sort(DescendingOrder());
        numbers.Reverse();
        ASSERT_EQ(numbers, ordered);
    }
}

// Each time the pivot is nearly the smallest, so the partitions get too deep and the heap sort has to take over.
TEST(GenericList, SortGetsOverItsWorstInput) {
    constexpr int32_t Count = 1000;
    int32_t comparisons = 0;
    Numbers values = Numbers::Filled(Count, Count); // Count: not decided yet, larger than all that are
    int32_t decided = 0;
    int32_t candidate = 0;
    // The items being sorted are indexes into values, and their values are made up during the
    // sort. Once set, a value stays, and it is lower than all undecided ones, so earlier answers
    // remain true.
    const auto adversary = [&](int32_t a, int32_t b) {
        ++comparisons;
        // When neither is decided, one gets the next smallest value, by preference the candidate,
        // which was undecided in the latest comparison and is probably the pivot. If 0 meets 8
        // first, item 0 gets value 0 and 8 becomes the candidate; when 8 meets another undecided
        // item, it gets 1.
        if (values[a] == Count && values[b] == Count) values[a == candidate ? a : b] = decided++;
        if (values[a] == Count)
            candidate = a;
        else if (values[b] == Count)
            candidate = b;
        return CompareAscending(values[a], values[b]);
    };
    Numbers numbers = Ascending(Count);
    numbers.Sort(adversary);
    for (int32_t i = 1; i < Count; ++i) ASSERT_LE(values[numbers[i - 1]], values[numbers[i]]);
    // The limit is 40,000 comparisons, while comparing every pair would take 499,500.
    EXPECT_LT(comparisons, 40 * Count);
}

TEST(GenericList, SortSurvivesAnOrderThatContradictsItself) {
    for (const int32_t answer : {-1, 1}) {
        Numbers numbers = Ascending(100);
        numbers.Sort([&](int32_t, int32_t) { return answer; });
        // Sorting again with a proper order shows that the contradictory one neither lost nor
        // doubled an item.
        numbers.Sort(CompareAscending);
        EXPECT_EQ(numbers, Ascending(100));
    }
}

TEST(GenericList, ShuffleDrawsOnceForEachItemButTheLast) {
    GameRandom random(5);
    GameRandom same(5);
    Numbers pair{10, 11};
    pair.Shuffle(random);
    // Two items take one draw from 0 and 1, and 1 means that they change places.
    EXPECT_EQ(pair, same.Range(0, 2) == 1 ? (Numbers{11, 10}) : (Numbers{10, 11}));
    EXPECT_EQ(random.GetSeed(), same.GetSeed());

    Numbers single{1};
    single.Shuffle(random);
    EXPECT_EQ(random.GetSeed(), same.GetSeed());

    Numbers many = Ascending(9);
    many.Shuffle(random);
    // Equal seeds afterwards prove that nine items took exactly eight draws.
    for (int32_t i = 0; i < 8; ++i) same.Next();
    EXPECT_EQ(random.GetSeed(), same.GetSeed());
}

TEST(RingBuffer, KeepsOrderWhileItWrapsAndGrows) {
    RingBuffer<int32_t> buffer(0);
    int32_t put = 0;
    int32_t got = 0;
    // Three in and two out leave one more each round, so after 60 puts and 40 gets 20 remain,
    // although the buffer began without room.
    for (int32_t round = 0; round < 20; ++round) {
        for (int32_t i = 0; i < 3; ++i) buffer.Put(put++);
        for (int32_t i = 0; i < 2; ++i) ASSERT_EQ(buffer.Get(), got++);
    }
    EXPECT_EQ(buffer.Count(), 20);
    EXPECT_TRUE(buffer.Contains(got));
    // The number taken last must not be found, even if its old slot still holds it.
    EXPECT_FALSE(buffer.Contains(got - 1));

    RingBuffer<int32_t> full(Numbers{7, 8});
    full.Put(9);
    EXPECT_EQ(full.Get(), 7);
    full.Clear();
    EXPECT_THROW(full.Get(), Exception);
}

TEST(ObjectPool, LendsTheLongestReturnedAndRefusesASecondReturn) {
    ObjectPool<int32_t> pool(2, 1);
    int32_t* first = pool.New();
    int32_t* second = pool.New();
    EXPECT_NE(first, second);
    pool.Dispose(second);
    pool.Dispose(first);
    // The refused return must also leave the queue as it was, which the next two loans check.
    EXPECT_THROW(pool.Dispose(second), Exception);
    EXPECT_EQ(pool.New(), second);
    EXPECT_EQ(pool.New(), first);
}

enum class Key : int32_t { None, A, B, C, D, E };

TEST(EnumDictionary, GivesANewKeyThePlaceFreedLast) {
    EnumDictionary<Key, int32_t> dictionary;
    const auto keys = [&] {
        GenericList<Key> found;
        for (const auto& [key, value] : dictionary) found.Add(key);
        return found;
    };
    // The keys take places 0, 1 and 2. Erasing D and then B frees 0 and then 1, so E gets 1, D
    // gets 0, and C, with no gap left, goes to the end. Iteration follows the places, hence D, E,
    // A, C.
    for (const Key key : {Key::D, Key::B, Key::A}) dictionary[key] = 1;
    dictionary.erase(Key::D);
    dictionary.erase(Key::B);
    EXPECT_EQ(keys(), (GenericList<Key>{Key::A}));
    EXPECT_EQ(dictionary.find(Key::B), dictionary.end());
    EXPECT_THROW(dictionary.at(Key::B), Exception);

    // Reading an absent key with [] adds it with the value 0, whereas find and at leave the
    // dictionary alone.
    EXPECT_EQ(dictionary[Key::E], 0);
    dictionary[Key::D] = 4;
    dictionary[Key::C] = 5;
    EXPECT_EQ(keys(), (GenericList<Key>{Key::D, Key::E, Key::A, Key::C}));
    EXPECT_EQ(dictionary.size(), 4);
    EXPECT_THROW(dictionary[static_cast<Key>(-1)], Exception);
}

} // namespace
