#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"

#include <functional>
#include <string>

namespace Engine {
class Camera;
class UiRect;
} // namespace Engine
namespace Kesmar {
class BlueprintTileMap;
}

namespace Dunmere {

namespace Data {
class LocationData;
}
class IGameFlow;
class LocationView;
class LocationVisuals;
class MapView;

// What the level flows need to move between the locations of the world.
// Tasks and tweens may be none: then there is nothing to wait for.
class ILocationController {
public:
    using Arrived = std::function<void(Ref<LocationView> location)>;

    virtual ~ILocationController() = default;

    bool ZoomInLocation = false; // the map opens zoomed out and then comes closer

    virtual std::string LocationId() const = 0; // empty before `Init`
    virtual Ref<Dunmere::LocationVisuals> LocationVisuals() const = 0;
    virtual float ZoomInDuration() const = 0;
    virtual Ref<Dunmere::MapView> MapView() const = 0;

    virtual void Init(IGameFlow& gameFlow) = 0;
    virtual void SetLocationBackground(Ref<Data::LocationData> data, bool leaveCurrent) = 0;
    virtual void HideLocationBackground() = 0;
    virtual Ref<LocationView> FocusLocation(const std::string& locationId) = 0;
    // The callback comes only when the player is there already, and then at once.
    virtual Running MoveToLocation(const std::string& locationId, bool keepHudInvisible, const Arrived& callback,
                                   bool forceSlow) = 0;
    virtual void WaitLocationBackgroundTextureCaching(const std::string& locationId,
                                                      const std::function<void()>& callback) = 0;
    virtual Running CrossFadeLocationBackground(const std::string& locationId) = 0;
    virtual Tween FadeMapToLocationBackground(const std::string& locationId) = 0;
    virtual Tween FadeLocationBackgroundToMap() = 0;
    virtual void DisableMapCamera() = 0; // for good: the story brings a camera of its own
};

} // namespace Dunmere

namespace Highfold {

// Shows where the player is: as a point on the map, or as a background in place of the map. It switches at once.
class LocationController : public Kesmar::Behaviour, public Dunmere::ILocationController {
public:
    struct ObjectLinks {
        Ref<Dunmere::LocationVisuals> fallbackVisuals; // a template, for locations without their own
        Ref<Engine::UiRect> locationBackgroundParent;
        Ref<Kesmar::BlueprintTileMap> tileMap;
        Ref<Dunmere::MapView> mapView;
        Ref<Engine::Camera> mapCamera;
    };

    std::string LocationId() const override { return m_currentLocationVisuals ? m_currentLocationId : ""; }
    Ref<Dunmere::LocationVisuals> LocationVisuals() const override { return m_currentLocationVisuals; }
    float ZoomInDuration() const override { return m_zoomInDuration; }
    Ref<Dunmere::MapView> MapView() const override { return m_objectLinks.mapView; }

    void Init(Dunmere::IGameFlow& gameFlow) override;
    void SetLocationBackground(Ref<Dunmere::Data::LocationData> data, bool leaveCurrent) override;
    void HideLocationBackground() override { ShowMap(true); }
    Ref<Dunmere::LocationView> FocusLocation(const std::string& locationId) override;
    Running MoveToLocation(const std::string& locationId, bool keepHudInvisible, const Arrived& callback,
                           bool forceSlow) override;
    void WaitLocationBackgroundTextureCaching(const std::string& locationId,
                                              const std::function<void()>& callback) override;
    Running CrossFadeLocationBackground(const std::string&) override { return nullptr; }
    Tween FadeMapToLocationBackground(const std::string& locationId) override;
    Tween FadeLocationBackgroundToMap() override;
    void DisableMapCamera() override;

private:
    void ShowMap(bool show); // else the background

    ObjectLinks m_objectLinks;
    float m_zoomInDuration = 2;

    std::string m_currentLocationId;
    Ref<Dunmere::LocationVisuals> m_currentLocationVisuals;
    Ref<Dunmere::Data::LocationData> m_currentLocationVisualsData; // none for those that `Init` has made
    Dunmere::IGameFlow* m_gameFlow = nullptr;                      // on the same object or below

    BOOST_DESCRIBE_CLASS(LocationController, (Kesmar::Behaviour), (), (), (m_objectLinks, m_zoomInDuration))
};
BOOST_DESCRIBE_STRUCT(LocationController::ObjectLinks, (),
                      (fallbackVisuals, locationBackgroundParent, tileMap, mapView, mapCamera))

} // namespace Highfold
