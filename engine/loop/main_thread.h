/*
 * Remembers the thread that initialises mainThread at the program's start, and compares the
 * calling thread with it.
 */
#pragma once

#include <stdexcept>
#include <thread>

namespace Engine {

inline const std::thread::id mainThread = std::this_thread::get_id();

inline bool isMainThread() { return std::this_thread::get_id() == mainThread; }

inline void mustBeMainThread() {
    if (!isMainThread()) throw std::logic_error("Only the main thread may do this");
}

} // namespace Engine
