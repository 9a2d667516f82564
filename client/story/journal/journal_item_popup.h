#pragma once

#include "client/framework/views/popup.h"

namespace Highfold {

// Shows one item of the journal. Content: "item", "isNewLead".
// TODO(first version): a line of text.
class JournalItemPopup : public Kesmar::UI::Popup {
    BOOST_DESCRIBE_CLASS(JournalItemPopup, (Kesmar::UI::Popup), (), (), ())
};

} // namespace Highfold
