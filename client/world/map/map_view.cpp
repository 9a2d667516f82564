/*
 * Ties the points on the map to their configuration and content, and moves the map's camera to
 * them. `MapView` collects its points once on waking and searches them by id. Jumps and glides
 * share one path through `FocusTarget`, which ends earlier motion before it starts its own.
 */
#include "client/world/map/map_view.h"

#include "client/data/configuration/game_data.h"
#include "client/data/configuration/story_assets.h"
#include "client/data/content_database.h"
#include "client/framework/input/pan_and_zoom.h"
#include "client/framework/signals/game_events.h"

#include <algorithm>

namespace Dunmere {

// The lookup waits for these events and repeats with each of them, so a point follows content that
// is loaded or updated later.
void LocationView::OnAwake() {
    UIView::OnAwake();
    Signals::Register<GameEvents::ChapterAssetsLoaded, &LocationView::Init>(this);
    Signals::Register<GameEvents::LocationsUpdated, &LocationView::Init>(this);
}

void LocationView::Init() {
    const auto progression = Data::GameData::Get()->GetProgressionConfig();
    const Location* location = progression->FindLocation(m_id);
    if (!location) Engine::Log::error("Missing location: " + m_id);
    // The location is copied, so the point holds no pointer into the configuration. An unknown id
    // clears the copy from an earlier lookup.
    m_location = location ? std::optional(*location) : std::nullopt;
    m_data = ContentDatabase::FindLocation(m_id);
}

void MapView::OnAwake() {
    UIView::OnAwake();
    m_locations = getAllInChildren<LocationView>();
}

Ref<LocationView> MapView::FocusLocation(const std::string& id, MapFocus focus) {
    const auto found = std::ranges::find_if(m_locations, [&](const auto& location) { return location->Id() == id; });
    if (found == m_locations.end()) {
        Engine::Log::error("Missing map location: " + id);
        return nullptr;
    }
    // Without animation the callback in `focus` runs inside the next call, before this method
    // returns.
    focus.animate = false;
    FocusTarget((*found)->object(), std::move(focus));
    return *found;
}

void MapView::FocusTarget(Ref<Engine::SceneObject> objectToTarget, MapFocus focus) {
    // An old glide or a pan still in motion would otherwise go on changing the position that is
    // read below.
    m_glide.cancel();
    m_panAndZoom->StopMovement();
    const Vector3 from = m_panAndZoom->Position(), target = objectToTarget->transform()->position();
    // Going through `Vector2` drops the depth, so the camera keeps its own. From (0, 0, -10) to a
    // target at (4, 2, 0), a share of 0.5 gives (2, 1, -10).
    const auto moveCamera = [camera = m_panAndZoom, from, way = Vector3(Vector2(target - from))](float share) {
        camera->SetPosition(from + way * share);
    };
    const auto arrive = [callback = std::move(focus.callback)] {
        if (callback) callback();
    };
    // A speed of zero or less jumps, which also keeps the division valid. Speed 2 glides for 0.8 /
    // 2 = 0.4 seconds.
    if (focus.animate && focus.speed > 0) {
        m_glide = Tween::value(object(), 0, 1, GlideSeconds / focus.speed);
        m_glide.ease(Ease::InOutSine).onUpdate(moveCamera).onEnd(arrive);
    } else {
        moveCamera(1);
        arrive();
    }
}

void MapView::SetZoom(float zoom) {
    m_panAndZoom->SetZoom(zoom);
    m_panAndZoom->SetPosition(m_panAndZoom->Position()); // a wider view may reach over the edge of the map
}

} // namespace Dunmere
