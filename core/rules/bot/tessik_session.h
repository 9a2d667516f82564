#pragma once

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

} // namespace Core::GameShared
