/*
 * Shows one of the next actions as a spot to tap in the scene, and passes the tap on. `Init` ties
 * the spot to an action and notes whether it is the end of the story. `UpdateView` then picks the
 * icon by the action's type and by whether the player can pay. A tap goes to the cutscene
 * controller, or opens a popup at the end of the story.
 */
#include "client/story/cutscene/cutscene_action_hotspot.h"

#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/views/content_tag.h"
#include "client/framework/views/popup_host.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/journal/end_of_story_popups.h"

namespace Highfold {

void CutsceneActionHotspot::Init(Ref<CutsceneActionData> actionData) {
    m_actionDataInstance = actionData;
    const auto last = Dunmere::Player::Instance()->StoryManager().EndOfStoryAction();
    // Compared by id, so a different object for the same action still matches. Without a known end
    // of the story the flag is false.
    IsEndOfStory = last && last->Id() == actionData->Id();
    UpdateView();
}

void CutsceneActionHotspot::OnEnable() {
    UIView::OnEnable();
    if (m_iconTag->IsFrozen()) m_iconTag->RestartAnimation(); // a purchase leaves the other hotspots frozen
    // This may run before `Init`. With no action set, `UpdateView` leaves the icon as it is.
    UpdateView();
}

void CutsceneActionHotspot::UpdateView() {
    // Each refresh makes the hotspot respond to taps again and removes the mark, so a caller that
    // wants it completed has to say so afterwards.
    SetCompleted(false);
    if (m_actionDataInstance && m_actionDataInstance->ActionType() != CutsceneActionType::Undefined) {
        const bool canPay = Dunmere::Player::Instance()->GetMetaGame()->CanPay(m_actionDataInstance->Cost());
        const auto look =
            StoryManager::Data()->IconMapping()->GetHotspotContent(m_actionDataInstance->ActionType(), canPay);
        if (look.icon) m_iconTag->SetHotspot(look.background, look.icon, look.colour);
    }
    // Has to come last, so that the look for the end of the story replaces the icon chosen above.
    if (IsEndOfStory) m_iconTag->SetEndOfStoryContent();
}

void CutsceneActionHotspot::SetCompleted(bool completed) {
    Inactive = completed;
    if (const auto mark = FindContentTag("completed")) mark->object()->setActive(completed);
    if (completed) m_iconTag->object()->setActive(false);
}

Ref<Kesmar::UI::ContentTag> CutsceneActionHotspot::FindContentTag(std::string_view tagName) const {
    for (const auto& tag : getAllInChildren<Kesmar::UI::ContentTag>(Engine::See::All)) {
        if (tag->Tag() == tagName) return tag;
    }
    return nullptr;
}

int CutsceneActionHotspot::NextActionId() const {
    // Reads the action set on the object itself, not the one from `Init`, so the id is available
    // before `Init`. It gives 0 if none is set.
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
    if (Inactive) return;
    if (IsEndOfStory) {
        Kesmar::UI::PopupHost::Show<Dunmere::EndOfStoryContentPopup>();
    } else {
        CutsceneController::Instance()->HandleCutsceneHotspotClick(this);
    }
}

} // namespace Highfold
