#pragma once

#include "engine/log/log.h"

#include <utility>

namespace Engine {

// Runs a function when its scope ends, also when a routine or a task is stopped there:
//   const Engine::AtEnd unlock = [this] { m_isLocked = false; };
// What the function throws, because an object is gone by then, is logged.
template<class Function> class [[nodiscard]] AtEnd {
public:
    AtEnd(Function function) : m_function(std::move(function)) {}
    AtEnd(const AtEnd&) = delete;
    ~AtEnd() { guarded(m_function); }

private:
    Function m_function;
};

} // namespace Engine
