// Plays random moves on a plain board, beside the least that such a game has to do: a bare array that finds all moves,
// plays one and settles.
#include "core/board/config/level_configuration.h"
#include "core/board/config/session_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/rules/gamelogic.h"
#include "core/rules/matching/move_finder.h"
#include "core/support/game_rules.h"

#include <array>
#include <chrono>
#include <cstdio>
#include <vector>

using namespace Core::GameShared;

namespace {

// Cells lie row after row in one array: cell = y * Size + x. With Size 9, cell 13 is x 4, y 1, and
// a step of 9 goes to the same x in the next row.
constexpr int32_t Size = 9;
constexpr int32_t Colours = 6;
constexpr int32_t Runs = 30;
constexpr int32_t MovesOfARun = 300;

// Whenever a public call returns, the board is full and holds no run of three, because the
// constructor and PlayRandomMove both end in Settle. TryMove relies on that.
class BareBoard {
public:
    explicit BareBoard(int32_t seed) : m_random(seed) {
        m_cells.fill(None);
        Settle();
    }

    void PlayRandomMove() {
        m_moves.clear();
        for (int32_t cell = 0; cell < Size * Size; ++cell) {
            // Pairs a cell only with its right and its next-row neighbour, so a swap is tried once
            // and not once from either side. The guards stop cell 8 from being paired with cell 9,
            // which begins the next row.
            if (cell % Size < Size - 1) TryMove(cell, cell + 1);
            if (cell < Size * (Size - 1)) TryMove(cell, cell + Size);
        }
        // Without a move there is nothing to pick an index from. Emptying the board makes Settle
        // deal a new one.
        if (m_moves.empty()) {
            m_cells.fill(None);
        } else {
            const auto [a, b] = m_moves[static_cast<size_t>(m_random.Range(0, static_cast<int32_t>(m_moves.size())))];
            std::swap(m_cells[a], m_cells[b]);
        }
        Settle();
    }

private:
    static constexpr int8_t None = -1;

    // Swaps, looks and swaps back, so the cells end as they began. Looking at a and b is enough:
    // the board had no run before, so a new one must contain a cell that has changed.
    void TryMove(int32_t a, int32_t b) {
        std::swap(m_cells[a], m_cells[b]);
        if (IsInRun(a) || IsInRun(b)) m_moves.emplace_back(a, b);
        std::swap(m_cells[a], m_cells[b]);
    }

    // Two equal neighbours in one line, counted to both sides, make a run of three with the cell
    // itself: one to the left and one to the right give 1 + 1 >= 2. Empty cells equal each other
    // too, so the answer means something only on a full board.
    bool IsInRun(int32_t cell) const {
        // The room is the number of cells up to the edge. It keeps the count inside the array and
        // a row from going on in its neighbour: cell 10 has x 1, hence one step to the left.
        const auto count = [&](int32_t step, int32_t room) {
            int32_t same = 0;
            for (int32_t i = 1; i <= room && m_cells[cell + i * step] == m_cells[cell]; ++i) ++same;
            return same;
        };
        const int32_t x = cell % Size;
        const int32_t y = cell / Size;
        return count(-1, x) + count(1, Size - 1 - x) >= 2 || count(-Size, y) + count(Size, Size - 1 - y) >= 2;
    }

    // Repeats until a full board has no run, because new colours can form runs of their own.
    void Settle() {
        do {
            for (int32_t x = 0; x < Size; ++x) {
                int32_t to = x;
                // Pieces of a column close up towards row 0 in their old order. The swap sends the
                // gap the other way, and does nothing while to equals from. A column of gap, 4, 2
                // becomes 4, 2, gap, and the loop below fills the gap.
                for (int32_t from = x; from < Size * Size; from += Size) {
                    if (m_cells[from] == None) continue;
                    std::swap(m_cells[to], m_cells[from]);
                    to += Size;
                }
                for (; to < Size * Size; to += Size) m_cells[to] = static_cast<int8_t>(m_random.Range(0, Colours));
            }
        } while (RemoveMatches());
    }

