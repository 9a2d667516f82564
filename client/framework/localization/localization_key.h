#pragma once

#include "base/describe.h"

#include <string>

// Names a text in the data of the game.
struct LocalizationKey {
    std::string Value;
};
BOOST_DESCRIBE_STRUCT(LocalizationKey, (), (Value))
