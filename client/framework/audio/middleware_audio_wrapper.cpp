/*
 * Carries out the audio interface on top of SoundEvents. Waking connects the script handler, the
 * mixers and the listener and only then sets isInitiated, which the guarded calls wait for. Most
 * sound events pass through Post, which fills in the target and either posts at once or starts a
 * routine for the delay. Events with arguments go to the actions of the audio scripts instead.
 * Music and ambience are ordinary events whose current name is remembered, and each frame the
 * listener is placed by the main camera.
 */
#include "client/framework/audio/middleware_audio_wrapper.h"

#include "engine/log/log.h"
#include "engine/math/random.h"
#include "engine/objects/scenes.h"
#include "engine/objects/transform.h"

#include <algorithm>
#include <stdexcept>

using Engine::SoundAction;
using Engine::SoundEvents;
using Engine::SoundNotice;

namespace Log = Engine::Log;

// Before the sounds are there, and when they have gone, nothing is heard.
static void PostNow(const SoundEvents::Post& post) {
    if (const auto events = SoundEvents::current()) events->post(post);
}

// Life

void MiddlewareAudioWrapper::wake() {
    const auto events = Engine::find<SoundEvents>();
    // Stored before its Init and before the instance is published, because CoPostEventArgs looks
    // up its actions through the shared state.
    shared->audioScriptHandler = get<AudioScriptHandler>();
    shared->audioScriptHandler->Init();
    if (events) Engine::keep(events->object());
    // From here on callers can reach the wrapper, but guarded calls still do nothing until
    // isInitiated is set below.
    AudioWrappers::Core::AudioWrapper::SetInstance(this);
    audioMixerWrapper = get<AudioMixerWrapper>();
    audioMixerWrapper->Init(shared->audioScriptHandler);
    // Removed before the wrapper makes its own, which this search could otherwise find.
    if (const auto other = Engine::find<Engine::SoundListener>()) Engine::destroy(other);
    if (!audioListener) MakeListener();
    // Set last, when the handler and the mixers are ready for use.
    shared->isInitiated = true;
}

void MiddlewareAudioWrapper::MakeListener() {
    audioListener = Engine::make("Listener", transform())->add<Engine::SoundListener>();
    // Lets update() move the listener with the camera; while it is false the camera is not
    // followed.
    isListenerPositioned = true;
}

// The shared state goes back to its initial values, so the handler is no longer reached through
// it.
void MiddlewareAudioWrapper::destroyed() { *shared = {}; }

void MiddlewareAudioWrapper::update() {
    if (!audioListener) return;
    // Looked up each frame, so the listener follows whichever camera is the main one now.
    mainCamera = Engine::Camera::main();
    const bool follows = mainCamera && isListenerPositioned;
    const auto ear = audioListener->transform();
    if (Is2DListener) {
        const auto place = follows ? mainCamera->transform()->position() : Engine::Vector3();
        // In 2D only x and y come from the camera, and the depth is fixed. With the camera at (3,
        // 4, -10) and a smoothPan of 5 the listener stands at (3, 4, -5). The angles are left
        // alone.
        ear->setPosition(follows ? Engine::Vector3{place.x, place.y, -smoothPan} : place);
    } else if (follows) {
        // In 3D the listener takes both place and angles, and without a camera it stays where it
        // was.
        ear->setPosition(mainCamera->transform()->position());
        ear->setAngles(mainCamera->transform()->angles());
    }
}

// Events

void MiddlewareAudioWrapper::Post(const std::string& eventName, SceneObject go, float delay, Action action) {
    // The empty name returns here, so stopping or resuming music when none is current needs no
    // test of its own.
    if (!shared->isInitiated || eventName.empty()) return;
    // Without an object the wrapper's own is the target. Playing and stopping both use this rule,
    // so a stop without an object looks where the event was played.
    const SoundEvents::Post post{.event = eventName, .action = action, .target = go ? go : object()};
    // A delay of 0 or less posts within this call. The cast to void gives both branches the same
    // type.
    delay > 0 ? void(Engine::start(this, CoPost(post, delay))) : PostNow(post);
}