    bool RemoveMatches() {
        // Marks first and clears afterwards. Clearing a cell at once would shorten the run for its
        // neighbours: of three equal cells the second would find only one partner left.
        std::array<bool, Size * Size> matched{};
        bool any = false;
        for (int32_t cell = 0; cell < Size * Size; ++cell) any |= matched[cell] = IsInRun(cell);
        for (int32_t cell = 0; cell < Size * Size; ++cell) {
            if (matched[cell]) m_cells[cell] = None;
        }
        return any;
    }

    GameRandom m_random;
    std::array<int8_t, Size * Size> m_cells;
    std::vector<std::pair<int32_t, int32_t>> m_moves;
};

LevelConfiguration PlainLevel() {
    LevelConfiguration level;
    level.width = level.height = Size;
    // 30 * 300 + 1 = 9001 turns, while one engine plays only 300 moves, so the turns do not run
    // out during a run.
    level.turns = Runs * MovesOfARun + 1;
    level.objectives = {{.type = ObjectiveType::CaseFile, .target = 1}};
    level.tileTypes = {CompositeGroupedTileType(TileType::MatchableRandom, 0)};
    RandomTileGroup colours;
    // Six equally likely colours, as many as the bare board draws from, so that both play under
    // like conditions.
    for (int32_t colour = 1; colour <= Colours; ++colour)
        colours.tiles.Add({.tile = CompositeGroupedTileType(TileType(colour)), .probability = 1});
    level.tileGroups.emplace({colours});
    level.spawnerGroups.emplace({TileSpawnerGroup{.tileGroups = {{.group = 0, .weight = 1}}, .tiles = {}}});
    GridLayout layout;
    layout.tiles = GenericList<int32_t>::Filled(Size * Size, 0);
    layout.spawners = GenericList<int32_t>::Filled(Size, 0);
    level.subGrids = {SubGrid{.number = 1, .grid = layout}};
    return level;
}

// Reads the clock once before and once after all 300 moves, which spreads the cost of reading it
// over them.
template<class Play> double MicrosecondsAMove(Play play) {
    const auto begin = std::chrono::steady_clock::now();
    for (int32_t i = 0; i < MovesOfARun; ++i) play();
    const std::chrono::duration<double, std::micro> time = std::chrono::steady_clock::now() - begin;
    return time.count() / MovesOfARun;
}

} // namespace

int main() {
    BareBoard bareBoard(1);
    SessionConfiguration session;
    session.randomSeed = 1;
    std::unique_ptr<Gamelogic> engine;
    GameRandom random(1);
    // Takes the engine by reference, so the same lambda plays on whichever engine the current run
    // has made.
    const auto playRandomMove = [&] {
        const auto& moves = engine->GridControl().AvailableMoves();
        const MoveFinder::Move& move = *moves[random.Range(0, moves.Count())];
        const Point from = move.source->Position();
        const Point to = move.target->Position();
        // A move from a cell to itself stands for setting off the piece there, which is a command
        // of its own.
        if (from == to)
            engine->RunCommand(std::make_shared<TriggerTileCommand>(from.x, from.y));
        else
            engine->RunCommand(std::make_shared<MoveCommand>(from.x, from.y, to.x, to.y));
        // Steps until the engine reports true, so that what a move sets off is timed with that
        // move.
        while (!engine->Step()) {
        }
    };

    // The shortest of many runs, because everything else on the machine only adds. They take turns, because its speed
    // changes. Each is a level of its own: what has stood on a board stays in memory until its level ends.
    double floor = 1e9;
    double full = 1e9;
    for (int32_t run = 0; run < Runs; ++run) {
        // Destroys the old engine first. The assignment alone would build the new one while the
        // old one still held its memory.
        engine.reset();
        engine =
            Gamelogic::Create(GameRules(), GameEconomy(), GameRules().luckConfigs[0], nullptr, session, PlainLevel());
        floor = std::min(floor, MicrosecondsAMove([&] { bareBoard.PlayRandomMove(); }));
        full = std::min(full, MicrosecondsAMove(playRandomMove));
    }
    std::printf("%.1f us a move, %.1f times the bare array's %.1f us\n", full, full / floor, floor);
    return 0;
}
