#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "engine/interface/scroll_view.h"

#include <string>
#include <string_view>

// What the game is made with. The text rolls by itself, stands still under a finger, and goes on from where that has
// left it.
class CreditsPopup : public Kesmar::UI::Popup {
public:
    static int CountLines(std::string_view text);

    void OnStart() override;
    void OnUpdate() override;

    void StartScroll(bool reset);
    void Scrolled(Vector2 position);

private:
    void PlaceContent(float y);

    std::string m_creditsFile; // a resource
    float m_speed = 1;         // units a second
    float m_fadeDuration = 1;
    float m_startY = 0;
    Ref<Engine::ScrollView> m_scrollRect;
    Tween m_scrollingTweenId;
    float m_textHeight = 0;
    float m_lastScrollY = 0;
    double m_lastScrollTime = 0;

    BOOST_DESCRIBE_CLASS(CreditsPopup, (Kesmar::UI::Popup), (), (),
                         (m_creditsFile, m_speed, m_fadeDuration, m_startY, m_scrollRect))
};
