/*
 * Changes numbers of objects, or free values, over time. Making a tween appends a record to one
 * list and returns a handle that holds only its number; settings look the record up by that number
 * and do nothing once it has ended. Each step takes time off the records, works out the share of
 * the way, eases it, sets the value and then calls the callbacks. Ended records are only marked,
 * and are taken out at the end of a step, so that indexes hold while callbacks make or cancel
 * tweens.
 */
#include "engine/motion/tween.h"

#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/interface/canvas.h"
#include "engine/interface/graphic.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/loop/time.h"
#include "engine/objects/transform.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace Engine {

// The record behind a handle. `from` and `to` are packed from index 0, while `first` says where
// these `count` numbers begin in the movable: for y alone `first` is 1 and the goal is in `to[0]`.
struct Tweens::One {
    int number;
    int object; // its id
    Ref<Object> target;
    const Movable* movable; // null: a free value
    std::size_t first, count;
    Numbers from{}, to{};

    float duration; // of one round
    float delay = 0;
    int rounds = 1;
    Ease ease = Ease::Linear;
    bool returns = false; // each second round leads back
    const TimeSource* clock = nullptr;
    Base::Callback<void(float)> updated{};
    Base::Callback<void()> ended{};

    // Includes the delay until that is over; counted down, and at 0 or below the tween is at its
    // end.
    float rest = 0; // of all rounds
    enum { New, Delayed, Moving, Over } state = New;

    bool isRunning() const { return state != Over && target; }
    bool isEndless() const { return rounds == Tween::Endless && duration > 0; }
    // Two rounds of 0.5 s make 1 s. An endless tween counts as two rounds, so that one that
    // returns comes back to its start before the count begins anew.
    float whole() const { return duration * float(isEndless() ? 2 : rounds); } // there and back, again and again
    bool pass(float seconds);
    float share() const;
    float set(float share);
};

struct Tweens::List {
    std::vector<One> all; // by number
    std::int64_t lastStep = -1;
    bool hasEnded = false; // one of them, whose place is still there

    // Frees what the callbacks hold, but leaves the record in its place until the next step;
    // erasing here would shift the others under a running loop.
    void end(One& tween) {
        tween.state = One::Over;
        tween.updated = {};
        tween.ended = {};
        hasEnded = true;
    }
};

Tweens::List& Tweens::list() {
    static PerRun<List> made;
    return *made;
}

// A component stands for the object that carries it, so tweens made through either are found under
// one id.
static Ref<SceneObject> ownerOf(const Ref<Object>& object) {
    const auto component = as<Component>(object);
    return component ? component->object() : as<SceneObject>(object);
}

// The search needs the list in ascending order of numbers, which appending and the erasing in
// `step` both keep. The pointer holds only until the list next grows or shrinks.
Tweens::One* Tweens::find(Tween tween) {
    std::vector<One>& all = list().all;
    const auto found = std::lower_bound(all.begin(), all.end(), tween.m_number,
                                        [](const One& one, int number) { return one.number < number; });
    return found != all.end() && found->number == tween.m_number && found->isRunning() ? &*found : nullptr;
}

// False while it does not move.
bool Tweens::One::pass(float seconds) {
    // Written this way round so that NaN is turned away as well as 0 and negative time.
    if (!(seconds > 0)) return false;
    // Counted down as the waits of tasks are, so that a wait and a tween of the same length end in the same frame.
    if (state == New) rest = delay + whole();
    // With a delay of 1 and a duration of 0.5 the rest begins at 1.5. After 0.6 s it is 0.9, more
    // than the whole 0.5, and the tween is still delayed; after 0.6 s more it is 0.3, so 0.2 s of
    // the way are already behind it.
    rest -= seconds;
    if (rest > whole()) {
        state = Delayed;
        return false;
    }
    // Read once, when the movement begins, so changes made during the delay count. A free value
    // keeps the `from` that it was given.
    if (state != Moving && movable) {
        const Numbers all = movable->get(*target);
        std::copy_n(all.begin() + first, count, from.begin());
    }
    state = Moving;
    // Carries over what went past the end: a rest of -0.3 with a whole of 2 becomes 1.7. The
    // result is always above 0, so an endless tween never reaches its end.
    if (rest <= 0 && isEndless()) rest = whole() + std::fmod(rest, whole());
    return true;
}

