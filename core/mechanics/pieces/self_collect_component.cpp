/*
 * Destroys the parent tile as soon as it is created.
 */
#include "core/mechanics/pieces/self_collect_component.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/tile_instance.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

void SelfCollectComponent::OnCreated(Gamelogic* gamelogic) {
    // Without a game logic the tile is left alone.
    if (gamelogic) gamelogic->GridControl().DestroyTile(static_cast<TileInstance*>(m_parent), true);
}

} // namespace Core::GameShared
