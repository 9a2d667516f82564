/*
 * A pair of integers compared by value, with componentwise sums and two kinds of distance. The
 * named forms call the operators, so both give the same result.
 */
#pragma once

#include "base/describe.h"

#include <cstdint>
#include <cstdlib>
#include <string>

namespace Core::GameShared {

// A board coordinate: column from the left, row from the bottom.
struct Point {
    int32_t x = 0;
    int32_t y = 0;

    constexpr Point() = default;
    constexpr Point(int32_t x, int32_t y) : x(x), y(y) {}

    constexpr bool operator==(const Point&) const = default;
    constexpr bool Equals(const Point& other) const { return *this == other; }

    constexpr Point operator+(const Point& other) const { return {x + other.x, y + other.y}; }
    constexpr Point operator-(const Point& other) const { return {x - other.x, y - other.y}; }
    static constexpr Point Add(const Point& a, const Point& b) { return a + b; }
    static constexpr Point Reduce(const Point& a, const Point& b) { return a - b; }

    static int32_t ManhattanDistance(const Point& a, const Point& b) { return ManhattanDistance(a.x, a.y, b.x, b.y); }
    // Counts steps along rows and columns: from (1, 1) to (3, 0) it is 2 + 1 = 3.
    static int32_t ManhattanDistance(int32_t x1, int32_t y1, int32_t x2, int32_t y2) {
        return std::abs(x1 - x2) + std::abs(y1 - y2);
    }
    // No root is taken, so the result stays whole: (0, 0) to (3, 4) gives 25. The squares and
    // their sum must fit 32 bits.
    static constexpr int32_t SquareDistance(const Point& a, const Point& b) {
        return (b.x - a.x) * (b.x - a.x) + (b.y - a.y) * (b.y - a.y);
    }
    // Only orthogonal neighbours are adjacent.
    static bool AreAdjacent(const Point& a, const Point& b) { return ManhattanDistance(a, b) == 1; }

    std::string ToString() const { return "(" + std::to_string(x) + ", " + std::to_string(y) + ")"; }
};
// A new field has to be listed here too, or code that walks the described members passes over it.
BOOST_DESCRIBE_STRUCT(Point, (), (x, y))

} // namespace Core::GameShared
