#pragma once

#include "engine/loop/background.h"
#include "engine/sound/sound_file.h"

#include <memory>
#include <unordered_map>
#include <vector>

struct Mix_Chunk;

namespace Engine {

// What can be heard. Without a device, or when it is closed, all of it does nothing. Only the engine includes this.
class Speakers {
public:
    Speakers();
    ~Speakers();
    Speakers(const Speakers&) = delete;
    static Speakers* current(); // null in a silent run

    // A number for the other functions. It begins when the file has been decoded on another thread.
    int play(const Ref<SoundFile>& file, bool loops, float volume);
    void setVolume(int voice, float volume);
    void setPaused(int voice, bool paused);
    void stop(int voice);
    void letEnd(int voice); // by itself

    void pauseAll(bool paused);
    void step();

private:
    using Recording = std::shared_ptr<Mix_Chunk>;
    struct Voice {
        static constexpr int Waiting = -1, Silent = -2; // in place of a channel
        int number;
        int file; // the id of its asset
        int channel = Waiting;
        bool loops;
        bool isPaused = false;
        float volume;
    };
    Voice* find(int voice);
    void begin(Voice& voice, Mix_Chunk& recording);
    void freeLongOnes();

    bool m_isOpen = false, m_isPaused = false;
    int m_lastNumber = 0;
    std::vector<Voice> m_voices;
    std::unordered_map<int, std::shared_ptr<Background::Work<Recording>>> m_recordings; // by the ids of files
};

} // namespace Engine
