#pragma once

#include "engine/input/pointer.h"
#include "engine/objects/event.h"
#include "engine/objects/scene_object.h"

namespace Engine {

// Takes touches on the graphics at its object and below, and tells of clicks. A subclass that overrides a pointer event
// calls this one first.
class Button : public Component,
               public PressHandler,
               public ClickHandler,
               public HoverHandler,
               public SelectHandler,
               public SubmitHandler {
public:
    Event<> click; // can also be fired by code

    // Its own switch, and all canvas groups above.
    bool isInteractable() const;
    void setInteractable(bool interactable) { m_isInteractable = interactable; }

    void pointerDown(const PointerEvent&) override {}
    void pointerUp(const PointerEvent&) override {}
    void pointerEnter(const PointerEvent&) override {}
    void pointerExit(const PointerEvent&) override {}
    void pointerClick(const PointerEvent& event) override;
    void submit() override; // a click without a finger

private:
    bool m_isInteractable = true;

    BOOST_DESCRIBE_CLASS(Button, (Component), (click), (), (m_isInteractable))
};

} // namespace Engine
