/*
 * Shows, moves and hides the guide, and lets it speak. Each sequence is a routine that takes
 * effect only while its caller runs it. The bubble is switched off before every fade, and the face
 * is faded through the alpha of its image.
 */
#include "client/world/world_tutorials/ghost_face_controller.h"

#include "client/framework/tasks/wait_until_time.h"
#include "client/story/cutscene/speech_bubble.h"

#include <algorithm>

namespace Highfold::FTUE {

Engine::Routine GhostFaceController::StartGhostSequence() {
    m_bubble->object()->setActive(false);
    // Made invisible before it is activated, or it would show at full strength for a moment.
    SetAlpha(0);
    object()->setActive(true);
    co_yield FadeIn(0.5f);
    m_bubble->object()->setActive(true);
}

Engine::Routine GhostFaceController::MoveGhostSequence(Vector3 position) {
    // Takes about two seconds: half to fade out, half unseen at the new place, one to fade in. The
    // bubble stays off until the next text.
    m_bubble->object()->setActive(false);
    co_yield FadeOut(0.5f);
    SetPosition(position);
    co_yield Engine::Seconds(0.5f);
    co_yield FadeIn(1);
}

Engine::Routine GhostFaceController::HideGhostSequence() {
    m_bubble->object()->setActive(false);
    co_yield FadeOut(0.2f);
    // Comes after the fade, which would not be seen on an inactive object.
    object()->setActive(false);
}

Engine::Routine GhostFaceController::DisplayTextSequence(std::string text) {
    m_bubble->object()->setActive(true);
    // The whole text appears at once and the routine ends without waiting.
    if (!m_typescriptStyle) {
        SetText(text);
        co_return;
    }
    const Engine::Routine typing = m_bubble->SetTextSequence(text, Engine::TextAlignment::TopLeft);
    co_yield typing;
}

void GhostFaceController::SetPosition(Vector3 position) { transform()->setPosition(position); }

void GhostFaceController::SetText(const std::string& key) { m_bubble->Text()->setText(key); }

void GhostFaceController::SetAlpha(float value) {
    Engine::Colour colour = m_image->colour();
    // Keeps the alpha valid even if a fade runs past its end.
    colour.a = std::clamp(value, 0.f, 1.f);
    m_image->setColour(colour);
}

Engine::Routine GhostFaceController::FadeIn(float seconds) {
    WaitUntilTime0_1 fade(seconds, [this](float alpha) { SetAlpha(alpha); });
    co_yield fade;
}

Engine::Routine GhostFaceController::FadeOut(float seconds) {
    WaitUntilTime1_0 fade(seconds, [this](float alpha) { SetAlpha(alpha); });
    co_yield fade;
}

} // namespace Highfold::FTUE
