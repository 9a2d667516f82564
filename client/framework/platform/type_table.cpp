/*
 * Lists JsonProcessor for the engine, as this folder's only entry.
 */
#include "client/type_table.h"

#include "client/framework/platform/json_processor.h"

const Engine::Types frameworkPlatformTypes = {
    Engine::type<Kesmar::JsonProcessor>(),
};
