/*
 * Clicks, code and groups all change a toggle through `set`, which stores the new state, turns off
 * the others in the group and only then fires its own event.
 */
#include "engine/interface/toggle.h"

#include <utility>

namespace Engine {

void Toggle::wake() {
    if (m_mark) m_mark->setActive(m_isOn);
    setGroup(m_group);
}

void Toggle::setOn(bool isOn) { set(isOn, true); }
void Toggle::setOnQuietly(bool isOn) { set(isOn, false); }

void Toggle::set(bool isOn, bool tells) {
    if (std::exchange(m_isOn, isOn) == isOn) return;
    const KeepAlive<Toggle> self(this); // a listener may destroy it
    if (m_mark) m_mark->setActive(isOn);
    if (isOn) turnOthersOff(tells);
    // A listener of another toggle may have switched this one back meanwhile, and then the event
    // would be out of date.
    if (tells && m_isOn == isOn) changed.fire(isOn);
}

void Toggle::setGroup(Ref<ToggleGroup> group) {
    if (m_group) std::erase(m_group->m_toggles, Ref(this));
    m_group = group;
    if (m_group) m_group->add(this);
    if (m_isOn) turnOthersOff(true);
}

void Toggle::turnOthersOff(bool tells) {
    if (!m_group) return;
    m_group->add(this); // it may not have woken yet
    // The loop runs over a copy, because listeners may change the group while it lasts.
    for (const Ref<Toggle>& other : std::vector(m_group->m_toggles)) {
        if (other && other.get() != this) other->set(false, tells);
    }
}

void Toggle::submit() {
    if (!isActive() || !isInteractable()) return;
    if (!m_isOn || !m_group || m_group->allowsNone) setOn(!m_isOn);
    click.fire();
}

Ref<Toggle> ToggleGroup::toggleThatIsOn() const {
    for (const Ref<Toggle>& toggle : m_toggles) {
        if (toggle && toggle->isOn()) return toggle;
    }
    return nullptr;
}

void ToggleGroup::add(Ref<Toggle> toggle) {
    // Removing the toggle before adding it prevents duplicates, and empty references go with it.
    std::erase_if(m_toggles, [&](const Ref<Toggle>& other) { return !other || other == toggle; });
    m_toggles.push_back(toggle);
}

} // namespace Engine
