#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "client/story/content/cutscene_action_data.h"
#include "client/story/cutscene/hotspot_icon_tag.h"
#include "engine/input/pointer.h"

namespace Highfold {

// The place in a cutscene scene where the player can take one of the next actions.
// TODO(first version): its look does not follow the action, it is never completed, and none is the end of the story.
class CutsceneActionHotspot : public Kesmar::UI::UIView, public Engine::ClickHandler {
public:
    bool Inactive = false; // it ignores taps

    int NextActionId() const;
    Ref<HotspotIconTag> IconTag() const { return m_iconTag; }
    void Init(Ref<CutsceneActionData> actionData) { m_actionDataInstance = actionData; }
    bool IsHolderAction(int holderActionId) const;

    void pointerClick(const Engine::PointerEvent& event) override;
    void HandleClick();

private:
    Ref<CutsceneActionData> m_nextActionData;
    Ref<CutsceneActionData> m_actionDataInstance; // the story manager's action of that id
    Ref<HotspotIconTag> m_iconTag;

    BOOST_DESCRIBE_CLASS(CutsceneActionHotspot, (Kesmar::UI::UIView), (), (), (m_nextActionData, m_iconTag))
};

} // namespace Highfold
