/*
 * Plays recordings through SDL_mixer. A voice asked for gets a number at once, while its file is
 * decoded in the background; step later puts it on a channel. Until then its volume and pause are
 * only remembered, and begin applies them. Decoded recordings are shared by all voices of a file,
 * and long ones are freed when no voice uses them.
 */
#include "engine/sound/speakers.h"

#include "engine/log/log.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <algorithm>
#include <mutex>

namespace Engine {

constexpr int Channels = 64;
// Two mebibytes, about 12 seconds of 16-bit stereo at 44100 samples a second.
constexpr Uint32 Long = 2 << 20; // bytes

// Rounds to the nearest step of the library, whose full volume is 128: 0.7 becomes 90.
static int toMixer(float volume) { return int(std::clamp(volume, 0.f, 1.f) * MIX_MAX_VOLUME + 0.5f); }

static Speakers* running = nullptr;
Speakers* Speakers::current() { return running; }

static bool open() {
    return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024) == 0;
}

Speakers::Speakers() {
    running = this;
    m_isOpen = open();
    if (!m_isOpen) { // a device that plays to nobody
        // The driver is chosen when the subsystem starts, so it has to be shut down before the
        // hint can count.
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
        m_isOpen = open();
    }
    if (m_isOpen) {
        Mix_AllocateChannels(Channels);
    } else {
        Log::warning("There will be no sound: " + std::string(SDL_GetError()));
    }
}

Speakers::~Speakers() {
    running = nullptr;
    if (m_isOpen) Mix_HaltChannel(-1);
    // After the channels are halted, since they play from this memory, and before the library that
    // frees it is closed.
    m_recordings.clear();
    if (m_isOpen) Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

// Returns 0 when nothing can play; callers keep that as the number of a silent voice.
int Speakers::play(const Ref<SoundFile>& file, bool loops, float volume) {
    if (!m_isOpen || !file) return 0;
    freeLongOnes();
    auto& recording = m_recordings[file.id()];
    if (!recording) {
        // The task owns a copy of the bytes, because the library reads from them without copying.
        // The 1 lets it close the reader itself.
        recording = Background::run([path = file->path(), bytes = file->bytes()] {
            static std::mutex oneAtATime; // the library keeps a list of its decoders without a lock
            const std::lock_guard guard(oneAtATime);
            Mix_Chunk* decoded = Mix_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1);
            if (!decoded) Log::error(path + ": " + Mix_GetError());
            return Recording(decoded, Mix_FreeChunk);
        });
    }
    m_voices.push_back({++m_lastNumber, file.id(), -1, loops, false, volume});
    return m_lastNumber;
}

Speakers::Voice* Speakers::find(int voice) {
    const auto found =
        std::find_if(m_voices.begin(), m_voices.end(), [=](const Voice& one) { return one.number == voice; });
    return found == m_voices.end() ? nullptr : &*found;
}

void Speakers::setVolume(int voice, float volume) {
    Voice* found = find(voice);
    // The volume is sent every frame, so an unchanged one is dropped here.
    if (!found || found->volume == volume) return;
    found->volume = volume;
    if (found->channel >= 0) Mix_Volume(found->channel, toMixer(volume));
}

void Speakers::setPaused(int voice, bool paused) {
    Voice* found = find(voice);
    if (!found) return;
    found->isPaused = paused;
    // While everything is paused only the wish is noted; pauseAll goes by it when it resumes.
    if (found->channel < 0 || m_isPaused) return;
    paused ? Mix_Pause(found->channel) : Mix_Resume(found->channel);
}

// A voice that still waits for its recording just leaves the list and never starts.
void Speakers::stop(int voice) {
    if (const Voice* found = find(voice); found && found->channel >= 0) Mix_HaltChannel(found->channel);
    letEnd(voice);
}

// Forgets the voice but leaves its channel playing; the channel can be taken again once it falls
// silent.
void Speakers::letEnd(int voice) {
    std::erase_if(m_voices, [=](const Voice& one) { return one.number == voice; });
}

void Speakers::pauseAll(bool paused) {
    m_isPaused = paused;
    if (!m_isOpen) return;
    if (paused) return Mix_Pause(-1);
    for (const Voice& voice : m_voices) {
        if (voice.channel >= 0 && !voice.isPaused) Mix_Resume(voice.channel);
    }
}

void Speakers::step() {
    for (Voice& voice : m_voices) {
        if (voice.channel != Voice::Waiting) continue;
        const auto& recording = m_recordings[voice.file];
        if (!recording->isDone()) continue;
        // Set before the attempt, so a voice whose file failed to decode or that finds no free
        // channel stays silent and is not tried again.
        voice.channel = Voice::Silent;
        if (recording->result()) begin(voice, *recording->result());
    }
}

void Speakers::begin(Voice& voice, Mix_Chunk& recording) {
    // One that has just come to its end belongs to its voice until that is over on our clock.
    const auto isFree = [this](int channel) {
        return !Mix_Playing(channel) &&
               std::none_of(m_voices.begin(), m_voices.end(), [=](const Voice& one) { return one.channel == channel; });
    };
    for (int channel = 0; channel < Channels; ++channel) {
        if (!isFree(channel)) continue;
        voice.channel = Mix_PlayChannel(channel, &recording, voice.loops ? -1 : 0);
        Mix_Volume(channel, toMixer(voice.volume));
        // A voice may have been paused while its file was still being decoded.
        if (voice.isPaused || m_isPaused) Mix_Pause(channel);
        return;
    }
}

// Music takes ten megabytes a minute. What nobody plays any more can be decoded again.
void Speakers::freeLongOnes() {
    std::erase_if(m_recordings, [this](const auto& entry) {
        const auto& [file, recording] = entry;
        // Short recordings stay for quick reuse, and failed ones stay so that a broken file is not
        // decoded again at each play.
        if (!recording->isDone() || !recording->result() || recording->result()->alen < Long) return false;
        return std::none_of(m_voices.begin(), m_voices.end(), [&](const Voice& voice) { return voice.file == file; });
    });
}

} // namespace Engine
