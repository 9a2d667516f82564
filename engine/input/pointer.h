#pragma once

#include "engine/math/vector.h"
#include "engine/objects/object.h"

namespace Engine {

class SceneObject;

struct PointerEvent {
    int pointer = 0;                        // the finger
    int button = 0;                         // the primary one; every finger counts as that
    Vector2 position, pressPosition, delta; // in pixels from the lower left
    Ref<SceneObject> hit;                   // what lies under the finger, first of all
};

// Components that take part in pointer events implement these. An event goes to the object under the finger or to its
// nearest parent that handles the event, there to all active components that do.

class PressHandler {
public:
    virtual ~PressHandler() = default;
    virtual void pointerDown(const PointerEvent& event) = 0;
    // Comes for every press, wherever the finger is by then, and also when the component was switched off meanwhile.
    virtual void pointerUp(const PointerEvent& event) = 0;
};

// Stands above what takes presses. While it is closed, a finger that comes down on anything at its object or below
// presses, selects and drags nothing, also when it is lifted later.
class PressGate {
public:
    // For what opens over other things: a finger that comes down sooner was meant for those.
    static constexpr float SecondsUntilSeen = 0.35f;

    virtual ~PressGate() = default;
    virtual bool letsPressesThrough() const = 0;
};

// The release lay over the object that had taken the press, and no other object had begun a drag.
class ClickHandler {
public:
    virtual ~ClickHandler() = default;
    virtual void pointerClick(const PointerEvent& event) = 0;
};

// These reach all parents of the object under the finger.
class HoverHandler {
public:
    virtual ~HoverHandler() = default;
    virtual void pointerEnter(const PointerEvent& event) = 0;
    virtual void pointerExit(const PointerEvent& event) = 0;
};

// A drag begins when the finger has moved by the threshold of the event system. Every begun drag ends.
class DragHandler {
public:
    virtual ~DragHandler() = default;
    virtual void prepareDrag(const PointerEvent&) {} // at the press that may become one
    virtual void beginDrag(const PointerEvent&) {}
    virtual void drag(const PointerEvent& event) = 0;
    virtual void endDrag(const PointerEvent&) {}
};

// The mouse's wheel was turned over the object, by notches: above 0 away from the player.
class WheelHandler {
public:
    virtual ~WheelHandler() = default;
    virtual void wheelTurned(float notches) = 0;
};

// A press selects the nearest object that can be selected, or none.
class SelectHandler {
public:
    virtual ~SelectHandler() = default;
    virtual void select() {}
    virtual void deselect() {}
};

// What a key does, or other code, in place of a click.
class SubmitHandler {
public:
    virtual ~SubmitHandler() = default;
    virtual void submit() = 0;
};

} // namespace Engine
