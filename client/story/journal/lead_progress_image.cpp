/*
 * Shows the icon of a journal item, opens that item on a click, and can fly the icon to a point
 * and back as a routine. Init supplies the item that a later click hands to the popup.
 */
#include "client/story/journal/lead_progress_image.h"

#include "client/framework/tasks/wait_until_time.h"
#include "client/story/content/journal_item_data.h"
#include "client/story/journal/journal_item_popup.h"
#include "engine/objects/transform.h"

#include <algorithm>

namespace Highfold {

void LeadProgressImage::OnAwake() {
    UIView::OnAwake();
    SetInteractable(false);
}

void LeadProgressImage::Init(Ref<JournalItemData> item) {
    m_item = item;
    SetTagContent("leadIcon", item->Icon());
}

void LeadProgressImage::OpenJournalItem() { JournalItemPopup::Show(m_item, false); }

Engine::Routine LeadProgressImage::AnimateSequence(Vector3 centerPoint) {
    constexpr float LargestScale = 3;
    PlayNewLeadAnimation();
    while (m_animation->isPlaying()) co_yield Engine::NextFrame();

    // The flight moves the view itself, so its place is kept here to be restored at the end.
    const Vector3 home = transform()->position();
    const auto setScale = [this](float scale) { transform()->setLocalScale({scale, scale, 1}); };
    const auto fly = [&](float time) {
        // At time 0.5 the scale is 1 + 2 * 0.5 = 2 and the picture is halfway; the cap stops a
        // larger time from overshooting the point.
        const float share = std::min(time, 1.f);
        setScale(1 + (LargestScale - 1) * share);
        transform()->setPosition(Engine::mix(home, centerPoint, share));
    };
    co_yield WaitUntilTime0_1(0.75f, fly);
    const auto shrink = [&](float time) { setScale(LargestScale * (1 - std::min(time, 1.f))); };
    co_yield WaitUntilTime0_1(0.15f, shrink);

    // The shrinking ends at scale 0, so without these two steps the slot would look empty.
    transform()->setPosition(home);
    setScale(1);
}

} // namespace Highfold
