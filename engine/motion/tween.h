#pragma once

#include "base/callback.h"
#include "engine/math/colour.h"
#include "engine/math/vector.h"
#include "engine/motion/ease.h"
#include "engine/motion/movable.h"

namespace Engine {

class CanvasGroup;
class Graphic;
class SpriteRenderer;

// Time that somebody else rules. The clocks of the game are such sources.
class TimeSource {
public:
    virtual float delta() const = 0; // seconds in this frame; 0 while it stands still

protected:
    ~TimeSource() = default;
};

// A change over time, and a handle to it:
//
//   co_yield Co::Wait(Tween::scale(root, {}, 0.3f).ease(Ease::InBack).on(clock));
//   Tween::value(root, 0, 1, 0.4f).onUpdate([this](float t) { wobble(t); });
//
// It belongs to an object, named by itself or by one of its components: it goes on while that is inactive and ends
// silently with it. It begins with the next pass of all tweens, where its delay is over, from the value that it finds
// there, and at last gives exactly the end value.
class Tween {
public:
    Tween() = default; // none: does not run

    static Tween value(Ref<Object> object, float from, float to, float seconds); // only told to `onUpdate`
    static Tween move(Ref<Object> object, Vector3 to, float seconds);            // in the world
    static Tween moveX(Ref<Object> object, float to, float seconds);
    static Tween moveY(Ref<Object> object, float to, float seconds);
    static Tween moveLocal(Ref<Object> object, Vector3 to, float seconds); // as told to the parent
    static Tween moveLocalX(Ref<Object> object, float to, float seconds);
    static Tween moveLocalY(Ref<Object> object, float to, float seconds);
    static Tween moveAnchored(Ref<Object> object, Vector2 to, float seconds); // in a canvas
    static Tween scale(Ref<Object> object, Vector3 to, float seconds);
    static Tween turn(Ref<Object> object, float degrees, float seconds); // about z
    static Tween colour(Ref<SpriteRenderer> sprite, Colour to, float seconds);
    static Tween colour(Ref<Graphic> graphic, Colour to, float seconds);
    static Tween alpha(Ref<SpriteRenderer> sprite, float to, float seconds);
    static Tween alpha(Ref<Graphic> graphic, float to, float seconds);
    static Tween alpha(Ref<CanvasGroup> group, float to, float seconds);

    // Settings, for a tween that has just been made.
    static constexpr int Endless = 0;
    Tween ease(Ease ease) const;
    Tween delay(float seconds) const;
    Tween repeat(int rounds = Endless) const;
    Tween pingPong(int rounds = Endless) const; // 2: there and back
    Tween on(const TimeSource* clock) const;    // it outlives the tween; none: the scaled time of the engine
    // Gets the value, or of a tween that sets it itself the share of the way. What it throws ends the tween.
    Tween onUpdate(Base::Callback<void(float)> callback) const;
    Tween onEnd(Base::Callback<void()> callback) const; // not when it is cancelled

    bool isRunning() const;
    explicit operator bool() const { return isRunning(); }
    void cancel() const; // everything stays as it is now
    bool operator==(const Tween&) const = default;

private:
    friend class Tweens;

    explicit Tween(int number) : m_number(number) {}
    static Tween add(const Ref<Object>& target, const Movable* movable, Numbers to, float seconds, std::size_t first,
                     std::size_t count);
    static Tween place(const Ref<Object>& object, const Movable& movable, Numbers to, float seconds);
    static Tween place(const Ref<Object>& object, const Movable& movable, std::size_t part, float to, float seconds);

    int m_number = 0;
};

// All tweens together.
class Tweens {
public:
    // Moves those that exist, in the order of their making. Whoever moves the clocks calls it afterwards; in a frame in
    // which nobody does, the engine does.
    static void step();
    static void stepUnlessDone();

    static void cancelAll();
    static void cancelAll(Ref<Object> object);
    static int count();

private:
    friend class Tween;

    struct One;
    struct List;
    static List& list();
    static One* find(Tween tween); // null when it has ended
};

} // namespace Engine
