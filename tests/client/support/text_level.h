/*
 * Builds a small playable level configuration from rows of letters. A letter's position in one
 * string is also the index of its type in tileTypes, and the layout stores these indices cell by
 * cell. Turns, objective and refill are fixed, so tests differ only in the board they draw.
 */
#pragma once

#include "client/common.h"
#include "core/board/config/level_configuration.h"

#include <memory>
#include <string>
#include <vector>

namespace Dunmere {

// A board from text, the top row first:
//     R G B P V O  colours            x a brick
//     - | line cleaners    * bomb    @ lightning    % paper plane    + cross    . nothing
// Colours fall in from above.
inline std::shared_ptr<LevelConfiguration> textLevel(const std::vector<std::string>& rows) {
    using namespace Core::GameShared;
    // The order must match the list of types below: V is at 4, as is MatchableViolet, and % is at
    // 10, as is BoosterButterfly. A new letter needs its type at the same place there.
    const std::string letters = "RGBPVO-|*@%x+.";
    const auto level = std::make_shared<LevelConfiguration>();
    // The first row sets the width, so there must be one, and the others must be as long. The
    // layout is one flat list, where a shorter row would shift the cells after it.
    level->width = int32_t(rows[0].size());
    level->height = int32_t(rows.size());
    level->turns = 20;
    level->objectives = {{.type = ObjectiveType::Violet, .target = 500}};
    for (const TileType type :
         {TileType::MatchableRed, TileType::MatchableGreen, TileType::MatchableBlue, TileType::MatchablePurple,
          TileType::MatchableViolet, TileType::MatchableOrange, TileType::BoosterLineCleanerHorizontal,
          TileType::BoosterLineCleanerVertical, TileType::BoosterBomb, TileType::BoosterLightning,
          TileType::BoosterButterfly, TileType::Brick, TileType::BoosterCross, TileType::Empty}) {
        level->tileTypes.Add(CompositeGroupedTileType(type));
    }
    // Five colours fall with equal chance. Violet, which the objective counts, is not among them.
    RandomTileGroup colours;
    for (const TileType type : {TileType::MatchableRed, TileType::MatchableGreen, TileType::MatchableBlue,
                                TileType::MatchablePurple, TileType::MatchableOrange}) {
        colours.tiles.Add({.tile = CompositeGroupedTileType(type), .probability = 1});
    }
    level->tileGroups.emplace({colours});
    level->spawnerGroups.emplace({TileSpawnerGroup{.tileGroups = {{.group = 0, .weight = 1}}, .tiles = {}}});
    GridLayout layout;
    // One spawner per column, each pointing at spawner group 0, the only one.
    layout.spawners = GenericList<int32_t>::Filled(level->width, 0);
    for (const std::string& row : rows) {
        for (const char letter : row) layout.tiles.Add(int32_t(letters.find(letter)));
    }
    level->subGrids = {SubGrid{.number = 1, .grid = layout}};
    return level;
}

} // namespace Dunmere
