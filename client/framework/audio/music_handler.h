#pragma once

#include "client/framework/audio/audio_script.h"
#include "client/framework/signals/cutscene_action_type.h"
#include "engine/loop/per_run.h"
#include "engine/sound/sound_events.h"

#include <string>
#include <vector>

// Decides which music plays, when one piece gives way to the next, and how they fade. Scenes and the game name a
// context, such as "Music/Metagame/Metagame", from which the piece follows. What it knows outlives every scene.
class MusicHandler : public AudioScript {
public:
    static void ContextStart(const std::string& startedContext);
    static void ContextEnd(const std::string&) {}
    static void ChapterStart(int chapterNumber) { state->m_chapterNumber = chapterNumber; }
    static void CutSceneAction(Highfold::CutsceneActionType actionType, int chapterNumber);
    static void CutSceneAction(Highfold::CutsceneActionType actionType);
    static void StopVoiceOvers();
    static void DelayVoiceOvers(float seconds) { MoveVoiceOvers(-seconds); } // those still to come

    // `continuation` follows when the piece is over. A negative volume: that of the mixer.
    static void PlayMusic(const std::string& audioEventOrContext, const std::string& continuation,
                          float startingVolume);
    static void PlayStinger(const std::string& event); // in place of the active music
    static void FadeOut(const std::string& eventName, float seconds);
    static void FadeIn(const std::string& eventName, float seconds);
    static float GetEventVolumeFactor(const std::string& audioEventName);
    static float GetContextEndTransitionTime(const std::string& context);
    static std::string GetContinuationFor(const std::string& music);
    static std::string GetRandomTransition();
    static void PlayIntroVoiceOvers();
    static void CheckMetagameStart();

    void CheckStart();
    void ToggleMusicMasterVolume(const ToggleMusicMasterVolumeAudioEventArgs& args);
    void ToggleSFXMasterVolume(const ToggleSFXMasterVolumeAudioEventArgs& args);

    void start() override { CheckStart(); }
    void update() override;

protected:
    void MapActions() override;

private:
    struct DelayedPlayback {
        std::string m_audioEvent;
        float m_delayRemaining; // in seconds
    };
    struct Fade {
        std::string event;
        float seconds = 0; // 0: none is running
        float elapsed = 0;
        float volumeFactor = 1; // at its loud end
        float postedVolume = -1;

        bool Post(float volume); // skips a change too small to hear
    };
    struct State {
        std::string m_activeVoiceOver;
        std::string m_activeMusic;
        std::string m_activeContext;
        std::string m_playedAudioEventOrContext; // what the active music was asked for as
        std::string m_possibleNewMusic;          // in m_transitionTime seconds
        float m_transitionTime = 0;
        Fade m_fadeOut, m_fadeIn;
        int m_chapterNumber = 1;
        double m_previousDspTime = 0;
        bool m_introCutsceneStarted = false;
        bool m_playTitleWhenTriggered = true;
        bool m_music_playing = false;
        float m_metagameRequestedAfterSeconds = 0; // 0: not requested
        float m_music_not_playing_seconds = 0;
        float m_alternativeMetaCategoryWeight = 0; // how likely the mood of the last story action is heard again
        std::string m_alternativeMetaCategory;
        std::vector<DelayedPlayback> m_introVoiceOvers; // still to come
    };
    static constexpr float m_fadeGranularity = 0.02f;
    static constexpr float m_maximum_seconds_of_silence = 150;

    static std::string Resolve(const std::string& audioEventOrContext);
    static void KeepPlaying();
    static void MusicNotice(Engine::SoundNotice notice, const std::string& event, const std::string& continuation);
    static void MoveVoiceOvers(float seconds);
    static void MoveFades(float seconds);
    static void Schedule(float seconds);

    static inline Engine::PerRun<State> state;
    bool m_started = false;

    BOOST_DESCRIBE_CLASS(MusicHandler, (AudioScript), (), (), ())
};

// Names the music of the scene that it stands in.
class MusicContext : public Engine::Component {
public:
    void start() override { StartContext(); }
    void enable() override { StartContext(); }
    void update() override { StartContext(); }
    void disable() override {
        if (m_started) MusicHandler::ContextEnd(m_audioEvent);
    }

private:
    void StartContext(); // once, as soon as there is sound

    std::string m_audioEvent;
    bool m_started = false;

    BOOST_DESCRIBE_CLASS(MusicContext, (Engine::Component), (), (), (m_audioEvent))
};
