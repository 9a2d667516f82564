/*
 * Finds the chain that a cell belongs to by asking the board anew each time, and folds that chain
 * cell by cell once it is collected. PostInit reads kind, direction and sign from the name of the
 * layer type, and the walks along the chain rest on these. Cascades and damage reach the visuals
 * of the whole chain, whichever cell they hit. CoCollected only raises m_foldRequested and
 * refreshes the visuals; these ask back through ShouldFold and IsNextFolding when to start, and
 * CoFoldAndCount waits for HasFolded before it adds the progress.
 */
#include "client/piece_visuals/layers/blinders_layer_view.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/piece_visuals/boosters/booster_blocker_view.h"
#include "client/piece_visuals/layers/blinders_visuals.h"
#include "core/board/config/object_config.h"
#include "core/board/config/objective.h"

#include <utility>

namespace Dunmere {

void BlindersLayerView::Init(Ref<Dunmere::GridView> gridView) {
    LayerView::Init(gridView);
    // A request left over from an earlier life would make CoCollected return at once, with nothing
    // folded.
    m_foldRequested = false;
}

void BlindersLayerView::PostInit(MatchGroup group) {
    // The visuals ask for direction and sign as soon as they update, so these fields stand before
    // the base class goes on.
    m_layerTypeStringLowered = Base::lower(Base::enumName(GetLayerType()));
    m_blinderType = Blinders::GetBlinderType(m_layerTypeStringLowered);
    m_BlinderDirection = Blinders::GetBlinderDirection(m_layerTypeStringLowered);
    m_BlinderDirectionSign = Blinders::GetBlinderDirectionSign(m_layerTypeStringLowered);
    LayerView::PostInit(group);
    RegisterLateUpdate();
}

// Once, at the end of its first frame: by then its neighbours and its tile stand too.
void BlindersLayerView::OnLateUpdate() {
    UnregisterLateUpdate();
    SetBoosterBlockerActive(false);
    UpdateBlinderVisuals();
}

void BlindersLayerView::Dispose(bool immediate) {
    // If it is disposed of before its first late update, it is still registered.
    UnregisterLateUpdate();
    SetBoosterBlockerActive(true);
    LayerView::Dispose(immediate);
}

ObjectiveType BlindersLayerView::GetObjectiveType() const {
    // A chain of four cells thus counts once, not four times.
    return IsRoot() ? LayerView::GetObjectiveType() : ObjectiveType::None;
}

void BlindersLayerView::SetBoosterBlockerActive(bool active) const {
    if (!GridView() || !GridView()->isActive()) return;
    for (const auto& tile : GridView()->GetGridObjectViews<TileView>(Position().x, Position().y)) {
        if (const auto blocker = tile->isActive() ? tile->get<BoosterBlockerView>() : nullptr) {
            blocker->SetActive(active);
        }
    }
}

// The chain

// The board keeps all that is off its cells in one place, and a walk must not go round in there.
BlindersLayerView::View BlindersLayerView::ViewAt(Point cell) const {
    return GridView()->GetGridObjectView<BlindersLayerView>(
        cell.x, cell.y, [cell](const BlindersLayerView& view) { return view.Position() == cell; });
}

bool BlindersLayerView::Accepts(const BlindersLayerView& neighbour) const {
    // This looks one way only: whether the neighbour's type may attach to this cell, not the
    // reverse.
    return Blinders::CanAttach(neighbour.m_layerTypeStringLowered, m_BlinderDirection, m_BlinderDirectionSign,
                               m_blinderType);
}

BlindersLayerView::View BlindersLayerView::ViewFromSign(int sign) const {
    // The step leaves out the cell's own sign, so +1 means the same side for each cell of a line,
    // even where two chains run towards each other.
    const Point step = Blinders::DirectionToPoint(m_BlinderDirection);
    const View other = ViewAt(sign > 0 ? Position() + step : Position() - step);
    // It is enough that one of the two accepts the other.
    if (!other || !(Accepts(*other) || other->Accepts(*this))) return nullptr;
    const View root = RootView(), otherRoot = other->RootView();
    // Two chains that meet stay apart. With roots at x = 0 and x = 3 whose chains run towards each
    // other, cells 1 and 2 are neighbours but have different roots, so neither sees the other. A
    // cell that finds no root is not held back by this.
    return !root || !otherRoot || root == otherRoot ? other : nullptr;
}

BlindersLayerView::View BlindersLayerView::NextView() const {
    if (!IsRoot()) return m_BlinderDirectionSign == Blinders::DirectionSign::Minus ? BelowView() : AboveView();
    // A root goes by its neighbours and not by its sign: the one above wins, and the one below is
    // taken only if there is none.
    const View above = AboveView();
    return above ? above : BelowView();
}

BlindersLayerView::View BlindersLayerView::PreviousView() const {
    if (IsRoot()) return nullptr;
    return m_BlinderDirectionSign == Blinders::DirectionSign::Plus ? BelowView() : AboveView();
}

BlindersLayerView::View BlindersLayerView::RootView() const {
    // This steps over the cells with ViewAt. ViewFromSign calls RootView itself, so using it here
    // would never end.
    const Point step = Blinders::DirectionToPoint(m_BlinderDirection, m_BlinderDirectionSign);
    View view = get<BlindersLayerView>();
    while (view && !view->IsRoot()) view = ViewAt(view->Position() - step);
    // Null if a gap comes before a root.
    return view;
}

float BlindersLayerView::GetBlinderLength() const {
    // 1 or 0 for the cell itself. The walks go on past collected cells and merely leave them out:
    // five cells with two collected give 3.
    int length = !IsCollected();
    for (const int sign : {+1, -1}) {
        for (View view = ViewFromSign(sign); view; view = view->ViewFromSign(sign)) length += !view->IsCollected();
    }
    return float(length);
}

int BlindersLayerView::GetBlinderIndex() const {
    int index = 0;
    // Two cells that each take the other for the previous one would keep this going for ever; the
    // limit ends it.
    for (View view = PreviousView(); view && index < 50; view = view->PreviousView()) ++index;
    return index;
}

bool BlindersLayerView::HasFolded() const {
    const auto visuals = GetVisual<BlindersVisuals>();
    // Without BlindersVisuals this stays false, which is why IsEndFree treats such a neighbour
    // separately.
    return visuals && visuals->HasFolded();
}

// One that has nothing to fold holds nobody up.
bool BlindersLayerView::IsEndFree() const {
    const View next = NextView();
    return !next || next->HasFolded() || (next->m_foldRequested && !next->GetVisual<BlindersVisuals>());
}

bool BlindersLayerView::IsNextFolding() const {
    const View next = NextView();
    // The last test asks that the neighbour really hangs from this cell. Two cells that point at
    // each other are each other's next one, and without the test both would wait for ever.
    return !IsEndFree() && next->m_foldRequested && next->PreviousView() == get<BlindersLayerView>();
}

void BlindersLayerView::ForWholeChain(void (BlindersLayerView::*action)()) {
    (this->*action)();
    for (const int sign : {+1, -1}) {
        for (View view = ViewFromSign(sign); view; view = view->ViewFromSign(sign)) ((*view).*action)();
    }
}

// What happens to it

void BlindersLayerView::ForEachBlinderVisuals(void (BlindersVisuals::*action)()) {
    ForEachVisuals([action](Visuals& visuals) {
        // A layer can have visuals of other kinds too; they are passed over.
        if (auto* blinder = dynamic_cast<BlindersVisuals*>(&visuals)) (blinder->*action)();
    });
}

void BlindersLayerView::UpdateBlinderVisuals() { ForEachBlinderVisuals(&BlindersVisuals::UpdateVisuals); }
void BlindersLayerView::OnCascaded() { ForEachBlinderVisuals(&BlindersVisuals::PlayCascadedAnimation); }
void BlindersLayerView::OnDamaged() { ForEachBlinderVisuals(&BlindersVisuals::PlayDamagedAnimation); }

Task BlindersLayerView::CoCascaded() {
    // This comes before the wait, so that the chain moves together with the cell that was hit.
    ForWholeChain(&BlindersLayerView::OnCascaded);
    const auto cascaded = RunGameGridCoroutine(object(), LayerView::CoCascaded());
    co_yield Co::Wait(cascaded);
}

Task BlindersLayerView::CoDamaged(int hitPointsLeft, MatchGroup damageGroup) {
    ForWholeChain(&BlindersLayerView::OnDamaged);
    const auto damaged = RunGameGridCoroutine(object(), LayerView::CoDamaged(hitPointsLeft, damageGroup));
    co_yield Co::Wait(damaged);
}

Task BlindersLayerView::CoCollected() {
    // A second call during the fold ends here, so the progress is not added twice.
    if (std::exchange(m_foldRequested, true)) co_return;
    const auto collected = RunGameGridCoroutine(object(), CoFoldAndCount());
    co_yield Co::Wait(collected);
}

// On its own object, so that it ends with this life.
Task BlindersLayerView::CoFoldAndCount() {
    // It lives in the coroutine's frame, so it lasts until the progress is added or the coroutine
    // is destroyed.
    const Dunmere::GridView::ObjectiveFlight uncounted(GridView(), object());
    RunGameGridCoroutine(object(), LayerView::CoCollected());
    // With m_foldRequested set, this refresh is what starts the fold in BlindersVisuals.
    UpdateBlinderVisuals();
    while (GetVisual<BlindersVisuals>() && !HasFolded()) co_yield nullptr;
    if (const auto item = GetHudObjectiveItem()) item->AddProgress(ObjectiveValue(), false);
}

} // namespace Dunmere
