/*
 * Gives the sounds at and below an object one common event, once the engine's sound events exist.
 * The object joins its group before the name is made, so without an override the name follows the
 * new parent.
 */
#include "client/framework/audio/middleware_event_automator.h"

#include "engine/objects/transform.h"
#include "engine/sound/sound_events.h"

void MiddlewareEventAutomator::start() {
    if (!m_staticGroupIdentifier.empty()) (*m_staticGroups)[m_staticGroupIdentifier] = object();
    RegisterInMiddleware();
}

void MiddlewareEventAutomator::RegisterInMiddleware() {
    const auto events = Engine::SoundEvents::current();
    if (m_registered || !events) return;
    m_registered = true;

    // Below a group, its volume counts for these sounds too.
    const auto group = m_staticGroups->find(m_targetGroupIdentifier);
    if (group != m_staticGroups->end() && group->second) transform()->setParent(group->second->transform());

    const std::string name = EventName();
    events->addEvent(name);
    for (const auto& sound : getAllInChildren<Engine::Sound>(Engine::See::All)) sound->events.push_back(name);
}

std::string MiddlewareEventAutomator::EventName() const {
    if (!m_audioEventOverride.empty()) return m_audioEventOverride;
    const auto parent = transform()->parent();
    std::string name = (parent ? parent->name() + "/" : "") + this->name();
    const std::string mark = "(Clone)";
    // A template's copies share one event this way: "Lamp(Clone)/Hum" becomes "Lamp/Hum". The loop
    // also removes repeated marks, as in a copy of a copy.
    for (std::size_t at; (at = name.find(mark)) != name.npos;) name.erase(at, mark.size());
    return name;
}
