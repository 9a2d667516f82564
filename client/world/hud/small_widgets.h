#pragma once

#include "client/framework/views/popup.h"
#include "engine/interface/graphic.h"

#include <utility>

namespace Highfold {

// A message with a button that confirms it, once.
class GenericMessagePopup : public Kesmar::UI::Popup {
public:
    Engine::Event<> onConformClicked;

    void HandleConfirmClick() { std::exchange(onConformClicked, {}).fire(); }

private:
    BOOST_DESCRIBE_CLASS(GenericMessagePopup, (Kesmar::UI::Popup), (HandleConfirmClick), (), ())
};

// Gives the graphic on its object one of two colours, as a toggle says.
class ColorToggle : public Engine::Component {
public:
    void UpdateColor(bool isActive) { get<Engine::Graphic>()->setColour(isActive ? m_active : m_inactive); }

private:
    Engine::Colour m_active, m_inactive;

    BOOST_DESCRIBE_CLASS(ColorToggle, (Engine::Component), (UpdateColor), (), (m_active, m_inactive))
};

} // namespace Highfold

// Marks a panel with a message to the player. It does nothing by itself.
class CommPopup : public Engine::Component {
    BOOST_DESCRIBE_CLASS(CommPopup, (Engine::Component), (), (), ())
};

namespace Kesmar::Example {

// A popup that only shows its content.
class InfoPopup : public UI::Popup {
    BOOST_DESCRIBE_CLASS(InfoPopup, (UI::Popup), (), (), ())
};

} // namespace Kesmar::Example
