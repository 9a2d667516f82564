/*
 * Lists, reads and writes the level files below the project's data folder, and makes the level
 * that a new one starts from. Paths are kept as strings relative to that folder, and OnDisk joins
 * the two just before the disk is used. ToPath turns a typed name into such a path or throws.
 * Exists, Read and Write take their path as it comes, so names have to go through ToPath first.
 */
#include "client/devtools/level_editor/level_files.h"

#include "client/devtools/data_tools/json_export.h"
#include "client/devtools/project_folder.h"
#include "engine/content/files.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace Dunmere::LevelEditor {

namespace fs = std::filesystem;

// List leaves this file out and ToPath refuses it, so it cannot be picked or overwritten as a
// level.
static constexpr const char* OrderOfPlay = "levels/order.json";

static fs::path OnDisk(const std::string& path) { return fs::path(ProjectFolder::Data()) / path; }

std::vector<std::string> LevelFiles::List() {
    std::vector<std::string> paths;
    std::error_code noFolder;
    // With the error code, a missing folder gives an empty list instead of an exception.
    for (const auto& entry : fs::recursive_directory_iterator(OnDisk(Folder), noFolder)) {
        const fs::path& file = entry.path();
        const std::string path = file.lexically_relative(ProjectFolder::Data()).string();
        if (file.extension() == ".json" && path != OrderOfPlay) paths.push_back(path);
    }
    std::ranges::sort(paths);
    return paths;
}

std::string LevelFiles::ToPath(const std::string& name) {
    std::string path = name.ends_with(".json") ? name : name + ".json";
    // A full path into the project becomes a relative one here. A bare "intro" becomes
    // "intro.json" and normally gets the folder put in front below.
    if (const std::string inProject = fs::proximate(path, ProjectFolder::Data()).string();
        inProject.starts_with(Folder)) {
        path = inProject;
    }
    if (!path.starts_with(Folder)) path = Folder + path;

    // Each part of the path is tested by itself, and an empty part between two slashes is refused
    // as well.
    const bool isPlain =
        path.find("//") == std::string::npos && std::ranges::all_of(fs::path(path), [](const fs::path& part) {
            return Engine::Files::below("", part.string()).has_value();
        });
    if (!isPlain || path == OrderOfPlay) throw std::runtime_error("Not a name for a level: " + name);
    return path;
}

bool LevelFiles::Exists(const std::string& path) { return Engine::Files::exists(OnDisk(path)); }

LevelConfiguration LevelFiles::Read(const std::string& path) {
    const auto text = Engine::Files::read(OnDisk(path));
    if (!text) throw std::runtime_error("Cannot read " + path);
    return Base::fromJson<LevelConfiguration>(*text);
}

void LevelFiles::Write(const LevelConfiguration& level, const std::string& path) {
    Engine::Files::makeFolders(OnDisk(path).parent_path());
    Kesmar::IO::JsonExport::Export(level, OnDisk(path), {.prettyPrint = true, .useExtendedNonEscapedRanges = true});
}

LevelConfiguration LevelFiles::NewLevel() {
    using namespace Core::GameShared;
    using enum TileType;
    constexpr int Size = 8;

    RandomTileGroup colours;
    for (const TileType type : {MatchableRed, MatchableGreen, MatchableBlue, MatchablePurple, MatchableOrange}) {
        colours.tiles.Add({.tile = CompositeGroupedTileType(type), .probability = 100});
    }
    const TileSpawnerGroup spawner{.tileGroups = {{.group = 0, .weight = 100}}};
    // All 64 cells hold 0, the index of the only entry in tileTypes, so the board is full of
    // random tiles. The spawner's group 0 likewise means the one group of five equally likely
    // colours.
    const GridLayout layout{.tiles = GenericList<int>::Filled(Size * Size, 0)};
    return {.width = Size,
            .height = Size,
            .tileTypes = {CompositeGroupedTileType(MatchableRandom, 0)},
            .tileGroups = GenericList<RandomTileGroup>{colours},
            .spawnerGroups = GenericList<TileSpawnerGroup>{spawner},
            .subGrids = {{.number = 1, .grid = layout}},
            .turns = 20,
            .objectives = {{.type = ObjectiveType::Red, .target = 20}}};
}

} // namespace Dunmere::LevelEditor
