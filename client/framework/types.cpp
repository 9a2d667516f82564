#include "client/framework/types.h"

#include "client/framework/coroutine_runner.h"
#include "client/framework/game_time_manager.h"
#include "client/framework/json_processor.h"
#include "client/framework/scene_object_pool.h"
#include "client/framework/singleton_spawner.h"
#include "client/framework/update_manager.h"

using Engine::type;

const Engine::Types frameworkTypes = {
    type<GameTimeManager>(),
    type<Kesmar::CoroutineRunner>(),
    type<Kesmar::JsonProcessor>(),
    type<Kesmar::Managers::SingletonSpawner>(),
    type<Kesmar::Managers::TimeManager>(),
    type<Kesmar::Managers::UpdateManager>(),
    type<Kesmar::PooledSceneObject>(),
    type<Kesmar::SceneObjectPool>(),
};
