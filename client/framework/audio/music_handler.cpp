/*
 * Runs the game's music as a small state machine that update moves on by the audio clock. A
 * context either starts a piece at once or notes one in m_possibleNewMusic with a wait in
 * m_transitionTime. Schedule counts that wait down and calls PlayMusic, which turns a context into
 * an event, fades out the old piece and posts the new one. When a piece is over, MusicNotice may
 * note its successor. All this shares one static state, and PlayMusic resets several of its
 * fields, so callers set those after it.
 */
#include "client/framework/audio/music_handler.h"

#include "client/framework/audio/audio_mixer_wrapper.h"
#include "client/framework/audio/audio_wrapper.h"
#include "engine/log/log.h"
#include "engine/math/random.h"

#include <algorithm>
#include <cmath>

using Engine::Random;
using Engine::SoundAction;
using Engine::SoundEvents;
using Engine::SoundNotice;
using Highfold::CutsceneActionType;

static const std::string Title = "Music/Title", IntroCutscene = "Music/IntroCutscene", Intro = "Music/Intro",
                         Metagame = "Music/Metagame/Metagame", Ingame = "Music/Ingame/Ingame";

// Without sound events the post is lost, not kept for later.
static void PostSound(const SoundEvents::Post& post) {
    if (const auto events = SoundEvents::current()) events->post(post);
}

static void StopAll(const std::string& event) { PostSound({.event = event, .action = SoundAction::StopAll}); }

static bool IsOver(SoundNotice notice) { return notice == SoundNotice::Finished || notice == SoundNotice::Stopped; }

// Contexts

void MusicContext::StartContext() {
    // Called from start, enable and update, so the flag is what keeps a context from being started
    // again each frame or when the object is enabled anew.
    if (m_started || !AudioWrappers::Core::AudioWrapper::Instance()) return;
    MusicHandler::ContextStart(m_audioEvent);
    m_started = true;
}

void MusicHandler::ContextStart(const std::string& startedContext) {
    State& now = *state;
    // This must read the old context before it is replaced below. Starting the same level context
    // again leaves its music alone.
    if (startedContext != now.m_activeContext && now.m_activeContext == Ingame) {
        FadeOut(now.m_activeMusic, GetContextEndTransitionTime(startedContext));
    }
    now.m_metagameRequestedAfterSeconds = 0;

    if (startedContext == IntroCutscene) {
        if (!now.m_introCutsceneStarted) {
            FadeOut(now.m_activeMusic, 2);
            // The order matters. The fade of 2 seconds is already running when PlayMusic asks for
            // its own half second, so the longer one stays. PlayMusic also clears the voices, the
            // next piece and the wait, so these are set after it.
            PlayMusic(Intro, "", 0);
            FadeIn(now.m_activeMusic, 2.5f);
            PlayIntroVoiceOvers();
            now.m_introCutsceneStarted = true;
            now.m_possibleNewMusic = Metagame;
            now.m_transitionTime = 10;
        }
    } else if (startedContext == Title) {
        if (!now.m_playTitleWhenTriggered) return;
        PlayMusic(Title, "", -1);
        now.m_playTitleWhenTriggered = false;
        now.m_transitionTime = 0;
    } else if (startedContext == Metagame) {
        // While intro voices are still to come nothing is requested here; the end of the last
        // voice makes the request instead.
        if (now.m_introVoiceOvers.empty()) now.m_metagameRequestedAfterSeconds = 3;
        return; // it becomes the active one when its music starts
    } else if (startedContext == Ingame) {
        StopVoiceOvers(); // of a film that has given way to the level
        now.m_possibleNewMusic = Ingame;
        // Coming from the metagame, the wait is left as it is. If it is 0, Schedule does not count
        // it down, and the level music follows when the current piece ends and MusicNotice sets a
        // wait.
        if (now.m_activeContext != Metagame) {
            now.m_transitionTime = GetContextEndTransitionTime(now.m_activeContext);
        }
    } else if (now.m_activeMusic != Title) {
        PlayMusic(startedContext, "", -1);
    } else {
        now.m_possibleNewMusic = startedContext;
        now.m_transitionTime = GetContextEndTransitionTime(startedContext);
    }
    now.m_activeContext = startedContext;
}

