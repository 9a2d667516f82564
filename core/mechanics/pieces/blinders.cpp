/*
 * Links blinder layers on neighbouring cells into chains that start at a root and grow in a
 * straight line. Kind, direction and sign are read from the lowered layer type name. When a
 * blinder is created, ResetBlinderConnections scans its row or column, and the roots there collect
 * their pieces through Append. A hit on a piece goes the other way: RemoveTail walks back to the
 * root, and CutTail drops the last piece of the chain, whichever one was hit. In play mode the
 * layers also carry references that have to match attachmentIds.
 */
#include "core/mechanics/pieces/blinders.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

namespace {

// Accepts null, so callers can pass on what Get answers for a position off the grid. The lookup
// goes by alias, so the name still has to tell which kind of blinder it is.
LayerInstance* BlinderIn(const Cell* cell) {
    return cell ? cell->GetLayerInstanceByObjectiveAlias(LayerType::BlindersHz) : nullptr;
}

const std::string& NameOf(const LayerInstance& layer) { return layer.Layer()->TypeStringLowered(); }

bool Contains(std::string_view name, std::string_view part) { return name.find(part) != std::string_view::npos; }

} // namespace

// The searched parts are lower case, so names must be lowered first. "blindersvtinv" reads as
// Normal, Vertical and Minus; a part that is missing gives Normal, Horizontal or Plus.
Blinders::BlinderType Blinders::GetBlinderType(std::string_view name) {
    return Contains(name, "root") ? BlinderType::Root : BlinderType::Normal;
}

Blinders::Direction Blinders::GetBlinderDirection(std::string_view name) {
    return Contains(name, "vt") ? Direction::Vertical : Direction::Horizontal;
}

Blinders::DirectionSign Blinders::GetBlinderDirectionSign(std::string_view name) {
    return Contains(name, "inv") ? DirectionSign::Minus : DirectionSign::Plus;
}

bool Blinders::IsBlinder(std::string_view name) { return Contains(name, "blinders"); }

Point Blinders::DirectionToPoint(Direction direction) {
    switch (direction) {
    case Direction::Horizontal:
        return {1, 0};
    case Direction::Vertical:
        return {0, 1};
    case Direction::None:
        break;
    }
    return {0, 0};
}

Point Blinders::DirectionToPoint(Direction direction, DirectionSign sign) {
    const Point step = DirectionToPoint(direction);
    return sign == DirectionSign::Minus ? Point(0, 0) - step : step;
}

bool Blinders::CanAttach(std::string_view neighborName, Direction direction, DirectionSign sign, BlinderType type) {
    if (GetBlinderDirection(neighborName) != direction) return false;
    // A root takes a piece of either sign, but never another root.
    if (GetBlinderType(neighborName) == BlinderType::Root) return type != BlinderType::Root;
    return GetBlinderDirectionSign(neighborName) == sign;
}

Point Blinders::BlinderTypeToPoint(std::string_view name) {
    return DirectionToPoint(GetBlinderDirection(name), GetBlinderDirectionSign(name));
}

bool Blinders::CanAttachInEditor(const LayerInstance* neighbor, Direction direction, DirectionSign sign,
                                 BlinderType type) {
    return neighbor && CanAttach(NameOf(*neighbor), direction, sign, type);
}

bool Blinders::IsValidForAttachment(const LayerInstance* candidate, BlinderType attachTo, Direction direction,
                                    DirectionSign sign) {
    if (!candidate) return false;
    const std::string& name = NameOf(*candidate);
    if (GetBlinderType(name) == BlinderType::Root && attachTo == BlinderType::Root) return false;
    // None for direction or sign means that it is not checked.
    if (direction != Direction::None && GetBlinderDirection(name) != direction) return false;
    return sign == DirectionSign::None || GetBlinderDirectionSign(name) == sign;
}

