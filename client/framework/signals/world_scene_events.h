/*
 * Declares the argument-free signals for the world scene's start and its HUD.
 */
#pragma once

#include "client/framework/signals/signals.h"

namespace Dunmere::GameEvents::WorldScene {

using Kesmar::Signal;

struct WorldSceneOnStart : Signal<void()> {};
struct OpenHud : Signal<void()> {};
struct CloseHud : Signal<void()> {};

} // namespace Dunmere::GameEvents::WorldScene
