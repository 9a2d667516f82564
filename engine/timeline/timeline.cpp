/*
 * Takes the length of a timeline from the latest moment in it, or 0 where it is empty.
 */
#include "engine/timeline/timeline.h"

#include <algorithm>
#include <cmath>

namespace Engine {

double Timeline::length() const {
    double last = 0;
    for (const Ref<Marker>& marker : markers) last = std::max(last, marker->time);
    for (const Ref<Track>& track : tracks) {
        for (const Ref<Marker>& marker : track->markers) last = std::max(last, marker->time);
        // An endless clip counts by its start, or the length would be infinite.
        for (const Ref<TimelineClip>& clip : track->clips)
            last = std::max(last, std::isinf(clip->duration) ? clip->start : clip->end());
    }
    return last;
}

} // namespace Engine
