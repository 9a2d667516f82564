#pragma once

#include "client/story/cutscene/timeline_markers.h"
#include "client/support/set_field.h"
#include "engine/content/assets.h"

#include <string>
#include <vector>

// Timelines that a test puts together.

// A new track, clip or marker at the end of its list.
template<class T, class Kind> Ref<T> inlay(std::vector<Engine::Inlaid<Kind>>& list) {
    const Ref<T> part = Engine::makeAsset<T>("Part");
    list.emplace_back(
        std::shared_ptr<Engine::Asset>(part.get(), [](Engine::Asset*) {})); // it goes when nothing names it
    return part;
}

inline Ref<Highfold::CutsceneSignalTrack> addSignalTrack(Engine::Timeline& timeline,
                                                         Highfold::CutsceneSignalTrack::CutsceneTrackType type) {
    const auto track = inlay<Highfold::CutsceneSignalTrack>(timeline.tracks);
    setField(track, "m_trackType", type);
    return track;
}

template<class Emitter> Ref<Emitter> addSignal(Engine::Track& track, double time, const std::string& signal) {
    const auto emitter = inlay<Emitter>(track.markers);
    emitter->time = time;
    emitter->signal = Engine::Assets::get<Engine::SignalAsset>("/story/scene/signals/" + signal);
    return emitter;
}