void MusicHandler::CheckMetagameStart() {
    State& now = *state;
    // The old context is kept because it decides below how the change sounds: after the title 1
    // second and the title's own transition, after a level 3 seconds and a random one.
    const std::string before = std::exchange(now.m_activeContext, Metagame);
    if (now.m_activeMusic.starts_with("Music/Metagame")) {
        // Back from a level before its music began: it must not begin here.
        if (now.m_possibleNewMusic == Ingame) now.m_possibleNewMusic = Metagame;
        return;
    }
    now.m_possibleNewMusic = Metagame;
    if (!now.m_introVoiceOvers.empty()) {
        now.m_transitionTime = 10;
        return;
    }
    now.m_transitionTime = before == Title ? 1 : 3;
    if (before == Title) now.m_possibleNewMusic = "Music/Transitions/Title";
    if (before == Ingame) now.m_possibleNewMusic = GetRandomTransition();
    FadeOut(now.m_activeMusic, now.m_transitionTime);
    // A copy is needed, since PlayMusic takes a reference and clears m_possibleNewMusic itself.
    const std::string music = now.m_possibleNewMusic;
    PlayMusic(music, Metagame, 0);
    FadeIn(now.m_activeMusic, 1);
    now.m_transitionTime = 0;
}

float MusicHandler::GetContextEndTransitionTime(const std::string& context) {
    if (state->m_activeMusic == Intro) return 2;
    return context == Metagame ? Random::range(3.f, 6.f) : 3;
}

// An empty result means that nothing is scheduled when the piece ends. Level music gets that
// result, so it is followed by silence until Schedule's limit is reached.
std::string MusicHandler::GetContinuationFor(const std::string& music) {
    const std::string& context = state->m_activeContext;
    const bool goesOn = music.starts_with("Music/Metagame") && (context == Metagame || context == Ingame);
    return goesOn ? context : "";
}

std::string MusicHandler::GetRandomTransition() {
    return Random::value() < 0.5f ? "Music/Transitions/General1" : "Music/Transitions/General2";
}

static std::string MoodOf(CutsceneActionType actionType) {
    switch (actionType) {
    case CutsceneActionType::Use:
        return "Mystic";
    case CutsceneActionType::ParanormalUse:
    case CutsceneActionType::ParanormalLook:
    case CutsceneActionType::ParanormalTalk:
        return "Ghost";
    case CutsceneActionType::Look:
    case CutsceneActionType::Talk:
        return "General";
    case CutsceneActionType::Go:
    case CutsceneActionType::Dog:
        return "Sneaky";
    default:
        return "New";
    }
}

void MusicHandler::CutSceneAction(CutsceneActionType actionType, int chapterNumber) {
    state->m_chapterNumber = chapterNumber;
    CutSceneAction(actionType);
}

void MusicHandler::CutSceneAction(CutsceneActionType actionType) {
    State& now = *state;
    // If it is silent and a metagame piece is more than 2 seconds away, the action brings it
    // forward, so that its mood is heard soon after the action.
    if (!now.m_music_playing && now.m_transitionTime > 2 && now.m_possibleNewMusic.starts_with("Music/Metagame")) {
        now.m_transitionTime = Random::range(1.f, 2.f);
    }
    now.m_alternativeMetaCategoryWeight = 1;
    now.m_alternativeMetaCategory = MoodOf(actionType);
}

// Pieces

std::string MusicHandler::Resolve(const std::string& audioEventOrContext) {
    State& now = *state;
    if (audioEventOrContext == Metagame) {
        std::string mood = "New";
        if (!now.m_alternativeMetaCategory.empty() && Random::value() < now.m_alternativeMetaCategoryWeight) {
            mood = now.m_alternativeMetaCategory;
            now.m_alternativeMetaCategoryWeight *= 0.666f;
        }
        return "Music/Metagame/" + mood;
    }
    if (audioEventOrContext == Ingame) return Ingame + (now.m_chapterNumber % 2 == 1 ? "1" : "2");
    return audioEventOrContext;
}

