#pragma once

#include "client/framework/basic_button.h"

#include <string>

// What goes with an event for the audio scripts.
struct AudioEventArgs {
    Engine::Ref<Engine::SceneObject> SourceSceneObject; // to which the sound belongs; may be none
    std::string MappedEventName;                        // under which it was posted
};

struct ButtonAudioEventArgs : AudioEventArgs {
    Dunmere::BasicButton::ButtonSound ButtonSound;
};

// Volumes in decibels, fades in seconds.
struct ToggleMusicMasterVolumeAudioEventArgs : AudioEventArgs {
    std::string EventName;
    float Volume;
    float FadeTime;
};
struct ToggleSFXMasterVolumeAudioEventArgs : AudioEventArgs {
    std::string EventName;
    float Volume;
    float FadeTime;
};