// The post is a copy, since the routine outlives the call. SoundEvents is looked up after the
// wait, so if the sounds have gone by then nothing is posted.
Engine::Routine MiddlewareAudioWrapper::CoPost(SoundEvents::Post post, float delay) {
    co_yield Engine::RealSeconds(delay);
    PostNow(post);
}

static SoundAction ToSoundAction(AudioWrappers::Core::EventAction action) {
    switch (action) {
    case AudioWrappers::Core::EventAction::Play:
        return SoundAction::Play;
    case AudioWrappers::Core::EventAction::Pause:
        return SoundAction::Pause;
    case AudioWrappers::Core::EventAction::Stop:
        return SoundAction::Stop;
    }
    // Reached only by a number cast to EventAction that is none of its three values.
    return SoundAction::Ignore;
}

static AudioWrappers::Core::AudioCallBackTypes ToCallBackType(SoundNotice notice) {
    using Types = AudioWrappers::Core::AudioCallBackTypes;
    // Three notices have a counterpart among the kinds; the others become None.
    switch (notice) {
    case SoundNotice::Started:
        return Types::MusicPlayStarted;
    case SoundNotice::Marker:
        return Types::Marker;
    case SoundNotice::Stopped:
        return Types::EndOfEvent;
    default:
        return Types::None;
    }
}

void MiddlewareAudioWrapper::PostEvent(const std::string& eventName, AudioCallBackTypes cb, Callback callback) {
    PostEvent(eventName, nullptr, cb, std::move(callback));
}

void MiddlewareAudioWrapper::PostEvent(const std::string& eventName, SceneObject go, AudioCallBackTypes cb,
                                       Callback callback) {
    PostEvent(eventName, go, EventAction::Play,
              [cb, callback = std::move(callback)](AudioCallBackTypes kind, const std::string& name) {
                  // A notice passes when all bits of its kind are in the mask. With EndOfEvent |
                  // Marker, which is 1 | 4 = 5, a Marker (4) passes and MusicPlayStarted (128)
                  // does not.
                  if ((std::uint32_t(cb) & std::uint32_t(kind)) == std::uint32_t(kind)) callback(kind, name);
              });
}

void MiddlewareAudioWrapper::PostEvent(const std::string& eventName, SceneObject go, EventAction action,
                                       Callback callback) {
    // Translates the middleware's notice into the interface's kind, so callers need not know
    // SoundNotice. The filter by mask, if there is one, is already inside the callback.
    const auto tell = [callback = std::move(callback)](SoundNotice notice, const std::string& name) {
        callback(ToCallBackType(notice), name);
    };
    PostNow({.event = eventName,
             .action = ToSoundAction(action),
             .target = go ? go : object(), // where an event without an object is stopped
             .callback = tell});
}

void MiddlewareAudioWrapper::PostEvent(const std::string& eventName, EventAction eventAction) {
    Post(eventName, nullptr, 0, ToSoundAction(eventAction));
}

void MiddlewareAudioWrapper::PostEvent(const std::string& eventName, SceneObject go, EventAction eventAction) {
    Post(eventName, go, 0, ToSoundAction(eventAction));
}

void MiddlewareAudioWrapper::PostEventArgs(const std::string& eventName, const Kesmar::Value& args, float delay) {
    if (!shared->isInitiated) return;
    try {
        // Writes the event name into the caller's shared record, so the action can tell which
        // event brought it. A null record is passed over, and a value of another type only causes
        // the warning: it is still sent on, and the action decides what to do with it.
        if (const auto given = args.As<std::shared_ptr<AudioEventArgs>>()) given->MappedEventName = eventName;
    } catch (const Kesmar::InvalidCast&) {
        Log::warning("Event arguments sent through the audio wrapper should inherit AudioEventArgs or they may not "
                     "contain all relevant data.");
    }
    Engine::start(this, CoPostEventArgs(eventName, args, delay));
}

