/*
 * Fills a popup with one journal item, read back from the content table that Show passes along.
 * Leads show a description and characters a name, and either gets a title when the item is new. A
 * tap closes the popup after a delay counted from the moment its content was set.
 */
#include "client/story/journal/journal_item_popup.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/views/popup_host.h"
#include "client/story/content/journal_item_data.h"
#include "engine/interface/ui_rect.h"
#include "engine/loop/time.h"

namespace Highfold {

Ref<JournalItemPopup> JournalItemPopup::Show(Ref<JournalItemData> item, bool isNewLead) {
    return Kesmar::UI::PopupHost::Show<JournalItemPopup>({{"item", item}, {"isNewLead", isNewLead}});
}

void JournalItemPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    // The base class takes the content first, because the reads below go through it.
    Popup::SetContent(std::move(content));
    m_startTime = Engine::Time::real();
    // A lead and a character switch on different flags, so those of an earlier item have to be off
    // before.
    Reset();
    const auto item = GetContent<Ref<JournalItemData>>("item");
    if (!item) return;
    const bool isNewLead = GetContentValue("isNewLead", false);

    SetTagContent("icon", item->PreviewImage());
    if (item->Type() == JournalItemData::ItemType::Lead) {
        SetTagContent("notebookEntryTitleVisible", isNewLead);
        SetTagContent("descriptionVisible", true);
        SetTagContent("description", item->DescriptionLocKey());
    } else if (item->Type() == JournalItemData::ItemType::Character) {
        SetTagContent("titleVisible", isNewLead);
        SetTagContent("nameVisible", true);
        SetTagContent("name", item->NameLocKey());
        if (isNewLead) FindTag("icon")->get<Engine::UiRect>()->setAnchoredPosition({});
    }
    if (isNewLead) AudioWrappers::Core::AudioWrapper::Post("SFX/UI/NotebookNewLead");
}

void JournalItemPopup::Reset() {
    for (const char* flag : {"notebookEntryTitleVisible", "titleVisible", "nameVisible", "descriptionVisible"}) {
        SetTagContent(flag, false);
    }
}

void JournalItemPopup::HandleTapToClose() {
    if (Engine::Time::real() - m_startTime >= m_tapToCloseDelay) Close();
}

} // namespace Highfold
