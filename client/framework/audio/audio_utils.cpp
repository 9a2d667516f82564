/*
 * Keeps the player's choices for effects and music, applies them to the sounds and shows them on
 * toggle buttons. A click flips the setting, which is applied at once in two ways: as an event for
 * the audio scripts that fades the master volume, and as a Volume parameter. Saving is separate
 * and happens when the app loses focus or pauses and when the component is destroyed.
 */
#include "client/framework/audio/audio_utils.h"

#include "base/fields.h"
#include "client/framework/audio/audio_event_args.h"
#include "client/framework/audio/audio_wrapper.h"
#include "engine/content/files.h"
#include "engine/interface/button.h"

using AudioWrappers::Core::AudioWrapper;

// Settings

void AudioUtils::SetIsSoundEnabled(bool enabled) {
    m_settings.soundEnabled = enabled;
    UpdateSoundVolume();
}

void AudioUtils::SetIsMusicEnabled(bool enabled) {
    m_settings.musicEnabled = enabled;
    UpdateMusicVolume();
}

std::string AudioUtils::SaveFile() { return Engine::Folders::persistent() + "/audioSettings.json"; }

void AudioUtils::Load() {
    // Reset first, so that a missing or damaged file leaves both switched on.
    m_settings = {};
    try {
        if (const auto text = Engine::Files::read(SaveFile())) m_settings = Base::fromJson<Settings>(*text);
    } catch (const std::exception&) {
        // A damaged file counts as none.
    }
}

void AudioUtils::Save() const {
    const std::string byteOrderMark = "\xEF\xBB\xBF";
    if (!Engine::Files::write(SaveFile(), byteOrderMark + Base::toJson(m_settings))) {
        Engine::Log::error("Failed to save audio settings: cannot write " + SaveFile());
    }
}

void AudioUtils::OnAwake() {
    SingletonBehaviour::OnAwake();
    Load();
}

void AudioUtils::OnDestroy() {
    // Saves before the base class takes the singleton down.
    Save();
    SingletonBehaviour::OnDestroy();
}

void AudioUtils::appFocused(bool isFocused) {
    if (!isFocused) Save();
}

void AudioUtils::appPaused(bool isPaused) {
    if (isPaused) Save();
}

// Volumes

static void SetBus(const char* event, bool isOn) {
    // Without a wrapper the call is dropped, but the choice stays in the settings and
    // UpdateVolumes can apply it later.
    if (const auto audio = AudioWrapper::Instance()) audio->SetParameter(event, "Volume", isOn ? 1 : 0);
}

void AudioUtils::UpdateMusicVolume() const {
    GameSpecificAudioMixer::SetMusicOn(m_settings.musicEnabled, FADE_DURATION);
    SetBus("MUSIC", m_settings.musicEnabled);
}

void AudioUtils::UpdateSoundVolume() const {
    GameSpecificAudioMixer::SetSoundOn(m_settings.soundEnabled, FADE_DURATION);
    SetBus("SFX", m_settings.soundEnabled);
}

void AudioUtils::UpdateVolumes() const {
    UpdateMusicVolume();
    UpdateSoundVolume();
}

// Sends 0 as the volume when on and -80 when off. Args is the record type that the script's
// operation expects, since the script checks it by a dynamic cast.
template<class Args> static void PostMasterVolume(const char* name, const char* bus, bool isOn, float fadeTime) {
    const auto audio = AudioWrapper::Instance();
    if (audio) audio->PostEventArgs(name, std::make_shared<Args>(nullptr, bus, isOn ? 0.f : -80.f, fadeTime));
}

void GameSpecificAudioMixer::SetMusicOn(bool enable, float fadeTime) {
    PostMasterVolume<ToggleMusicMasterVolumeAudioEventArgs>("ToggleMusicMasterVolume", "MUSIC", enable, fadeTime);
}

void GameSpecificAudioMixer::SetSoundOn(bool enable, float fadeTime) {
    PostMasterVolume<ToggleSFXMasterVolumeAudioEventArgs>("ToggleSFXMasterVolume", "SFX", enable, fadeTime);
}

// Sends only the master volume events; UpdateVolumes in AudioUtils also sets the Volume
// parameters.
void GameSpecificAudioMixer::UpdateAudioLevels() {
    const auto settings = AudioUtils::Instance();
    SetMusicOn(settings->IsMusicEnabled(), AudioUtils::FADE_DURATION);
    SetSoundOn(settings->IsSoundEnabled(), AudioUtils::FADE_DURATION);
}

// The button

void AudioToggle::OnStart() {
    Behaviour::OnStart();
    get<Engine::Button>()->click.add(Base::Callback<void()>::of<&AudioToggle::Clicked>(this));
    UpdateState();
}

void AudioToggle::UpdateState() {
    const auto settings = AudioUtils::Instance();
    // Exactly one of the two graphics is enabled, so the button shows the setting and not its own
    // clicks.
    const bool isOn = (m_audioType == AudioType::Music && settings->IsMusicEnabled()) ||
                      (m_audioType == AudioType::Sound && settings->IsSoundEnabled());
    m_enabledGraphic->setEnabled(isOn);
    m_disabledGraphic->setEnabled(!isOn);
}

void AudioToggle::Clicked() {
    const auto settings = AudioUtils::Instance();
    if (m_audioType == AudioType::Music) settings->SetIsMusicEnabled(!settings->IsMusicEnabled());
    if (m_audioType == AudioType::Sound) settings->SetIsSoundEnabled(!settings->IsSoundEnabled());
    // Comes after the change, because the graphics are read back from the settings.
    UpdateState();
}
