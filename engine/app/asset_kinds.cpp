/*
 * Pairs the endings of asset file names with the functions that turn such files into objects.
 */
#include "engine/content/assets.h"
#include "engine/content/tree_reader.h"
#include "engine/drawing/assets/files.h"
#include "engine/motion/files.h"
#include "engine/sound/files.h"
#include "engine/timeline/timeline.h"

namespace Engine {

static Ref<Object> readTimeline(const Assets::File& file) { return readAsset(file, Class::of<Timeline>()); }

// An ending alone does not settle the kind: .png and .jpg stand here twice, once read as a texture
// and once made into a sprite.
const std::vector<Assets::Kind> Assets::kinds = {
    {".template.json", readTemplate},
    {".asset.json", readDataAsset},
    {".material.json", readMaterial},
    {".clip.json", readClip},
    {".skeleton.json", readSkeleton},
    {".timeline.json", readTimeline},
    {".ogg", readSound},
    {".png", readTexture},
    {".jpg", readTexture},
    {".sprite.json", readSprite},
    {".png", makeSprite},
    {".jpg", makeSprite},
};

} // namespace Engine
