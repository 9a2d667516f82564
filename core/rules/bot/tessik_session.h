#pragma once

#include "core/meta/meta_game_logger.h"
#include "core/rules/dummy_handlers.h"

#include <cstdint>

namespace Core::GameShared {

// Estimates how long a play takes on a screen, by what it reports.
class TessikSessionGridActionHandler : public DummyGridActionHandler {
public:
    // In seconds
    struct TimingConfig {
        int32_t decision = 1;
        int32_t spin = 1;
        int32_t match = 1;
        int32_t cascade = 0;
        int32_t refill = 1;
        int32_t booster = 0;
        int32_t levelComplete = 5;
        int32_t levelFailed = 2;
    };

    TessikSessionGridActionHandler() = default;
    explicit TessikSessionGridActionHandler(const TimingConfig& timing) : m_timing(timing) {}

    int32_t SecondsElapsed() const { return m_secondsElapsed; }

    void RunActions() override { m_secondsElapsed += m_timing.decision; }
    void CollectMatches() override { m_secondsElapsed += m_timing.match; }
    void CascadeStarted() override { m_secondsElapsed += m_timing.cascade; }
    void LevelCompleted() override { m_secondsElapsed += m_timing.levelComplete; }
    void LevelFailed() override { m_secondsElapsed += m_timing.levelFailed; }

private:
    TimingConfig m_timing;
    int32_t m_secondsElapsed = 0;
};

// A simulated player's meta game logs nothing.
class TessikSessionLogger final : public MetaGameLogger {};

// The terms of a simulated player's days: how often and how long they play, and what they buy.
struct TessikSessionSimulator {
    static constexpr int32_t MaxStepsPerLevel = 300; // of the bot, before the level is given up

    struct Config {
        int32_t dayLimit = 0;
        int32_t sagaLimit = 0;
        int32_t sessionsPerDay = 0;
        int32_t levelsPerSession = 0;
        int32_t tournamentLevelsPerSession = 0;
        int32_t extraSpinPurchasesPerLevel = 0;
        int32_t sessionLengthMinutes = 0;
        int32_t sessionIntervalMinutes = 0;
        int32_t actionIntervalSeconds = 0;
        int32_t maxSagaFailures = 0;
        int32_t tournamentAboutToEndMinuteLimit = 0;
        bool allowHCPurchases = false;
        GenericList<bool> daysOfWeek;
    };
};

} // namespace Core::GameShared
