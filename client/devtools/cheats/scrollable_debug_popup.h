#pragma once

#include "client/framework/views/popup.h"

#include <string>

// The popup for long texts of developers. It is switched off: one for each analytics event would bury the game.
class ScrollableDebugPopup : public Kesmar::UI::Popup {
public:
    static Engine::Ref<ScrollableDebugPopup> Show(const std::string& /*title*/, const std::string& /*message*/) {
        return nullptr;
    }

private:
    BOOST_DESCRIBE_CLASS(ScrollableDebugPopup, (Kesmar::UI::Popup), (), (), ())
};
