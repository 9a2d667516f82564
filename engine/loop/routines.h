#pragma once

#include "engine/loop/routine.h"

namespace Engine {

// The running routines. Only the engine includes this.
class Routines {
public:
    static void step();           // each one that waits for another frame, the oldest first
    static void stepEndOfFrame(); // those that wait for the end of this one
    static void step(const std::shared_ptr<Routine::State>& state);
};

} // namespace Engine
