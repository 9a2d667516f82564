#pragma once

#include <cstdint>

namespace Highfold {

// One line of a dialogue.
// TODO(first version): only the sides on which its characters stand.
class DialogueData {
public:
    enum class CharacterSide : std::int32_t { Left = 0, Right = 1 };
};

} // namespace Highfold
