#pragma once

#include "client/framework/views/popup.h"

namespace Dunmere {

// Says that the story ends here for now, and notes at which action the player was told so.
class EndOfStoryContentPopup : public Kesmar::UI::Popup {
public:
    void Close() override;

private:
    BOOST_DESCRIBE_CLASS(EndOfStoryContentPopup, (Kesmar::UI::Popup), (), (), ())
};

// Tells a player who has seen the end of the story that it goes on now.
class EndOfStoryContentNewContentPopup : public Kesmar::UI::Popup {
public:
    void Close() override;

private:
    BOOST_DESCRIBE_CLASS(EndOfStoryContentNewContentPopup, (Kesmar::UI::Popup), (), (), ())
};

} // namespace Dunmere
