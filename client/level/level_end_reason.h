#pragma once

#include "base/describe.h"

namespace Dunmere {

// How a play of a level ended. Until something else happens the player has left it.
enum class LevelEndReason : int { None = 0, Completed = 1, Failed = 2, Exited = 3 };
BOOST_DESCRIBE_ENUM(LevelEndReason, None, Completed, Failed, Exited)

enum class LevelType : int { None = 0, Normal = 1 };
BOOST_DESCRIBE_ENUM(LevelType, None, Normal)

} // namespace Dunmere
