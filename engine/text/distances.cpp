#include "engine/text/distances.h"

#include <algorithm>
#include <cmath>

namespace Engine {

// Replaces each value by the smallest sum of a value nearby and the squared distance to it, in one direction. Done in
// both directions this gives squared distances in the plane. The plain loops beat cleverer ways, because compilers make
// them work on several pixels at once.
static void spread(std::vector<float>& values, int width, int height, int stepX, int stepY, int reach) {
    const std::vector<float> before = values;
    for (int away = -reach; away <= reach; ++away) {
        const int dx = away * stepX, dy = away * stepY;
        const int left = std::max(0, -dx), right = std::min(width, width - dx);
        for (int y = std::max(0, -dy); y < std::min(height, height - dy); ++y) {
            float* row = values.data() + y * width;
            const float* other = before.data() + (y + dy) * width + dx;
            for (int x = left; x < right; ++x) row[x] = std::min(row[x], other[x] + float(away * away));
        }
    }
}

Distances::Distances(const std::uint8_t* coverage, int shapeWidth, int shapeHeight, int pitch, int fineness, int reach)
    : width((shapeWidth + fineness - 1) / fineness + 2 * reach),
      height((shapeHeight + fineness - 1) / fineness + 2 * reach) {
    const int fineWidth = width * fineness, fineHeight = height * fineness, edge = reach * fineness;
    const std::size_t count = std::size_t(fineWidth) * std::size_t(fineHeight);
    const float far = float(edge * edge);
    // Squared distances to the shape and to what is around it. The outline passes a partly covered pixel at a distance
    // from its middle of half a pixel less the coverage.
    std::vector<float> toShape(count, far), toOutside(count, 0);
    for (int y = 0; y < shapeHeight; ++y) {
        for (int x = 0; x < shapeWidth; ++x) {
            const float covered = float(coverage[y * pitch + x]) / 255, away = 0.5f - covered;
            if (covered == 0) continue;
            const std::size_t place = std::size_t((y + edge) * fineWidth + x + edge);
            toShape[place] = away > 0 ? away * away : 0;
            toOutside[place] = covered == 1 ? far : away < 0 ? away * away : 0;
        }
    }
    for (std::vector<float>* squares : {&toShape, &toOutside}) {
        spread(*squares, fineWidth, fineHeight, 0, 1, edge);
        spread(*squares, fineWidth, fineHeight, 1, 0, edge);
    }

    std::vector<float> sums(std::size_t(width * height));
    for (int y = 0; y < fineHeight; ++y) {
        for (int x = 0; x < fineWidth; ++x) {
            const std::size_t place = std::size_t(y * fineWidth + x);
            sums[std::size_t(y / fineness * width + x / fineness)] +=
                std::sqrt(toOutside[place]) - std::sqrt(toShape[place]);
        }
    }
    values.reserve(sums.size());
    const float scale = 127 / float(edge * fineness * fineness);
    for (const float sum : sums) values.push_back(std::uint8_t(std::clamp(128 + sum * scale, 0.f, 255.f)));
}

} // namespace Engine
