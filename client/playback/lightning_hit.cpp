/*
 * Passes a hit's run on to its action, and preloads a tile's view only when a tile creation is
 * found under that action.
 */
#include "client/playback/lightning_hit.h"

#include "client/playback/actions/cascade_actions.h"

namespace Dunmere {

Running LightningHit::Run() const { return action->Run(); }

bool LightningHit::PreLoadTile(GridView& gridView, Ref<TileView>& view) const {
    const auto* creation = action->FindChild<GameActionHandler::TileCreatedAction>();
    return creation && gridView.PreLoad(*creation->groupedTile, view);
}

} // namespace Dunmere
