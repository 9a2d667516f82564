/*
 * Plays animations on numbered tracks and lays them over one another on a skeleton. Moving goes
 * track by track: the time of the entry passes, its events and its end are told, and an entry that
 * has just completed gives its track to the first one waiting for it. Posing changes no entry and
 * begins again from the set-up pose. Listeners may replace or clear entries while they are told,
 * so moving holds its own pointer to the entry and looks at the track again afterwards.
 */
#include "engine/motion/skeleton_state.h"

#include "engine/log/log.h"

#include <algorithm>

namespace Engine {

TrackEntry::TrackEntry(const SkeletonData& data, int track, std::string name, bool loops)
    : loops(loops), m_name(std::move(name)), m_track(track) {
    const auto found = data.animations.find(m_name);
    if (found != data.animations.end()) {
        // Points into the map of the data, so the data must outlive the entry.
        m_animation = &found->second;
    } else {
        // An unknown name leaves an entry of length 0 that does not loop; moving and posing both
        // check for its null animation.
        this->loops = false;
        Log::error("The skeleton " + data.name() + " has no animation " + m_name);
    }
}

TrackEntry::Ptr SkeletonState::current(int track) const {
    return track >= 0 && std::size_t(track) < m_tracks.size() ? m_tracks[std::size_t(track)] : nullptr;
}

TrackEntry::Ptr SkeletonState::setAnimation(int track, std::string_view name, bool loops) {
    const auto entry = std::make_shared<TrackEntry>(*m_data, track, std::string(name), loops);
    // What waited on this track was to follow the entry that is now replaced, so it goes too;
    // other tracks keep theirs.
    std::erase_if(m_waiting, [=](const TrackEntry::Ptr& waiting) { return waiting->track() == track; });
    put(entry);
    return entry;
}

TrackEntry::Ptr SkeletonState::addAnimation(int track, std::string_view name, bool loops) {
    if (!current(track)) return setAnimation(track, name, loops);
    return m_waiting.emplace_back(std::make_shared<TrackEntry>(*m_data, track, std::string(name), loops));
}

// The track is used as an index and must not be negative. Track 3 on an empty list makes four
// places, the first three null. The new entry is in its place before `ended` fires, so a listener
// that asks for the current one gets the new one.
void SkeletonState::put(TrackEntry::Ptr entry) {
    const auto track = std::size_t(entry->track());
    if (track >= m_tracks.size()) m_tracks.resize(track + 1);
    const TrackEntry::Ptr last = std::exchange(m_tracks[track], entry);
    if (!last) return;
    // Only one entry back is kept; otherwise each replaced one would hold the one before it alive.
    last->m_last = nullptr;
    entry->m_last = last;
    ended.fire(last);
}

void SkeletonState::clearTracks() {
    m_waiting.clear();
    // The list is emptied before anyone is told, so an animation that a listener sets in answer
    // stays.
    for (const TrackEntry::Ptr& entry : std::exchange(m_tracks, {})) {
        if (entry) ended.fire(entry);
    }
}

void SkeletonState::move(float seconds) {
    for (std::size_t i = 0; i < m_tracks.size(); ++i) { // listeners may change them
        if (const TrackEntry::Ptr entry = m_tracks[i]) move(entry, seconds);
    }
}

void SkeletonState::move(const TrackEntry::Ptr& entry, float seconds) {
    static const std::vector<SkeletonData::Event> none;
    const auto& events = entry->m_animation ? entry->m_animation->events : none;
    const int completions = entry->m_completions;
    // With a mixDuration of 0 the first move already lets go of the one before.
    if (entry->m_last && (entry->m_mixTime += seconds) >= entry->mixDuration) entry->m_last = nullptr;
    entry->Playhead::move(seconds, entry->length(), entry->loops);

    // A copy, so that a listener that changes the time of the entry does not disturb the telling.
    // The index after the last event stands for the end of the animation.
    const Playhead passed = *entry;
    passed.tell(
        events.size() + 1, [&](std::size_t i) { return i < events.size() ? events[i].time : entry->length(); },
        [&](std::size_t i) {
            if (i < events.size()) {
                told.fire(entry, events[i]);
            } else {
                ++entry->m_completions;
                entry->completed.fire(entry);
                completed.fire(entry);
            }
            return current(entry->track()) == entry;
        });

    // Only a completion within this move brings up a follower, so a looping entry gives way at the
    // end of its round. If a listener has replaced the entry, the new one keeps the track.
    if (entry->m_completions == completions || current(entry->track()) != entry) return;
    const auto next = std::find_if(m_waiting.begin(), m_waiting.end(),
                                   [&](const TrackEntry::Ptr& waiting) { return waiting->track() == entry->track(); });
    if (next == m_waiting.end()) return;
    const TrackEntry::Ptr follower = *next;
    m_waiting.erase(next);
    put(follower);
}

void SkeletonState::pose(Skeleton& skeleton) const {
    if (std::none_of(m_tracks.begin(), m_tracks.end(), [](const auto& entry) { return entry != nullptr; })) return;
    skeleton.setToSetupPose();
    for (const TrackEntry::Ptr& entry : m_tracks) {
        if (!entry) continue;
        // At 0.05 s of a mixDuration of 0.2 the old entry is laid on in full and the new one over
        // it with a share of 0.25. The old one is no longer moved by the state. A mixDuration of 0
        // never mixes, so nothing is divided by it.
        const bool mixes = entry->m_last && entry->m_mixTime < entry->mixDuration;
        if (mixes) pose(skeleton, *entry->m_last, 1);
        pose(skeleton, *entry, mixes ? entry->m_mixTime / entry->mixDuration : 1);
    }
}

void SkeletonState::pose(Skeleton& skeleton, const TrackEntry& entry, float share) {
    if (!entry.m_animation) return;
    const SkeletonData& data = *skeleton.data();
    const auto at = [&](const ClipCurve& curve) { return Vector2{curve.at(0, entry.time), curve.at(1, entry.time)}; };
    for (const auto& [index, keys] : entry.m_animation->bonesByIndex) {
        const SkeletonData::Bone& rest = data.bones[std::size_t(index)];
        Skeleton::Bone& bone = skeleton.bones[std::size_t(index)];
        if (keys->position) {
            // Keys are relative to the rest pose: positions and angles are added to it, scales
            // multiplied. With a rest of 10, a key of 5 and a data scale of 0.01 the goal is 0.15;
            // a share of 0.5 takes a bone from 0.1 to 0.125.
            bone.localPosition = mix(bone.localPosition, (rest.position + at(keys->position)) * data.scale, share);
        }
        if (keys->angle) bone.localAngle = mix(bone.localAngle, rest.angle + keys->angle.at(0, entry.time), share);
        if (keys->scale) bone.localScale = mix(bone.localScale, rest.scale * at(keys->scale), share);
    }
    for (const auto& [index, keys] : entry.m_animation->slotsByIndex) {
        Skeleton::Slot& slot = skeleton.slots[std::size_t(index)];
        // The last key that is reached wins, so keys must be in order of time. Pictures cannot be
        // mixed and change at once, whatever the share.
        for (const SkeletonData::ShownKey& key : keys->shows) {
            if (key.time <= entry.time) slot.picture = key.index;
        }
        if (!keys->colour) continue;
        const auto part = [&](std::size_t i) { return keys->colour.at(i, entry.time); };
        slot.colour = mix(slot.colour, Colour{part(0), part(1), part(2), part(3)}, share);
    }
}

} // namespace Engine
