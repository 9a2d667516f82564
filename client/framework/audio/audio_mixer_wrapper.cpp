/*
 * Glides mixer parameters to new values frame by frame and moves mixers between snapshots. Init
 * publishes the component as the instance and collects the mixers that the sound groups refer to;
 * lookups by name go through that list, so it has to be filled first. SetParameter only records a
 * target in the list of touched parameters, and update() carries the values to the mixers.
 * Snapshot transitions go straight to the mixer, apart from the timed return, which waits in a
 * routine.
 */
#include "client/framework/audio/audio_mixer_wrapper.h"

#include "engine/log/log.h"
#include "engine/math/vector.h"
#include "engine/objects/scenes.h"
#include "engine/sound/sound_events.h"

#include <algorithm>

namespace Log = Engine::Log;

// Starts from CurrentValue, not from the old target, so a glide that is interrupted goes on
// without a jump. Halfway from 0 to -80 the value is -40; a new target of 0 then glides from -40
// to 0.
void AudioMixerWrapper::TouchedParameter::SetValue(float targetValue, float transitionTime) {
    NewSetValue = targetValue;
    TransitionTime = transitionTime;
    LerpValue = 0;
    LastSetValue = CurrentValue;
}

void AudioMixerWrapper::Init(Engine::Ref<AudioScriptHandler>) {
    *instance = this;
    PopulateMixerList();
}

void AudioMixerWrapper::PopulateMixerList() {
    // Emptied first, so that a repeated call builds the list anew. Without SoundEvents it stays
    // empty, and each lookup then gives a warning.
    m_audioMixers.clear();
    const auto events = Engine::find<Engine::SoundEvents>();
    if (!events) return;
    for (const auto& group : events->getAllInChildren<Engine::SoundGroup>(Engine::See::All)) {
        // Several groups may share a mixer, yet it is listed once. The order of the groups decides
        // which mixer comes first and so answers to the empty name.
        const bool isKnown = std::ranges::count(m_audioMixers, group->mixer) > 0;
        if (group->mixer && !isKnown) m_audioMixers.push_back(group->mixer);
    }
}

AudioMixerWrapper::Mixer AudioMixerWrapper::GetMixerByName(const std::string& name, std::string& warning) const {
    // Has to come before the empty name is handled, since front() of an empty list is undefined.
    if (m_audioMixers.empty()) {
        warning = "No audio mixers are referenced by the sound groups. ";
        return nullptr;
    }
    if (name.empty()) return m_audioMixers.front();
    for (const Mixer& mixer : m_audioMixers) {
        if (mixer->name() == name) return mixer;
    }
    warning = "Audio mixer '" + name + "' is not referenced by any sound group. ";
    return nullptr;
}

// Parameters

std::vector<AudioMixerWrapper::TouchedParameter>::iterator
AudioMixerWrapper::FindTouched(const Mixer& mixer, const std::string& parameterName) {
    // A parameter is known by mixer and name together, as two mixers may have parameters of the
    // same name.
    return std::ranges::find_if(m_touchedParameters, [&](const TouchedParameter& one) {
        return one.AudioMixer == mixer && one.ParameterName == parameterName;
    });
}

void AudioMixerWrapper::SetParameter(const std::string& parameterName, float targetValue, const std::string& mixerName,
                                     float transitionTime) {
    std::string warning;
    const Mixer mixer = GetMixerByName(mixerName, warning);
    if (!mixer) return Log::warning(warning + "Could not set mixer parameter value.");

    auto touched = FindTouched(mixer, parameterName);
    if (touched == m_touchedParameters.end()) {
        // The insertion may move the elements, so the iterator it returns replaces the old one.
        touched = m_touchedParameters.insert(touched, TouchedParameter(parameterName, mixer));
        // The mixer's own value is read only at the first touch, as the start of the glide; 0
        // stands in when it has none. Later calls go on from the CurrentValue kept here.
        touched->CurrentValue = mixer->get(parameterName).value_or(0.f);
    }
    touched->SetValue(targetValue, transitionTime);
}

float AudioMixerWrapper::GetParameter(const std::string& parameterName, const std::string& mixerName) const {
    std::string warning;
    const Mixer mixer = GetMixerByName(mixerName, warning);
    // The value comes from the mixer, so during a glide it is the one between start and target.
    const auto value = mixer ? mixer->get(parameterName) : std::nullopt;
    if (!value) Log::warning(warning + "Could not get mixer parameter value, will return 0.");
    return value.value_or(0.f);
}

