/*
 * Follows each finger from its first touch to its last and sends events to the objects under it.
 * step() passes the touches to follow(), which casts and then calls hover(), press(), drag() and
 * release() in this order, so an object is entered before it is pressed. nearest() seeks the
 * receiver from the hit object upwards, and send() calls its handlers. Handlers may destroy
 * objects or switch the system off, so a finger's state is taken out or replaced before the calls
 * that could disturb it.
 */
#include "engine/input/event_system.h"

#include "engine/input/box_collider.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/objects/transform.h"
#include "engine/objects/world.h"

#include <algorithm>
#include <utility>

namespace Engine {

static PerRun<std::vector<Ref<EventSystem>>> systems; // the last one that was switched on or off stands last

// Calls all handlers of an event on one object, and says whether there were any.
template<class Handler, class Call> static bool send(const Ref<SceneObject>& object, See see, Call call) {
    if (!object) return false;
    bool isHandled = false;
    for (const Ref<Handler>& handler : object->getAll<Handler>()) {
        if (!handler) continue; // an earlier one has destroyed it
        // Holds the component for the length of the call, in which it may destroy itself.
        const KeepAlive<Component> component(as<Component>(handler));
        // Beginnings go to active handlers only. The ends pointerUp, endDrag and deselect are sent
        // with See::All, so that a handler switched off in between still learns of them.
        if (see == See::Active && !component->isActive()) continue;
        isHandled = true;
        guarded([&] { call(*handler); }, component.get());
    }
    return isHandled;
}

// The object itself or its nearest parent with an active handler.
template<class Handler> static Ref<SceneObject> nearest(const Ref<SceneObject>& object) {
    for (Ref<Transform> place = object ? object->transform() : nullptr; place; place = place->parent()) {
        for (const Ref<Handler>& handler : place->getAll<Handler>()) {
            if (as<Component>(handler)->isActive()) return place->object();
        }
    }
    return nullptr;
}

Ref<EventSystem> EventSystem::current() {
    const auto active = std::find_if(systems->rbegin(), systems->rend(),
                                     [](const Ref<EventSystem>& system) { return system && system->isActive(); });
    if (active != systems->rend()) return *active;
    // With none active, the search from the back finds the one switched off last. The result may
    // thus be inactive, which is why step() asks again.
    const auto last = std::find_if(systems->rbegin(), systems->rend(), [](const auto& system) { return bool(system); });
    return last == systems->rend() ? nullptr : *last;
}

void EventSystem::enable() {
    // Taking itself out first keeps one entry per system, however often it is switched; dead
    // entries go in the same pass.
    std::erase_if(*systems, [this](const Ref<EventSystem>& system) { return !system || system.get() == this; });
    systems->push_back(this);
}

void EventSystem::disable() {
    // Only the move to the end of the list is wanted here: current() then finds this system first
    // when none is active.
    enable();
    // The list is emptied before any handler runs, so these fingers are forgotten even if a
    // handler calls back. One still down afterwards is ignored until it begins anew.
    for (const auto& finger : std::exchange(m_fingers, {})) release(*finger, false);
}

std::vector<Ref<SceneObject>> EventSystem::cast(Vector2 point) {
    std::vector<Ref<SceneObject>> hits;
    Canvas::cast(point, hits);
    BoxCollider::cast(point, hits);
    return hits;
}

bool EventSystem::takesPresses(const Ref<SceneObject>& object) {
    for (Ref<Transform> place = object ? object->transform() : nullptr; place; place = place->parent()) {
        for (const Ref<PressGate>& gate : place->getAll<PressGate>()) {
            if (!gate->letsPressesThrough()) return false;
        }
    }
    return true;
}

void EventSystem::select(Ref<SceneObject> object) {
    if (object == m_selected) return;
    // Replaced before the calls, so that selected() already gives the new object inside
    // deselect(), and selecting that object again from there does nothing.
    const Ref<SceneObject> before = std::exchange(m_selected, object);
    send<SelectHandler>(before, See::All, [](SelectHandler& handler) { handler.deselect(); });
    send<SelectHandler>(object, See::Active, [](SelectHandler& handler) { handler.select(); });
}

bool EventSystem::submit(Ref<SceneObject> object) {
    return send<SubmitHandler>(object, See::Active, [](SubmitHandler& handler) { handler.submit(); });
}

void EventSystem::release(Ref<SceneObject> object) {
    // Keeps its default values when no finger has pressed the object; pointerUp is sent all the
    // same.
    PointerEvent event;
    for (const auto& finger : m_fingers) {
        if (finger->pressed != object) continue;
        finger->pressed = nullptr;
        event = finger->event;
    }
    send<PressHandler>(object, See::All, [&](PressHandler& handler) { handler.pointerUp(event); });
}

void EventSystem::step() {
    if (Input::touches().empty() && Input::wheel() == 0) return;
    const Ref<EventSystem> system = current();
    if (!system || !system->isActive()) return;
    World::current().runStarts(); // nobody gets an event before that
    for (const Touch& touch : Input::touches()) {
        // Asked for each touch, since the events of the one before may have switched the system
        // off.
        if (system->isActive()) system->follow(touch);
    }
    if (Input::wheel() == 0) return;
    if (const std::vector<Ref<SceneObject>> hits = cast(Input::mousePosition()); !hits.empty()) {
        // Only the front object and its parents are asked; a wheel handler behind it gets nothing.
        send<WheelHandler>(nearest<WheelHandler>(hits.front()), See::Active,
                           [](WheelHandler& handler) { handler.wheelTurned(Input::wheel()); });
    }
}

void EventSystem::follow(const Touch& touch) {
    auto found = std::find_if(m_fingers.begin(), m_fingers.end(),
                              [&](const auto& finger) { return finger->event.pointer == touch.finger; });
    if (found == m_fingers.end()) {
        if (touch.phase != TouchPhase::Began) return; // it came while there were no events
        found = m_fingers.insert(found, std::make_shared<Finger>());
        (*found)->event.pointer = touch.finger;
        (*found)->event.pressPosition = touch.position;
    }
    const std::shared_ptr<Finger> finger = *found; // what an event does may end this system
    finger->event.position = touch.position;
    finger->event.delta = touch.delta;
    const std::vector<Ref<SceneObject>> hits = cast(touch.position);
    finger->event.hit = hits.empty() ? nullptr : hits.front();
    hover(*finger, finger->event.hit);

    if (touch.phase == TouchPhase::Began) press(*finger);
    // Comes before the release, so that movement in the finger's last frame still reaches the
    // dragged object.
    if (touch.delta != Vector2()) drag(*finger);
    if (touch.isOver()) {
        // A canceled touch ends press and drag like any other, but cannot click.
        release(*finger, touch.phase == TouchPhase::Ended);
        std::erase(m_fingers, finger);
    }
}

void EventSystem::hover(Finger& finger, Ref<SceneObject> object) {
    // The front of the list is the object itself, so comparing it is enough to see that nothing
    // has changed.
    if (finger.hovered.empty() ? !object : finger.hovered.front() == object) return;
    std::vector<Ref<SceneObject>> now;
    for (Ref<Transform> place = object ? object->transform() : nullptr; place; place = place->parent()) {
        now.push_back(place->object());
    }
    // Parents count as hovered too, and only the difference is told: from button A to button B in
    // the same panel, A gets the exit, B the enter and the panel nothing.
    const std::vector<Ref<SceneObject>> before = std::exchange(finger.hovered, now);
    const auto isIn = [](const std::vector<Ref<SceneObject>>& list, const Ref<SceneObject>& one) {
        return std::find(list.begin(), list.end(), one) != list.end();
    };
    for (const Ref<SceneObject>& one : before) {
        if (isIn(now, one)) continue;
        send<HoverHandler>(one, See::Active, [&](HoverHandler& handler) { handler.pointerExit(finger.event); });
    }
    for (const Ref<SceneObject>& one : now) {
        if (isIn(before, one)) continue;
        send<HoverHandler>(one, See::Active, [&](HoverHandler& handler) { handler.pointerEnter(finger.event); });
    }
}

void EventSystem::press(Finger& finger) {
    const PointerEvent& event = finger.event;
    // A closed gate stops everything the press would do, so the selection stays as it was too.
    if (!takesPresses(event.hit)) return;
    // Where no select handler is found this passes null, so a press on anything else clears the
    // selection.
    select(nearest<SelectHandler>(event.hit));
    finger.dragged = nearest<DragHandler>(event.hit);
    finger.pressed = nearest<PressHandler>(event.hit);
    // A click handler counts only if no press handler is found all the way up. It must be
    // remembered as pressed, or release() would not let it click.
    if (!finger.pressed) finger.pressed = nearest<ClickHandler>(event.hit);
    send<PressHandler>(finger.pressed, See::Active, [&](PressHandler& handler) { handler.pointerDown(event); });
    send<DragHandler>(finger.dragged, See::Active, [&](DragHandler& handler) { handler.prepareDrag(event); });
}

void EventSystem::drag(Finger& finger) {
    const PointerEvent& event = finger.event;
    if (!finger.dragged) return;
    if (!finger.isDragging) {
        // Measured from where the press began, not from the last frame: 6 pixels across and then 8
        // up make 10, which starts a drag at the default threshold.
        if ((event.position - event.pressPosition).length() < dragThreshold) return;
        finger.isDragging = true;
        if (finger.pressed != finger.dragged) { // who drags takes the finger from who was pressed
            // Emptying pressed also rules out the click on release. An object that is both pressed
            // and dragged keeps its press and may still be clicked after the drag.
            const Ref<SceneObject> pressed = std::exchange(finger.pressed, nullptr);
            send<PressHandler>(pressed, See::All, [&](PressHandler& handler) { handler.pointerUp(event); });
        }
        send<DragHandler>(finger.dragged, See::Active, [&](DragHandler& handler) { handler.beginDrag(event); });
    }
    send<DragHandler>(finger.dragged, See::Active, [&](DragHandler& handler) { handler.drag(event); });
}

void EventSystem::release(Finger& finger, bool mayClick) {
    const PointerEvent& event = finger.event;
    // Both are taken out before the calls, so that a handler which switches the system off here
    // does not cause a second pointerUp.
    const Ref<SceneObject> pressed = std::exchange(finger.pressed, nullptr);
    const Ref<SceneObject> dragged = std::exchange(finger.dragged, nullptr);
    send<PressHandler>(pressed, See::All, [&](PressHandler& handler) { handler.pointerUp(event); });
    // The finger must lift over the object it pressed or a child of it: from a label inside a
    // button, the search upwards ends at the button and the click counts.
    if (mayClick && pressed && nearest<ClickHandler>(event.hit) == pressed) {
        send<ClickHandler>(pressed, See::Active, [&](ClickHandler& handler) { handler.pointerClick(event); });
    }
    if (std::exchange(finger.isDragging, false)) {
        send<DragHandler>(dragged, See::All, [&](DragHandler& handler) { handler.endDrag(event); });
    }
    // A finger that is gone hovers over nothing, so the whole chain under it gets its exit.
    hover(finger, nullptr);
}

} // namespace Engine