// How much of the way is behind it.
float Tweens::One::share() const {
    // Returning tweens with an even number of rounds end at their start. A duration of 0 also ends
    // up here and never reaches the division below.
    if (rest <= 0) return returns && rounds % 2 == 0 ? 0.f : 1.f;
    // Three returning rounds of 1 s with a rest of 1.25: 1.75 have passed, which is round 1 with a
    // share of 0.75, and as odd rounds lead back the result is 0.25.
    const float passed = (whole() - rest) / duration;
    const float last = float(isEndless() ? 1 : rounds - 1); // a rest that is lost in rounding begins no further one
    const float round = std::min(std::floor(passed), last);
    const float share = passed - round;
    return returns && int(round) % 2 != 0 ? 1 - share : share;
}

// Gives what `onUpdate` is told.
float Tweens::One::set(float share) {
    Numbers now{};
    // At a share of 1 the goal itself is taken, free of the rounding of a mix.
    for (std::size_t i = 0; i < count; ++i) now[i] = share == 1 ? to[i] : mix(from[i], to[i], share);
    if (!movable) return now[0];
    movable->setSome(*target, now, first, count);
    return share;
}

// The count is taken before the loop, so tweens that callbacks make wait for the next step. Time
// comes from the tween's own clock if it has one.
void Tweens::step() {
    List& list = Tweens::list();
    // Noted before any callback runs, so `stepUnlessDone` does nothing for the rest of this frame.
    list.lastStep = Time::frame();
    // By index, because callbacks make new ones.
    for (std::size_t i = 0, count = list.all.size(); i < count; ++i) {
        One* tween = &list.all[i];
        if (tween->state == One::Over) continue;
        // The target is gone, so the tween ends without `onEnd`.
        if (!tween->target) {
            list.end(*tween);
            continue;
        }
        if (!tween->pass(tween->clock ? tween->clock->delta() : Time::delta())) continue;
        const bool isAtEnd = tween->rest <= 0;
        const float told = tween->set(eased(tween->ease, tween->share()));
        if (tween->updated) {
            // Cleared only after the callback has returned, so it stays true if that throws.
            bool hasFailed = true;
            guarded(
                [&] {
                    tween->updated(told);
                    hasFailed = false;
                },
                tween->target);
            // The callback may have made tweens and so moved the list in memory; the index still
            // holds.
            tween = &list.all[i];
            if (hasFailed) list.end(*tween);
        }
        // A tween that its own update has cancelled, or that failed there, does not get `onEnd`.
        if (!isAtEnd || tween->state == One::Over) continue;
        // Taken out first, because `end` empties it. The tween is over before the call, so within
        // `onEnd` its handle no longer runs.
        const Base::Callback<void()> ended = std::move(tween->ended);
        list.end(*tween);
        guarded([&] { ended(); }, list.all[i].target);
    }
    if (!list.hasEnded) return;
    list.hasEnded = false;
    std::erase_if(list.all, [](const One& tween) { return tween.state == One::Over; });
}

void Tweens::stepUnlessDone() {
    if (list().lastStep != Time::frame()) step();
}

void Tweens::cancelAll() {
    for (One& tween : list().all) list().end(tween);
}
void Tweens::cancelAll(Ref<Object> object) {
    // Compares owners, so naming one component cancels the tweens of the whole object.
    const int id = ownerOf(object)->id();
    for (One& tween : list().all) {
        if (tween.object == id) list().end(tween);
    }
}
int Tweens::count() {
    return int(std::count_if(list().all.begin(), list().all.end(), [](const One& one) { return one.isRunning(); }));
}

// Handles

Tween Tween::add(const Ref<Object>& target, const Movable* movable, Numbers to, float seconds, std::size_t first,
                 std::size_t count) {
    // The first number is 1, so the 0 of an empty handle belongs to no tween.
    static int lastNumber = 0;
    Tweens::list().all.push_back({.number = ++lastNumber,
                                  .object = ownerOf(target)->id(),
                                  .target = target,
                                  .movable = movable,
                                  .first = first,
                                  .count = count,
                                  .to = to,
                                  .duration = std::max(0.f, seconds)});
    return Tween(lastNumber);
}

Tween Tween::value(Ref<Object> object, float from, float to, float seconds) {
    const Tween tween = add(object, nullptr, {to}, seconds, 0, 1);
    // Can be set afterwards because without a movable nothing is read when the movement begins.
    Tweens::find(tween)->from = {from};
    return tween;
}

