#pragma once

#include <algorithm>
#include <iterator>
#include <stdexcept>
#include <string>
#include <vector>

namespace Highfold {
inline namespace ListExtensions {

// Whether both are equally long and the server knows everything that is in the local one. Neither the order counts nor
// how often something is in a list.
template<class List> bool ListsMatch(const List& local, const List& server) {
    return std::size(local) == std::size(server) &&
           std::all_of(std::begin(local), std::end(local), [&](const auto& one) {
               return std::find(std::begin(server), std::end(server), one) != std::end(server);
           });
}

} // namespace ListExtensions
} // namespace Highfold

namespace Kesmar {
inline namespace ArrayExtensions {

// From the first index to the last, both included.
template<class T> std::vector<T> SubArray(const std::vector<T>& array, int first, int last) {
    if (last < first) {
        throw std::invalid_argument("Invalid range: [" + std::to_string(first) + ", " + std::to_string(last) + "]");
    }
    if (first < 0 || last >= int(array.size())) throw std::out_of_range("The range ends outside the array");
    return {array.begin() + first, array.begin() + last + 1};
}

} // namespace ArrayExtensions
} // namespace Kesmar
