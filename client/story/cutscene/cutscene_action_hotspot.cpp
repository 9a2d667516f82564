#include "client/story/cutscene/cutscene_action_hotspot.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/story/cutscene/cutscene_controller.h"

namespace Highfold {

int CutsceneActionHotspot::NextActionId() const {
    if (m_nextActionData) return m_nextActionData->Id();
    Engine::Log::error("NextActionData is null in " + name());
    return 0;
}

bool CutsceneActionHotspot::IsHolderAction(int holderActionId) const {
    return m_actionDataInstance && m_actionDataInstance->IsParent(holderActionId);
}

void CutsceneActionHotspot::pointerClick(const Engine::PointerEvent&) {
    HandleClick();
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/Select");
}

void CutsceneActionHotspot::HandleClick() {
    if (!Inactive) CutsceneController::Instance()->HandleCutsceneHotspotClick(this);
}

} // namespace Highfold
