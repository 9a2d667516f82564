/*
 * Turns posts about named events into voices and moves these along the audio clock. A play post
 * starts a voice for each matching table entry and each active Sound that hears the name; other
 * posts change voices already begun, or record a switch. Once a frame, step moves the voices,
 * tells their posters, refreshes the volumes and then lets Speakers catch up. Voices keep time
 * even without a speaker, so notices do not depend on audible output. Callbacks may post again, so
 * a voice that ends is only marked, and moveAll or disable takes it off the list.
 */
#include "engine/sound/sound_events.h"

#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/loop/time.h"
#include "engine/math/random.h"
#include "engine/objects/transform.h"
#include "engine/sound/speakers.h"

#include <algorithm>
#include <cmath>

namespace Engine {

// All voices of one post share this. It holds the post with its callback, and its count decides
// when Finished is told.
struct SoundEvents::Playing {
    Post post;
    int voices = 0; // that are not over

    void tell(SoundNotice notice) const {
        guarded([&] { post.callback(notice, post.event); }, post.target);
    }
};

// Its times are on the audio clock. The speaker stays 0 for a voice that makes no sound but still
// runs its length and tells its notices.
struct SoundEvents::Voice {
    std::shared_ptr<Playing> event;
    SoundEntry sound;
    Ref<SoundGroup> group; // whose volume counts
    float length = 0;
    float volume = 1;

