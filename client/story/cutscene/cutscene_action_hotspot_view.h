#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "client/story/content/cutscene_action_data.h"
#include "engine/interface/button.h"
#include "engine/loop/routine.h"

#include <cstdint>
#include <functional>

namespace Highfold {

// The card of an action: its name, and the button that buys it.
class CutsceneActionHotspotView : public Kesmar::UI::UIView {
public:
    void Init(Ref<CutsceneActionData> actionData, std::function<void()> callback); // for a press on the button

    Ref<CutsceneActionData> ActionData() const { return m_actionData; }
    Ref<Engine::Transform> TweenTarget() const; // where the stars land
    void SetPrice(std::int64_t price);
    void SetPurchaseButtonActive(bool active) { SetTagContent("button", active); }
    Engine::Routine ShineStarDecountSequence();

private:
    void ShowIcon(CutsceneActionType type);

    Ref<Engine::Button> m_button;
    Ref<CutsceneActionData> m_actionData;

    BOOST_DESCRIBE_CLASS(CutsceneActionHotspotView, (Kesmar::UI::UIView), (), (), (m_button))
};

} // namespace Highfold
