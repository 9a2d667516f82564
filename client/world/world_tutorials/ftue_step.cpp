/*
 * Holds what the scripted steps of a world tutorial share: the condition they wait for, the
 * lifting of objects above the dimmer, fingers that point, and the guide. `InitAction` prepares
 * the condition and lifts the overlay items, and the step then waits for `m_conditionYield`.
 * `ResetOverlayItems` puts the items back. `Abort` also undoes the fingers and the button, so
 * whatever a step shows has to be recorded for it.
 */
#include "client/world/world_tutorials/ftue_step.h"

#include "client/framework/platform/kesmar_config.h"
#include "client/framework/views/popup_host.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/world/world_tutorials/ghost_face_controller.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"
#include "engine/objects/scenes.h"

#include <ranges>
#include <utility>

namespace Highfold::FTUE {

// The condition

// By a finger that came down on no popup. An automated run has none.
static bool IsScreenTouched() {
    // A touch counts only in the frame in which it begins; a finger that is already down does not.
    const bool isTouched = Engine::Input::pointerWentDown() && !Kesmar::UI::PopupHost::Blocking();
    return isTouched || *Kesmar::KesmarConfig::isUnattended;
}

void FTUEStep::InitAction() {
    if (m_condition == ConditionType::ItemPress) RegisterAction();
    // The end is fixed when the step starts: at time 10 a `Wait` is met from 10.5 on. `ItemPress`
    // waits for the flag that `TapListener` sets.
    const auto isMet = [this, end = Engine::Time::now() + 0.5] {
        if (m_condition == ConditionType::Wait) return Engine::Time::now() >= end;
        return m_condition == ConditionType::TapAnywhere ? IsScreenTouched() : m_tapItem;
    };
    m_conditionYield = std::make_shared<Engine::Until<decltype(isMet)>>(isMet);
    for (const auto& item : m_itemsOverlay) Lift(item->get<Engine::UiRect>());
}

Engine::Routine FTUEStep::WaitForTouch() {
    while (!IsScreenTouched()) co_yield Engine::NextFrame();
}

void FTUEStep::RegisterAction() {
    m_actionButton->setInteractable(true);
    m_actionButton->object()->setActive(true);
    // Adding and removing both take their callback from `TapCallback`, so that the removal finds
    // what was added.
    m_actionButton->click.add(TapCallback());
}

void FTUEStep::TapListener() {
    m_tapItem = true;
    // One press is enough, so the listener takes itself off. The button stays visible unless the
    // step asks for its removal.
    m_actionButton->click.remove(TapCallback());
    m_actionButton->object()->setActive(!m_removeActionButtonAfterAction);
}

void FTUEStep::Abort() {
    m_tapItem = false;
    ResetOverlayItems();
    // The list is emptied as it is walked, so a second abort finds nothing left to hide.
    for (const auto& finger : std::exchange(m_shownFingers, {})) finger->setActive(false);
    // Steps that wait for time or for any touch may have no button.
    if (!m_actionButton) return;
    m_actionButton->click.remove(TapCallback());
    if (m_removeActionButtonAfterAction) m_actionButton->object()->setActive(false);
}

// Lifting

// Anchors would stretch it to its new parent.
void FTUEStep::Lift(Ref<Engine::UiRect> rect) {
    // All of this is read before the move, since the new parent changes the index and the anchored
    // values.
    m_trs.push_back(
        {rect, rect->parent(), rect->siblingIndex(), rect->anchoredPosition(), rect->sizeDelta(), rect->localScale()});
    const Vector2 size = rect->size();
    const Vector3 position = rect->position();
    // It becomes a sibling of the step. Size and world position are then set again, so that it
    // looks unmoved.
    rect->setParent(transform()->parent());
    rect->setSize(Engine::Axis::Horizontal, size.x);
    rect->setSize(Engine::Axis::Vertical, size.y);
    rect->setPosition(position);
}

// The last first, so that each finds its siblings as it left them.
void FTUEStep::ResetOverlayItems() {
    const auto origins = std::exchange(m_trs, {});
    // Take A at index 0 and B at 1. Lifting A moves B to 0, so both are recorded with 0. B goes
    // back to 0 first, then A to 0, which pushes B to 1 again. In the other order they would end
    // up swapped.
    for (const Origin& origin : std::views::reverse(origins)) {
        if (!origin.rect) continue;
        if (!origin.parent) { // its popup has gone meanwhile
            Engine::destroy(origin.rect->object());
            continue;
        }
        origin.rect->setParent(origin.parent, Engine::Keep::Local);
        origin.rect->setSiblingIndex(origin.siblingIndex);
        origin.rect->setSizeDelta(origin.sizeDelta);
        origin.rect->setAnchoredPosition(origin.anchoredPosition);
        origin.rect->setLocalScale(origin.scale);
    }
}

// Pointing

Vector2 FTUEStep::HotspotToScreenPosition() const {
    const auto controller = CutsceneController::Instance();
    const auto hotspot = controller ? controller->GetCurrentActionHotspot() : nullptr;
    // Zero is the middle of the canvas, so without a hotspot the object is placed there.
    if (!hotspot) return {};
    const auto camera = Engine::find("CutsceneCamera")->get<Engine::Camera>();
    const Vector2 onScreen(camera->worldToScreen(hotspot->transform()->position()));
    // On a screen of 1000 by 2000 with a scale of 2, the point (700, 1500) lies (200, 500) from
    // the middle, which gives (100, 250).
    return (onScreen - Engine::Screen::size() * 0.5f) / m_manager->Canvas()->scaleFactor();
}

void FTUEStep::PlaceAtHotspot(Ref<Engine::SceneObject> object) const {
    object->get<Engine::UiRect>()->setAnchoredPosition(HotspotToScreenPosition());
}

void FTUEStep::ShowFinger(Ref<Engine::SceneObject> finger) {
    finger->setActive(true);
    // Recorded so that `Abort` can hide it.
    m_shownFingers.push_back(finger);
}

// The guide

Engine::Routine FTUEStep::GuideEnters(Ref<Engine::UiRect> place) {
    // The guide is moved before its sequence fades it in, so it does not jump while visible.
    m_manager->GhostFace()->SetPosition(place->position());
    return m_manager->GhostFace()->StartGhostSequence();
}

Engine::Routine FTUEStep::GuideSays(std::size_t text) {
    // An index without a text throws `std::out_of_range`.
    return m_manager->GhostFace()->DisplayTextSequence(m_ghostTexts.at(text).Value);
}

const Engine::Routine& FTUEStep::GuideHides() {
    // The result refers to the field, so the next call replaces what an earlier caller still
    // refers to.
    return m_guideHiding = Engine::start(this, m_manager->GhostFace()->HideGhostSequence());
}

void FTUEStep::LoadtText() {
    // Looks the guide up itself and so works before a step has its manager.
    const auto face = Engine::find<GhostFaceController>();
    if (face && !m_ghostTexts.empty()) face->SetText(m_ghostTexts.front().Value);
}

} // namespace Highfold::FTUE
