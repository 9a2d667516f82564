/*
 * Declares the signals of the tutorial. The item type is an alias into the client configuration,
 * and since a nested type cannot be declared ahead, that header is included whole.
 */
#pragma once

#include "client/framework/signals/signals.h"
#include "core/meta/config/client_configuration.h"

#include <functional>

namespace Dunmere::GameEvents::Tutorial {

using Kesmar::Signal;
using TutorialItem = Core::GameShared::ClientConfiguration::Tutorial::Item;

struct TutorialItemShown : Signal<void(const TutorialItem& item)> {};
// Nothing in the game fires it yet.
struct TutorialLocationChanged : Signal<void(const TutorialItem& item, const std::function<void()>& callback)> {};
struct StartTutorial : Signal<void()> {};
struct EndOfTutorial : Signal<void()> {};

} // namespace Dunmere::GameEvents::Tutorial
