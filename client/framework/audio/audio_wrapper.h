/*
 * Separates the game from the audio middleware: callers see an interface of named events, music,
 * ambience, states and parameters, and reach its implementation through a static pointer. The
 * implementation registers itself with SetInstance; until then Instance() gives null, so callers
 * test it or use Post, which drops the event. Sounds are posted by name, optionally on a scene
 * object, while events for the audio scripts carry a record of arguments. Notices about a posted
 * event come back through a callback, filtered by a mask of kinds.
 */
#pragma once

#include "client/framework/support/value.h"
#include "engine/loop/per_run.h"
#include "engine/loop/routine.h"

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Engine {
// Declared only, which is enough for the references to it in this interface.
class SceneObject;
}

// Declared only. Whoever calls the PostEventArgs template needs the full type of the record,
// because its descent from this one is checked there.
struct AudioEventArgs;

namespace AudioWrappers::Core {

enum class EventAction : int { Play = 0, Pause = 1, Stop = 2 };

// Kinds of notices that a caller can ask for.
enum class AudioCallBackTypes : std::uint32_t {
    // The kinds are bits and can be combined, so a new kind needs a bit of its own unless it is
    // meant to overlap others.
    None = 0,
    EndOfEvent = 1,
    EndOfDynamicSequenceItem = 2,
    Marker = 4,
    Duration = 8,
    SpeakerVolumeMatrix = 16,
    Starvation = 32,
    MusicPlaylistSelect = 64,
    MusicPlayStarted = 128,
    MusicSyncBeat = 256,
    MusicSyncBar = 512,
    MusicSyncEntry = 1024,
    MusicSyncExit = 2048,
    MusicSyncGrid = 4096,
    MusicSyncUserCue = 8192,
    MusicSyncPoint = 16384,
    // The sum of the seven MusicSync bits, from 256 up to 16384, so one value asks for all of
    // them.
    MusicSyncAll = 32512,
    MIDIEvent = 65536,
    // All twenty bits below 1048576, where the EnableGet values begin.
    CallbackBits = 1048575,
    EnableGetSourcePlayPosition = 1048576,
    EnableGetMusicPlayPosition = 2097152,
    EnableGetSourceStreamBuffering = 4194304,
    Monitoring = 536870912,
    // Not a single bit: it contains Monitoring, 536870912, plus 33554432. AudioSourceChange in
    // turn contains all of these bits and 16777216 more.
    AudioInterruption = 570425344,
    AudioSourceChange = 587202560,
    Bank = 1073741824,
};
// A scoped enum has no such operator of its own. EndOfEvent | Duration is 1 | 8 = 9, a value
// without a name that still fits the underlying type.
constexpr AudioCallBackTypes operator|(AudioCallBackTypes a, AudioCallBackTypes b) {
    return AudioCallBackTypes(std::uint32_t(a) | std::uint32_t(b));
}

// What the game can ask of its sounds. They are events with names; an empty name asks for nothing. Times are in
// seconds, fades in milliseconds.
class IAudioWrapper {
public:
    using SceneObject = Engine::Ref<Engine::SceneObject>;
    using Callback = std::function<void(AudioCallBackTypes kind, const std::string& eventName)>;

    // Virtual, so that an implementation can be deleted through this interface.
    virtual ~IAudioWrapper() = default;

