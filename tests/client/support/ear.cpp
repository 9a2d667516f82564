/*
 * Remembers when the music was last in order and adds a test failure once that lies too far back
 * on the audio clock. Silent events and those outside "Music/" do not count.
 */
#include "client/support/ear.h"

#include "client/level/game_scene.h"
#include "engine/loop/time.h"
#include "engine/sound/sound_events.h"

#include <gtest/gtest.h>
#include <string>

namespace Dunmere {

void Ear::listen() {
    constexpr double LongestFade = 6.5, LongestPause = 8, LongestBreak = 3;
    const auto events = Engine::SoundEvents::current();
    if (!events) return;
    int pieces = 0;
    std::string names;
    for (const auto& [event, volume] : events->heard()) {
        if (volume == 0 || !event.starts_with("Music/")) continue;
        ++pieces;
        names += " " + event;
    }
    const double now = Engine::Time::audio();
    // What played during a long break is unknown, so both times begin again at now.
    if (now - m_listened > LongestBreak) m_lastOnePiece = m_lastMusic = now;
    m_listened = now;
    if (pieces < 2) m_lastOnePiece = now;
    const bool isSwitchedOff = events->parameter("MUSIC", "Volume") == 0;
    // Silence is allowed outside a level and with the music's volume at 0.
    if (pieces > 0 || !GameScene::Instance() || isSwitchedOff) m_lastMusic = now;
    if (now - m_lastOnePiece > LongestFade) {
        ADD_FAILURE() << "These play together:" << names;
        // Begins anew, so a lasting overlap is reported every 6.5 seconds and not at each call.
        m_lastOnePiece = now;
    }
    if (now - m_lastMusic > LongestPause) {
        ADD_FAILURE() << "The level has no music";
        m_lastMusic = now;
    }
}

} // namespace Dunmere
