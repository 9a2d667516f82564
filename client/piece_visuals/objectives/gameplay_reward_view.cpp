/*
 * Empties both treasure lists whenever the tile is set up, so that nothing recorded earlier
 * carries over, and leaves the collection itself to TileView.
 */
#include "client/piece_visuals/objectives/gameplay_reward_view.h"

#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"

namespace Dunmere {

void GameplayRewardView::Init(Ref<Dunmere::GridView> gridView) {
    TileView::Init(gridView);
    m_consumableTreasure.clear();
    m_gameplayTreasure.clear();
}

Task GameplayRewardView::CoCollected() {
    const auto collected = RunGameGridCoroutine(object(), TileView::CoCollected());
    co_yield Co::Wait(collected);
}

} // namespace Dunmere
