#pragma once

#include "client/framework/components/singleton_behaviour.h"
#include "engine/interface/graphic.h"

#include <string>

// Whether the player wants to hear effects and music. Kept on the device.
class AudioUtils : public Kesmar::SingletonBehaviour<AudioUtils, Kesmar::SingletonScopeGame> {
public:
    struct Settings {
        bool soundEnabled = true;
        bool musicEnabled = true;
        BOOST_DESCRIBE_CLASS(Settings, (), (soundEnabled, musicEnabled), (), ())
    };
    static constexpr float FADE_DURATION = 0.5f; // in seconds

    bool IsSoundEnabled() const { return m_settings.soundEnabled; }
    bool IsMusicEnabled() const { return m_settings.musicEnabled; }
    void SetIsSoundEnabled(bool enabled);
    void SetIsMusicEnabled(bool enabled);

    static std::string SaveFile();
    void Load(); // does not apply them
    void Save() const;

    void UpdateMusicVolume() const;
    void UpdateSoundVolume() const;
    void UpdateVolumes() const;

    void OnAwake() override;
    void OnDestroy() override;
    void appFocused(bool isFocused) override;
    void appPaused(bool isPaused) override;

private:
    Settings m_settings;

    BOOST_DESCRIBE_CLASS(AudioUtils, (Kesmar::Behaviour), (), (), ())
};

// Sets the volumes of whole buses.
class GameSpecificAudioMixer {
public:
    static void SetMusicOn(bool enable, float fadeTime);
    static void SetSoundOn(bool enable, float fadeTime);
    static void UpdateAudioLevels();
};

// On a button that switches effects or music on and off.
class AudioToggle : public Kesmar::Behaviour {
public:
    enum class AudioType : int { Sound = 0, Music = 1 };

    void OnStart() override;
    void UpdateState();
    void Clicked();

private:
    Engine::Ref<Engine::Graphic> m_enabledGraphic, m_disabledGraphic;
    AudioType m_audioType = AudioType::Sound;

    BOOST_DESCRIBE_CLASS(AudioToggle, (Kesmar::Behaviour), (), (), (m_enabledGraphic, m_disabledGraphic, m_audioType))
};
BOOST_DESCRIBE_ENUM(AudioToggle::AudioType, Sound, Music)
