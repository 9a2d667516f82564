/*
 * Shows either the map or the background of a location by switching objects active and inactive,
 * so that one takes the place of the other. Backgrounds are instances of a location's own visuals
 * or of the shared fallback template, and one instance is held at a time. The fades complete their
 * switch before they return and hand back an empty tween. Only a move to another location takes
 * time.
 */
#include "client/world/map/location_controller.h"

#include "client/data/configuration/story_assets.h"
#include "client/data/content_database.h"
#include "client/framework/components/blueprint_tile_map.h"
#include "client/framework/input/pan_and_zoom.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/world/map/location_visuals.h"
#include "client/world/map/map_view.h"
#include "engine/interface/image.h"
#include "engine/interface/layout.h"

namespace Highfold {

// Creating an instance here also makes `LocationId` usable, since it answers with an empty string
// while there are no visuals. No data is recorded for this instance, so the first background that
// is set replaces it.
void LocationController::Init(Dunmere::IGameFlow& gameFlow) {
    m_gameFlow = &gameFlow;
    m_currentLocationVisuals = Engine::instantiate(m_objectLinks.fallbackVisuals);
    m_currentLocationVisuals->transform()->setParent(m_objectLinks.locationBackgroundParent, Engine::Keep::World);
}

void LocationController::ShowMap(bool show) {
    m_objectLinks.mapView->object()->setActive(show);
    m_objectLinks.tileMap->object()->setActive(show);
    m_objectLinks.locationBackgroundParent->object()->setActive(!show);
}

void LocationController::SetLocationBackground(Ref<Dunmere::Data::LocationData> data, bool) {
    // Returning before `ShowMap` leaves whatever is on screen as it was.
    if (!data) return Engine::Log::error("Location data is null");
    ShowMap(false); // first: visuals find their placeholders only below an active parent

    const auto blueprint = data->Visuals() ? data->Visuals() : m_objectLinks.fallbackVisuals;
    // Asking again for the same data keeps the instance and the state of its hotspots. Other data,
    // or an instance that has gone, leads to a new one.
    if (data != m_currentLocationVisualsData || !m_currentLocationVisuals) {
        DestroyObject(m_currentLocationVisuals);
        m_currentLocationVisualsData = data;
        m_currentLocationVisuals = Engine::instantiate(blueprint, m_objectLinks.locationBackgroundParent);
    }
    // The fallback template serves many locations, so its picture is filled from the data on each
    // call. Without a background texture the picture is disabled. Visuals of a location's own are
    // left as they were built.
    if (blueprint == m_objectLinks.fallbackVisuals) {
        const auto picture = m_currentLocationVisuals->get<Engine::RawImage>();
        picture->setTexture(data->LevelBackground());
        picture->setMaterial(data->LocationMaterial());
        picture->setEnabled(bool(data->LevelBackground()));
    }
    Engine::Layout::rebuildNow(*m_objectLinks.locationBackgroundParent);
}

Ref<Dunmere::LocationView> LocationController::FocusLocation(const std::string& locationId) {
    m_currentLocationId = locationId;
    return m_objectLinks.mapView->FocusLocation(locationId);
}

static Task CoTravel() { co_yield Co::Wait(0.2f); }

Running LocationController::MoveToLocation(const std::string& locationId, bool, const Arrived& callback, bool) {
    // The id changes before the wait, so `LocationId` names the destination while the journey
    // still runs. Going from "a" to "b" returns the running wait, and asking for "b" again takes
    // the branch below at once.
    if (locationId != m_currentLocationId) {
        m_currentLocationId = locationId;
        return Kesmar::RunCoroutine(object(), CoTravel());
    }
    // The callback receives none when the location has no point on the map.
    if (callback) callback(FocusLocation(locationId));
    return nullptr;
}

void LocationController::WaitLocationBackgroundTextureCaching(const std::string&,
                                                              const std::function<void()>& callback) {
    if (callback) callback();
}

// When no data is found for the id, `SetLocationBackground` logs it and the map stays visible.
Tween LocationController::FadeMapToLocationBackground(const std::string& locationId) {
    SetLocationBackground(Dunmere::ContentDatabase::FindLocation(locationId), false);
    return {};
}

Tween LocationController::FadeLocationBackgroundToMap() {
    HideLocationBackground();
    return {};
}

void LocationController::DisableMapCamera() {
    const auto camera = m_objectLinks.mapCamera->object();
    camera->setActive(false);
    // Updates also reach what is inactive, and this one would take the click from every finger that slips.
    if (const auto panAndZoom = camera->get<Kesmar::Camera::PanAndZoom>()) panAndZoom->UnregisterUpdate();
}

} // namespace Highfold
