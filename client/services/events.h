#pragma once

#include "client/framework/signals/signals.h"

// What a level tells the live events.
namespace Highfold::Events {

struct LevelStarted : Kesmar::Signal<void()> {};     // its board is there
struct EndLevelComplete : Kesmar::Signal<void()> {}; // it is won, and the popup comes next
struct BannerRemoved : Kesmar::Signal<void()> {};    // that of the objectives

} // namespace Highfold::Events
