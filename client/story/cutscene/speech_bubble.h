#pragma once

#include "client/common.h"
#include "client/framework/localization/localized_text.h"
#include "engine/interface/canvas.h"
#include "engine/loop/routine.h"

#include <cstddef>
#include <functional>
#include <string>

namespace Highfold {

// A text in a bubble that hangs at an object of the scene. It can let its letters appear one by one, until a tap asks
// for them all.
class SpeechBubble : public Engine::Component {
public:
    // To which side of its target it opens. Adaptive: away from the target's parent.
    enum class FlippingSide : int { Adaptive = 0, Left = 1, Right = 2 };
    BOOST_DESCRIBE_NESTED_ENUM(FlippingSide, Adaptive, Left, Right)

    FlippingSide Side = FlippingSide::Adaptive;

    void wake() override { m_canvas = getInParents<Engine::Canvas>(); }
    void lateUpdate() override;

    Ref<Kesmar::UI::LocalizedSdfText> Text() const { return m_text; }
    void SetSize(float width, float height);
    void FollowTarget();
    Vector2 WorldToScreenSpace(Vector3 pos) const; // as a point of the bubble's parent

    Engine::Routine SetTextSequence(std::string localizedKey, Engine::TextAlignment textAlignment);

private:
    Engine::Routine StartAlphaTeletype();
    Engine::Routine StartAlphaFadeTeletype();
    Engine::Routine AlphaSequence(std::size_t vertexIndex, std::function<void()> onComplete);
    std::size_t HideCharacters(); // gives their number
    void SetTextAlpha(float alpha);
    void SetQuadAlpha(std::size_t vertexIndex, float alpha);

    Ref<Kesmar::UI::LocalizedSdfText> m_text;
    Ref<Engine::UiRect> m_arrow; // may be missing, as may the target
    Ref<Engine::Transform> m_target;
    float m_readingSpeed = 0.05f; // seconds from one character to the next
    bool m_textAlphaFx = false;   // each character fades in
    float m_alphaPeriod = 0.1f;
    bool m_isTappedThrough = false;
    Ref<Engine::Canvas> m_canvas;

    BOOST_DESCRIBE_CLASS(SpeechBubble, (Engine::Component), (Side), (),
                         (m_text, m_arrow, m_target, m_readingSpeed, m_textAlphaFx, m_alphaPeriod))
};

} // namespace Highfold
