#pragma once

#include "engine/input/pointer.h"
#include "engine/objects/scene_object.h"

#include <memory>
#include <vector>

namespace Engine {

struct Touch;

// Turns touches into pointer events. Every scene brings one; while it is not active there are none.
class EventSystem final : public Component {
public:
    // The active one, else the one that was switched off last.
    static Ref<EventSystem> current();

    // What lies at a point of the screen, front first: graphics that are touch targets, then colliders.
    static std::vector<Ref<SceneObject>> cast(Vector2 point);

    // Whether all gates above an object are open for a finger that comes down on it.
    static bool takesPresses(const Ref<SceneObject>& object);

    Ref<SceneObject> selected() const { return m_selected; }
    void select(Ref<SceneObject> object);

    // Events sent by code. A release ends the press that the object has taken, so that no click follows.
    void release(Ref<SceneObject> object);
    static bool submit(Ref<SceneObject> object); // whether anything there handles it

    float dragThreshold = 10; // in pixels

    void enable() override;
    void disable() override;

    static void step(); // the frame does it

private:
    struct Finger {
        PointerEvent event;
        std::vector<Ref<SceneObject>> hovered; // the object under it and its parents
        Ref<SceneObject> pressed, dragged;     // who has taken the press, and who gets drags
        bool isDragging = false;
    };

    void follow(const Touch& touch);
    void hover(Finger& finger, Ref<SceneObject> object);
    void press(Finger& finger);
    void drag(Finger& finger);
    void release(Finger& finger, bool mayClick);

    std::vector<std::shared_ptr<Finger>> m_fingers;
    Ref<SceneObject> m_selected;

    BOOST_DESCRIBE_CLASS(EventSystem, (Component), (dragThreshold), (), ())
};

} // namespace Engine
