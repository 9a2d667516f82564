#pragma once

#include "client/devtools/level_editor/level_editor_level_data.h"

#include <string>
#include <string_view>

// What the editor calls things.
namespace Dunmere::LevelEditor {

std::string InWords(std::string_view name);                 // "Rocket bomb" for "RocketBomb" and "rocketBomb"
std::string BoosterName(std::string_view id);               // without what all of them begin with
std::string BoosterInitials(std::string_view id);           // "RB"
std::string TileName(const CompositeGroupedTileType& tile); // "Bubble wrap 2 hp + Light bulb"
std::string LayerName(LayerType layer);

} // namespace Dunmere::LevelEditor
