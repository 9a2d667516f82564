/*
 * Lists the engine's own classes for scenes and drawing in one constant table, each entry made
 * from its class by `type<T>()`.
 */
#include "engine/content/types.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/files.h"
#include "engine/drawing/mesh_renderer.h"
#include "engine/drawing/particle_system.h"
#include "engine/drawing/render_texture.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/trail_renderer.h"
#include "engine/objects/transform.h"

namespace Engine {

// `Transform` stands first, the others follow by the alphabet.
const Types engineTypes = {
    type<Transform>(),
    type<Camera>(),
    type<Material>(),
    type<MeshRenderer>(),
    type<ParticleRenderer>(),
    type<ParticleSystem>(),
    type<Sprite>(),
    type<SpriteMask>(),
    type<SpriteRenderer>(),
    type<TrailRenderer>(),
};

} // namespace Engine
