/*
 * Carries a minimum and a maximum as whole numbers, both starting at 0.
 */
#pragma once

#include "base/describe.h"

#include <cstdint>

namespace Core::GameShared {

struct Range {
    int32_t min = 0;
    int32_t max = 0;
};
BOOST_DESCRIBE_STRUCT(Range, (), (min, max))

} // namespace Core::GameShared
