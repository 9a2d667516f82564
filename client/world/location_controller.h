#pragma once

#include "client/framework/behaviour.h"

#include <string>

namespace Dunmere {

class IGameFlow;

class ILocationController {
public:
    virtual ~ILocationController() = default;
    virtual void FocusLocation(const std::string& id) = 0;
    virtual void HideLocationBackground() = 0;
    virtual const std::string& LocationId() const = 0;

    bool zoomIn = false; // the map opens zoomed out and then comes closer
};

} // namespace Dunmere

namespace Highfold {

// Where in the world the player is. No location has a look yet.
class LocationController : public Kesmar::Behaviour, public Dunmere::ILocationController {
public:
    void Init(Dunmere::IGameFlow& gameFlow) { m_gameFlow = &gameFlow; }
    void FocusLocation(const std::string& id) override { m_locationId = id; }
    void HideLocationBackground() override {}
    const std::string& LocationId() const override { return m_locationId; }

private:
    Dunmere::IGameFlow* m_gameFlow = nullptr; // on the same object or above
    std::string m_locationId;

    BOOST_DESCRIBE_CLASS(LocationController, (Kesmar::Behaviour), (), (), ())
};

} // namespace Highfold
