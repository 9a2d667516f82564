#pragma once

#include "core/board/config/object_config.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/boosters/booster_component.h"

#include <cctype>
#include <memory>
#include <string>
#include <vector>

namespace Core::GameShared {

// A board from text for tests that need no engine. One line a row, the top row first, all rows of the same length.
//     R G B P  a tile of that colour, which a net holds when the letter is small
//     M        a tile that matches every colour
//     x        a block: cannot be matched or moved
//     *        a booster that can be tapped, swapped and combined
//     .        an empty cell
//     #        no cell
class TextBoard {
public:
    explicit TextBoard(const std::vector<std::string>& rows) : grid(int32_t(rows[0].size()), int32_t(rows.size())) {
        for (int32_t y = 0; y < grid.Height(); ++y)
            for (int32_t x = 0; x < grid.Width(); ++x) Put(x, y, rows[grid.Height() - 1 - y][x]);
    }

    Grid grid;

private:
    struct Booster : BoosterComponent {
        BoosterType GetBoosterType() const override { return BoosterType{}; }
        ComponentType GetComponentType() const override { return ComponentType::None; }
    };

    void Put(int32_t x, int32_t y, char letter) {
        Cell* cell = m_heap.Make<Cell>(x, y, letter != '#', false, false);
        grid.Set(x, y, cell);
        if (letter == '#' || letter == '.') return;

        auto* tile = m_heap.Make<TileInstance>();
        tile->SetTile(nullptr, TypeOf(char(std::toupper(letter))));
        tile->SetId(y * grid.Width() + x);
        if (letter == '*') tile->AddComponent(m_heap.Make<Booster>());
        tile->OnCreated(nullptr);
        tile->MoveTo(cell);
        if (!std::islower(letter) || letter == 'x') return;

        auto* net = m_heap.Make<LayerInstance>();
        net->SetLayer(nullptr, m_heap.Make<Layer>(LayerType::Net1HP, m_netConfig));
        net->SetId(1000 + tile->Id());
        net->MoveTo(cell);
    }

    const Tile* TypeOf(char letter) {
        TileObjectConfig config;
        switch (letter) {
        case 'R':
            config.matchGroup = MatchGroup::Red;
            break;
        case 'G':
            config.matchGroup = MatchGroup::Green;
            break;
        case 'B':
            config.matchGroup = MatchGroup::Blue;
            break;
        case 'P':
            config.matchGroup = MatchGroup::Purple;
            break;
        case 'M':
            config.matchGroup = MatchGroup::MultiColor;
            break;
        }
        config.canBeMatched = config.matchGroup != MatchGroup::None;
        config.isMovableDuringMatch = letter != 'X';
        config.canTriggerByTap = config.canTriggerBySwap = config.canTriggerCombo = letter == '*';
        return m_heap.Make<Tile>(TileType::MatchableRed, config);
    }

    LevelHeap m_heap;
    const LayerObjectConfig m_netConfig = [] {
        LayerObjectConfig config;
        config.preventsTileSwap = config.preventsTileMatch = true;
        return config;
    }();
};

} // namespace Core::GameShared
