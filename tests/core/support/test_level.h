#pragma once

#include "core/board/config/level_configuration.h"
#include "core/board/config/session_configuration.h"
#include "core/board/config/static_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/meta/config/economy_configuration.h"
#include "core/rules/gamelogic.h"
#include "core/support/shadow_board.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Core::GameShared {

// A small level from text, played by the real engine under the game's own rules. Nothing falls in from above unless
// `refill` says what, so the board after a move can be written down:
//
//     TestLevel level({.tiles = {"GPB",
//                                "RRG",
//                                "PGR"}});
//     level.Swap({2, 0}, {2, 1});
//     EXPECT_EQ(level.Tiles(), Rows({"...",
//                                    "GPB",
//                                    "PGG"}));
//
// Rows begin with the top one; points count from the bottom left. The letters:
//     tiles   R G B P V C O W  colours           . no tile    # no cell
//             - | line cleaners that clear a row or a column
//             * bomb   @ lightning   % butterfly   + cross   & lollipop
//             x a block of one hit    ! a rescue item
//     layers  d D dust, double dust    m M mud, double mud    n N net of one hit, of two
//             c carpet    w water    . none
// A test adds letters of its own with `tileLetters` and `layerLetters`, and changes the level, the rules or the session
// before the engine reads them with `change`.
//
// Every report is checked on the way: the nodes are closed, the ids are known, and at every rest the board is the one
// that the reports tell of.
class TestLevel {
public:
    struct Setup {
        std::vector<std::string> tiles;
        std::vector<std::string> layers = {};
        std::string refill = {}; // comes in from above, one after the other; random colours follow
        std::map<char, CompositeGroupedTileType> tileLetters = {};
        std::map<char, GenericList<LayerType>> layerLetters = {}; // the bottom layer first
        std::function<void(TestLevel&)> change = {};
    };

    explicit TestLevel(const Setup& setup);

    // Each plays until the board rests. A board without a move rests too: it is not shuffled.
    void Swap(Point from, Point to);
    void Tap(Point cell);
    void Run(std::shared_ptr<const CommandInput> command);
    void Settle();

    // The board in the letters of the setup, `?` for what has none. Of a stack of layers the top one counts.
    std::string Tiles() const;
    std::string Layers() const;
    TileInstance* Tile(Point position) const { return Board().Grid().Get(position)->Tile(); }

    Gamelogic& Engine() const { return *m_engine; }
    GridControl& Board() const { return m_engine->GridControl(); }
    // What was reported since the last call; the loading of the board is left out.
    std::string Report() { return m_report.Take(); }
    // Only the nodes of these names, without their indentation.
    std::string Report(const std::vector<std::string>& names);

    // For `change`
    LevelConfiguration level;
    StaticConfiguration rules;
    SessionConfiguration session;
    EconomyConfiguration economy;
    IMetaGameInventory* inventory = nullptr;
    void LetLocketsFillTheBoard(); // with bombs
    // In the same letters, for further boards.
    GridLayout Layout(const std::vector<std::string>& tiles, const std::vector<std::string>& layers = {});

private:
    int32_t IndexOfTile(const CompositeGroupedTileType& tile);
    char LetterOf(const TileInstance& tile) const;
    char LetterOf(const GenericList<LayerInstance*>& layers) const;

    std::map<char, CompositeGroupedTileType> m_tileLetters;
    std::map<char, GenericList<LayerType>> m_layerLetters;
    ShadowBoard m_report;
    std::unique_ptr<Gamelogic> m_engine;
};

// One text with a line for each row, as `Tiles` and `Layers` give it.
std::string Rows(const std::vector<std::string>& rows);

} // namespace Core::GameShared
