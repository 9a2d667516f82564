/*
 * Shows water that floods the board cell by cell. Spread works out from which sides the water
 * comes, picks a clip and starts CoAnimateSpread, which masks the renderers, plays the clip and
 * takes the mask off again. Neighbours read each other's m_spreadDistance to find those sides.
 * Masks come from a shared cache, so each one that Mask takes has to be given back by Unmask, also
 * when the cell goes before its clip is over.
 */
#include "client/piece_visuals/layers/alpha_mask_spreading_tiled_layer_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/graphics/shared_material_cache.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/animation/animation_extensions.h"
#include "client/piece_visuals/effects/clips_on_board_clock.h"

#include <limits>
#include <utility>

namespace Dunmere {

void AlphaMaskSpreadingTiledLayerVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot,
                                               bool isOverlay) {
    TiledLayerVisuals::Init(view, visualsRoot, isOverlay);
    // Stays 0 until Spread writes its distance; a finished flood leaves -1.
    m_spreadDistance = 0;
    for (MaskedElement& element : m_maskedElements) {
        element.renderer->setSharedMaterial(element.normalMaterial);
        // Kept for Unmask, since Mask writes a tint into the properties.
        element.initialProperties = element.renderer->properties;
    }
    for (const Piece& piece : m_objectsToDisableForSpreading) piece->setActive(true);
}

// It may go in the middle of a flood.
void AlphaMaskSpreadingTiledLayerVisuals::Dispose(bool immediate) {
    // A flood that is cut short does not reach the Unmask at its end, so the masks are given back
    // here. It does nothing if there are none.
    Unmask();
    if (m_spreadDistance != 0 && Animator()) ExpandBorders();
    TiledLayerVisuals::Dispose(immediate);
}

// The way the water flows, as flags: from (2, 3) to (3, 4) it is Right and Up, and for the same
// cell None.
int AlphaMaskSpreadingTiledLayerVisuals::GetDirection(Point from, Point to) {
    return (from.x < to.x ? Right : None) | (to.x < from.x ? Left : None) | (from.y < to.y ? Up : None) |
           (to.y < from.y ? Down : None);
}

std::string AlphaMaskSpreadingTiledLayerVisuals::GetMaterialID(const Engine::Material& material, int directions,
                                                               const Engine::Clip& clip) {
    // Cells with the same material, sides and clip get the same id, and so share one mask.
    return "AlphaMaskSpreading_" + material.name() + "_" + std::to_string(directions) + "_" + clip.name();
}

int AlphaMaskSpreadingTiledLayerVisuals::GetWaterSpreadDistance(int x, int y) const {
    const auto layer = m_view->GridView()->GetGridObjectView<LayerView>(x, y);
    const auto water =
        layer && IsOfSurface(*layer) ? layer->getInChildren<AlphaMaskSpreadingTiledLayerVisuals>() : nullptr;
    // A cell without this water counts as farther away than any that has it.
    return water ? water->m_spreadDistance : std::numeric_limits<int>::max();
}

Running AlphaMaskSpreadingTiledLayerVisuals::Spread(Point from, Point to, float timeOffset, int distance, float speed) {
    for (const Piece& piece : m_objectsToDisableForSpreading) piece->setActive(false);
    // Written before anything is played, so neighbours that spread in the same step can already
    // see it.
    m_spreadDistance = distance;

    // Round a corner, the water also comes from the cells that the same step fills.
    const bool isStraight = from.x == to.x || from.y == to.y;
    // At distance 3 a straight step looks for water with a threshold of 3, a diagonal one with 4.
    const int threshold = isStraight ? distance : distance + 1;
    const auto [x, y] = m_view->Position();
    int directions = GetDirection(from, to);
    // The flags name the way of the flow, not the side of the neighbour: water in the cell on the
    // left flows to the right.
    if (HasWater(x - 1, y, threshold)) directions |= Right;
    if (HasWater(x + 1, y, threshold)) directions |= Left;
    if (HasWater(x, y - 1, threshold)) directions |= Up;
    if (HasWater(x, y + 1, threshold)) directions |= Down;

    // A straight step takes the side clip however many neighbours have water. Only a diagonal one
    // asks whether it comes from all four sides.
    const Clip clip = isStraight          ? m_spreadAnimations.side
                      : directions == All ? m_spreadAnimations.allCorners
                                          : m_spreadAnimations.corner;
    // Without an animator or a clip the cell shows its normal material at once, but its distance
    // is already set for the neighbours.
    if (!Animator() || !clip) return nullptr;
    return StartSpread(CoAnimateSpread(directions, clip, timeOffset, speed));
}

