#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/framework/views/ui_view.h"
#include "engine/interface/canvas.h"

#include <string>

namespace Kesmar::UI {
class Popup;
}

namespace Dunmere {

// The plaque with the number of the level. After the end of the content the levels count from 1 again.
class LevelNumberBadge : public Kesmar::UI::UIView {
public:
    static int CurrentNumber(); // what a badge that wakes now shows

    void OnAwake() override;
    void UpdateValue();
    void SetText(const std::string& text) { SetTagContent("number", text); }

private:
    static int NumberIn(GameState state);

    GameState m_currentState{};

    BOOST_DESCRIBE_CLASS(LevelNumberBadge, (Kesmar::UI::UIView), (), (), ())
};

// Keeps the number of the next level in the text on its object.
class LevelNumberLabel : public Kesmar::Behaviour {
public:
    void OnAwake() override;

private:
    void UpdateValue();

    std::string m_localizationArgumentName; // none: the text is the number alone

    BOOST_DESCRIBE_CLASS(LevelNumberLabel, (Kesmar::Behaviour), (), (), (m_localizationArgumentName))
};

// Lifts the badge at the top of the world above the popup that starts a level, and above no other.
class ScreenTopLevelNumberBadge : public Kesmar::Behaviour {
public:
    void OnAwake() override;
    void OnEnable() override { m_canvas->setOwnSorting(m_overrideSorting); }

private:
    void PopupsChanged(Ref<Kesmar::UI::Popup>);

    Ref<Engine::Canvas> m_canvas;
    bool m_overrideSorting = false;

    BOOST_DESCRIBE_CLASS(ScreenTopLevelNumberBadge, (Kesmar::Behaviour), (), (), (m_canvas))
};

} // namespace Dunmere
