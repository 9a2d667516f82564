#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "client/world/map_view.h"

#include <functional>
#include <memory>
#include <string>

namespace Dunmere {

namespace Data {
class LocationData;
}
class IGameFlow;

// What the level flows need to move between the locations of the world.
// Tasks may be none: then there is nothing to wait for.
class ILocationController {
public:
    using Callback = std::function<void()>;

    virtual ~ILocationController() = default;
    virtual std::string LocationId() const = 0;
    virtual Ref<Dunmere::MapView> MapView() const = 0; // or none
    virtual void FocusLocation(const std::string& id) = 0;
    virtual Running MoveToLocation(const std::string& id, bool keepHudInvisible, Callback callback, bool forceSlow) = 0;
    virtual void SetLocationBackground(Ref<Data::LocationData> location, bool leaveCurrent) = 0;
    virtual void HideLocationBackground() = 0;
    virtual Running CrossFadeLocationBackground(const std::string& id) = 0;
    virtual void WaitLocationBackgroundTextureCaching(const std::string& id, Callback callback) = 0;

    bool ZoomInLocation = false; // the map opens zoomed out and then comes closer
};

} // namespace Dunmere

namespace Highfold {

// Where in the world the player is.
// TODO(first version): no location has a look yet, so going there takes no time.
class LocationController : public Kesmar::Behaviour, public Dunmere::ILocationController {
public:
    void Init(Dunmere::IGameFlow& gameFlow) { m_gameFlow = &gameFlow; }
    std::string LocationId() const override { return m_currentLocationId; }
    Ref<Dunmere::MapView> MapView() const override { return m_mapView; }
    void FocusLocation(const std::string& id) override { m_currentLocationId = id; }
    Running MoveToLocation(const std::string& id, bool keepHudInvisible, Callback callback, bool forceSlow) override;
    void SetLocationBackground(Ref<Dunmere::Data::LocationData>, bool) override {}
    void HideLocationBackground() override {}
    Running CrossFadeLocationBackground(const std::string&) override { return nullptr; }
    void WaitLocationBackgroundTextureCaching(const std::string&, Callback callback) override { callback(); }

private:
    Ref<Dunmere::MapView> m_mapView;
    Dunmere::IGameFlow* m_gameFlow = nullptr; // on the same object or above
    std::string m_currentLocationId;

    BOOST_DESCRIBE_CLASS(LocationController, (Kesmar::Behaviour), (), (), (m_mapView))
};

} // namespace Highfold
