#include "client/level_ui/hud/level_number_badge.h"

#include "client/data/player.h"

namespace Dunmere {

int LevelNumberBadge::CurrentNumber() {
    const auto player = Player::Instance();
    const bool isEndGame = player->GetMetaGame()->GameState() == GameState::EndGame;
    return isEndGame ? player->LocalData.endOfLevelContentProgress + 1 : player->CurrentLevelNumber();
}

} // namespace Dunmere
