#pragma once

namespace Core::GameShared {

// The sides and corners of a grid object that carry an edge, which a tile cannot cross unnoticed.
struct GridObjectEdges {
    bool left = false;
    bool right = false;
    bool top = false;
    bool bottom = false;
    bool topLeftCorner = false;
    bool topRightCorner = false;
    bool bottomLeftCorner = false;
    bool bottomRightCorner = false;

    bool operator==(const GridObjectEdges&) const = default;
};

} // namespace Core::GameShared
