/*
 * Pairs file endings with their loaders, in the order `Assets::find` tries them.
 */
#include "engine/content/assets.h"
#include "engine/content/tree_reader.h"

namespace Engine {

const std::vector<Assets::Kind> Assets::kinds = {
    {".template.json", readTemplate},
    {".asset.json", readDataAsset},
};

} // namespace Engine
