#pragma once

#include "app/story_maker/screenplay.h"
#include "app/story_maker/stock.h"

#include <map>
#include <string>
#include <vector>

namespace StoryMaker {

// All that the game needs of these screenplays, the intro first: each file by its path below the content.
// Throws std::runtime_error with file and line.
std::map<std::string, std::string> MakeStoryFiles(const std::vector<Screenplay>& plays, const Stock& stock);

} // namespace StoryMaker
