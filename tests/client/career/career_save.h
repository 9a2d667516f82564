#pragma once

#include <cstdint>
#include <string>

class TestServer;

namespace Dunmere {

// Where a career begins.
struct CareerSave {
    const char* name;
    int level = 0;  // that comes next; 0: the program has never run
    int action = 0; // of the story, likewise
    std::int64_t stars = 0, coins = 0, energy = 5;

    static const CareerSave& of(int seed);
    std::string writeTo(const std::string& folder, TestServer& server) const; // gives what `GameOptions::data` takes
};

} // namespace Dunmere