// The parameters are taken by value because the routine runs on after Spread has returned.
Task AlphaMaskSpreadingTiledLayerVisuals::CoAnimateSpread(int directions, Clip clip, float timeOffset, float speed) {
    SetCellCenterVisible(true);
    Mask(directions, *clip);
    SpawnSpreadFX(speed);
    Animator()->play(clip->name());
    SkipTo(*Animator(), timeOffset, false);
    SetSpeed(speed);
    co_yield Co::Wait(Animator());

    Unmask();
    HideCellCenter();
    // Marks the cell as full. It differs from the 0 of Init, so Dispose still plays the border
    // clip.
    m_spreadDistance = -1;
    // Comes last, because it plays on the same animator as the spread clip and would break into
    // it.
    ExpandBorders();
}

void AlphaMaskSpreadingTiledLayerVisuals::Mask(int directions, const Engine::Clip& clip) {
    // A second flood would otherwise overwrite the ids of the first, and its masks could not be
    // given back.
    Unmask();
    const auto flows = [directions](Directions way) { return directions & way ? 1.f : 0.f; };
    // One channel for each side, in the order up, right, left, down: Right and Up together give 1,
    // 1, 0, 0.
    const Engine::Colour tint{flows(Up), flows(Right), flows(Left), flows(Down)};
    for (MaskedElement& element : m_maskedElements) {
        element.materialId = GetMaterialID(*element.spreadingMaterial, directions, clip);
        const auto mask = Kesmar::SharedMaterialCache::Instance()->Get(element.spreadingMaterial, element.materialId);
        mask->set("_AlphaCut", 0.f);
        mask->set("_CutoutTint", tint);
        element.renderer->setSharedMaterial(mask);
        // The first cell that is full gives the copy back, and the next may tint it for other sides.
        element.renderer->properties.set("_CutoutTint", tint);
    }
}

void AlphaMaskSpreadingTiledLayerVisuals::Unmask() {
    for (MaskedElement& element : m_maskedElements) {
        // An empty id means that the element holds no mask, so this can be called at any time and
        // more than once.
        if (element.materialId.empty()) continue;
        element.renderer->setSharedMaterial(element.normalMaterial);
        element.renderer->properties = element.initialProperties;
        // The renderer is already back on its normal material when the mask is given back. The id
        // is cleared in the same step, so no mask is released twice.
        Kesmar::SharedMaterialCache::Instance()->Release(element.spreadingMaterial,
                                                         std::exchange(element.materialId, {}));
    }
}

void AlphaMaskSpreadingTiledLayerVisuals::SetSpeed(float speed) {
    // Sets all states of the animator, not just that of the spread clip.
    for (const auto& state : Animator()->states()) state->speed = speed;
    if (const auto pace = Animator()->get<ClipsOnBoardClock>()) pace->speed = speed;
}

void AlphaMaskSpreadingTiledLayerVisuals::ExpandBorders() {
    if (const Clip clip = m_spreadAnimations.expandBorders) Animator()->play(clip->name());
}

void AlphaMaskSpreadingTiledLayerVisuals::SpawnSpreadFX(float speed) {
    for (const SpreadFX& fx : m_spreadFx) {
        if (fx.delay > 0) {
            const auto spawn = [fx] { fx.Spawn(); };
            // Divided by the speed to keep step with the clip: a delay of 0.6 at speed 2 becomes
            // 0.3. The entry is copied into the call, which runs after this loop has ended.
            Kesmar::Invoke(object(), spawn, fx.delay / speed, GameTimeManager::GameGridClock());
        } else {
            fx.Spawn();
        }
    }
}

void AlphaMaskSpreadingTiledLayerVisuals::SpreadFX::Spawn() const {
    Kesmar::SceneObjectPool::New(blueprint)->transform()->setParent(anchor, Engine::Keep::Local);
}

} // namespace Dunmere
