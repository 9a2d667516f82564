#pragma once

#include "client/framework/tasks/coroutine_extensions.h"
#include "engine/objects/event.h"
#include "engine/text/text.h"

#include <vector>

namespace Kesmar {

// Measures the frame rate once a second and keeps the last samples.
class FPSCounter : public Behaviour {
public:
    Engine::Event<float, float> OnFPSUpdated; // the last sample, and the average

    int LimitSamples() const { return m_limitSamples; }
    void UpdateFPS();
    void Stop();
    void GetValues(float& average, float& median, float& minimum, float& maximum) const;

    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    float Average() const;

    int m_limitSamples = 0; // 0 or less: all are kept
    int m_frameCountSinceLastUpdate = 0;
    float m_lastUpdateTime = 0; // since the scene was loaded
    std::vector<float> m_samples;
    std::shared_ptr<Coroutine> m_invokeCo;

    BOOST_DESCRIBE_CLASS(FPSCounter, (Behaviour), (), (), (m_limitSamples))
};

namespace UI {

// Shows the frame rate in the text on its object.
class FPSCounterLabel : public Behaviour {
public:
    void OnStart() override;
    void UpdateText(float fps, float average);

private:
    bool m_showAverage = false;
    Engine::Ref<Engine::SdfText> m_sdfText;
    Engine::Ref<Engine::Text> m_text;
    Engine::Ref<FPSCounter> m_counter;

    BOOST_DESCRIBE_CLASS(FPSCounterLabel, (Behaviour), (), (), (m_showAverage))
};

} // namespace UI
} // namespace Kesmar
