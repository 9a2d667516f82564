#pragma once

#include "client/framework/views/popup_host.h"
#include "client/story/journal/chapter_completed_popup.h"
#include "client/story/journal/journal_item_popup.h"
#include "client/support/world_app.h"

namespace Dunmere {

// Taps away the lead or the reward that the story is showing, if any. A lead takes the tap only after a moment.
inline void answerStoryPopup(Engine::TestApp& app) {
    const auto popup = Kesmar::UI::PopupHost::TopmostPopup();
    if (Engine::as<Highfold::JournalItemPopup>(popup) || Engine::as<Highfold::ChapterCompletedPopup>(popup)) {
        tapAt(app, popup, "Panel/Close");
    }
}

} // namespace Dunmere
