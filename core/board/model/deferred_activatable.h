#pragma once

#include <cstdint>

namespace Core::GameShared {

// Something that may be activated from a certain step on.
template<class T> struct DeferredActivatable {
    T deferrable;
    int32_t deferSteps;
};

} // namespace Core::GameShared