    double begin = 0;     // of this round
    std::size_t told = 0; // markers in this round
    double fadeEnd = 0;   // 0: it does not fade
    float fadeLength = 0;
    bool hasStarted = false, isPaused = false, isOver = false;
    int speaker = 0;
};

static PerRun<Ref<SoundEvents>> active;
static PerRun<std::vector<Ref<SoundGroup>>> groups; // the active ones

Ref<SoundEvents> SoundEvents::current() { return *active; }

void SoundEvents::enable() { *active = this; }

void SoundEvents::disable() {
    // Another one may have been enabled since; that one must stay the current one.
    if (*active == Ref(this)) *active = nullptr;
    Speakers* speakers = Speakers::current();
    for (const auto& voice : m_voices) {
        // Marked as well as removed, because a loop in post or moveAll may still hold this voice
        // and must skip it.
        voice->isOver = true;
        if (speakers) speakers->stop(voice->speaker);
    }
    m_voices.clear();
}

void SoundGroup::enable() { groups->push_back(this); }
void SoundGroup::disable() { std::erase(*groups, Ref(this)); }

void SoundGroup::fadeOut(float seconds) {
    const Ref<SoundEvents> events = SoundEvents::current();
    if (!events) return;
    // Fading only sets times and tells nobody, so the list cannot change during this loop. Voices
    // without a group are left alone.
    for (const auto& voice : events->m_voices) {
        if (voice->group && voice->group->transform()->isBelow(transform().get())) events->fadeOut(*voice, seconds);
    }
}

// Builds each name from the group upwards, putting every parent in front: "Title", then
// "Music_Title", then "Master_Music_Title". This object's own name is not part of it.
Ref<SoundGroup> SoundEvents::find(std::string_view path) const {
    for (const Ref<SoundGroup>& group : getAllInChildren<SoundGroup>(See::All)) {
        std::string name;
        for (Ref<Transform> place = group->transform(); place != transform(); place = place->parent()) {
            name = name.empty() ? place->name() : place->name() + "_" + name;
        }
        if (name == path) return group;
    }
    return nullptr;
}

bool SoundEvents::hasEvent(std::string_view name) const {
    return m_events.find(name) != m_events.end() ||
           std::any_of(m_tables.begin(), m_tables.end(),
                       [&](const Ref<SoundTable>& table) { return table->events.find(name) != table->events.end(); });
}

// Settings

template<class List> static auto findSetting(List& list, std::string_view event, std::string_view name, int target) {
    return std::find_if(list.begin(), list.end(), [&](const auto& one) {
        return one.target == target && one.event == event && one.name == name;
    });
}

// Overwrites in place, so that there is one setting at most for an event, a name and a target.
template<class List, class Value>
static void setIn(List& list, std::string_view event, std::string_view name, int target, Value value) {
    const auto found = findSetting(list, event, name, target);
    if (found != list.end()) {
        found->value = value;
    } else {
        list.push_back({std::string(event), std::string(name), target, value});
    }
}

// What was set for the object goes before what was set in general.
template<class List>
static auto* getIn(List& list, std::string_view event, std::string_view name, const Ref<SceneObject>& target) {
    auto found = findSetting(list, event, name, target.id());
    if (found == list.end()) found = findSetting(list, event, name, 0);
    return found == list.end() ? nullptr : &found->value;
}

void SoundEvents::setParameter(std::string_view event, std::string_view name, float value,
                               const Ref<SceneObject>& target) {
    // A volume of 1.5 is kept as 1; other parameters are kept as they come.
    setIn(m_parameters, event, name, target.id(), name == "Volume" ? std::clamp(value, 0.f, 1.f) : value);
}

std::optional<float> SoundEvents::parameter(std::string_view event, std::string_view name,
                                            const Ref<SceneObject>& target) const {
    const float* value = getIn(m_parameters, event, name, target);
    return value ? std::optional(*value) : std::nullopt;
}

// Posts

void SoundEvents::post(const Post& post) {
    constexpr std::size_t Kept = 1000;
    // The log drops its older half when full, so 1000 posts become 500 before the new one is
    // added, and the shifting is rare.
    if (m_posts.size() == Kept) m_posts.erase(m_posts.begin(), m_posts.begin() + Kept / 2);
    m_posts.push_back(post);
    // The log must not keep alive what a callback has captured. The caller's post still has it,
    // and play copies that one.
    m_posts.back().callback = {};

    if (post.action == SoundAction::Play) return play(post);
    if (post.action == SoundAction::Switch) return setIn(m_switches, post.event, "", post.target.id(), post.state);
    Speakers* speakers = Speakers::current();
    // The voices come as a copy that shares ownership, so callbacks can begin or end others
    // without upsetting the loop. One ended by an earlier callback is skipped.
    for (const auto& voice : voicesOf(post)) { // whom we tell may post
        if (voice->isOver) continue;
        switch (post.action) {
        case SoundAction::Pause:
        case SoundAction::Unpause:
            voice->isPaused = post.action == SoundAction::Pause;
            if (speakers) speakers->setPaused(voice->speaker, voice->isPaused);
            break;
        case SoundAction::Stop:
        case SoundAction::StopAll:
            end(*voice, true);
            break;
        case SoundAction::Volume:
            voice->volume = post.value;
            break;
        case SoundAction::FadeOut:
            fadeOut(*voice, post.value);
            break;
        default:
            break;
        }
    }
}

// Matches by the post that began the voice. StopAll ignores the target, and so does a post without
// one.
std::vector<std::shared_ptr<SoundEvents::Voice>> SoundEvents::voicesOf(const Post& post) const {
    std::vector<std::shared_ptr<Voice>> voices;
    const bool onAnyObject = !post.target || post.action == SoundAction::StopAll;
    for (const auto& voice : m_voices) {
        const Post& begun = voice->event->post;
        if (!voice->isOver && begun.event == post.event && (onAnyObject || begun.target == post.target))
            voices.push_back(voice);
    }
    return voices;
}

// The query has the default action, so the target counts if there is one. A paused voice still
// counts as playing.
bool SoundEvents::isPlaying(std::string_view event, const Ref<SceneObject>& target) const {
    return !voicesOf({.event = std::string(event), .target = target}).empty();
}

std::vector<SoundEvents::Heard> SoundEvents::heard() const {
    std::vector<Heard> sounds;
    for (const auto& voice : m_voices) {
        // Voices without a speaker are listed too; only paused and ended ones are left out.
        if (!voice->isOver && !voice->isPaused) sounds.push_back({voice->event->post.event, volumeOf(*voice)});
    }
    return sounds;
}

void SoundEvents::play(const Post& post) {
    const auto event = std::make_shared<Playing>(Playing{post});
    for (const Ref<SoundTable>& table : m_tables) {
        const auto entry = table->events.find(post.event);
        if (entry == table->events.end()) continue;
        // The first active group named like the bus rules the volume. Without one the voice still
        // plays, just without a group.
        const auto group = std::find_if(groups->begin(), groups->end(),
                                        [&](const auto& one) { return one->name() == entry->second.bus; });
        begin(event, entry->second, group == groups->end() ? nullptr : *group);
    }
    for (const Ref<SoundGroup>& group : *groups) {
        const auto sound = as<Sound>(group);
        if (!sound) continue;
        const auto& heard = sound->events;
        if (std::find(heard.begin(), heard.end(), post.event) != heard.end()) begin(event, sound->sound, sound);
    }
    // Nothing was found to play. A voice with an empty entry begins all the same: the next step
    // ends it, so the poster gets Stopped and Finished, but not Started. Names from addEvent take
    // this way without a warning.
    if (event->voices > 0) return;
    if (!hasEvent(post.event)) Log::warning("There is no sound event " + post.event, post.target);
    begin(event, {}, nullptr);
}

void SoundEvents::begin(const std::shared_ptr<Playing>& event, const SoundEntry& sound, Ref<SoundGroup> group) {
    // What many ask for at almost the same time is heard a few times at once, not so many times as loud.
    const bool isHeard = std::none_of(m_voices.begin(), m_voices.end(), [&](const auto& other) {
        // A quarter of the length within limits: 0.08 s for a click of 0.1 s, 0.25 s for a sound
        // of 1 s, 0.4 s for music.
        const double apart = std::clamp(double(other->length) / 4, 0.08, 0.4);
        // A voice that has not started has no begin yet, so it counts as new.
        const bool isNew = !other->hasStarted || m_time - other->begin < apart;
        // Sounds of the same post do not silence each other, and a voice that is itself silent
        // silences no later one.
        return isNew && !other->isOver && other->speaker != 0 && other->event != event &&
               other->event->post.event == event->post.event;
    });
    const auto voice = std::make_shared<Voice>();
    ++event->voices;
    voice->event = event;
    voice->sound = sound;
    voice->group = group;
    voice->volume = event->post.value;
    m_voices.push_back(voice);

    Ref<SoundFile> file;
    if (!sound.files.empty()) file = sound.files[std::size_t(Random::range(0, int(sound.files.size())))];
    // A switch goes before chance. If no file has the name it gives, the random choice stays.
    if (const std::string* state = getIn(m_switches, event->post.event, "", event->post.target)) {
        for (const Ref<SoundFile>& one : sound.files) {
            if (one && one->name() == *state) file = one;
        }
    }
    // The entry's own length goes first, and then the file is not asked. Without a file the length
    // is that of the entry, which may be 0.
    voice->length = sound.length > 0 || !file ? sound.length : file->length();
    Speakers* speakers = Speakers::current();
    // The voice is already on the list, so without a speaker it is merely silent.
    if (speakers && isHeard) voice->speaker = speakers->play(file, sound.loops, volumeOf(*voice));
}

// Only sets the end; volumeOf lowers the volume and moveAll stops the voice when the time comes.
void SoundEvents::fadeOut(Voice& voice, float seconds) {
    voice.fadeLength = std::max(seconds, 0.f);
    voice.fadeEnd = m_time + double(voice.fadeLength);
}

// A stop cuts the sound off, while a natural end lets the channel play out what it still has. The
// voice is marked over before anybody is told, so a callback that posts a stop cannot end it
// twice. The last voice of the post tells Finished after its own Stopped.
void SoundEvents::end(Voice& voice, bool isStopped) {
    voice.isOver = true;
    if (Speakers* speakers = Speakers::current()) {
        isStopped ? speakers->stop(voice.speaker) : speakers->letEnd(voice.speaker);
    }
    voice.event->tell(SoundNotice::Stopped);
    if (--voice.event->voices == 0) voice.event->tell(SoundNotice::Finished);
}

// Multiplies everything that counts: the post, the entry, the event, the bus, the groups and the
// fade. It is worked out anew each time, so a changed parameter is heard at the next step.
float SoundEvents::volumeOf(const Voice& voice) const {
    const Post& post = voice.event->post;
    float volume = voice.volume * voice.sound.volume;
    volume *= parameter(post.event, "Volume", post.target).value_or(1.f);
    if (!voice.sound.bus.empty()) volume *= parameter(voice.sound.bus, "Volume").value_or(1.f);
    for (Ref<SoundGroup> group = voice.group; group;) {
        const auto decibels = group->mixer ? group->mixer->get(group->volume) : std::nullopt;
        // Decibels become a factor: 0 gives 1, -20 gives 0.1. A group whose mixer lacks the
        // parameter changes nothing.
        if (decibels) volume *= std::pow(10.f, *decibels / 20);
        // The search goes on from the parent, so that nested groups add up and none counts twice.
        const Ref<Transform> parent = group->transform()->parent();
        group = parent ? parent->getInParents<SoundGroup>(See::All) : nullptr;
    }
    // Falls in a straight line: a fade of 2 s begun at 10 ends at 12, and at 11.5 the factor is
    // 0.25.
    if (voice.fadeEnd > 0) volume *= float(voice.fadeEnd - m_time) / voice.fadeLength;
    return volume;
}

// Time

void SoundEvents::step() {
    // Kept alive for the whole step, since a callback may remove the object. The speakers come
    // second, so they see this frame's stops and volumes.
    if (const KeepAlive<SoundEvents> events = current()) events->moveAll();
    if (Speakers* speakers = Speakers::current()) speakers->step();
}

void SoundEvents::moveAll() {
    const double passed = Time::audio() - m_time;
    m_time = Time::audio();
    // By index, because whom we tell may post. What begins meanwhile waits for the next frame.
    for (std::size_t i = 0, count = m_voices.size(); i < std::min(count, m_voices.size()); ++i) {
        // A copy of the pointer, because a callback may disable us and clear the list; the bound
        // above is read again for the same reason.
        const std::shared_ptr<Voice> voice = m_voices[i];
        // Moving the begin along stops the voice's own time, so markers and end come later by the
        // length of the pause.
        if (voice->isPaused) voice->begin += passed;
        if (voice->isPaused || voice->isOver) continue;
        const Post& post = voice->event->post;
        // The id outlives the object, which tells a lost target from none at all. A sound that
        // does not loop may finish without its target.
        const bool isLost = voice->sound.loops && post.target.id() != 0 && !post.target; // nobody can stop it any more
        if (isLost || (voice->fadeEnd > 0 && m_time >= voice->fadeEnd)) {
            end(*voice, true);
            continue;
        }
        move(*voice, m_time);
        Speakers* speakers = Speakers::current();
        if (speakers && !voice->isOver) speakers->setVolume(voice->speaker, volumeOf(*voice));
    }
    // Only now, since removing during the loop would shift the indices.
    std::erase_if(m_voices, [](const auto& voice) { return voice->isOver; });
}

// Catches up with all that is due by now, however late the step is. With a length of 2, a marker
// at 0.5 and a begin at 10, a looping voice seen again only at 15 tells three markers, for 10.5,
// 12.5 and 14.5, and is left with its begin at 14.
void SoundEvents::move(Voice& voice, double now) {
    if (!voice.hasStarted) {
        voice.hasStarted = true;
        voice.begin = now;
        if (voice.length > 0 || voice.sound.loops) voice.event->tell(SoundNotice::Started);
    }
    const std::vector<float>& markers = voice.sound.markers;
    while (!voice.isOver) {
        // Only the next marker is looked at, so they must be in ascending order. Markers are
        // checked before the end, so one that lies exactly there is still told.
        if (voice.told < markers.size() && now >= voice.begin + double(markers[voice.told])) {
            ++voice.told;
            voice.event->tell(SoundNotice::Marker);
        } else if (now < voice.begin + double(voice.length) || (voice.sound.loops && voice.length <= 0)) {
            return;
        } else if (voice.sound.loops) {
            // Adds the length instead of taking the present time, so that rounds do not drift with
            // the frames.
            voice.begin += double(voice.length);
            voice.told = 0;
        } else {
            return end(voice, false);
        }
    }
}

} // namespace Engine
