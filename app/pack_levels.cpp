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

The levels below the folder LEVELS go into packs of twenty in CONTENT/resources/LevelPacks/: first those in saga/, then
all others, by name. CONTENT/streaming/SecretsLevelPool.json lists them once more by difficulty, for the play after the
last one.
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

static std::vector<fs::path> levelsBelow(const fs::path& folder) {
    std::vector<fs::path> levels;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.path().extension() == ".json") levels.push_back(fs::relative(entry.path(), folder));
    }
    const auto key = [](const fs::path& level) { return std::pair(*level.begin() != "saga", level); };
    std::sort(levels.begin(), levels.end(), [&](const auto& a, const auto& b) { return key(a) < key(b); });
    return levels;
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
    const std::vector<fs::path> levels = levelsBelow(folder);
    LevelFTUEDifficultyPool pool;
    for (int group = 0; group <= 5; ++group) pool.pool.levels.Add({});

    for (std::size_t first = 0; first < levels.size(); first += LevelId::LEVELS_PER_PACK) {
        LevelPack manifest{.levelPackOrderId = LevelPackOrderId::Saga,
                           .packNumber = int(first / LevelId::LEVELS_PER_PACK) + 1};
        std::vector<Base::Pack::ZipFile> files;
        for (std::size_t i = first; i < std::min(first + LevelId::LEVELS_PER_PACK, levels.size()); ++i) {
            std::string text = read(folder / levels[i]);
            const auto difficulty = LevelDifficulty(Base::fromJson<LevelConfiguration>(text).difficulty);
            manifest.levels.Add(levels[i].generic_string());
            manifest.labels.Add(int(LevelConfiguration::LevelDifficultyToLabel(difficulty)));
            files.push_back({levels[i].generic_string(), std::move(text)});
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
