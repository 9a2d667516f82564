#pragma once

#include "client/framework/widgets/basic_button.h"

#include <string>
#include <utility>

// What goes with an event for the audio scripts.
struct AudioEventArgs {
    explicit AudioEventArgs(Engine::Ref<Engine::SceneObject> source) : SourceSceneObject(source) {}
    virtual ~AudioEventArgs() = default;

    Engine::Ref<Engine::SceneObject> SourceSceneObject; // to which the sound belongs; may be none
    std::string MappedEventName;                        // under which it was posted
};

// Which of the buttons' sounds is to be played.
struct ButtonAudioEventArgs : AudioEventArgs {
    ButtonAudioEventArgs(Engine::Ref<Engine::SceneObject> source, Dunmere::BasicButton::ButtonSound sound)
        : AudioEventArgs(source), ButtonSound(sound) {}

    Dunmere::BasicButton::ButtonSound ButtonSound;
};

// The volume of a whole bus, in decibels, and how many seconds it takes to get there.
struct MasterVolumeAudioEventArgs : AudioEventArgs {
    MasterVolumeAudioEventArgs(Engine::Ref<Engine::SceneObject> source, std::string eventName, float volume,
                               float fadeTime)
        : AudioEventArgs(source), EventName(std::move(eventName)), Volume(volume), FadeTime(fadeTime) {}

    std::string EventName;
    float Volume;
    float FadeTime;
};
// For the bus of the music.
struct ToggleMusicMasterVolumeAudioEventArgs : MasterVolumeAudioEventArgs {
    using MasterVolumeAudioEventArgs::MasterVolumeAudioEventArgs;
};
// For the bus of the effects.
struct ToggleSFXMasterVolumeAudioEventArgs : MasterVolumeAudioEventArgs {
    using MasterVolumeAudioEventArgs::MasterVolumeAudioEventArgs;
};
