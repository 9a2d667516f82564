#pragma once

#include "client/framework/views/popup.h"

namespace Highfold {

// The player's notebook of the story.
// TODO(first version): a line of text.
class JournalPopup : public Kesmar::UI::Popup {
    BOOST_DESCRIBE_CLASS(JournalPopup, (Kesmar::UI::Popup), (), (), ())
};

} // namespace Highfold
