#pragma once

#include "engine/motion/playhead.h"
#include "engine/motion/skeleton.h"
#include "engine/objects/event.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// An animation on a track. When it has come to its end it stays there until another one takes its place.
class TrackEntry : public Playhead {
public:
    using Ptr = std::shared_ptr<TrackEntry>;

    TrackEntry(const SkeletonData& data, int track, std::string name, bool loops);
    const std::string& name() const { return m_name; }
    int track() const { return m_track; }
    float length() const { return m_animation ? m_animation->length : 0; }

    bool loops;
    float mixDuration = 0; // seconds in which it takes over from the one before it

    Event<Ptr> completed; // at its end, and at that of each round
    bool isComplete() const { return m_completions > 0; }
    int completions() const { return m_completions; }

private:
    friend class SkeletonState;

    const std::string m_name;
    const int m_track;
    const SkeletonData::Animation* m_animation = nullptr; // null for an unknown one, which is over at once
    int m_completions = 0;
    Ptr m_last; // while this one takes over from it
    float m_mixTime = 0;
};

// Which animations a figure plays. Those of higher tracks lie above those of lower ones.
class SkeletonState {
public:
    explicit SkeletonState(Ref<SkeletonData> data) : m_data(data) {}

    TrackEntry::Ptr setAnimation(int track, std::string_view name, bool loops);
    TrackEntry::Ptr addAnimation(int track, std::string_view name, bool loops); // when the one before it is complete
    void clearTracks();                                                         // the figure stays as it is

    // Those that are on their tracks, and none for an empty track.
    const std::vector<TrackEntry::Ptr>& tracks() const { return m_tracks; }
    TrackEntry::Ptr current(int track) const;

    Event<TrackEntry::Ptr> completed; // the same as those of the entries
    Event<TrackEntry::Ptr> ended;     // replaced or cleared
    Event<TrackEntry::Ptr, const SkeletonData::Event&> told;

    void move(float seconds);
    void pose(Skeleton& skeleton) const;

private:
    void put(TrackEntry::Ptr entry);
    void move(const TrackEntry::Ptr& entry, float seconds);
    static void pose(Skeleton& skeleton, const TrackEntry& entry, float share);

    Ref<SkeletonData> m_data;
    std::vector<TrackEntry::Ptr> m_tracks, m_waiting;
};

} // namespace Engine
