/*
 * Gathers the types of the graphics code in one constant list, with one Engine::type entry for
 * each. A new type needs its header among the includes and an entry in the list.
 */
#include "client/type_table.h"

#include "client/framework/graphics/blur_raw_image.h"
#include "client/framework/graphics/camera_view.h"
#include "client/framework/graphics/engine_skeleton_atlas_asset.h"
#include "client/framework/graphics/masked_particle_system.h"
#include "client/framework/graphics/screenshot.h"
#include "client/framework/graphics/shared_material_cache.h"
#include "client/framework/graphics/skeleton_graphic_ui.h"
#include "client/framework/graphics/skeleton_sequence.h"
#include "client/framework/graphics/sorting.h"
#include "client/framework/graphics/texture_cache.h"

// A const object at namespace scope is visible only in its own file unless it was declared extern
// before. The plain structs SequenceItem and SortingSettings have no entry.
const Engine::Types frameworkGraphicsTypes = {
    Engine::type<Dunmere::MaskedParticleSystem>(), Engine::type<Dunmere::Skeleton::EngineSkeletonAtlasAsset>(),
    Engine::type<Kesmar::BlurRawImage>(),          Engine::type<Kesmar::Camera::AspectRatioHandler>(),
    Engine::type<Kesmar::Camera::FollowCamera>(),  Engine::type<Kesmar::SharedMaterialCache>(),
    Engine::type<Kesmar::SkeletonGraphicUI>(),     Engine::type<Kesmar::SkeletonSequence>(),
    Engine::type<Kesmar::SortingOrderOffset>(),    Engine::type<Kesmar::TextureCache>(),
    Engine::type<Kesmar::UI::Sorting>(),           Engine::type<Screenshot>(),
};
