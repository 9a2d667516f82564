#pragma once

#include "engine/math/colour.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// PNG and JPEG files in memory. Only the engine includes this.
namespace Engine {

struct Picture {
    int width = 0, height = 0;
    bool hasAlpha = false;
    std::vector<Colour32> pixels; // rows from the bottom up
};

// Throws std::invalid_argument for what is no picture, or too large a one.
Picture decodePicture(std::string_view file);

// All but the pixels, if the head of the file tells it: that of a PNG with plain colours, of a size that is allowed.
std::optional<Picture> readPlainPngHead(std::string_view file);

std::string encodePng(const Picture& picture);
std::string encodeJpeg(const Picture& picture, int quality); // 0 to 100

} // namespace Engine
