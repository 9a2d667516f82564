#pragma once

#include "client/framework/audio/audio_script.h"
#include "engine/loop/per_run.h"
#include "engine/loop/routine.h"
#include "engine/sound/sound_mixer.h"

#include <string>
#include <vector>

// The mixers that the sounds go through: their parameters, which glide to new values, and their snapshots. An empty
// name of a mixer means the first. Whatever is not found is a warning in the log, and nothing happens.
class AudioMixerWrapper : public Engine::Component {
public:
    using Mixer = Engine::Ref<Engine::SoundMixer>;
    using Names = std::vector<std::string>;

    // A parameter that was set here.
    struct TouchedParameter {
        TouchedParameter(std::string name, Mixer mixer) : ParameterName(std::move(name)), AudioMixer(mixer) {}
        void SetValue(float targetValue, float transitionTime);

        std::string ParameterName;
        Mixer AudioMixer;
        float LastSetValue = 0, NewSetValue = 0; // from where to where it glides; equal when it does not
        float CurrentValue = 0;
        float TransitionTime = 0; // in seconds; 0 or less: at once
        float LerpValue = 0;      // how far it has come, from 0 to 1
    };

    static Engine::Ref<AudioMixerWrapper> Instance() { return *instance; }

    void Init(Engine::Ref<AudioScriptHandler> audioScriptHandler);
    void PopulateMixerList();
    Mixer GetMixerByName(const std::string& name, std::string& warning) const; // none if missing; see `warning`

    void SetParameter(const std::string& parameterName, float targetValue, float transitionTime) {
        SetParameter(parameterName, targetValue, "", transitionTime);
    }
    void SetParameter(const std::string& parameterName, float targetValue, const std::string& mixerName,
                      float transitionTime);
    float GetParameter(const std::string& parameterName, const std::string& mixerName = "") const;
    void ClearParameter(const std::string& parameterName, const std::string& mixerName = "");
    void ClearAllParameters(const std::string& mixerName = ""); // of all mixers

    void TransitionToSnapshot(const std::string& snapshotName, float transitionTime) {
        TransitionToSnapshot(snapshotName, "", transitionTime);
    }
    void TransitionToSnapshot(const std::string& snapshotName, const std::string& mixerName, float transitionTime);
    // Goes to a snapshot, and after that many seconds to a second one: by default the mixer's first.
    void TransitionToSnapshot(const std::string& transitionSnapshot, const std::string& fallbackSnapshot,
                              float transitionTime, float duration);
    void TransitionToSnapshots(const Names& snapshotNames, const std::vector<float>& weights, float transitionTime) {
        TransitionToSnapshots(snapshotNames, weights, "", transitionTime);
    }
    void TransitionToSnapshots(const Names& snapshotNames, const std::vector<float>& weights,
                               const std::string& mixerName, float transitionTime);
    static std::vector<Engine::SoundMixer::Snapshot> GetSnapshots(Mixer audioMixer);

    void update() override;

private:
    std::vector<TouchedParameter>::iterator FindTouched(const Mixer& mixer, const std::string& parameterName);
    Engine::Routine CoReturnToSnapshot(std::string snapshotName, float transitionTime, float duration);

    std::vector<Mixer> m_audioMixers;
    std::vector<TouchedParameter> m_touchedParameters;

    static inline Engine::PerRun<Engine::Ref<AudioMixerWrapper>> instance;

    BOOST_DESCRIBE_CLASS(AudioMixerWrapper, (Engine::Component), (), (), ())
};
