/*
 * Gathers the type entries of the console's two behaviours in one table.
 */
#include "client/type_table.h"

#include "client/devtools/logs/console.h"

const Engine::Types logsTypes = {
    Engine::type<Dunmere::Console>(),
    Engine::type<Dunmere::ConsoleUI>(),
};
