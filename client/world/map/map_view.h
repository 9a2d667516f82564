#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "core/meta/config/progression_configuration.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Kesmar::Camera {
class PanAndZoom;
}

namespace Dunmere {

namespace Data {
class LocationData;
}

// The point of a location on the map.
class LocationView : public Kesmar::UI::UIView {
public:
    const std::string& Id() const { return m_id; }
    Ref<Data::LocationData> LocationData() const { return m_data; }
    void SetLocationData(Ref<Data::LocationData> data) { m_data = data; }

    void Init(); // looks its location up
    void OnAwake() override;

private:
    std::string m_id;
    std::optional<Location> m_location;
    Ref<Data::LocationData> m_data;

    BOOST_DESCRIBE_CLASS(LocationView, (Kesmar::UI::UIView), (), (), (m_id))
};

// How the map's camera gets to a target.
struct MapFocus {
    bool animate = false; // it glides there
    float speed = 1;
    std::function<void()> callback = nullptr; // when it has arrived
};

// The locations on the map, and where its camera looks.
class MapView : public Kesmar::UI::UIView {
public:
    // At once, whatever `focus` says. None for a location that is not on the map.
    Ref<LocationView> FocusLocation(const std::string& id, MapFocus focus = {});
    // As near to it as the edges of the map allow. It ends a glide that is under way.
    void FocusTarget(Ref<Engine::SceneObject> objectToTarget, MapFocus focus = {});
    void SetZoomedOut() { SetZoom(1); }
    void SetZoomedIn() { SetZoom(0); }

    void OnAwake() override;

private:
    static constexpr float GlideSeconds = 0.8f; // at speed 1

    void SetZoom(float zoom);

    Ref<Kesmar::Camera::PanAndZoom> m_panAndZoom;
    std::vector<Ref<LocationView>> m_locations;
    Tween m_glide;

    BOOST_DESCRIBE_CLASS(MapView, (Kesmar::UI::UIView), (), (), (m_panAndZoom))
};

} // namespace Dunmere
