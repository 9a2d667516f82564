/*
 * Writes the player's current level number into the badge's label as text.
 */
#include "client/level_ui/level_number_badge.h"

#include "client/data/player.h"

namespace Dunmere {

void LevelNumberBadge::UpdateValue() { SetText(std::to_string(Player::Instance()->CurrentLevelNumber())); }

} // namespace Dunmere
