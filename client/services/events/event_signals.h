#pragma once

#include "client/framework/signals/signals.h"
#include "engine/objects/ref.h"

// What the player, a scene and a level tell the live events.
namespace Highfold::Events {

class IEventModel;
class IEventView;

struct EventViewCreated : Kesmar::Signal<void(Engine::Ref<IEventView> view)> {};
struct ModelCreated : Kesmar::Signal<void(Engine::Ref<IEventModel> model)> {};
struct LevelStarted : Kesmar::Signal<void()> {};     // its board is there
struct EndLevelComplete : Kesmar::Signal<void()> {}; // it is won, and is saved next
struct EndTutorial : Kesmar::Signal<void()> {};      // its last tutorial is over
struct BannerRemoved : Kesmar::Signal<void()> {};    // that of the objectives

} // namespace Highfold::Events
