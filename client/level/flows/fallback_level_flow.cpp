/*
 * Shows the end-of-content group in the world and points the map at a fitting location. On
 * opening, only the primary flow does this; HideFlow turns the group off again and leaves the rest
 * to the base class. SceneInitLocation is static, so the same view can be set up without a flow
 * object.
 */
#include "client/level/flows/fallback_level_flow.h"

#include "client/data/configuration/game_data.h"
#include "client/data/content_database.h"
#include "client/framework/tasks/co.h"
#include "client/level/flows/game_flow.h"
#include "client/services/event_flow.h"
#include "client/world/hud_controller.h"
#include "client/world/map/location_controller.h"
#include "client/world/map/map_view.h"
#include "client/world/world_scene.h"
#include "core/meta/state/synced_save_data.h"
#include "engine/interface/canvas.h"

namespace Dunmere {

Running FallbackLevelFlow::OnInitWorldScene(IGameFlow& gameFlow, const WorldSceneData& data, bool isPrimaryFlow) {
    if (!isPrimaryFlow) return nullptr;
    SceneInitLocation(gameFlow, data.levelEndReason);
    gameFlow.EndOfContentGroup()->object()->setActive(true);
    return nullptr;
}

// Where the player was last, else where the first quest is.
static std::string FindLastLocation() {
    const auto player = Player::Instance();
    if (!player->LocalData().lastVisitedLocation.empty()) return player->LocalData().lastVisitedLocation;
    const auto state = player->GetMetaGame()->FirstActiveQuest();
    const auto progression = Data::GameData::Get()->GetProgressionConfig();
    const auto* quest = state ? progression->TryFindQuest(state->id) : nullptr;
    // Empty when there is neither an active quest nor a config entry for it; SceneInitLocation
    // then leaves the map as it is.
    return quest ? quest->locationId : "";
}

void FallbackLevelFlow::SceneInitLocation(IGameFlow& gameFlow, LevelEndReason levelEndReason) {
    const std::string id = FindLastLocation();
    if (id.empty()) return;
    const auto locations = gameFlow.LocationController();
    locations->FocusLocation(id);
    locations->SetLocationBackground(ContentDatabase::FindLocation(id), false);
    locations->ZoomInLocation = ShouldZoomIn(levelEndReason);
    // Without a zoom the location is now fully set up. Otherwise the map has to begin zoomed out,
    // with the HUD and the background just set both hidden, so that there is something to zoom in
    // from.
    if (!locations->ZoomInLocation) return;
    gameFlow.HudController()->SetHUDVisible(false);
    locations->HideLocationBackground();
    locations->MapView()->SetZoomedOut();
}

Running FallbackLevelFlow::TryStartFlow(IGameFlow& gameFlow) { return Run(gameFlow, CoTryStartFlow(&gameFlow)); }

Task FallbackLevelFlow::CoTryStartFlow(IGameFlow* gameFlow) {
    co_yield Co::WaitOrContinue(BaseLevelFlow::TryStartFlow(*gameFlow));
    // Holds the task for another 0.5 after the base flow has started, so whoever waits for this
    // flow goes on a little later.
    co_yield Co::Wait(0.5f);
}

Running FallbackLevelFlow::HideFlow(IGameFlow& gameFlow) {
    gameFlow.EndOfContentGroup()->object()->setActive(false);
    return BaseLevelFlow::HideFlow(gameFlow);
}

} // namespace Dunmere
