#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

// Small things that the app remembers on this device: numbers and texts by key. They are written by `save`, and when
// the app is paused or quits.
class Preferences {
public:
    static int number(std::string_view key, int otherwise = 0);
    static std::string text(std::string_view key, std::string_view otherwise = {});
    static void set(std::string_view key, int value);
    static void set(std::string_view key, std::string_view value);

    static bool has(std::string_view key);
    static void remove(std::string_view key);
    static void removeAll();
    static void save();
};

} // namespace Engine
