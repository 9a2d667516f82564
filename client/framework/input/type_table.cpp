/*
 * Gathers the type descriptions of PanAndZoom and InputManager in one table for the engine.
 */
#include "client/type_table.h"

#include "client/framework/input/input_manager.h"
#include "client/framework/input/pan_and_zoom.h"

const Engine::Types frameworkInputTypes = {
    Engine::type<Kesmar::Camera::PanAndZoom>(),
    Engine::type<Kesmar::Managers::InputManager>(),
};
