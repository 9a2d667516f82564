#pragma once

#include "client/framework/views/popup.h"

namespace Dunmere {

// Asks whether to leave the game.
class QuitGamePopup : public Kesmar::UI::Popup {
public:
    void Quit();
    void Cancel() { Close(); }

private:
    BOOST_DESCRIBE_CLASS(QuitGamePopup, (Kesmar::UI::Popup), (Quit, Cancel), (), ())
};

} // namespace Dunmere
