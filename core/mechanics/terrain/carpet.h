#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

#include <cstdint>
#include <optional>

namespace Core::GameShared {

enum class LayerType : int32_t;
class Cell;
class Gamelogic;

// Carpet that is about to reach a cell.
struct CarpetSpread {
    std::optional<Point> spreadOrigin;
    Cell* cell = nullptr;
    LayerType carpetType{};
};

// The three carpets and which of them wins. None stands for "no carpet".
class Carpet {
public:
    static bool IsCarpet(LayerType type);
    static LayerType FilterCarpetType(LayerType type);

    static LayerType GetCarpetSpreadPrecedence(LayerType a, LayerType b);
    static LayerType GetCarpetSpreadPrecedence(const GenericList<LayerType>& types);
    // The carpet that this cell will get from the spreads that wait.
    static LayerType GetCarpetSpreadPrecedence(const Cell& cell, const GenericList<CarpetSpread>& spreads);

    // For boosters that walk cell by cell and carry carpet along: lays it in the next cell where that was hit
    // already, and answers what is carried on. `origin` moves to where the carried carpet changed.
    static LayerType SetSpreadsCarpet(Gamelogic& gamelogic, LayerType carried, Cell* next,
                                      const GenericList<Cell*>& damagedCells, std::optional<Point>& origin);

    // The neighbour of `sample` from which carpet of this origin arrives.
    static Point ResolveFrom(const std::optional<Point>& origin, const Point& sample);
    static int32_t ResolveSquareDistance(const std::optional<Point>& origin, const Point& sample);
};

} // namespace Core::GameShared