void AudioMixerWrapper::ClearParameter(const std::string& parameterName, const std::string& mixerName) {
    std::string warning;
    const Mixer mixer = GetMixerByName(mixerName, warning);
    if (!mixer || !mixer->clear(parameterName)) Log::warning(warning + "Could not clear mixer parameter.");
    // The entry has to go too, or a glide under way would set the parameter again in the next
    // update().
    const auto touched = FindTouched(mixer, parameterName);
    if (touched != m_touchedParameters.end()) m_touchedParameters.erase(touched);
}

void AudioMixerWrapper::ClearAllParameters(const std::string&) {
    // The mixers are cleared before the list, which is the only record of what was set.
    for (const TouchedParameter& touched : m_touchedParameters) touched.AudioMixer->clear(touched.ParameterName);
    m_touchedParameters.clear();
}

void AudioMixerWrapper::update() {
    for (TouchedParameter& touched : m_touchedParameters) {
        if (touched.LastSetValue == touched.NewSetValue) continue;
        // With a delta of 0.1 and a TransitionTime of 0.5 the share is 0.2. A time of 0 or less
        // gives 1, which also avoids the division by zero.
        const float share = touched.TransitionTime <= 0 ? 1 : Engine::Time::delta() / touched.TransitionTime;
        // The clamp makes a finished glide exactly 1, which the comparison below relies on.
        touched.LerpValue = std::clamp(touched.LerpValue + share, 0.f, 1.f);
        touched.CurrentValue = Engine::mix(touched.LastSetValue, touched.NewSetValue, touched.LerpValue);
        touched.AudioMixer->set(touched.ParameterName, touched.CurrentValue);
        if (touched.LerpValue != 1) continue;
        // Equal ends mark the parameter as at rest, so later frames skip it. The entry stays, for
        // clearing and as the start of the next glide.
        touched.LastSetValue = touched.NewSetValue;
        touched.LerpValue = 0;
    }
}

// Snapshots

void AudioMixerWrapper::TransitionToSnapshot(const std::string& snapshotName, const std::string& mixerName,
                                             float transitionTime) {
    std::string warning;
    const Mixer mixer = GetMixerByName(mixerName, warning);
    const auto* snapshot = mixer ? mixer->findSnapshot(snapshotName) : nullptr;
    if (!snapshot) return Log::warning(warning + "Could not transition to snapshot.");
    mixer->transitionTo(*snapshot, transitionTime);
}

void AudioMixerWrapper::TransitionToSnapshot(const std::string& transitionSnapshot, const std::string& fallbackSnapshot,
                                             float transitionTime, float duration) {
    std::string warning;
    // Only the first mixer is used here. A missing mixer and one without snapshots both give an
    // empty list, so front() below is reached only when there is one.
    const auto snapshots = GetSnapshots(GetMixerByName("", warning));
    if (snapshots.empty()) return Log::warning(warning + "Could not transition to snapshot");
    // A duration of 0 or less makes no transition at all, not even the first.
    if (duration <= 0) return;
    TransitionToSnapshot(transitionSnapshot, transitionTime);
    const std::string& next = fallbackSnapshot.empty() ? snapshots.front().name : fallbackSnapshot;
    Engine::start(this, CoReturnToSnapshot(next, transitionTime, duration));
}

// The name is taken by value because the routine outlives the caller's strings.
Engine::Routine AudioMixerWrapper::CoReturnToSnapshot(std::string snapshotName, float transitionTime, float duration) {
    co_yield Engine::RealSeconds(duration);
    TransitionToSnapshot(snapshotName, transitionTime);
}

void AudioMixerWrapper::TransitionToSnapshots(const Names& snapshotNames, const std::vector<float>& weights,
                                              const std::string& mixerName, float transitionTime) {
    std::string warning;
    const Mixer mixer = GetMixerByName(mixerName, warning);
    if (!mixer || weights.size() != snapshotNames.size()) {
        return Log::warning(warning + " Could not transition to snapshots.");
    }
    // All names are resolved before the mixer is touched, so one unknown name leaves the mix as it
    // was. Weights belong to names by position, hence the equal sizes.
    std::vector<const Engine::SoundMixer::Snapshot*> snapshots;
    for (const std::string& name : snapshotNames) {
        snapshots.push_back(mixer->findSnapshot(name));
        if (snapshots.back()) continue;
        return Log::warning("Snapshot '" + name + "' could not be found in mixer '" + mixer->name() +
                            "', transition will not be performed.");
    }
    mixer->transitionTo(snapshots, weights, transitionTime);
}

std::vector<Engine::SoundMixer::Snapshot> AudioMixerWrapper::GetSnapshots(Mixer audioMixer) {
    return audioMixer ? audioMixer->snapshots : std::vector<Engine::SoundMixer::Snapshot>();
}