    virtual void PostEvent(const std::string& eventName) = 0;
    virtual void PostEvent(const std::string& eventName, float delay) = 0;
    virtual void PostEvent(const std::string& eventName, SceneObject go) = 0;
    virtual void PostEvent(const std::string& eventName, SceneObject go, float delay) = 0;
    // The mask cb says which kinds the callback wants to hear; several are joined with the
    // operator above.
    virtual void PostEvent(const std::string& eventName, AudioCallBackTypes cb, Callback callback) = 0;
    virtual void PostEvent(const std::string& eventName, SceneObject go, AudioCallBackTypes cb, Callback callback) = 0;
    virtual void PostEvent(const std::string& eventName, EventAction eventAction) = 0;
    virtual void PostEvent(const std::string& eventName, SceneObject go, EventAction eventAction) = 0;
    // An event for the audio scripts, with a record of AudioEventArgs.
    virtual void PostEventArgs(const std::string& eventName, const Kesmar::Value& args, float delay = 0) = 0;
    template<std::derived_from<AudioEventArgs> Args>
    void PostEventArgs(const std::string& eventName, std::shared_ptr<Args> args, float delay = 0) {
        // Wrapped as a pointer to the base, because the receivers ask the Value for exactly that
        // type and only then cast down to the record they need. The explicit Value also selects
        // the virtual overload instead of this template.
        PostEventArgs(eventName, Kesmar::Value(std::shared_ptr<AudioEventArgs>(std::move(args))), delay);
    }
    virtual void StopEvent(const std::string& eventName, SceneObject go) = 0;
    virtual void StopEvent(const std::string& eventName, SceneObject go,
                           int fadeOutTime) = 0; // always refused without a component
    // Here optionalParam is the path of the component to fade, and fadeOutTime is in milliseconds.
    virtual void StopEvent(const std::string& eventName, const std::string& optionalParam, SceneObject go,
                           int fadeOutTime) = 0;
    virtual void PauseEvent(const std::string& eventName, int fadeOutTime) = 0;
    virtual void PauseEvent(const std::string& eventName, int fadeOutTime, float delay) = 0;
    virtual void ResumeEvent(const std::string& eventName, int fadeInTime) = 0;

    virtual void PlayAmbience(const std::string& ambienceEventName) = 0;
    virtual void StopAmbience() = 0;
    // These give a routine that the caller starts.
    virtual Engine::Routine PlayAmbienceOneShot(std::string eventName, float minTime, float maxTime,
                                                bool shouldPlay) = 0;
    virtual Engine::Routine PlayAmbienceOneShot(std::string eventName, float minTime, float maxTime, bool shouldPlay,
                                                std::string parameterName, float minParameterValue,
                                                float maxParameterValue) = 0;

    // Naming the music that is already current resumes it instead of starting it over.
    virtual void PlayMusic(const std::string& musicEventName) = 0;
    virtual void StopMusic() = 0;
    virtual void StopMusic(int fadeOutTime) = 0;
    virtual void PauseMusic() = 0;
    virtual void ResumeMusic() = 0;

    // A duration above 0 removes the state again after that time; otherwise it stays until
    // RemoveState.
    virtual void SetState(const std::string& stateGroup, float duration) = 0;
    virtual void SetState(const std::string& stateGroup, const std::string& stateName, float duration) = 0;
    virtual void RemoveState(const std::string& stateNameGroup) = 0;
    virtual void LoadBank(const std::string& bankName) = 0;
    virtual void UnLoadBank(const std::string& bankName) = 0;
    virtual void ClearBanks() = 0;
    virtual void SetSwitch(const std::string& eventNameGroupName, const std::string& componentNameSwitchState,
                           SceneObject go) = 0;
    virtual void SetParameter(const std::string& gameParameter, float value) = 0;
    virtual void SetParameter(const std::string& eventName, const std::string& parameterName, float value) = 0;
    virtual void SetParameter(const std::string& eventName, const std::string& parameterName, float value,
                              SceneObject go) = 0;

    virtual void RefreshAudioListener() = 0;
    virtual SceneObject GetActiveListener() = 0;
    virtual bool IsEventPlayingOnSceneObject(const std::vector<std::string>& eventNames, SceneObject go) = 0;
};

// The way to all sounds: null before the wrapper has woken, and never again afterwards.
class AudioWrapper {
public:
    // May be null, so test it before use, as Post does.
    static IAudioWrapper* Instance() { return instance->get(); }
    static void Post(const std::string& eventName) {
        if (const auto wrapper = Instance()) wrapper->PostEvent(eventName);
    }
    static void Post(const std::string& eventName, IAudioWrapper::SceneObject go) { // at its place
        if (const auto wrapper = Instance()) wrapper->PostEvent(eventName, go);
    }
    // To be called by the implementation when it wakes; calls through Post before that are
    // dropped.
    static void SetInstance(IAudioWrapper* wrapper) { *instance = wrapper; }

private:
    static inline Engine::PerRun<Engine::KeepAlive<IAudioWrapper>> instance;
};

} // namespace AudioWrappers::Core
