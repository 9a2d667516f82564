#include "base/fields.h"
#include "base/pack/zip.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/power_up_config.h"
#include "core/meta/config/level_packs.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

using namespace Core::GameShared;
namespace fs = std::filesystem;

constexpr const char* Help = R"(Packs levels as the game reads them.

    pack_levels LEVELS CONTENT

The levels that LEVELS/order.json names go into packs of twenty in CONTENT/resources/LevelPacks/, each under its name:
its path from the folder above LEVELS. CONTENT/streaming/SecretsLevelPool.json lists them once more by difficulty, for
the play after the last one.
)";

static std::string read(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("Cannot read " + path.string());
    return {std::istreambuf_iterator<char>(file), {}};
}

static void write(const fs::path& path, const std::string& bytes) {
    fs::create_directories(path.parent_path());
    if (!(std::ofstream(path, std::ios::binary) << bytes).flush()) {
        throw std::runtime_error("Cannot write " + path.string());
    }
}

// After the last level the game shows those of the groups 2 and 3 as hard and extreme. Between them come the others,
// but not those that teach.
static int groupOf(LevelDifficulty difficulty) {
    switch (difficulty) {
    case LevelDifficulty::VeryEasy:
        return 0;
    case LevelDifficulty::Easy:
        return 5;
    case LevelDifficulty::Average:
        return 4;
    default:
        return int(difficulty);
    }
}

static void pack(const fs::path& folder, const fs::path& content) {
    const auto levels = Base::fromJson<std::vector<std::string>>(read(folder / "order.json"));
    LevelFTUEDifficultyPool pool;
    for (int group = 0; group <= 5; ++group) pool.pool.levels.Add({});

    for (std::size_t first = 0; first < levels.size(); first += LevelId::LEVELS_PER_PACK) {
        LevelPack manifest{.levelPackOrderId = LevelPackOrderId::Saga,
                           .packNumber = int(first / LevelId::LEVELS_PER_PACK) + 1};
        std::vector<Base::Pack::ZipFile> files;
        for (std::size_t i = first; i < std::min(first + LevelId::LEVELS_PER_PACK, levels.size()); ++i) {
            std::string text = read(folder / ".." / levels[i]);
            const auto level = Base::fromJson<LevelConfiguration>(text);
            if (level.name != levels[i]) throw std::runtime_error(levels[i] + " calls itself " + level.name);
            const auto difficulty = LevelDifficulty(level.difficulty);
            manifest.levels.Add(levels[i]);
            manifest.labels.Add(int(LevelConfiguration::LevelDifficultyToLabel(difficulty)));
            files.push_back({levels[i], std::move(text)});
            pool.pool.levels[groupOf(difficulty)].Add(LevelId::Make(LevelPackOrderId::Saga, int(i)));
        }
        files.push_back({"levels.json", Base::toJson(manifest)});
        const std::string name = LevelId::GetNameForLevelPack(LevelPackOrderId::Saga, manifest.packNumber);
        write(content / "resources/LevelPacks" / (name + ".zip"), Base::Pack::writeZip(files));
    }
    write(content / "streaming/SecretsLevelPool.json", Base::toJson(pool));
}

int main(int count, char** arguments) {
    if (count != 3) {
        std::puts(Help);
        return 1;
    }
    try {
        pack(arguments[1], arguments[2]);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
