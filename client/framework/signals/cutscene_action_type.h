#pragma once

#include "base/describe.h"

namespace Highfold {

// What a story action is about, and whether it goes beyond the natural.
enum class CutsceneActionType : int {
    Undefined = 0,
    Use = 1,
    ParanormalUse = 2,
    Look = 3,
    ParanormalLook = 4,
    Talk = 5,
    ParanormalTalk = 6,
    Go = 7,
    Dog = 8,
    ParanormalGo = 9,
};
BOOST_DESCRIBE_ENUM(CutsceneActionType, Undefined, Use, ParanormalUse, Look, ParanormalLook, Talk, ParanormalTalk, Go,
                    Dog, ParanormalGo)

} // namespace Highfold
