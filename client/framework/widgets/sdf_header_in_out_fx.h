#pragma once

#include "engine/math/random.h"
#include "engine/text/text.h"

#include <vector>

// Lets the characters beside it spring in one after another on an arc. Clips move its drivers from 0 to 1.
class SdfHeaderInOutFx : public Engine::Component {
public:
    // In which order the characters come. `Any` is one of the first four, `Cycle` another one each time.
    enum class animType : int { Left = 0, Center = 1, Right = 2, Random = 3, Edges = 4, Any = 100, Cycle = 200 };

    float singleAnimDuration = 0.7f; // the share of the driver's way that one character takes
    float singleFadeDuration = 0.3f;
    animType animationType = animType::Left;
    animType fadeType = animType::Left;

    void wake() override;
    void enable() override;
    void disable() override;
    void update() override;

    static Engine::Vector3 Cubic(Engine::Vector3 p0, Engine::Vector3 p1, Engine::Vector3 p2, Engine::Vector3 p3,
                                 float t);

private:
    void Hide();
    void Init();
    void SetupRnd(int count);
    float AnimT(float t, float duration, int i, int n, animType order) const;
    void UpdateMesh();
    void Place(int i, float progress, float fade);
    void HandleLaidOut(Engine::Ref<Engine::TextGraphic> text);

    float m_radiusEnd = 700; // of the arc on which the characters come to rest
    float m_radiusStart = 100;
    float m_driver = 0;
    float m_fade = 1;
    float m_scale = 1;
    float m_attenuation = 9; // of the spring
    float m_freq = 30;
    float m_scaleMultiplier = 5;
    animType actualAnimType = animType::Left, actualFadeType = animType::Left;
    Engine::Ref<Engine::SdfText> m_TextComponent;
    bool m_hasTextChanged = false;
    std::vector<int> m_rnd;
    std::vector<Engine::Vertex> m_cachedMeshInfo; // as the text was laid out
    bool m_isInitialised = false;

    BOOST_DESCRIBE_CLASS(SdfHeaderInOutFx, (Engine::Component),
                         (singleAnimDuration, singleFadeDuration, animationType, fadeType), (),
                         (m_radiusEnd, m_radiusStart, m_driver, m_fade, m_scale, m_attenuation, m_freq,
                          m_scaleMultiplier))
};
BOOST_DESCRIBE_ENUM(SdfHeaderInOutFx::animType, Left, Center, Right, Random, Edges, Any, Cycle)
