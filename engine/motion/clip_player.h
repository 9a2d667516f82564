#pragma once

#include "engine/motion/clip_component.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Plays clips on its object and on what lies below it. One that is over leaves everything as it has put it.
class ClipPlayer final : public ClipComponent {
public:
    Ref<Clip> defaultClip;
    bool playsWhenEnabled = true; // the default clip

    void add(Ref<Clip> clip); // under its own name
    void removeAll();
    bool has(std::string_view name) const { return state(name) != nullptr; }
    std::shared_ptr<ClipState> state(std::string_view name) const; // none when it has no such clip
    const std::vector<std::shared_ptr<ClipState>>& states() const;

    // Each begins at its beginning. False when there is no such clip, or the player is not active.
    bool play();                                         // the default one
    bool play(std::string_view name);                    // alone
    bool blend(std::string_view name, float weight = 1); // beside the others
    bool queue(std::string_view name);                   // alone, as soon as the others are over
    void stop();

    bool isPlaying() const; // an inactive one does not
    bool isPlaying(std::string_view name) const;

    void sample(); // takes the pose of the times that the playing clips have now, and tells no events

    void enable() override;
    void disable() override { stop(); }

private:
    bool begin(const std::shared_ptr<ClipState>& state);
    bool step(float seconds) override;

    std::vector<Ref<Clip>> m_clips;
    mutable std::vector<std::shared_ptr<ClipState>> m_states; // made of them when somebody asks
    std::vector<std::shared_ptr<ClipState>> m_playing, m_waiting;

    BOOST_DESCRIBE_CLASS(ClipPlayer, (ClipComponent), (defaultClip, playsWhenEnabled), (), (m_clips))
};

} // namespace Engine
