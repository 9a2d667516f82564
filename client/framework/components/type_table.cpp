/*
 * Gathers the component classes of this folder into one table of engine type entries. Each entry
 * is made from the class itself, which is why the header of every listed component is included.
 */
#include "client/type_table.h"

#include "client/framework/components/blueprint_placeholder.h"
#include "client/framework/components/blueprint_tile_map.h"
#include "client/framework/components/editor_only.h"
#include "client/framework/components/landing_loop.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/components/singleton_spawner.h"
#include "client/framework/components/update_manager.h"

// A const at namespace scope is visible to other source files only if an extern declaration of it
// comes first.
const Engine::Types frameworkComponentsTypes = {
    Engine::type<Kesmar::BlueprintTileMapTile>(),
    Engine::type<Kesmar::EditorOnly>(),
    Engine::type<Kesmar::IsometricBlueprintTileMap>(),
    Engine::type<Kesmar::Managers::SingletonSpawner>(),
    Engine::type<Kesmar::Managers::UpdateManager>(),
    Engine::type<Kesmar::PooledSceneObject>(),
    Engine::type<Kesmar::SceneObjectPool>(),
    Engine::type<Kesmar::UI::BlueprintPlaceholder>(),
    Engine::type<Kesmar::UI::UIBlueprintPlaceholder>(),
    Engine::type<LandingLoop>(),
};
