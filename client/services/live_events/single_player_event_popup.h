#pragma once

#include "client/framework/views/popup.h"

namespace Highfold::Events {

// Tells how far the player has come in a live event.
// TODO(first version): it has no template and shows nothing.
class SinglePlayerEventPopup : public Kesmar::UI::Popup {
    BOOST_DESCRIBE_CLASS(SinglePlayerEventPopup, (Kesmar::UI::Popup), (), (), ())
};

} // namespace Highfold::Events
