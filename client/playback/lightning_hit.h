#pragma once

#include "client/common.h"
#include "core/board/runtime/point.h"
#include "engine/objects/ref.h"

#include <memory>

namespace Dunmere {

class GridView;
class IGameAction;
class TileView;

// A hit that the view of its booster plays itself, once the bolt has struck.
struct LightningHit {
    Point point;
    IGameAction* action = nullptr;

    Running Run() const; // none when nothing is left to wait for
    // The tile that the hit makes gets its view ahead of time: `GridView::PreLoad`.
    bool PreLoadTile(GridView& gridView, Ref<TileView>& view) const;
};

} // namespace Dunmere