Blinders::DirectionSign Blinders::ResolveInverseDirection(const Grid& grid, const Cell& rootCell, const Point& step,
                                                          Direction direction, BlinderType type) {
    const LayerInstance* before = BlinderIn(grid.Get(rootCell.Position() - step));
    const LayerInstance* after = BlinderIn(grid.Get(rootCell.Position() + step));
    const bool growsBack = IsValidForAttachment(before, type, direction, DirectionSign::Minus);
    const bool growsOn = IsValidForAttachment(after, type, direction, DirectionSign::Plus);
    // With chains on both sides the lower id wins: before 7 and after 4 give Plus.
    if (growsBack && growsOn) return after->Id() < before->Id() ? DirectionSign::Plus : DirectionSign::Minus;
    if (growsOn) return DirectionSign::Plus;
    return growsBack ? DirectionSign::Minus : DirectionSign::None;
}

void Blinders::AttachBlindersToRoot(const Grid& grid, const Cell& rootCell, const Point& step, LayerInstance& root,
                                    Direction direction) {
    const DirectionSign sign = ResolveInverseDirection(grid, rootCell, step, direction, BlinderType::Root);
    if (sign == DirectionSign::None) return;

    auto* rootComponent = root.GetComponent<BlinderComponent>();
    rootComponent->ClearAttachments();
    const Point growth = DirectionToPoint(direction, sign);
    for (Point point = rootCell.Position() + growth;; point = point + growth) {
        const LayerInstance* piece = BlinderIn(grid.Get(point));
        // The first gap or unfitting piece ends the chain. From a root at (2, 0) growing by (1,
        // 0), pieces at 3 and 4 are appended in that order and an empty 5 stops it, so the ids are
        // stored from the root outwards.
        if (!IsValidForAttachment(piece, BlinderType::Root, direction, sign)) return;
        rootComponent->Append(*piece->GetComponent<BlinderComponent>(), grid);
    }
}

void Blinders::ResetBlinderConnections(const Grid& grid, const Cell& cell) {
    const LayerInstance* sample = BlinderIn(&cell);
    if (!sample) return;
    const Direction direction = GetBlinderDirection(NameOf(*sample));
    const Point step = DirectionToPoint(direction);
    // The scan starts at the edge, since roots on either side of the cell may be affected: for (3,
    // 5) and Horizontal it runs from (0, 5) until Get finds no cell.
    const Point start = direction == Direction::Horizontal ? Point(0, cell.Y()) : Point(cell.X(), 0);
    for (Point point = start; const Cell* next = grid.Get(point); point = point + step) {
        LayerInstance* blinder = BlinderIn(next);
        if (blinder && GetBlinderType(NameOf(*blinder)) == BlinderType::Root) {
            AttachBlindersToRoot(grid, *next, step, *blinder, direction);
        }
    }
}

void Blinders::RemoveTail(const Grid& grid, const LayerInstance& hitBlinder) {
    const Point growth = BlinderTypeToPoint(NameOf(hitBlinder));
    const Point hit = hitBlinder.Cell()->Position();
    // Steps against the growth until a root turns up. For a hit at (4, 0) with growth (1, 0) it
    // looks at 3, then 2; a cell without a blinder before the root ends in the error below.
    for (Point point = hit - growth; const LayerInstance* blinder = BlinderIn(grid.Get(point));
         point = point - growth) {
        if (GetBlinderType(NameOf(*blinder)) == BlinderType::Normal) continue;
        blinder->GetComponent<BlinderComponent>()->CutTail(grid);
        return;
    }
    DebugUtil::Error("Could not find Root for " + hitBlinder.Cell()->ToString() +
                     " from direction: " + growth.ToString());
}

LayerType Blinders::GetEditorOverrideLayerType(const Grid& grid, const Cell& cell, LayerType type) {
    if (type == LayerType::BlindersHzRoot || type == LayerType::BlindersVtRoot) return type;

    const bool isVertical = type == LayerType::BlindersVt || type == LayerType::BlindersVtInv;
    const Direction direction = isVertical ? Direction::Vertical : Direction::Horizontal;
    const Point step = DirectionToPoint(direction);
    const LayerInstance* after = BlinderIn(grid.Get(cell.Position() + step));
    const LayerInstance* before = BlinderIn(grid.Get(cell.Position() - step));
    const bool fitsAfter = CanAttachInEditor(after, direction, DirectionSign::Minus, BlinderType::Normal);
    const bool fitsBefore = CanAttachInEditor(before, direction, DirectionSign::Plus, BlinderType::Normal);
    // The inverse type is chosen only if the neighbour after fits and, when both fit, does not
    // have the lower id. A lone root at x + 1 turns BlindersHz into BlindersHzInv; with after 4
    // and before 7 the type stays.
    if (!fitsAfter || (fitsBefore && after->Id() < before->Id())) return type;
    return isVertical ? LayerType::BlindersVtInv : LayerType::BlindersHzInv;
}

