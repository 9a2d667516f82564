#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Core::GameShared {

class PrimitiveHashtable;
struct CoreConfiguration;

// Settings that several boosters and their views read. The numbers of the reported steps follow from them, and by those
// `BoosterChainAction` tells which hits of a lightning or butterfly are shown when.
inline constexpr const char* HIT_DELAY_STEPS_CONFIG = "hitDelaySteps";
inline constexpr const char* EXPLODE_DELAY_STEPS_CONFIG = "explodeDelaySteps";

// The name of a timing setting: each set of delays but the full one has settings of its own, named after it.
std::string BoosterTimingKey(std::string_view key, const CoreConfiguration& coreConfig);

// Idle steps that a booster waits in its chain before it acts, and longer before it acts again.
class ActivationDelay {
public:
    explicit ActivationDelay(int32_t steps = 0) : m_activationDelay(steps) {}

    void SetConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config);

    void Start() { m_delaySteps = m_activationDelay; }
    void StartAgain() { m_delaySteps = m_activationDelay + m_secondActivationDelay; }
    // Uses up one step; false when there is none left to wait.
    bool Wait() {
        if (m_delaySteps <= 0) return false;
        --m_delaySteps;
        return true;
    }

private:
    int32_t m_activationDelay = 0;
    int32_t m_secondActivationDelay = 0;
    int32_t m_delaySteps = 0;
};

} // namespace Core::GameShared
