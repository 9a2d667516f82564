/*
 * Flattens a director's timeline and those nested in it into cues, movements and acts, all in
 * order of time on the outermost director's axis. Objects are looked up once, while this is built.
 * `pose` first lets the movements set their values, then runs the mixers of the timelines that are
 * running or have just entered another phase. Posing passes no cue: the director walks through
 * those by index.
 */
#include "engine/timeline/performance.h"

#include "engine/log/log.h"
#include "engine/objects/transform.h"
#include "engine/sound/sound_events.h"
#include "engine/timeline/director.h"

#include <algorithm>
#include <cmath>

namespace Engine {

static constexpr int DeepestNesting = 8; // ends a timeline that plays itself

static Ref<SceneObject> objectAt(const Ref<SceneObject>& from, const std::string& path, const Director& director) {
    if (path == ".") return from;
    if (const Ref<Transform> place = from->transform()->child(path)) return place->object();
    Log::error("The timeline " + director.timeline->name() + " finds no " + path + " below " + from->name(), from);
    return nullptr;
}

Performance::Performance(Director& director) {
    if (!director.timeline) return;
    m_length = director.timeline->length();
    add(director, {0, std::numeric_limits<double>::infinity()}, 0);
    // Stable, so cues of the same time keep the order in which `add` found them: a timeline's own
    // markers before those of its tracks.
    std::ranges::stable_sort(m_cues, {}, &Cue::time);
    std::ranges::stable_sort(m_movements, {}, [](const Movement& movement) { return movement.span.start; });
    // The director's own act starts at 0 and was added first, so it stays in front of nested ones
    // that start there too; `pose` relies on that.
    std::ranges::stable_sort(m_acts, {}, [](const Act& act) { return act.span.start; });
}

void Performance::add(Director& director, Span span, int depth) {
    const auto addMarkers = [&](const std::vector<Inlaid<Marker>>& markers, const Ref<SceneObject>& bound) {
        for (const Ref<Marker>& marker : markers) {
            const double time = span.start + marker->time;
            if (time <= span.end) m_cues.push_back({time, &director, bound, marker});
        }
    };
    // An index, because nested timelines added below make `m_acts` grow, which could leave a
    // reference dangling.
    const std::size_t act = m_acts.size();
    m_acts.push_back({&director, span});
    addMarkers(director.timeline->markers, director.object());

    for (const Ref<Track>& track : director.timeline->tracks) {
        const auto bound = objectAt(director.root ? director.root : director.object(), track->object, director);
        if (!bound) continue;
        addMarkers(track->markers, bound);
        if (auto mixer = track->makeMixer()) m_acts[act].mixers.push_back({std::move(mixer), bound});
        for (const Ref<TimelineClip>& clip : track->clips) {
            // Clips are cut to the span around them: within 10 to 14, a clip at 2 lasting 5 gets
            // 12 to 14, and one at 5 is left out.
            const Span own{span.start + clip->start, std::min(span.start + clip->end(), span.end)};
            if (own.start <= own.end) add(clip, director, bound, own, depth);
        }
    }
}

void Performance::add(const Ref<TimelineClip>& clip, Director& director, const Ref<SceneObject>& bound, Span span,
                      int depth) {
    if (const auto sound = as<SoundClip>(clip)) {
        m_cues.push_back({.time = span.start, .director = &director, .bound = bound, .sound = sound});
    } else if (const auto animation = as<AnimationClip>(clip)) {
        if (animation->keys) animation->keys->changed();
        const Ref<Clip> keys = animation->clip ? animation->clip : animation->keys;
        if (keys) m_movements.push_back({span, keys, m_pose.bind(*bound, *keys)});
    } else if (const auto control = as<ControlClip>(clip)) {
        const Ref<SceneObject> object = objectAt(bound, control->director, director);
        if (!object) return;
        const auto nested = object->get<Director>();
        if (nested && nested->timeline && depth < DeepestNesting) return add(*nested, span, depth + 1);
        Log::error("The timeline " + director.timeline->name() + " cannot play " + control->director, object);
    }
}

// With cues at 1, 2, 2 and 3, time 2 gives index 1 here and index 3 in `firstCueAfter`.
std::size_t Performance::firstCueFrom(double time) const {
    return std::size_t(std::ranges::lower_bound(m_cues, time, {}, &Cue::time) - m_cues.begin());
}

std::size_t Performance::firstCueAfter(double time) const {
    return std::size_t(std::ranges::upper_bound(m_cues, time, {}, &Cue::time) - m_cues.begin());
}

void Performance::Cue::pass() const {
    if (sound) {
        if (const auto events = SoundEvents::current()) events->post({.event = sound->event});
    }
    if (!marker || !bound) return;
    for (const Ref<MarkerListener>& listener : bound->getAll<MarkerListener>()) {
        // An earlier listener may have destroyed either of them.
        if (!director || !marker) return;
        if (const KeepAlive<MarkerListener> alive = listener)
            guarded([&] { alive->markerPassed(*director, *marker); }, bound);
    }
}

// Who comes later overrides: what is still ahead, the nearest last; then what has begun, the newest last.
void Performance::move(double time) {
    const auto ahead =
        std::ranges::upper_bound(m_movements, time, {}, [](const Movement& one) { return one.span.start; });
    for (auto movement = m_movements.end(); movement != ahead;) m_pose.add((--movement)->tracks, 0, 1);
    for (auto movement = m_movements.begin(); movement != ahead; ++movement) {
        // A clip that is over holds its last moment: a looping one of length 2, laid from 4 to 9,
        // has passed 5 at time 12 and so stays at 1.
        const double passed = std::min(time, movement->span.end) - movement->span.start;
        const Clip& clip = *movement->clip;
        m_pose.add(movement->tracks, float(clip.loops && clip.length() > 0 ? std::fmod(passed, clip.length()) : passed),
                   1);
    }
    m_pose.apply();
}

void Performance::mix(Act& act, double time) {
    for (const BoundMixer& track : act.mixers) {
        if (track.bound) track.mixer->pose(time, track.bound);
    }
}

void Performance::pose(double time) {
    if (m_acts.empty()) return;
    move(time);

    // A nested timeline that does not run is posed once, and before all that run: they may share objects with it.
    using enum Act::Phase;
    const auto phaseOf = [time](const Act& act) {
        return time < act.span.start ? Ahead : time < act.span.end ? Running : Over;
    };
    const auto enter = [&](Act& act, Act::Phase phase) {
        // A running act is posed each time, the others only on entering their phase, so one that
        // is over then leaves its objects alone.
        if (phaseOf(act) != phase || (std::exchange(act.phase, phase) == phase && phase != Running)) return;
        const double own = std::min(time, act.span.end) - act.span.start;
        // Before its start a nested director shows 0, but its mixers get the negative time, at
        // which a clip that starts at 0 is not yet active.
        if (act.director && &act != &m_acts.front()) act.director->m_time = std::max(own, 0.0);
        mix(act, own);
    };
    // Backwards, so that among those still ahead the nearest has the last word, as in `move`.
    for (auto act = m_acts.rbegin(); act != m_acts.rend(); ++act) enter(*act, Ahead);
    for (Act& act : m_acts) enter(act, Over);
    for (Act& act : m_acts) enter(act, Running);
}

} // namespace Engine