void MusicHandler::PlayMusic(const std::string& audioEventOrContext, const std::string& continuation,
                             float startingVolume) {
    State& now = *state;
    const std::string event = Resolve(audioEventOrContext);
    // A metagame request always goes on to a new start, even if the same mood was drawn. Anything
    // else that is already playing is left to run, with the continuation it was first given.
    if (audioEventOrContext != Metagame && event == now.m_activeMusic && now.m_music_playing) return KeepPlaying();

    StopVoiceOvers();
    // This has to come before m_music_playing and m_activeMusic are set, because FadeOut must see
    // whether the old piece is still sounding, and under which name.
    if (audioEventOrContext != now.m_playedAudioEventOrContext) FadeOut(now.m_activeMusic, 0.5f);
    now.m_playedAudioEventOrContext = audioEventOrContext;
    if (startingVolume < 0) startingVolume = GetEventVolumeFactor(event);
    now.m_music_not_playing_seconds = 0;
    // Set at once, without waiting for the notice, so that Schedule does not count the time until
    // then as silence.
    now.m_music_playing = true;
    now.m_transitionTime = 0;
    PostSound({.event = event,
               .value = startingVolume,
               .callback = [continuation](SoundNotice notice, const std::string& name) {
                   MusicNotice(notice, name, continuation);
               }});
    PostSound({.event = event, .action = SoundAction::Volume, .value = startingVolume});
    now.m_activeMusic = event;
    now.m_possibleNewMusic.clear();
}

// If it was fading out, it comes back from where it is.
void MusicHandler::KeepPlaying() {
    State& now = *state;
    if (now.m_fadeOut.seconds == 0 || now.m_fadeOut.event != now.m_activeMusic) return;
    // Carrying over the remaining share avoids a jump in volume. With 0.5 of 2 seconds elapsed,
    // 0.75 is left, and the new fade of 1 second starts at 0.75. Ending the fade-out first keeps
    // MoveFades from stopping the piece.
    const float left = 1 - now.m_fadeOut.elapsed / now.m_fadeOut.seconds;
    now.m_fadeOut.seconds = 0;
    FadeIn(now.m_activeMusic, 1);
    now.m_fadeIn.elapsed = left; // of that second
}

void MusicHandler::PlayStinger(const std::string& event) {
    FadeOut(state->m_activeMusic, 1);
    // The stinger does not become the active music and has no callback, so its end schedules
    // nothing.
    PostSound({.event = event, .value = GetEventVolumeFactor(event)});
}

void MusicHandler::MusicNotice(SoundNotice notice, const std::string& event, const std::string& continuation) {
    State& now = *state;
    if (event != now.m_activeMusic) return; // it has given way to that
    if (notice == SoundNotice::Started) now.m_music_playing = true;
    if (!IsOver(notice)) return;
    now.m_music_playing = false;
    if (continuation.empty()) return;
    // The continuation was fixed when the piece was posted. If a level has begun since then, its
    // music takes precedence.
    now.m_possibleNewMusic = now.m_activeContext == Ingame ? Ingame : continuation;
    now.m_transitionTime = GetContextEndTransitionTime(now.m_activeContext);
}

// Voices

void MusicHandler::StopVoiceOvers() {
    State& now = *state;
    if (!now.m_activeVoiceOver.empty()) {
        PostSound({.event = now.m_activeVoiceOver, .action = SoundAction::FadeOut, .value = 2});
    }
    now.m_activeVoiceOver.clear();
    now.m_introVoiceOvers.clear();
}

void MusicHandler::PlayIntroVoiceOvers() {
    StopVoiceOvers();
    constexpr float delays[] = {0.81666666f, 3.3553333f, 6.6833334f, 15.833333f, 20.766666f,
                                23.761782f,  27.416666f, 32.20978f,  35.516666f};
    // The delays all count from the same moment, not from one voice to the next. The numbers come
    // from the size of the list, which StopVoiceOvers has just emptied, and give "Intro01" to
    // "Intro09".
    for (const float delay : delays) {
        const std::string number = std::to_string(state->m_introVoiceOvers.size() + 1);
        state->m_introVoiceOvers.push_back({"SFX/Characters/Maren/Intro/Intro0" + number, delay});
    }
}

