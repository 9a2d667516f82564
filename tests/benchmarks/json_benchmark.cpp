// Reads and writes a configuration of several megabytes, beside the JSON library's own parse of the same text.
#include "base/fields.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <cstdio>
#include <nlohmann/json.hpp>

namespace {

struct Point {
    std::int32_t x = 0, y = 0;
};
BOOST_DESCRIBE_STRUCT(Point, (), (x, y))

enum class Kind { Plain, Framed };
BOOST_DESCRIBE_ENUM(Kind, Plain, Framed)

struct Tile {
    Kind type = Kind::Plain;
    std::int32_t hitPoints = 1;
    float weight = 0.5f;
    std::string texture;
    std::vector<Point> path;
};
BOOST_DESCRIBE_STRUCT(Tile, (), (type, hitPoints, weight, texture, path))

struct Level {
    std::string name;
    bool hard = false;
    std::vector<std::int32_t> cells;
    std::vector<Tile> tiles;
};
BOOST_DESCRIBE_STRUCT(Level, (), (name, hard, cells, tiles))

std::vector<Level> levels() {
    std::vector<Level> made(1000);
    for (int i = 0; i < 1000; ++i) {
        made[i].name = "level " + std::to_string(i);
        // Values from 0 to 22 that differ between levels: cell 3 of level 2 gives (21 + 2) % 23 =
        // 0.
        for (int cell = 0; cell < 81; ++cell) made[i].cells.push_back((cell * 7 + i) % 23);
        for (int tile = 0; tile < 40; ++tile) {
            // The values follow the order of the fields in Tile. Tile 5 of level 9 is Framed with
            // 5 hit points, weight 0.625 and the path (5, 9), (9, 5). Eighths are exact in a
            // float, so they stay short as text.
            made[i].tiles.push_back({Kind(tile % 2), tile, tile / 8.f, "art/tiles/framed", {{tile, i}, {i, tile}}});
        }
    }
    return made;
}

// The shortest of several runs, because everything else on the machine only adds.
template<class Work> double seconds(Work work) {
    // Larger than any run will take, so the first run always replaces it.
    double best = 1e9;
    for (int run = 0; run < 15; ++run) {
        const auto begin = std::chrono::steady_clock::now();
        work();
        best = std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
    }
    return best;
}

} // namespace

int main() {
    const auto made = levels();
    const std::string text = Base::toJson(made);
    // The result is a temporary that dies within the timed work, so freeing it counts too, here
    // and in the two measurements below. DoNotOptimize keeps the compiler from dropping a result
    // that nobody uses.
    const double library = seconds([&] { benchmark::DoNotOptimize(nlohmann::ordered_json::parse(text)); });
    const double reading = seconds([&] { benchmark::DoNotOptimize(Base::fromJson<std::vector<Level>>(text)); });
    const double writing = seconds([&] { benchmark::DoNotOptimize(Base::toJson(made)); });
    // Reading and writing are given as shares of the library's time, which depend less on the
    // machine: 0.50 means half as long as the parse.
    std::printf("%.1f MB; the library's parse %.1f ms; reading into records %.2f of it, writing %.2f\n",
                double(text.size()) / 1e6, library * 1e3, reading / library, writing / library);
    return 0;
}
