/*
 * Counts frames and, on a repeating real-time call, turns the count into a sample of frames per
 * second. Each sample is stored and announced together with the average of those kept. The label
 * finds or adds a counter on its own object, subscribes to that event and writes the numbers as
 * text.
 */
#include "client/framework/widgets/fps_counter.h"

#include "client/framework/localization/formatting.h"
#include "client/framework/support/scene_object_extensions.h"
#include "engine/device/screen.h"

#include <algorithm>
#include <numeric>

namespace Kesmar {

void FPSCounter::OnStart() {
    Behaviour::OnStart();
    m_lastUpdateTime = float(Engine::Time::sinceSceneLoad());
    m_invokeCo = InvokeRepeatingRealtime(
        object(), [this] { UpdateFPS(); }, 1, 1);
    RegisterUpdate();
    OnFPSUpdated.fire(0, 0);
}

void FPSCounter::OnUpdate() { ++m_frameCountSinceLastUpdate; }

void FPSCounter::OnDestroy() {
    Stop();
    Behaviour::OnDestroy();
}

void FPSCounter::Stop() {
    // The handle is cleared as it is taken, so stopping twice does no harm.
    if (const auto sampling = std::exchange(m_invokeCo, nullptr)) sampling->Stop();
}

void FPSCounter::UpdateFPS() {
    const float now = float(Engine::Time::sinceSceneLoad());
    const float elapsed = now - std::exchange(m_lastUpdateTime, now);
    const int frames = std::exchange(m_frameCountSinceLastUpdate, 0);
    // Time and count are already reset here. When the clock has not advanced or has started over
    // with a new scene, the interval is dropped and the next one begins afresh.
    if (elapsed <= 0) return;
    if (m_limitSamples > 0 && int(m_samples.size()) >= m_limitSamples) {
        // Makes room for the sample added below: with a limit of 3 and 3 samples stored, the
        // oldest one goes.
        m_samples.erase(m_samples.begin(), m_samples.end() - (m_limitSamples - 1));
    }
    // Timing jitter could give 61 frames in a second at a target of 60; the sample is then cut to
    // 60.
    m_samples.push_back(std::min(float(frames) / elapsed, float(Engine::Screen::frameRate)));
    OnFPSUpdated.fire(m_samples.back(), Average());
}

// Needs at least one sample, or it divides by zero. `UpdateFPS` adds one first and `GetValues`
// returns early when there are none.
float FPSCounter::Average() const {
    return std::accumulate(m_samples.begin(), m_samples.end(), 0.f) / float(m_samples.size());
}

void FPSCounter::GetValues(float& average, float& median, float& minimum, float& maximum) const {
    average = median = minimum = maximum = 0;
    if (m_samples.empty()) return;
    std::vector<float> sorted = m_samples;
    std::ranges::sort(sorted);
    average = Average();
    // For an odd count both indices are the same: 5 samples use index 2 twice, while 4 use the
    // mean of 1 and 2.
    median = (sorted[(sorted.size() - 1) / 2] + sorted[sorted.size() / 2]) / 2;
    minimum = sorted.front();
    maximum = sorted.back();
}

namespace UI {

void FPSCounterLabel::OnStart() {
    Behaviour::OnStart();
    m_sdfText = get<Engine::SdfText>();
    m_text = get<Engine::Text>();
    m_counter = GetOrAddComponent<FPSCounter>(object());
    m_counter->OnFPSUpdated.add(Base::Callback<void(float, float)>::of<&FPSCounterLabel::UpdateText>(this));
}

void FPSCounterLabel::UpdateText(float fps, float average) {
    std::string text = Formatting::FormatOneDecimal(fps);
    if (m_showAverage) {
        const int limit = m_counter->LimitSamples();
        // Samples come once a second, so a limit of 30 samples reads as "30s".
        const std::string seconds = limit > 0 ? std::to_string(limit) + "s " : "";
        text = "<size=60%>FPS: </size>" + text + "\n<size=60%>" + seconds + "AVG: </size>" +
               Formatting::FormatOneDecimal(average);
    }
    if (m_sdfText) {
        m_sdfText->setText(text);
    } else if (m_text) {
        m_text->setText(text);
    }
}

} // namespace UI
} // namespace Kesmar
