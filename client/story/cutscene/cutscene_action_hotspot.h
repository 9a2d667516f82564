#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "client/story/content/cutscene_action_data.h"
#include "client/story/cutscene/hotspot_icon_tag.h"
#include "engine/input/pointer.h"

#include <string_view>

namespace Highfold {

// The place in a cutscene scene where the player can take one of the next actions.
class CutsceneActionHotspot : public Kesmar::UI::UIView, public Engine::ClickHandler {
public:
    bool Inactive = false;     // it ignores taps
    bool IsEndOfStory = false; // it offers the last action of all, which never plays

    void OnEnable() override;

    int NextActionId() const;
    Ref<CutsceneActionData> ActionData() const { return m_actionDataInstance; } // none before `Init`
    Ref<HotspotIconTag> IconTag() const { return m_iconTag; }
    void Init(Ref<CutsceneActionData> actionData);
    void UpdateView(); // grey while the player cannot pay for it
    void SetCompleted(bool completed);
    Ref<Kesmar::UI::ContentTag> FindContentTag(std::string_view tagName) const; // active or not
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
