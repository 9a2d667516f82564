#pragma once

#include <cstddef>
#include <stdexcept>

namespace Base::Pack {

// Thrown for data that is damaged, refused or made with another key. The text says why and never holds any of the data.
struct Error : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Bytes that one stream or archive may unpack to. They are counted while unpacking; what the data says is not believed.
inline constexpr std::size_t UnpackLimit = 256 * 1024 * 1024;

} // namespace Base::Pack