// All numbers, or one of them.
Tween Tween::place(const Ref<Object>& object, const Movable& movable, Numbers to, float seconds) {
    // The target becomes the transform of the owner, whichever component was named.
    return add(ownerOf(object)->transform(), &movable, to, seconds, 0, movable.size);
}
Tween Tween::place(const Ref<Object>& object, const Movable& movable, std::size_t part, float to, float seconds) {
    return add(ownerOf(object)->transform(), &movable, {to}, seconds, part, 1);
}
static Numbers numbers(Vector3 v) { return {v.x, v.y, v.z}; }
static Numbers numbers(Colour c) { return {c.r, c.g, c.b, c.a}; }

Tween Tween::move(Ref<Object> object, Vector3 to, float seconds) {
    return place(object, worldPosition, numbers(to), seconds);
}
Tween Tween::moveX(Ref<Object> object, float to, float seconds) { return place(object, worldPosition, 0, to, seconds); }
Tween Tween::moveY(Ref<Object> object, float to, float seconds) { return place(object, worldPosition, 1, to, seconds); }
Tween Tween::moveLocal(Ref<Object> object, Vector3 to, float seconds) {
    return place(object, localPosition, numbers(to), seconds);
}
Tween Tween::moveLocalX(Ref<Object> object, float to, float seconds) {
    return place(object, localPosition, 0, to, seconds);
}
Tween Tween::moveLocalY(Ref<Object> object, float to, float seconds) {
    return place(object, localPosition, 1, to, seconds);
}
Tween Tween::moveAnchored(Ref<Object> object, Vector2 to, float seconds) {
    return place(object, anchoredPosition, {to.x, to.y}, seconds);
}
Tween Tween::scale(Ref<Object> object, Vector3 to, float seconds) {
    return place(object, localScale, numbers(to), seconds);
}
Tween Tween::turn(Ref<Object> object, float degrees, float seconds) {
    // Part 2 is z; the other two angles are not among the numbers moved.
    return place(object, localAngles, 2, degrees, seconds);
}
Tween Tween::colour(Ref<SpriteRenderer> sprite, Colour to, float seconds) {
    return add(sprite, &spriteColour, numbers(to), seconds, 0, 4);
}
Tween Tween::colour(Ref<Graphic> graphic, Colour to, float seconds) {
    return add(graphic, &graphicColour, numbers(to), seconds, 0, 4);
}
Tween Tween::alpha(Ref<SpriteRenderer> sprite, float to, float seconds) {
    return add(sprite, &spriteColour, {to}, seconds, 3, 1);
}
Tween Tween::alpha(Ref<Graphic> graphic, float to, float seconds) {
    return add(graphic, &graphicColour, {to}, seconds, 3, 1);
}
Tween Tween::alpha(Ref<CanvasGroup> group, float to, float seconds) {
    return add(group, &groupAlpha, {to}, seconds, 0, 1);
}

Tween Tween::ease(Ease ease) const {
    if (Tweens::One* one = Tweens::find(*this)) one->ease = ease;
    return *this;
}
// Delay and rounds go into the rest once, at the first step with time in it; set later, the delay
// changes nothing and the rounds do not recount the rest.
Tween Tween::delay(float seconds) const {
    if (Tweens::One* one = Tweens::find(*this)) one->delay = seconds;
    return *this;
}
Tween Tween::repeat(int rounds) const {
    if (Tweens::One* one = Tweens::find(*this)) one->rounds = rounds;
    return *this;
}
// Two rounds end at the start, three at the goal.
Tween Tween::pingPong(int rounds) const {
    if (Tweens::One* one = Tweens::find(*this)) one->returns = true;
    return repeat(rounds);
}
Tween Tween::on(const TimeSource* clock) const {
    if (Tweens::One* one = Tweens::find(*this)) one->clock = clock;
    return *this;
}
Tween Tween::onUpdate(Base::Callback<void(float)> callback) const {
    if (Tweens::One* one = Tweens::find(*this)) one->updated = std::move(callback);
    return *this;
}
Tween Tween::onEnd(Base::Callback<void()> callback) const {
    if (Tweens::One* one = Tweens::find(*this)) one->ended = std::move(callback);
    return *this;
}

bool Tween::isRunning() const { return m_number && Tweens::find(*this); }
void Tween::cancel() const {
    if (Tweens::One* one = Tweens::find(*this)) Tweens::list().end(*one);
}

} // namespace Engine
