#pragma once

#include "client/framework/signals/signals.h"

#include <functional>

namespace Core::GameShared {
struct TutorialItem; // of the client configuration
}

namespace Dunmere::GameEvents::Tutorial {

using Kesmar::Signal;

struct TutorialItemShown : Signal<void(const Core::GameShared::TutorialItem& item)> {};
struct TutorialLocationChanged
    : Signal<void(const Core::GameShared::TutorialItem& item, const std::function<void()>& callback)> {};
struct StartTutorial : Signal<void()> {};
struct EndOfTutorial : Signal<void()> {};

} // namespace Dunmere::GameEvents::Tutorial
