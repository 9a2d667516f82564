/*
 * Lists the classes of this folder that files may name, for frameworkTypes to take in by address.
 */
#include "client/type_table.h"

#include "client/framework/tasks/coroutine_runner.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/tasks/time_manager.h"

const Engine::Types frameworkTasksTypes = {
    Engine::type<GameTimeManager>(),
    Engine::type<Kesmar::CoroutineRunner>(),
    Engine::type<Kesmar::Managers::TimeManager>(),
};
