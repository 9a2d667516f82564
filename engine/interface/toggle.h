#pragma once

#include "engine/interface/button.h"

#include <vector>

namespace Engine {

class ToggleGroup;

// A button that is on or off, and changes with each click.
class Toggle : public Button {
public:
    Event<bool> changed; // by a click, by `setOn` or by its group; never without a change

    bool isOn() const { return m_isOn; }
    void setOn(bool isOn);
    void setOnQuietly(bool isOn); // no event, also not of the one that it turns off

    const Ref<ToggleGroup>& group() const { return m_group; }
    void setGroup(Ref<ToggleGroup> group); // if it is on, it turns the others off

    // A subclass that overrides these calls them too.
    void wake() override;
    void submit() override;

private:
    void set(bool isOn, bool tells);
    void turnOthersOff(bool tells);

    bool m_isOn = false;
    Ref<SceneObject> m_mark; // active while it is on
    Ref<ToggleGroup> m_group;

    BOOST_DESCRIBE_CLASS(Toggle, (Button), (changed, setOn), (), (m_isOn, m_mark, m_group))
};

// Of its toggles at most one is on. The one that goes off tells of it before the one that goes on.
class ToggleGroup final : public Component {
public:
    bool allowsNone = false; // whether a click turns off the one that is on; code always can

    Ref<Toggle> toggleThatIsOn() const;

private:
    friend class Toggle;
    void add(Ref<Toggle> toggle);

    std::vector<Ref<Toggle>> m_toggles;

    BOOST_DESCRIBE_CLASS(ToggleGroup, (Component), (allowsNone), (), ())
};

} // namespace Engine
