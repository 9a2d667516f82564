#pragma once

#include "client/framework/views/popup.h"

namespace Dunmere {

// Tells a player who has seen the end of the story that it goes on now.
// TODO(first version): a line of text; the popup of the end itself is missing.
class EndOfStoryContentNewContentPopup : public Kesmar::UI::Popup {
public:
    void Close() override;

private:
    BOOST_DESCRIBE_CLASS(EndOfStoryContentNewContentPopup, (Kesmar::UI::Popup), (), (), ())
};

} // namespace Dunmere
