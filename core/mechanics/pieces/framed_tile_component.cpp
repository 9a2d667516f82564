/*
 * Makes a frame take on properties of the tile that it holds, and puts that tile on the board when
 * the frame goes. OnPreCreated settles a random content first, then passes group, breakability and
 * booster blocking on to the frame. m_tileToSpawn carries the content over to OnBeforeDispose;
 * null means an empty frame.
 */
#include "core/mechanics/pieces/framed_tile_component.h"

#include "core/board/config/object_config.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/level_heap.h"
#include "core/mechanics/boosters/simple_boosters.h"
#include "core/mechanics/pieces/self_collect_component.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

void FramedTileComponent::OnPreCreated(Gamelogic* gamelogic) {
    auto& frame = static_cast<TileInstance&>(*m_parent);
    const bool canChangeGroup = frame.Tile()->CanChangeGroup();
    m_tileToSpawn = frame.Child();
    if (!m_tileToSpawn) {
        if (canChangeGroup) frame.SetGroup(MatchGroup::None);
        return;
    }
    MatchGroup group = m_tileToSpawn->group;
    // Drawing needs a gamelogic; without one the random tile stays undecided and the group comes
    // from its descriptor or type.
    if (gamelogic && m_tileToSpawn->GetBottomTileType() == TileType::MatchableRandom) {
        const MatchGroup drawn = ResolveRandomTile(*gamelogic, frame);
        // The draw can leave the frame with nothing to hold, so the content is tested a second
        // time.
        if (!m_tileToSpawn) {
            if (canChangeGroup) frame.SetGroup(MatchGroup::None);
            return;
        }
        // Only the frame directly around the drawn tile takes its colour; a frame that holds
        // another frame gets None.
        group = m_tileToSpawn->child ? MatchGroup::None : drawn;
    } else if (group == MatchGroup::None) {
        group = GridObjectFactory::GroupFromTileType(m_tileToSpawn->type);
    }
    if (canChangeGroup) frame.SetGroup(group);
    if (!gamelogic) return;

    const GridObjectFactory& factory = gamelogic->GridControl().GridObjectFactory();
    if (canChangeGroup) frame.SetIsBreakable(factory.GetTile(m_tileToSpawn->type)->IsBreakable());
    // A frame that already has the blocker does not get a second one.
    if (!frame.GetComponent<BoosterBlockerComponent>() && HoldsBoosterBlocker(factory)) {
        frame.AddComponent(gamelogic->Heap().Make<BoosterBlockerComponent>());
    }
}

// Decides what the innermost tile is, so that the player can see it. Answers its colour.
MatchGroup FramedTileComponent::ResolveRandomTile(Gamelogic& gamelogic, TileInstance& frame) {
    GridObjectFactory& factory = gamelogic.GridControl().GridObjectFactory();
    // The first choice is a tile that makes no match at this cell; the unrestricted draw is used
    // only if there is none.
    Descriptor drawn = factory.GetNonMatchingTileType(*frame.Cell(), {}, SpawnType::Init);
    if (drawn->type == TileType::None) drawn = factory.GetRandomNewTileType(SpawnType::Init, frame.Cell());

    const auto resolved = std::make_shared<GroupedTileType>(*frame.GroupedTile());
    if (drawn->type == TileType::None) { // every tile is used up: the innermost frame stays empty
        // The walk stops one level above the innermost tile. If the frame holds a second frame
        // with a tile in it, the second frame loses its tile. The caller has made sure that there
        // is a child to begin with.
        GroupedTileType* holder = resolved.get();
        while (holder->child->child) holder = holder->child.get();
        holder->child = nullptr;
    } else {
        resolved->GetBottomTile().type = drawn->type;
        resolved->GetBottomTile().group = MatchGroup::None; // its type says it
    }
    frame.SetGroupedTile(resolved);
    // Becomes null only if the frame held the random tile directly and nothing could be drawn.
    m_tileToSpawn = resolved->child;
    return GridObjectFactory::GroupFromTileType(drawn->type);
}

bool FramedTileComponent::HoldsBoosterBlocker(const GridObjectFactory& factory) const {
    // Checks every level of nesting, so a blocker deep inside also marks the outermost frame.
    for (const GroupedTileType* level = m_tileToSpawn.get(); level; level = level->child.get()) {
        if (factory.GetTileConfig(level->type).HasComponent(ComponentType::BoosterBlocker)) return true;
    }
    return false;
}

// Runs while the frame still exists, because its cell and group are needed for the new tile.
void FramedTileComponent::OnBeforeDispose(Gamelogic* gamelogic) {
    if (!m_tileToSpawn) return;
    const auto& frame = static_cast<const TileInstance&>(*m_parent);
    GridControl& gridControl = gamelogic->GridControl();
    TileInstance* tile = gridControl.CreateTile(frame.Cell(), m_tileToSpawn);
    if (tile->Tile()->CanChangeGroup()) {
        // The group of the frame at this moment counts, even if it has changed since creation. A
        // frame that cannot change its group has none to hand on, so an allowed one is drawn.
        tile->SetGroup(frame.Tile()->CanChangeGroup() ? frame.Group()
                                                      : gridControl.GridObjectFactory().GetRandomAllowedMatchGroup());
    }
    // The hit that broke the frame does not go through to what it held.
    if (!tile->GetComponent<SelfCollectComponent>()) gridControl.MakeTemporarilyIndestructible(tile);
    // Announced last, when the group and the protection of the tile are already in place.
    gridControl.TileCreated(tile, *tile->Position());
}

} // namespace Core::GameShared