void MusicHandler::MoveVoiceOvers(float seconds) {
    auto& voices = state->m_introVoiceOvers;
    // Runs backwards so that erasing an entry does not shift those still to be visited. A negative
    // argument, as from DelayVoiceOvers, lengthens the waits.
    for (std::size_t i = voices.size(); i-- > 0;) {
        if ((voices[i].m_delayRemaining -= seconds) >= 0) continue;
        const std::string event = voices[i].m_audioEvent;
        if (voices.size() == 1) {
            // Only the last voice needs a callback: its end requests the metagame in 3 seconds,
            // unless a level has become active in the meantime.
            PostSound({.event = event, .callback = [](SoundNotice notice, const std::string&) {
                           if (IsOver(notice) && state->m_activeContext != Ingame)
                               state->m_metagameRequestedAfterSeconds = 3;
                       }});
        } else if (const auto audio = AudioWrappers::Core::AudioWrapper::Instance()) {
            audio->PostEvent(event);
        }
        state->m_activeVoiceOver = event;
        voices.erase(voices.begin() + std::ptrdiff_t(i));
    }
}

// Volumes

float MusicHandler::GetEventVolumeFactor(const std::string& audioEventName) {
    struct Kind {
        const char* prefix;
        const char* parameter; // of the mixer, in decibels
        float factor;          // without a mixer
    };
    // The first matching prefix wins, so the general "Music" has to stay last. "Music/In" covers
    // the intro as well as the levels.
    static constexpr Kind kinds[] = {
        {"Music/Trans", "stingers_volume", 0.35481375f},
        {"Music/Sting", "stingers_volume", 0.35481375f},
        {"Music/In", "ingame_volume", 0.3981066f},
        {"Music/Meta", "metagame_volume", 1},
        {"Music", "MUSIC_volume", 1},
    };
    if (audioEventName.empty()) return 1;
    const auto mixer = AudioMixerWrapper::Instance();
    for (const Kind& kind : kinds) {
        if (!audioEventName.starts_with(kind.prefix)) continue;
        // Turns decibels into a linear factor: 0 dB gives 1, and -8 dB gives about 0.398.
        return mixer ? std::pow(10.f, mixer->GetParameter(kind.parameter) / 20) : kind.factor;
    }
    return mixer ? std::pow(10.f, 1 / 20.f) : 1;
}

void MusicHandler::FadeOut(const std::string& eventName, float seconds) {
    if (!state->m_music_playing) return; // it would end what begins under that name meanwhile
    Fade& fade = state->m_fadeOut;
    // There is room for one fade-out only. Asking again for the same event keeps the running fade
    // and its length; another event cuts the first one off at once.
    if (fade.seconds > 0) {
        if (fade.event == eventName) return;
        fade.seconds = 0;
        StopAll(fade.event);
    }
    const float volume = GetEventVolumeFactor(eventName);
    fade = {eventName, seconds, 0, volume, volume};
}

void MusicHandler::FadeIn(const std::string& eventName, float seconds) {
    // The posted volume starts at 0, so the caller should have started the piece silently, as
    // PlayMusic does with a starting volume of 0.
    state->m_fadeIn = {eventName, seconds, 0, GetEventVolumeFactor(eventName), 0};
}

bool MusicHandler::Fade::Post(float volume) {
    volume = std::clamp(volume, 0.f, 1.f);
    // The ends 0 and 1 are posted however small the step. In between, after 0.40 was posted, 0.39
    // is skipped and 0.37 goes out.
    const bool isEnd = volume <= 0 || volume >= 1;
    const float difference = std::abs(volume - postedVolume);
    if (difference == 0 || (!isEnd && difference < m_fadeGranularity)) return false;
    PostSound({.event = event, .action = SoundAction::Volume, .value = volume});
    postedVolume = volume;
    return true;
}

