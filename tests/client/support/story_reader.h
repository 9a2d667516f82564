#pragma once

#include "client/support/level_app.h"

#include <functional>
#include <string>
#include <vector>

namespace Highfold {
class DialogueView;
}

namespace Dunmere {

// Goes through the story by touches, as a player does. The game needs `GameOptions::hasStory`, or is a `StoryApp`.
class StoryReader {
public:
    enum class Pace { Reads, Skips };

    explicit StoryReader(LevelApp& app) : m_app(app) {}

    static bool isPlaying();                       // the cutscene's HUD shows
    static Ref<Highfold::DialogueView> dialogue(); // the open one, or none
    static std::string line();                     // "dialogue_2_1:0"; empty without a dialogue
    static std::vector<int> offeredActions();      // whose hotspots show

    // The story's actions are watched in their order until that one is next. Only the device knows of it.
    static void skipTo(int actionId);
    // Then the world opens anew, with so many stars.
    void standBefore(int actionId, int stars);
    void buy(int actionId); // taps its hotspot and pays on the card; ends when it plays

    // One touch on what the story waits for: a line, the prompt or one of its popups. False if it waits for none.
    bool answer();
    void skip();
    // Answers until the world lets the player act, or a tutorial has begun a level. Throws if neither happens.
    void watch(Pace pace = Pace::Reads);

    std::vector<std::string> linesRead;
    std::function<void()> beforeStep; // of `watch`, which come ten times a second

private:
    LevelApp& m_app;
};

} // namespace Dunmere
