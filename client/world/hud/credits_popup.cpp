/*
 * Puts a text resource into a scroll view and moves the content with a tween that starts again
 * from 0 when it ends. OnStart measures the text and starts the tween. From then on OnUpdate
 * watches the pointer: a press cancels the tween, and a new one starts from the current position
 * once scrolling has come to rest.
 */
#include "client/world/hud/credits_popup.h"

#include "client/framework/platform/screen_utils.h"
#include "engine/content/resources.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <cmath>

int CreditsPopup::CountLines(std::string_view text) { return int(std::ranges::count(text, '\n')); }

void CreditsPopup::OnStart() {
    Popup::OnStart();
    SetTagContent("credits", Engine::Resources::text(m_creditsFile).value());
    SetTagContent("fade", 0.f);
    // The layout has to run with the new text before its height is read.
    Engine::Canvas::updateAll();
    m_textHeight = m_scrollRect->content()->size().y;
    Tween::value(object(), 0, 1, m_fadeDuration).ease(Ease::OutSine).onUpdate([this](float alpha) {
        SetTagContent("fade", alpha);
    });
    m_scrollRect->valueChanged.add(Base::Callback<void(Vector2)>::of<&CreditsPopup::Scrolled>(this));
    PlaceContent(m_startY);
    StartScroll(false);
    RegisterUpdate();
}

void CreditsPopup::PlaceContent(float y) {
    const auto& content = m_scrollRect->content();
    content->setLocalPosition({content->localPosition().x, y});
}

void CreditsPopup::StartScroll(bool reset) {
    if (reset) PlaceContent(0);
    const float from = m_scrollRect->content()->localPosition().y;
    const float to = m_textHeight - Dunmere::ScreenUtils::REFERENCE_HEIGHT;
    // Distance over speed keeps the pace the same wherever it resumes: from 500 to 2000 at speed
    // 100 takes 15 seconds.
    m_scrollingTweenId = Tween::value(object(), from, to, std::max(to - from, 0.f) / m_speed)
                             .onUpdate([this](float y) { PlaceContent(y); })
                             .onEnd([this] { StartScroll(true); });
}

void CreditsPopup::Scrolled(Vector2 position) {
    // Changes up to 0.001 do not put off the restart.
    if (std::abs(position.y - m_lastScrollY) <= 0.001f) return;
    m_lastScrollY = position.y;
    m_lastScrollTime = Engine::Time::now();
}

void CreditsPopup::OnUpdate() {
    if (Engine::Input::pointerWentDown()) {
        m_scrollingTweenId.cancel();
    } else if (!m_scrollingTweenId && !Engine::Input::isPointerDown() && Engine::Time::now() - m_lastScrollTime > 0.5) {
        // Ends what is left of a swipe, which would pull against the new tween.
        m_scrollRect->stop();
        StartScroll(false);
    }
}
