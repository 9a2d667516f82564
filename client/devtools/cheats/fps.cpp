/*
 * Counts frames over a measuring period, keeps statistics on the rate and shows it as text.
 * OnUpdate closes a period, and FpsInfo polls the result.
 */
#include "client/devtools/cheats/fps.h"

#include "engine/loop/time.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <string>

void FPS::Reset() {
    m_pastValues.clear();
    m_invalid = true;
}

void FPS::OnStart() {
    Reset();
    RegisterUpdate();
}

void FPS::OnUpdate() {
    m_frames += 1;
    m_elapsedTime += Engine::Time::delta();
    if (m_elapsedTime <= MEASURE_PERIOD) return;
    m_currentFps = int(std::lrint(float(m_frames) / m_elapsedTime));
    m_frames = 0;
    m_elapsedTime = 0;
    // The first period after a reset seeds all four figures, so no stale minimum or maximum
    // survives.
    if (std::exchange(m_invalid, false)) {
        m_min = m_max = m_average = m_median = m_currentFps;
    } else {
        AddPeriod();
    }
}

void FPS::AddPeriod() {
    m_min = std::min(m_min, m_currentFps);
    m_max = std::max(m_max, m_currentFps);
    m_pastValues.push_back(m_currentFps);
    const int count = int(m_pastValues.size());
    if (count <= MAX_PAST_VALUES) return;
    std::ranges::sort(m_pastValues);
    // Old and new weigh the same: an average of 60 and a batch mean of 50 give 55.
    m_average = (m_average + std::reduce(m_pastValues.begin(), m_pastValues.end()) / count) / 2;
    m_median = (m_median + m_pastValues[m_pastValues.size() / 2]) / 2; // their number is odd
    m_pastValues.clear();
}

void FpsInfo::update() {
    const auto meter = FPS::Instance();
    // Sets the text only when the number has changed.
    if (!meter || meter->CurrentFps() == m_prevFps) return;
    m_prevFps = meter->CurrentFps();
    m_text->setText(std::to_string(m_prevFps));
}
