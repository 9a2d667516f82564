/*
 * Implements the game's audio interface as an engine component that passes events by name to the
 * engine's sound events. The plain play overloads are inline and meet in Post, whose defaults
 * stand for whatever the caller left out. Work that has to wait is declared as routines, which
 * take their arguments by value. State has two lifetimes: the initiated flag and the script
 * handler are held once for the run, while the listener, the camera and the names of the current
 * ambience and music belong to the instance.
 */
#pragma once

#include "client/framework/audio/audio_mixer_wrapper.h"
#include "client/framework/audio/audio_script.h"
#include "client/framework/audio/audio_wrapper.h"
#include "engine/drawing/scene/camera.h"
#include "engine/loop/per_run.h"
#include "engine/sound/sound_events.h"

#include <string>
#include <vector>

// The game's way to the sound events of the engine. Before it has woken and after its end, posts are ignored.
class MiddlewareAudioWrapper : public Engine::Component, public AudioWrappers::Core::IAudioWrapper {
public:
    using EventAction = AudioWrappers::Core::EventAction;
    using AudioCallBackTypes = AudioWrappers::Core::AudioCallBackTypes;
    using IAudioWrapper::PostEventArgs;

    // These four overloads differ only in which defaults of Post they use. PostEvent("Wind", 2.f),
    // for instance, becomes Post("Wind", nullptr, 2, Action::Play).
    void PostEvent(const std::string& eventName) override { Post(eventName); }
    // The empty object has to be spelled out here, because the delay comes after it in Post.
    void PostEvent(const std::string& eventName, float delay) override { Post(eventName, nullptr, delay); }
    void PostEvent(const std::string& eventName, SceneObject go) override { Post(eventName, go); }
    void PostEvent(const std::string& eventName, SceneObject go, float delay) override { Post(eventName, go, delay); }
    void PostEvent(const std::string& eventName, AudioCallBackTypes cb, Callback callback) override;
    void PostEvent(const std::string& eventName, SceneObject go, AudioCallBackTypes cb, Callback callback) override;
    void PostEvent(const std::string& eventName, EventAction eventAction) override;
    void PostEvent(const std::string& eventName, SceneObject go, EventAction eventAction) override;
    void PostEvent(const std::string& eventName, SceneObject go, EventAction action, Callback callback);
    void PostEventArgs(const std::string& eventName, const Kesmar::Value& args, float delay) override;
    void StopEvent(const std::string& eventName, SceneObject go) override;
    void StopEvent(const std::string& eventName, SceneObject go, int fadeOutTime) override;
    void StopEvent(const std::string& eventName, const std::string& optionalParam, SceneObject go,
                   int fadeOutTime) override;
    // Zero delay sends this overload down the same path as the delayed one, so there is a single
    // implementation of pausing to change.
    void PauseEvent(const std::string& eventName, int fadeOutTime) override { PauseEvent(eventName, fadeOutTime, 0); }
    void PauseEvent(const std::string& eventName, int fadeOutTime, float delay) override;
    void ResumeEvent(const std::string& eventName, int fadeInTime) override;

    void PlayAmbience(const std::string& ambienceEventName) override;
    void StopAmbience() override;
    // The names are taken by value, unlike in the plain methods: a routine goes on after the call
    // has returned, when a reference to the caller's string could be dangling.
    Engine::Routine PlayAmbienceOneShot(std::string eventName, float minTime, float maxTime, bool shouldPlay) override;
    Engine::Routine PlayAmbienceOneShot(std::string eventName, float minTime, float maxTime, bool shouldPlay,
                                        std::string parameterName, float minParameterValue,
                                        float maxParameterValue) override;

    void PlayMusic(const std::string& musicEventName) override;
    void StopMusic() override;
    // The argument is dropped, so a caller cannot influence through it how the music stops.
    void StopMusic(int) override { StopMusic(); }
    void PauseMusic() override;
    void ResumeMusic() override;

    void SetState(const std::string& stateGroup, float duration) override;
    void SetState(const std::string& stateGroup, const std::string& stateName, float duration) override;
    void RemoveState(const std::string& stateNameGroup) override;
    // The interface requires the bank calls, but here they do nothing. Callers may make them in
    // any order and with any name.
    void LoadBank(const std::string&) override {}
    void UnLoadBank(const std::string&) override {}
    void ClearBanks() override {}
    void SetSwitch(const std::string& eventNameGroupName, const std::string& componentNameSwitchState,
                   SceneObject go) override;
    void SetParameter(const std::string& gameParameter, float value) override;
    void SetParameter(const std::string& eventName, const std::string& parameterName, float value) override;
    void SetParameter(const std::string& eventName, const std::string& parameterName, float value,
                      SceneObject go) override;

    void RefreshAudioListener() override;
    SceneObject GetActiveListener() override;
    bool IsEventPlayingOnSceneObject(const std::vector<std::string>& eventNames, SceneObject go) override;

    void wake() override;
    void update() override;
    void destroyed() override;

private:
    using Action = Engine::SoundAction;

    // An empty object, no delay and a plain start are the defaults. An action other than Play can
    // only be given together with an object and a delay, as it comes last.
    void Post(const std::string& eventName, SceneObject go = {}, float delay = 0, Action action = Action::Play);
    Engine::Routine CoPost(Engine::SoundEvents::Post post, float delay);
    Engine::Routine CoPostEventArgs(std::string eventName, Kesmar::Value args, float delay);
    Engine::Routine CoRemoveState(std::string name, float delay);
    void MakeListener();

    // Held in a static member, so a second wrapper in the same run sees what the first one set.
    // Fields that must differ between instances belong below instead.
    struct Shared {
        bool isInitiated = false;
        Engine::Ref<AudioScriptHandler> audioScriptHandler;
    };
    static inline Engine::PerRun<Shared> shared;

    Engine::Ref<Engine::SoundListener> audioListener;
    Engine::Ref<AudioMixerWrapper> audioMixerWrapper;
    bool isListenerPositioned = false;
    bool Is2DListener = false;
    Engine::Ref<Engine::Camera> mainCamera;
    float smoothPan = 25; // how far the listener stands in front of the plane of the game
    std::string currentAmbienceEventName;
    bool shouldPlayOneShot = false; // of all ambience one-shots
    std::string currentMusicEventName;

    // The last list is that of the private members, and only these two are in it. Code that works
    // through the description does not see the others, so a new private setting has to be added
    // here.
    BOOST_DESCRIBE_CLASS(MiddlewareAudioWrapper, (Engine::Component), (), (), (Is2DListener, smoothPan))
};
