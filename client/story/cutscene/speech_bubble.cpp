/*
 * Hangs a bubble at its target in each late update and reveals its text by raising the alpha of
 * its vertices, one character after another. SetTextSequence drives the reveal: it sets the text,
 * then waits for one of two routines, which switch letters on at once or let each fade in. Both
 * start from HideCharacters, whose count bounds their loops. They share m_isTappedThrough with
 * lateUpdate, which sets it on a tap and so ends their loops early.
 */
#include "client/story/cutscene/speech_bubble.h"

#include "engine/input/input.h"
#include "engine/loop/at_end.h"
#include "engine/loop/wait.h"

#include <algorithm>
#include <memory>

namespace Highfold {

void SpeechBubble::SetSize(float width, float height) { get<Engine::UiRect>()->setSizeDelta({width, height}); }

void SpeechBubble::lateUpdate() {
    FollowTarget();
    if (Engine::Input::pointerWentDown()) m_isTappedThrough = true;
}

void SpeechBubble::FollowTarget() {
    if (!m_target) return;
    const auto parent = m_target->parent();
    // A target without a parent is compared with x = 0. A target at x = 2 under a parent at x = 5
    // lies to its left, so an adaptive bubble opens left.
    const bool isRightOfParent = m_target->position().x > (parent ? parent->position().x : 0);
    const bool opensRight = Side == FlippingSide::Adaptive ? isRightOfParent : Side == FlippingSide::Right;
    // The lower corner that touches the target: x = 0 lets the bubble stretch to the right of it,
    // x = 1 to the left.
    const Vector2 corner(opensRight ? 0 : 1, 0);

    const auto rect = get<Engine::UiRect>();
    rect->setPivot(corner);
    rect->setAnchoredPosition(WorldToScreenSpace(m_target->position()));
    if (!m_arrow) return;
    m_arrow->setAnchors(corner, corner);
    m_arrow->setPivot({0, 1});
    m_arrow->setAnchoredPosition({opensRight ? -8.f : 8.f, 3});
    m_arrow->setLocalScale({opensRight ? 1.f : -1.f, 1, 1});
}

Vector2 SpeechBubble::WorldToScreenSpace(Vector3 pos) const {
    const auto camera = m_canvas ? m_canvas->touchCamera() : nullptr;
    // Without a camera the world position itself serves as the screen point.
    const Vector2 onScreen(camera ? camera->worldToScreen(pos) : pos);
    const auto parent = Engine::as<Engine::UiRect>(transform()->parent());
    return parent ? parent->fromScreen(onScreen, camera).value_or(onScreen) : onScreen;
}

// The reveal colours the vertices, which a new layout makes anew. So the text gets its own alpha back at the end, or
// it would vanish with the next change of size or language.
Engine::Routine SpeechBubble::SetTextSequence(std::string localizedKey, Engine::TextAlignment textAlignment) {
    m_text->setAlignment(textAlignment);
    m_text->setText(std::move(localizedKey));
    // Taps are noted outside a reveal too, so an old one would cut this reveal short.
    m_isTappedThrough = false;
    const Engine::AtEnd showAll = [this] { SetTextAlpha(1); };
    const Engine::Routine reveal = m_textAlphaFx ? StartAlphaFadeTeletype() : StartAlphaTeletype();
    co_yield reveal;
    if (!m_isTappedThrough) co_return;
    // The guard above acts only when this routine ends, which may be long after the tap if the
    // finger stays down.
    SetTextAlpha(1);
    while (!Engine::Input::touches().empty()) co_yield Engine::NextFrame(); // the same tap answers nothing
}

Engine::Routine SpeechBubble::StartAlphaTeletype() {
    const std::size_t count = HideCharacters();
    co_yield Engine::Seconds(m_readingSpeed);
    // The text may be laid out anew during a wait, so the limit is taken afresh each round: with
    // 20 characters counted and 12 left, it stops after the twelfth.
    for (std::size_t i = 0; i < std::min(count, m_text->characters().size()) && !m_isTappedThrough; ++i) {
        const Engine::TextCharacter character = m_text->characters()[i];
        if (character.isVisible) SetQuadAlpha(character.firstVertex, 1);
        co_yield Engine::Seconds(m_readingSpeed);
    }
}

Engine::Routine SpeechBubble::StartAlphaFadeTeletype() {
    const std::size_t count = HideCharacters();
    // Shared with the callbacks of the fades, because a tap can end this routine while some still
    // run.
    const auto runningFades = std::make_shared<int>(0);
    co_yield Engine::Seconds(m_readingSpeed);
    for (std::size_t i = 0; i < std::min(count, m_text->characters().size()) && !m_isTappedThrough; ++i) {
        const Engine::TextCharacter character = m_text->characters()[i];
        if (character.isVisible && object()->isActive()) {
            ++*runningFades;
            Engine::start(this, AlphaSequence(character.firstVertex, [runningFades] { --*runningFades; }));
        }
        co_yield Engine::Seconds(m_readingSpeed);
    }
    const auto isFading = [&] { return *runningFades > 0 && object()->isActive(); }; // they end with the bubble
    while (isFading() && !m_isTappedThrough) co_yield Engine::NextFrame();
}

Engine::Routine SpeechBubble::AlphaSequence(std::size_t vertexIndex, std::function<void()> onComplete) {
    const Engine::AtEnd complete = [&onComplete] { onComplete(); };
    for (float t = 0; t < 1;) {
        // A period of 0.1 s with frames of 0.05 s gives alpha 0.5, then 1. A period of zero or
        // less jumps to 1 in the first step.
        t += m_alphaPeriod > 0 ? Engine::Time::delta() / m_alphaPeriod : 1;
        SetQuadAlpha(vertexIndex, std::min(t, 1.f));
        co_yield Engine::NextFrame();
    }
}

std::size_t SpeechBubble::HideCharacters() {
    SetTextAlpha(0);
    // The characters and vertices must belong to the new, hidden text before they are counted and
    // coloured.
    m_text->rebuild();
    return m_text->characters().size();
}

void SpeechBubble::SetTextAlpha(float alpha) {
    if (m_text) m_text->setColour(m_text->colour().withAlpha(alpha));
}

void SpeechBubble::SetQuadAlpha(std::size_t vertexIndex, float alpha) {
    auto& vertices = m_text->vertices();
    // A character is a quad of four vertices. The bound keeps an index from an earlier layout
    // inside the present array.
    for (std::size_t i = vertexIndex; i < std::min(vertexIndex + 4, vertices.size()); ++i) {
        vertices[i].colour.a = std::uint8_t(255 * alpha);
    }
    m_text->verticesChanged();
}

} // namespace Highfold
