#pragma once

#include "client/framework/views/popup.h"

namespace Dunmere {

// The player has won all levels: others follow until there is new content.
class EndOfContentStartPopUp : public Kesmar::UI::Popup {
public:
    void Close() override;

private:
    BOOST_DESCRIBE_CLASS(EndOfContentStartPopUp, (Kesmar::UI::Popup), (Close), (), ())
};

// New content has come.
class EndOfContentEndPopUp : public Kesmar::UI::Popup {
public:
    void Close() override;

private:
    BOOST_DESCRIBE_CLASS(EndOfContentEndPopUp, (Kesmar::UI::Popup), (Close), (), ())
};

} // namespace Dunmere
