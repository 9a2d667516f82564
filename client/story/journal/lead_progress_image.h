#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "engine/loop/routine.h"
#include "engine/motion/clip_player.h"

namespace Highfold {

class JournalItemData;

// The picture of a lead or a notebook entry in its slot.
class LeadProgressImage : public Kesmar::UI::UIView {
public:
    void OnAwake() override;

    void Init(Ref<JournalItemData> item);
    void SetInteractable(bool value) { SetTagContent("leadInteractable", value); }
    void HandleClick() { OpenJournalItem(); }

    void PlayNewLeadAnimation() { m_animation->play(); }
    // It appears in its slot, grows on its way to that point, vanishes there and is back in its slot.
    Engine::Routine AnimateSequence(Vector3 centerPoint);

private:
    void OpenJournalItem();

    Ref<Engine::ClipPlayer> m_animation;
    Ref<JournalItemData> m_item;

    BOOST_DESCRIBE_CLASS(LeadProgressImage, (Kesmar::UI::UIView), (HandleClick, PlayNewLeadAnimation), (),
                         (m_animation))
};

} // namespace Highfold
