/*
 * Answers what the root timeline and the nested ones hold, and moves the director to a place in
 * them. Signals are found by track type and marker kind; nested timelines are tied to actions
 * through the control clips that MapNestedTimelines matches once on wake-up. The lookups by action
 * id build on that mapping, while the others compare times in seconds. The positioning methods
 * turn an id, an index or a trigger into a time and all end in SetTime.
 */
#include "base/text.h"
#include "client/story/cutscene/cutscene_controller.h"

#include <algorithm>

namespace Highfold {

namespace Log = Engine::Log;
using Engine::Timeline;
using TrackType = CutsceneSignalTrack::CutsceneTrackType;

// What a timeline holds

// The markers of one kind on the signal tracks of one type, track by track.
template<class Emitter>
static std::vector<Ref<Emitter>> EnumerateSignalEmitters(const Ref<Timeline>& timeline, TrackType trackType) {
    std::vector<Ref<Emitter>> emitters;
    // A missing timeline counts as an empty one; FindDialogues relies on this for an action
    // without a nested timeline.
    if (!timeline) return emitters;
    for (const Ref<Engine::Track>& track : timeline->tracks) {
        const auto signals = Engine::as<CutsceneSignalTrack>(track);
        if (!signals || signals->TrackType() != trackType) continue;
        for (const Ref<Engine::Marker>& marker : track->markers) {
            if (const auto emitter = Engine::as<Emitter>(marker)) emitters.push_back(emitter);
        }
    }
    return emitters;
}

static std::vector<Ref<DialogueSignalEmitter>> EnumerateDialogueEmitters(const Ref<Timeline>& timeline) {
    return EnumerateSignalEmitters<DialogueSignalEmitter>(timeline, TrackType::Dialogue);
}

static Ref<ActionMarker> FindActionMarker(const Timeline& timeline, int actionId) {
    // These are the markers of the timeline itself, not those on its tracks.
    for (const Ref<Engine::Marker>& marker : timeline.markers) {
        const auto action = Engine::as<ActionMarker>(marker);
        if (action && action->Data() && action->Data()->Id() == actionId) return action;
    }
    return nullptr;
}

void CutsceneController::MapNestedTimelines() {
    for (const Ref<Engine::Track>& track : m_rootTimeline->tracks) {
        if (!Engine::as<Engine::ControlTrack>(track)) continue;
        for (const Ref<Engine::TimelineClip>& clip : track->clips) {
            // Clip and mapping are matched by display name. If two clips share a name the later
            // one stays, and a mapping without a match keeps a null clip.
            const auto mapping = std::ranges::find(m_nestedTimelines, clip->displayName, &TimelineMapping::clipName);
            if (mapping != m_nestedTimelines.end()) mapping->clip = clip;
        }
    }
}

const CutsceneController::TimelineMapping* CutsceneController::FindMapping(int actionId) const {
    for (const TimelineMapping& mapping : m_nestedTimelines) {
        // The result points into m_nestedTimelines and holds only while that list is not changed.
        if (mapping.action && mapping.action->Id() == actionId) return &mapping;
    }
    return nullptr;
}

Ref<Engine::TimelineClip> CutsceneController::FindTimelineClip(int actionId) const {
    const TimelineMapping* mapping = FindMapping(actionId);
    return mapping ? mapping->clip : nullptr;
}

Ref<Engine::SignalEmitter> CutsceneController::FindNextEndOfActionSignal(double time) const {
    Ref<Engine::SignalEmitter> next;
    for (const auto& end : EnumerateSignalEmitters<Engine::SignalEmitter>(m_rootTimeline, TrackType::EnfOfAction)) {
        // A signal exactly at the given time counts. With ends at 10, 20 and 30 seconds, a search
        // from 20 gives the one at 20, and a search from 21 the one at 30.
        if (end->signal == m_endOfActionSignalAsset && end->time >= time && (!next || end->time <= next->time))
            next = end;
    }
    return next;
}

// The last one that the root's time has reached.
Ref<JournalItemSignalEmitter> CutsceneController::FindEmitterByTime(double time) const {
    Ref<JournalItemSignalEmitter> last;
    double lastTime = 0;
    const auto search = [&](const Ref<Timeline>& timeline, double start) {
        for (const auto& emitter : EnumerateSignalEmitters<JournalItemSignalEmitter>(timeline, TrackType::Dialogue)) {
            // Emitters in a nested timeline count from its own start, so the clip's start is
            // added: one at 3 seconds in a clip that starts at 12 is reached at 15 on the root.
            const double onRoot = start + emitter->time;
            // At equal times the emitter searched later replaces the earlier one, so a nested
            // timeline wins over the root.
            if (onRoot > time || (last && onRoot < lastTime)) continue;
            last = emitter;
            lastTime = onRoot;
        }
    };
    search(m_rootTimeline, 0);
    for (const TimelineMapping& mapping : m_nestedTimelines) {
        if (mapping.clip && mapping.director) search(mapping.director->timeline, mapping.clip->start);
    }
    return last;
}

CutsceneController::DialogueEmitters CutsceneController::FindDialogues(int actionId) const {
    const TimelineMapping* mapping = FindMapping(actionId);
    return EnumerateDialogueEmitters(mapping && mapping->director ? mapping->director->timeline : nullptr);
}

CutsceneController::DialogueEmitters CutsceneController::FindDialogues(double startTime, double endTime) const {
    DialogueEmitters emitters = EnumerateDialogueEmitters(m_rootTimeline);
    // Both ends belong to the range: from 10 to 20 seconds, emitters at 10 and 20 are kept and one
    // at 20.5 is dropped.
    std::erase_if(emitters, [&](const auto& emitter) { return emitter->time < startTime || emitter->time > endTime; });
    return emitters;
}

CutsceneController::Dialogues CutsceneController::ExtractDialogues(DialogueEmitters emitters) {
    // The emitters come track by track, but the queue is used up in the order of time, so they are
    // sorted across tracks. The stable sort keeps the track order for equal times.
    std::ranges::stable_sort(emitters, {}, [](const auto& emitter) { return emitter->time; });
    Dialogues dialogues;
    for (const auto& emitter : emitters) {
        if (emitter->Data()) {
            dialogues.push_back(emitter->Data());
        } else {
            Log::error("None dialogue data in emitter '" + emitter->name() + "'");
        }
    }
    return dialogues;
}

// Positioning

void CutsceneController::SetTime(double time) {
    // Must be set before the stop, which puts the director at this time. m_isPlaying is not
    // touched, so moving neither starts nor ends the playing as the controller sees it.
    m_director->initialTime = time;
    m_director->stop(); // a stopped director stands at its initial time
    m_director->evaluate();
    Log::info("SetTime: " + Base::toText(m_director->time()));
}

void CutsceneController::SetTimeByMarker(int markerId, bool end) {
    if (const auto clip = FindTimelineClip(markerId)) {
        const float frame = 1 / float(m_rootTimeline->frameRate);
        // The end is one frame before the clip's own end: for a clip from 10 to 15 seconds at 30
        // frames per second, about 14.967. There OnUpdate does not yet take the action as ended.
        return SetTime(end ? clip->end() - double(frame) : clip->start);
    }
    const auto marker = FindActionMarker(*m_rootTimeline, markerId);
    if (!marker) return Log::error("Marker " + std::to_string(markerId) + " not found");
    // Without a nested timeline the action starts at its marker and ends at the first end signal
    // from there on.
    if (!end) return SetTime(marker->time);
    if (const auto signal = FindNextEndOfActionSignal(marker->time)) return SetTime(signal->time);
    Log::error("End signal for marker " + std::to_string(markerId) + " not found");
}

// The index counts the root's markers of every kind in their stored order. One that is too large
// or negative throws, as at() checks the range after the conversion to an unsigned number.
void CutsceneController::Seek(int markerIndex) { SetTime(m_rootTimeline->markers.at(std::size_t(markerIndex))->time); }

void CutsceneController::ResumeFromTrigger(const FTUE::CutsceneTutorialTrigger& trigger) {
    // Only the root timeline is searched, and the first emitter with the dialogue's name is taken.
    for (const auto& emitter : EnumerateDialogueEmitters(m_rootTimeline)) {
        if (!emitter->Data() || emitter->Data()->name() != trigger.dialogueName) continue;
        SetTime(emitter->time);
        // Kept only when the dialogue was found, and until OpenNextDialogue uses it or Reset drops
        // it. A Reset therefore has to come before this call, not after it.
        m_activeTrigger = trigger;
        return;
    }
    Log::error("Could not find triggered dialogue " + trigger.dialogueName);
}

} // namespace Highfold