void MusicHandler::MoveFades(float seconds) {
    State& now = *state;
    if (Fade& fade = now.m_fadeOut; fade.seconds > 0) {
        fade.elapsed += seconds;
        if (fade.elapsed >= fade.seconds) {
            fade.seconds = 0;
            StopAll(fade.event);
        } else {
            // With a factor of 0.4 and 0.5 of 2 seconds elapsed, this asks for 0.3.
            fade.Post(fade.volumeFactor * (1 - fade.elapsed / fade.seconds));
        }
    }
    if (Fade& fade = now.m_fadeIn; fade.seconds > 0) {
        fade.elapsed += seconds;
        if (fade.elapsed >= fade.seconds) {
            fade.seconds = 0;
        } else if (fade.Post(fade.volumeFactor * fade.elapsed / fade.seconds) && fade.postedVolume > 0) {
            now.m_music_playing = true;
            now.m_music_not_playing_seconds = 0;
        }
    }
}

void MusicHandler::MapActions() {
    MapAction(&MusicHandler::ToggleMusicMasterVolume, "ToggleMusicMasterVolume");
    MapAction(&MusicHandler::ToggleSFXMasterVolume, "ToggleSFXMasterVolume");
}

void MusicHandler::CheckStart() {
    const auto events = SoundEvents::current();
    // The flag is set only once there are sound events, so update tries again until then. After
    // that the volumes are not reset here, which would undo a later toggle.
    if (m_started || !events) return;
    m_started = true;
    events->setParameter("SFX", "Volume", 1);
    events->setParameter("MUSIC", "Volume", 1);
}

void MusicHandler::ToggleMusicMasterVolume(const ToggleMusicMasterVolumeAudioEventArgs& args) {
    Engine::Log::info(args.EventName);
    if (const auto events = SoundEvents::current()) events->setParameter("MUSIC", "Volume", args.Volume);
}

void MusicHandler::ToggleSFXMasterVolume(const ToggleSFXMasterVolumeAudioEventArgs& args) {
    if (const auto events = SoundEvents::current()) events->setParameter("SFX", "Volume", args.Volume);
}

// Time

void MusicHandler::update() {
    if (!m_started) CheckStart();
    State& now = *state;
    const double time = Engine::Time::audio();
    if (now.m_previousDspTime == 0) now.m_previousDspTime = time;
    float passed = float(time - now.m_previousDspTime);
    if (passed >= 0.001f) {
        // The reference time moves only when a step counts. Three steps of 0.4 ms thus pass as one
        // of 1.2 ms, and nothing is lost.
        now.m_previousDspTime = time;
    } else {
        passed = 0; // short steps add up
    }
    // Voices get the full time, so they keep to the clock even after a hitch. If 0.5 seconds have
    // passed, they move by 0.5 but fades and waits by 0.1.
    MoveVoiceOvers(passed);
    const float step = std::min(passed, 0.1f); // after a hitch the music still fades
    MoveFades(step);
    Schedule(step);
}

void MusicHandler::Schedule(float seconds) {
    State& now = *state;
    if (!now.m_introVoiceOvers.empty()) {
        // Holds everything back while voices are to come. Once the last has left the list, the 60
        // seconds begin to run as a fallback, in case its end requests nothing.
        now.m_transitionTime = 60;
        now.m_metagameRequestedAfterSeconds = 0;
    } else if (now.m_metagameRequestedAfterSeconds > 0) {
        now.m_metagameRequestedAfterSeconds -= seconds;
        if (now.m_metagameRequestedAfterSeconds <= 0) {
            CheckMetagameStart();
            now.m_metagameRequestedAfterSeconds = 0;
        }
    } else if (!now.m_possibleNewMusic.empty() && now.m_transitionTime > 0) {
        now.m_transitionTime -= seconds;
        if (now.m_transitionTime <= 0) {
            const std::string music = now.m_possibleNewMusic;
            PlayMusic(music, GetContinuationFor(music), -1);
            now.m_possibleNewMusic.clear();
        }
    } else if (!now.m_music_playing) {
        now.m_music_not_playing_seconds += seconds;
        if (now.m_music_not_playing_seconds >= m_maximum_seconds_of_silence) {
            now.m_possibleNewMusic = now.m_activeContext;
            // For a level this is 3 + 4 seconds after the 150 of silence, so its music returns
            // after about 157.
            now.m_transitionTime = GetContextEndTransitionTime(now.m_activeContext) + 4;
        }
    }
    if (now.m_music_playing) now.m_music_not_playing_seconds = 0;
}
