#pragma once

#include "engine/loop/per_run.h"
#include "engine/objects/scene_object.h"

#include <map>
#include <string>

// Gives the sounds that come with an object an event: "Lamp/Hum" for an object "Hum" below "Lamp". So a template can
// bring its own sounds.
class MiddlewareEventAutomator : public Engine::Component {
public:
    void start() override;
    void update() override { RegisterInMiddleware(); }

private:
    void RegisterInMiddleware(); // once, as soon as there are sound events
    std::string EventName() const;

    std::string m_audioEventOverride;    // if set, the event's name instead of the path
    std::string m_staticGroupIdentifier; // under which others can join this object
    std::string m_targetGroupIdentifier; // of the object that this one joins
    bool m_registered = false;

    static inline Engine::PerRun<std::map<std::string, Engine::Ref<Engine::SceneObject>>> m_staticGroups;

    BOOST_DESCRIBE_CLASS(MiddlewareEventAutomator, (Engine::Component), (), (),
                         (m_audioEventOverride, m_staticGroupIdentifier, m_targetGroupIdentifier))
};
