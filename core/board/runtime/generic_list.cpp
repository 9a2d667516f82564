/*
 * Throws the error for a failed index check of any list, naming index and length.
 */
#include "core/board/runtime/generic_list.h"

#include <stdexcept>
#include <string>

namespace Core::GameShared {

void FailListIndex(int32_t index, int32_t count) {
    throw std::out_of_range("Index " + std::to_string(index) + " is not in a list of " + std::to_string(count));
}

} // namespace Core::GameShared