void BlinderComponent::Init(GridObjectInstance* parent, Gamelogic* gamelogic) {
    GameComponent::Init(parent, gamelogic);
    m_blinderType = Blinders::GetBlinderType(NameOf(static_cast<const LayerInstance&>(*parent)));
    if (Root()) m_rootReferenceId = parent->Id();
}

void BlinderComponent::Dispose(Gamelogic* gamelogic) {
    attachmentIds.Clear();
    GameComponent::Dispose(gamelogic);
}

void BlinderComponent::OnCreated(Gamelogic* gamelogic) {
    GameComponent::OnCreated(gamelogic);
    if (!gamelogic || !Parent()->Cell()) return;
    // Must be set before the reset, because Append and SetRootReference write references only in
    // play mode.
    m_InPlayModeFlag = true;
    ResetBlindersConnections(gamelogic->GridControl().Grid(), *Parent()->Cell());
}

void BlinderComponent::OnDamaged(Gamelogic* gamelogic) {
    GameComponent::OnDamaged(gamelogic);
    if (Root()) return;
    Blinders::RemoveTail(gamelogic->GridControl().Grid(), static_cast<const LayerInstance&>(*Parent()));
    // What survives the hit is no longer the tail.
    if (m_rootReferenceId != Parent()->Id()) Parent()->SetReference(m_rootReferenceId);
}

// Outside play mode this rebuilds the stored ids only and leaves the references of the layers
// alone.
void BlinderComponent::EditorInit(Grid* grid) { ResetBlindersConnections(*grid, *Parent()->Cell()); }

void BlinderComponent::SetRootReference(int32_t rootId) {
    m_rootReferenceId = rootId;
    if (m_InPlayModeFlag) Parent()->SetReference(rootId);
}

void BlinderComponent::ResetBlindersConnections(const Grid& grid, const Cell& cell) {
    Blinders::ResetBlinderConnections(grid, cell);
}

void BlinderComponent::ClearAttachments() {
    if (Root()) attachmentIds.Clear();
}

void BlinderComponent::Append(BlinderComponent& tail, const Grid& grid) {
    if (!Root()) return;
    const int32_t rootId = Parent()->Id();
    const int32_t tailId = tail.Parent()->Id();
    tail.SetRootReference(rootId);
    attachmentIds.Add(tailId);
    if (m_InPlayModeFlag) Parent()->SetReference(tailId);
    // Sets the references for the longer chain: with root 10 and pieces 11 and 12, the root refers
    // to 12, piece 11 to 10, and tail 12 gets -1 in place of the root id it was just given.
    UpdateTailInAttachments(rootId, tailId, grid);
}

void BlinderComponent::UpdateTailInAttachments(int32_t rootId, int32_t tailId, const Grid& grid) {
    if (!Root() || !m_InPlayModeFlag) return;
    for (const int32_t id : attachmentIds) {
        // Ids for which the grid has no layer are skipped.
        if (LayerInstance* piece = grid.GetLayerById(id)) piece->SetReference(id == tailId ? -1 : rootId);
    }
}

void BlinderComponent::CutTail(const Grid& grid) {
    if (!Root()) return;
    const int32_t count = attachmentIds.Count();
    // The new tail is read before the list shrinks: [11, 12, 13] gives 12, and a single entry
    // gives -1, which leaves the root without a tail.
    const int32_t newTailId = count > 1 ? attachmentIds[count - 2] : -1;
    if (count > 0) attachmentIds.RemoveAt(count - 1);
    if (m_InPlayModeFlag) Parent()->SetReference(newTailId);
    UpdateTailInAttachments(Parent()->Id(), newTailId, grid);
}

} // namespace Core::GameShared