// Name and arguments are copies, because the routine may run after the caller has returned. The
// action is looked up after the delay, so one entered in the meantime is found.
Engine::Routine MiddlewareAudioWrapper::CoPostEventArgs(std::string eventName, Kesmar::Value args, float delay) {
    if (delay > 0) co_yield Engine::RealSeconds(delay);
    const auto& actions = shared->audioScriptHandler->MappedActions();
    const auto action = actions.find(eventName);
    if (action == actions.end()) {
        Log::warning("No mapped method found for custom audio event" + eventName);
    } else {
        // An action made by MapAction throws InvalidCast when the record is not of its type.
        action->second(args);
    }
}

void MiddlewareAudioWrapper::StopEvent(const std::string& eventName, SceneObject go) {
    Post(eventName, go, 0, SoundAction::Stop);
}

// Only logs an error, and the event plays on. A fade needs the component's path, which the next
// overload takes.
void MiddlewareAudioWrapper::StopEvent(const std::string&, SceneObject, int) {
    Log::error("Please use a different overload. You need top specify the component path if you want a fade out.\n "
               "Eg. Master_GroupComponent_MyAudioComponent");
}

void MiddlewareAudioWrapper::StopEvent(const std::string& eventName, const std::string& optionalParam, SceneObject go,
                                       int fadeOutTime) {
    const auto events = SoundEvents::current();
    const auto component = events ? events->find(optionalParam) : nullptr;
    // Thrown before anything is faded or stopped, and also when there are no sounds at all.
    if (!component) throw std::invalid_argument("The component path is not a valid.");
    // Milliseconds become seconds. The cast comes before the division, so 250 gives 0.25 and not
    // 0.
    component->fadeOut(float(fadeOutTime) / 1000);
    StopEvent(eventName, go);
}

// The fade time is not used; the pause takes effect without a fade once the delay is over.
void MiddlewareAudioWrapper::PauseEvent(const std::string& eventName, int, float delay) {
    Post(eventName, nullptr, delay, SoundAction::Pause);
}

void MiddlewareAudioWrapper::ResumeEvent(const std::string& eventName, int) {
    // EventAction has no value for resuming, so the middleware's own action is posted directly.
    Post(eventName, nullptr, 0, SoundAction::Unpause);
}

bool MiddlewareAudioWrapper::IsEventPlayingOnSceneObject(const std::vector<std::string>& eventNames, SceneObject go) {
    const auto events = SoundEvents::current();
    // One playing name is enough. An empty list or missing sounds give false.
    return events && std::ranges::any_of(eventNames, [&](const auto& name) { return events->isPlaying(name, go); });
}

// Ambience

void MiddlewareAudioWrapper::PlayAmbience(const std::string& ambienceEventName) {
    if (ambienceEventName == currentAmbienceEventName) return;
    // StopAmbience stops whatever the remembered name says, so the new name may be stored only
    // afterwards.
    StopAmbience();
    Post(ambienceEventName);
    currentAmbienceEventName = ambienceEventName;
}

void MiddlewareAudioWrapper::StopAmbience() { StopEvent(currentAmbienceEventName, nullptr); }

Engine::Routine MiddlewareAudioWrapper::PlayAmbienceOneShot(std::string eventName, float minTime, float maxTime,
                                                            bool shouldPlay) {
    // An empty parameter name means that no parameter is varied between plays.
    return PlayAmbienceOneShot(std::move(eventName), minTime, maxTime, shouldPlay, "", 0, 0);
}

Engine::Routine MiddlewareAudioWrapper::PlayAmbienceOneShot(std::string eventName, float minTime, float maxTime,
                                                            bool shouldPlay, std::string parameterName,
                                                            float minParameterValue, float maxParameterValue) {
    // The flag belongs to the wrapper and not to one routine. Running another with shouldPlay
    // false therefore ends a loop already under way, at its next test after the current wait.
    shouldPlayOneShot = shouldPlay;
    while (shouldPlayOneShot) {
        if (!parameterName.empty()) {
            SetParameter(parameterName, Engine::Random::range(minParameterValue, maxParameterValue));
        }
        Post(eventName);
        // The first play comes at once and each further one after a new random wait: with 2 and 5
        // the gaps lie between 2 and 5 seconds.
        co_yield Engine::Seconds(Engine::Random::range(minTime, maxTime));
    }
}

