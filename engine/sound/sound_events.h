#pragma once

#include "base/callback.h"
#include "engine/sound/sound.h"

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

enum class SoundAction { Ignore, Play, Pause, Unpause, Stop, StopAll, Volume, FadeOut, Switch };

// What somebody who has played an event is told: of each sound that the event plays that it started, passed a marker
// and stopped; and at last, once, that the event is over.
enum class SoundNotice { Started, Marker, Stopped, Finished };

// All sounds are asked for by the names of events:
//
//   if (const auto events = SoundEvents::current()) events->post({.event = "SFX/UI/Select"});
//
// A start, and an end by itself, are told behind the late hooks of a frame; an end by a stop inside that post. Times
// count on the audio clock, also where nothing can be heard.
class SoundEvents final : public Component {
public:
    static Ref<SoundEvents> current(); // the active one; none before there is one

    struct Post {
        std::string event;
        SoundAction action = SoundAction::Play;
        Ref<SceneObject> target; // without one, all actions but `Play` concern the event on any object
        float value = 1;         // the volume of `Play` and `Volume`; the seconds of `FadeOut`, which then stops
        std::string state;       // of `Switch`: the name of the file to be played from now on
        Base::Callback<void(SoundNotice, const std::string& event)> callback; // of `Play`
    };
    void post(const Post& post);
    bool isPlaying(std::string_view event, const Ref<SceneObject>& target = {}) const;

    // "Volume", from 0 to 1, rules an event or a bus. Others are only kept.
    void setParameter(std::string_view event, std::string_view name, float value, const Ref<SceneObject>& target = {});
    std::optional<float> parameter(std::string_view event, std::string_view name,
                                   const Ref<SceneObject>& target = {}) const;

    // Names beside those of the tables.
    void addEvent(std::string name) { m_events.insert(std::move(name)); }
    bool hasEvent(std::string_view name) const;

    // Presets of the mix that are in force.
    std::set<std::string, std::less<>> presets;

    // A group or sound below this object, by the names on the way to it: "Master_Music_Title".
    Ref<SoundGroup> find(std::string_view path) const;

    const std::vector<Post>& posts() const { return m_posts; } // the last thousand
    struct Heard {
        std::string event;
        float volume;
    };
    std::vector<Heard> heard() const; // each sound that plays now

    static void step(); // the frame does it

    void enable() override;
    void disable() override; // everything is silent, and nobody is told

private:
    friend class SoundGroup;
    struct Playing; // an event that somebody has posted
    struct Voice;   // one of the sounds that it plays

    void play(const Post& post);
    void begin(const std::shared_ptr<Playing>& event, const SoundEntry& sound, Ref<SoundGroup> group);
    std::vector<std::shared_ptr<Voice>> voicesOf(const Post& post) const;
    float volumeOf(const Voice& voice) const;
    void fadeOut(Voice& voice, float seconds);
    static void end(Voice& voice, bool isStopped);
    void moveAll();
    static void move(Voice& voice, double now);

    std::vector<Ref<SoundTable>> m_tables;

    std::vector<std::shared_ptr<Voice>> m_voices;
    double m_time = 0; // of the last step, on the audio clock
    std::set<std::string, std::less<>> m_events;
    std::vector<Post> m_posts;

    // What was set for an event, on one object or in general.
    template<class Value> struct Setting {
        std::string event, name;
        int target; // its id, or 0
        Value value;
    };
    std::vector<Setting<float>> m_parameters;
    std::vector<Setting<std::string>> m_switches;

    BOOST_DESCRIBE_CLASS(SoundEvents, (Component), (), (), (m_tables))
};

} // namespace Engine
