/*
 * Builds a level out of letters, hands it to the engine and reads the board back in the same
 * letters. The constructor turns letters into indices into the type tables of `level`, lets the
 * test's `change` edit the result, and only then creates the engine. Moves go through Run, which
 * steps the engine and ends in Settle, where the engine's board is compared with the one that
 * m_report has pieced together from the reports.
 */
#include "core/support/test_level.h"

#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/support/game_rules.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <sstream>

namespace Core::GameShared {

namespace {

const std::map<char, CompositeGroupedTileType> TileLetters = {
    {'R', CompositeGroupedTileType(TileType::MatchableRed)},
    {'G', CompositeGroupedTileType(TileType::MatchableGreen)},
    {'B', CompositeGroupedTileType(TileType::MatchableBlue)},
    {'P', CompositeGroupedTileType(TileType::MatchablePurple)},
    {'V', CompositeGroupedTileType(TileType::MatchableViolet)},
    {'C', CompositeGroupedTileType(TileType::MatchableCyan)},
    {'O', CompositeGroupedTileType(TileType::MatchableOrange)},
    {'W', CompositeGroupedTileType(TileType::MatchableWhite)},
    {'.', CompositeGroupedTileType(TileType::Empty)},
    {'#', CompositeGroupedTileType(TileType::None)},
    {'-', CompositeGroupedTileType(TileType::BoosterLineCleanerHorizontal)},
    {'|', CompositeGroupedTileType(TileType::BoosterLineCleanerVertical)},
    {'*', CompositeGroupedTileType(TileType::BoosterBomb)},
    {'@', CompositeGroupedTileType(TileType::BoosterLightning)},
    {'%', CompositeGroupedTileType(TileType::BoosterButterfly)},
    {'+', CompositeGroupedTileType(TileType::BoosterCross)},
    {'&', CompositeGroupedTileType(TileType::BoosterLollipop)},
    {'x', CompositeGroupedTileType(TileType::BlockDig)},
    {'!', CompositeGroupedTileType(TileType::RescueItem)},
};

const std::map<char, GenericList<LayerType>> LayerLetters = {
    {'.', {}},
    {'d', {LayerType::Dust}},
    {'D', {LayerType::DoubleDust}},
    {'m', {LayerType::Mud}},
    {'M', {LayerType::DoubleMud}},
    {'n', {LayerType::Net1HP}},
    {'N', {LayerType::Net2HP}},
    {'c', {LayerType::Carpet}},
    {'w', {LayerType::Water}},
};

// Relies on the game's rules holding an entry with this id, as the index found is used as it is.
const LuckConfiguration& Luck() {
    const auto& luck = GameRules().luckConfigs;
    return luck[luck.FindIndex([](const LuckConfiguration& config) { return config.id == "tournamentDefault"; })];
}

} // namespace

std::string Rows(const std::vector<std::string>& rows) {
    std::string text;
    for (const std::string& row : rows) text += row + "\n";
    return text;
}

TestLevel::TestLevel(const Setup& setup)
    : rules(GameRules()), economy(GameEconomy()), m_tileLetters(setup.tileLetters), m_layerLetters(setup.layerLetters) {
    // Inserting skips keys that are there already, so a letter that the test defines wins over the
    // same one in the tables above.
    m_tileLetters.insert(TileLetters.begin(), TileLetters.end());
    m_layerLetters.insert(LayerLetters.begin(), LayerLetters.end());

    level.name = "test";
    level.width = int32_t(setup.tiles.at(0).size());
    level.height = int32_t(setup.tiles.size());
    level.turns = 20;
    level.objectives = {{.type = ObjectiveType::CaseFile, .target = 100}}; // never met by accident
    level.tileGroups.emplace({RandomTileGroup{}});
    for (const char colour : {'R', 'G', 'B', 'P', 'V'})
        (*level.tileGroups)[0].tiles.Add({.tile = m_tileLetters.at(colour), .probability = 1});

    SubGrid board{.number = 1, .grid = Layout(setup.tiles, setup.layers)};
    if (!setup.refill.empty()) {
        // Both zeros are indices: the only spawner group draws from tile group 0, the five colours
        // above, and the list of spawners names spawner group 0 once for each column.
        level.spawnerGroups.emplace({TileSpawnerGroup{.tileGroups = {{.group = 0, .weight = 1}}, .tiles = {}}});
        board.grid->spawners = GenericList<int32_t>::Filled(level.width, 0);
        for (const char letter : setup.refill) board.cascade.Add(IndexOfTile(m_tileLetters.at(letter)));
    }
    level.subGrids.Add(board);
    session.randomSeed = 1;
    // Comes after the defaults and before the engine, so that a test can still replace them, the
    // seed and the objective included.
    if (setup.change) setup.change(*this);

    m_engine = Gamelogic::Create(rules, economy, Luck(), nullptr, session, level, &m_report, &m_report, inventory);
    m_report.Take();
}

// Cells are listed row by row from the top. The type tables of `level` grow on the way, so the
// indices hold for this level alone. Without layer rows the list of stacks stays empty.
GridLayout TestLevel::Layout(const std::vector<std::string>& tiles, const std::vector<std::string>& layers) {
    GridLayout layout;
    for (const std::string& row : tiles)
        for (const char letter : row) layout.tiles.Add(IndexOfTile(m_tileLetters.at(letter)));
    for (const std::string& row : layers) {
        for (const char letter : row) {
            LayerStack stack;
            for (const LayerType type : m_layerLetters.at(letter)) {
                // The count before the addition is the index that the new entry gets: with two
                // types in the table, 'D' refers to 2 and DoubleDust lands there. Unlike tiles,
                // each layer gets an entry of its own, even for a type that is listed already.
                stack.Add(level.layerTypes.Count());
                level.layerTypes.Add(type);
            }
            layout.layerStacks.Add(stack);
        }
    }
    return layout;
}

// Equal tiles share an entry: on an empty table the row RRG gives 0, 0, 1.
int32_t TestLevel::IndexOfTile(const CompositeGroupedTileType& tile) {
    const int32_t index = level.tileTypes.IndexOf(tile);
    if (index >= 0) return index;
    level.tileTypes.Add(tile);
    return level.tileTypes.Count() - 1;
}

void TestLevel::LetLocketsFillTheBoard() {
    // Probability 1 and equal bounds leave nothing to chance. The assignment drops all other
    // rewards.
    economy.gameplayRewardConfigs = {{GameplayRewardSource::TreasureBox,
                                      {{.gameplayType = GameplayRewardType::SpawnTile,
                                        .tileType = TileType::BoosterBomb,
                                        .probability = 1,
                                        .minAmount = 100,
                                        .maxAmount = 100}}}};
}

void TestLevel::Swap(Point from, Point to) { Run(std::make_shared<MoveCommand>(from.x, from.y, to.x, to.y)); }

void TestLevel::Tap(Point cell) { Run(std::make_shared<TriggerTileCommand>(cell.x, cell.y)); }

void TestLevel::Run(std::shared_ptr<const CommandInput> command) {
    m_engine->RunCommand(std::move(command));
    // Settle looks at the state before it steps, so it would end at once if the engine were still
    // idle after taking the command. This step comes first for that reason.
    m_engine->Step();
    Settle();
}

void TestLevel::Settle() {
    while (m_engine->State() != GamelogicState::Idle && m_engine->State() != GamelogicState::Reshuffling)
        m_engine->Step();
    EXPECT_EQ(m_report.Text(), ShadowBoard::TextOf(Board().Grid()));
}

std::string TestLevel::Report(const std::vector<std::string>& names) {
    // Takes the whole report, so the lines that are left out here are gone for later calls.
    std::istringstream report(Report());
    std::string text;
    for (std::string line; std::getline(report, line);) {
        line.erase(0, line.find_first_not_of(' '));
        if (std::find(names.begin(), names.end(), line.substr(0, line.find(' '))) != names.end()) text += line + "\n";
    }
    return text;
}

std::string TestLevel::Tiles() const {
    std::string text;
    // Row 0 is the bottom one, so counting down writes the top row first.
    for (int32_t y = level.height - 1; y >= 0; --y) {
        for (int32_t x = 0; x < level.width; ++x) {
            const Cell& cell = *Board().Grid().Get(x, y);
            text += !cell.Exists() ? '#' : cell.Tile() ? LetterOf(*cell.Tile()) : '.';
        }
        text += '\n';
    }
    return text;
}

std::string TestLevel::Layers() const {
    std::string text;
    for (int32_t y = level.height - 1; y >= 0; --y) {
        for (int32_t x = 0; x < level.width; ++x) text += LetterOf(Board().Grid().Get(x, y)->Layers());
        text += '\n';
    }
    return text;
}

char TestLevel::LetterOf(const TileInstance& tile) const {
    // Two letters of a test can differ inside only.
    const GroupedTileType* descriptor = tile.GroupedTile().get();
    // The first pass wants the same inner structure. The second is content with the outer type,
    // which also covers a tile without a descriptor.
    for (const bool exactly : {true, false}) {
        for (const auto& [letter, composite] : m_tileLetters) {
            if (composite.tiles[0].type != tile.Type()) continue;
            if (!exactly || (descriptor && *composite.BuildHierarchy() == *descriptor)) return letter;
        }
    }
    return '?';
}

char TestLevel::LetterOf(const GenericList<LayerInstance*>& layers) const {
    if (layers.IsEmpty()) return '.';
    for (const auto& [letter, types] : m_layerLetters) {
        // Only the top layers are compared, in the order of the letters: if a test defines 'A' as
        // Dust under Net1HP, a plain net reads as 'A' too, since 'A' comes before 'n'. Letters
        // without layers are passed over, as they have no top.
        if (!types.IsEmpty() && types[types.Count() - 1] == layers[layers.Count() - 1]->Type()) return letter;
    }
    return '?';
}

} // namespace Core::GameShared
