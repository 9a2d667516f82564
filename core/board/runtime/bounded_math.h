/*
 * Lets an exact result through when it fits the type, and otherwise uses the signs of the operands
 * to choose which end to return.
 */
#pragma once

#include <concepts>
#include <limits>
#include <type_traits>
#include <utility>

namespace Core::GameShared {

// Amounts, minutes and scores come from outside. Their sums and products stop at the ends of the type.

template<std::signed_integral T> constexpr T BoundedSum(T a, std::type_identity_t<T> b) {
    T sum = 0;
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    // A sum overflows only when both signs agree, so b alone gives the direction: in 8 bits, 100 +
    // 100 gives 127.
    return b < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

template<std::signed_integral T> constexpr T BoundedDifference(T a, std::type_identity_t<T> b) {
    T difference = 0;
    if (!__builtin_sub_overflow(a, b, &difference)) return difference;
    // Here the signs must differ, so a positive b means too low: -100 - 100 gives -128.
    return b > 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

template<std::signed_integral T> constexpr T BoundedProduct(T a, std::type_identity_t<T> b) {
    T product = 0;
    if (!__builtin_mul_overflow(a, b, &product)) return product;
    // Zero never overflows, so equal signs mean a positive product.
    return (a < 0) == (b < 0) ? std::numeric_limits<T>::max() : std::numeric_limits<T>::min();
}

template<std::signed_integral To, std::signed_integral From> constexpr To BoundedNarrow(From value) {
    if (std::in_range<To>(value)) return static_cast<To>(value);
    return value < 0 ? std::numeric_limits<To>::min() : std::numeric_limits<To>::max();
}

} // namespace Core::GameShared
