#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"

namespace Highfold {

class JournalItemData;

// Shows one item of the journal until the player taps. Content: "item", and "isNewLead" for one that was just found.
class JournalItemPopup : public Kesmar::UI::Popup {
public:
    static Ref<JournalItemPopup> Show(Ref<JournalItemData> item, bool isNewLead);

    void SetContent(std::optional<Kesmar::ContentTable> content) override;
    void Reset(); // hides all its texts
    void HandleTapToClose();

private:
    float m_tapToCloseDelay = 0; // so that a player who taps through a dialogue does not miss it
    double m_startTime = 0;

    BOOST_DESCRIBE_CLASS(JournalItemPopup, (Kesmar::UI::Popup), (HandleTapToClose), (), (m_tapToCloseDelay))
};

} // namespace Highfold
