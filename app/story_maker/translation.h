#pragma once

#include "app/story_maker/screenplay.h"

#include <string>
#include <string_view>

// The German file of a chapter has every English text in the screenplay's order, and below each, indented, its German.
// docs/story.md has an example.
namespace StoryMaker {

// Gives the screenplay its German. Throws std::runtime_error with file and line where the two do not fit.
void Translate(Screenplay& play, const std::string& file, std::string_view translation);

// The translation brought up to date: what still stands keeps its German, and what does not is left as a remark.
std::string UpdatedTranslation(Screenplay play, const std::string& file, std::string_view translation);

} // namespace StoryMaker
