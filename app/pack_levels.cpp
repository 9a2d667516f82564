/*
 * Packs the levels into zip files, each with a manifest, and sorts the levels of the main order
 * into a pool by difficulty. PackFamily does the packing for both families and gives back the
 * difficulties in the order of the levels; MakePool turns that order into level ids. So the order
 * of the names decides pack numbers, ids and pool alike. Errors are thrown up to main, and packs
 * written before one stay on the disk.
 */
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
the play after the last one. The levels in LEVELS/marketing/ get packs of their own, in the order of their names.
)";

static std::string Read(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("Cannot read " + path.string());
    return {std::istreambuf_iterator<char>(file), {}};
}

static void Write(const fs::path& path, const std::string& bytes) {
    fs::create_directories(path.parent_path());
    // Flushing before the test brings a failed write to light here, and not unseen in the stream's
    // destructor.
    if (!(std::ofstream(path, std::ios::binary) << bytes).flush()) {
        throw std::runtime_error("Cannot write " + path.string());
    }
}

// Of fifteen levels after the last one, two are of group 2 and four each of the groups 3 and 4. So these share their
// levels in that proportion, the hard ones first, and each comes again equally late. Group 0 teaches, and never comes.
static LevelFTUEDifficultyPool MakePool(const std::vector<LevelDifficulty>& difficulties) {
    using enum LevelDifficulty;
    LevelFTUEDifficultyPool pool;
    // The six groups must exist before the assignments below, which reach them by index.
    for (int group = 0; group <= 5; ++group) pool.pool.levels.Add({});
    const auto idsOf = [&](LevelDifficulty difficulty) {
        GenericList<int32_t> ids;
        for (std::size_t i = 0; i < difficulties.size(); ++i) {
            // The id is made from the place in the list, so difficulties must have one entry for
            // each level, in the order in which they were packed.
            if (difficulties[i] == difficulty) ids.Add(LevelId::Make(LevelPackOrderId::Saga, int(i)));
        }
        return ids;
    };
    // The number of a group does not follow the difficulty: Tough goes to group 1, and Easy to
    // group 5.
    pool.pool.levels[0] = idsOf(VeryEasy);
    pool.pool.levels[1] = idsOf(Tough);
    pool.pool.levels[5] = idsOf(Easy);
    GenericList<int32_t> shared = idsOf(Hard);
    shared.AddRange(idsOf(Extreme));
    shared.AddRange(idsOf(Average));
    for (int i = 0; i < shared.Count(); ++i) {
        // Cuts the shared list into fifths: the first goes to group 2, the next two to group 3,
        // the last two to group 4. Of 10 levels, 0 and 1 go to group 2, 2 to 5 to group 3, and 6
        // to 9 to group 4. An empty list skips the loop, so nothing is divided by zero.
        const int fifth = i * 5 / shared.Count();
        pool.pool.levels[fifth < 1 ? 2 : fifth < 3 ? 3 : 4].Add(shared[i]);
    }
    return pool;
}

// Gives the difficulty of each level.
static std::vector<LevelDifficulty> PackFamily(int family, const std::vector<std::string>& levels,
                                               const fs::path& folder, const fs::path& content) {
    std::vector<LevelDifficulty> difficulties;
    for (std::size_t first = 0; first < levels.size(); first += LevelId::LEVELS_PER_PACK) {
        // Packs are numbered from 1: with twenty levels in each, the pack whose first level is at
        // 40 gets number 3.
        LevelPack manifest{.levelPackOrderId = family, .packNumber = int(first / LevelId::LEVELS_PER_PACK) + 1};
        std::vector<Base::Pack::ZipFile> files;
        // The last pack may be shorter, so the end is cut to the number of levels.
        for (std::size_t i = first; i < std::min(first + LevelId::LEVELS_PER_PACK, levels.size()); ++i) {
            std::string text = Read(folder / ".." / levels[i]);
            const auto level = Base::fromJson<LevelConfiguration>(text);
            // The name inside the file has to equal the path by which it was listed, as the
            // manifest and the zip entry both use that path.
            if (level.name != levels[i]) throw std::runtime_error(levels[i] + " calls itself " + level.name);
            difficulties.push_back(LevelDifficulty(level.difficulty));
            manifest.levels.Add(levels[i]);
            // Labels and levels are parallel lists: the label at an index belongs to the level at
            // the same index.
            manifest.labels.Add(int(LevelConfiguration::LevelDifficultyToLabel(difficulties.back())));
            // The text goes into the pack as it was read, and not written anew from the parsed
            // level. It is moved, so nothing after this may use it.
            files.push_back({levels[i], std::move(text)});
        }
        // The manifest comes last because the loop above has only now filled it.
        files.push_back({"levels.json", Base::toJson(manifest)});
        const std::string name = LevelId::GetNameForLevelPack(family, manifest.packNumber);
        Write(content / "resources/LevelPacks" / (name + ".zip"), Base::Pack::writeZip(files));
    }
    return difficulties;
}

static void PackSaga(const fs::path& folder, const fs::path& content) {
    const auto levels = Base::fromJson<std::vector<std::string>>(Read(folder / "order.json"));
    const auto pool = MakePool(PackFamily(LevelPackOrderId::Saga, levels, folder, content));
    Write(content / "streaming/SecretsLevelPool.json", Base::toJson(pool));
}

static void PackMarketing(const fs::path& folder, const fs::path& content) {
    std::vector<std::string> levels;
    std::error_code noFolder;
    // With the error code a missing marketing folder counts as an empty one and does not throw;
    // then no pack is written.
    for (const auto& file : fs::directory_iterator(folder / "marketing", noFolder)) {
        // Names are taken from the folder above, as in order.json: for content/levels this gives
        // levels/marketing/a.json. PackFamily puts that same folder in front again to read the
        // file.
        if (file.path().extension() == ".json") levels.push_back(fs::relative(file, folder / "..").string());
    }
    // The folder is listed in no certain order, and without sorting the levels could change packs
    // from one run to the next.
    std::ranges::sort(levels);
    // The difficulties are dropped here, so these levels do not enter the pool.
    PackFamily(LevelPackOrderId::Marketing, levels, folder, content);
}

int main(int count, char** arguments) {
    if (count != 3) {
        std::puts(Help);
        return 1;
    }
    try {
        PackSaga(arguments[1], arguments[2]);
        PackMarketing(arguments[1], arguments[2]);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