// Music

void MiddlewareAudioWrapper::PlayMusic(const std::string& musicEventName) {
    if (!shared->isInitiated) return;
    // Paused music goes on from here, and so the same name never starts twice over.
    if (musicEventName == currentMusicEventName) return ResumeMusic();
    // Needs the old name and clears it, so the new one is stored after this call.
    StopMusic();
    Post(musicEventName);
    currentMusicEventName = musicEventName;
}

void MiddlewareAudioWrapper::StopMusic() {
    if (!shared->isInitiated) return;
    StopEvent(currentMusicEventName, nullptr);
    // Forgotten, so that PlayMusic with the same name starts it anew instead of trying to resume
    // it.
    currentMusicEventName.clear();
}

// The name is kept, which lets ResumeMusic, or PlayMusic with the same name, continue the piece.
void MiddlewareAudioWrapper::PauseMusic() { PauseEvent(currentMusicEventName, 0); }
void MiddlewareAudioWrapper::ResumeMusic() { ResumeEvent(currentMusicEventName, 0); }

// The mix

void MiddlewareAudioWrapper::SetState(const std::string& stateGroup, float duration) {
    const auto events = SoundEvents::current();
    if (!shared->isInitiated || !events) return;
    events->presets.insert(stateGroup);
    // With a duration of 0 or less no timer starts, and the preset stays until RemoveState.
    if (duration > 0) Engine::start(this, CoRemoveState(stateGroup, duration));
}

Engine::Routine MiddlewareAudioWrapper::CoRemoveState(std::string name, float delay) {
    co_yield Engine::RealSeconds(delay);
    // Goes through RemoveState, which checks again after the wait that the wrapper and the sounds
    // are still there.
    RemoveState(name);
}

// The group is ignored: presets are known by one name only, and the state name serves as that.
void MiddlewareAudioWrapper::SetState(const std::string&, const std::string& stateName, float duration) {
    Log::warning("Consider using SetState(string stateNameGroup) instead");
    SetState(stateName, duration);
}

void MiddlewareAudioWrapper::RemoveState(const std::string& stateNameGroup) {
    const auto events = SoundEvents::current();
    if (shared->isInitiated && events) events->presets.erase(stateNameGroup);
}

void MiddlewareAudioWrapper::SetSwitch(const std::string& eventNameGroupName,
                                       const std::string& componentNameSwitchState, SceneObject go) {
    // The target is passed on as given; unlike in Post, the wrapper's object does not stand in for
    // a missing one.
    PostNow(
        {.event = eventNameGroupName, .action = SoundAction::Switch, .target = go, .state = componentNameSwitchState});
}

// Sets nothing, since parameters here belong to an event; the overloads below take its name.
void MiddlewareAudioWrapper::SetParameter(const std::string&, float) {
    Log::warning("Global parameters belong to another kind of audio middleware. Name an event.");
}

void MiddlewareAudioWrapper::SetParameter(const std::string& eventName, const std::string& parameterName, float value) {
    SetParameter(eventName, parameterName, value, nullptr);
}

void MiddlewareAudioWrapper::SetParameter(const std::string& eventName, const std::string& parameterName, float value,
                                          SceneObject go) {
    if (const auto events = SoundEvents::current()) events->setParameter(eventName, parameterName, value, go);
}

// The listener

void MiddlewareAudioWrapper::RefreshAudioListener() {
    const auto camera = Engine::Camera::main();
    const auto listener = camera ? camera->get<Engine::SoundListener>() : nullptr;
    // Removes a listener that sits on the main camera itself, so that it does not compete with the
    // wrapper's own.
    if (listener) Engine::destroy(listener);
}

AudioWrappers::Core::IAudioWrapper::SceneObject MiddlewareAudioWrapper::GetActiveListener() {
    // Null until a listener exists, so callers have to test the result.
    return audioListener ? audioListener->object() : nullptr;
}
