#pragma once

#include "engine/content/asset.h"
#include "engine/objects/scene_object.h"
#include "engine/sound/sound_file.h"
#include "engine/sound/sound_mixer.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// What an event plays.
struct SoundEntry {
    std::vector<Ref<SoundFile>> files; // one of them by chance, or the one that a switch names
    float volume = 1;
    bool loops = false;
    std::string bus;            // "MUSIC": an event whose parameter "Volume" counts for all that name it here
    float length = 0;           // in seconds; 0: that of the file
    std::vector<float> markers; // times that are told
    bool operator==(const SoundEntry&) const = default;
};
BOOST_DESCRIBE_STRUCT(SoundEntry, (), (files, volume, loops, bus, length, markers))

// Events and what they play: { "type": "Engine.SoundTable", "events": { "SFX/UI/Select": { "files": ["/sounds/tick"] }
// } }
class SoundTable final : public Asset {
public:
    std::map<std::string, SoundEntry, std::less<>> events;

private:
    BOOST_DESCRIBE_CLASS(SoundTable, (Asset), (events), (), ())
};

// A group of sounds: all that lie below its object, and those of the tables whose bus has its name.
class SoundGroup : public Component {
public:
    Ref<SoundMixer> mixer;
    std::string volume; // the parameter of the mixer, in decibels, that counts for all of them; none: none does

    void fadeOut(float seconds); // all of them, to silence and then to their end

    void enable() override;
    void disable() override;

private:
    BOOST_DESCRIBE_CLASS(SoundGroup, (Component), (mixer, volume), (), ())
};

// A sound that comes with its object. It hears events beside those of the tables, while it is active.
class Sound final : public SoundGroup {
public:
    SoundEntry sound;
    std::vector<std::string> events;

private:
    BOOST_DESCRIBE_CLASS(Sound, (SoundGroup), (sound, events), (), ())
};

// The ear of the player. There is one at a time.
class SoundListener final : public Component {
    BOOST_DESCRIBE_CLASS(SoundListener, (Component), (), (), ())
};

} // namespace Engine
