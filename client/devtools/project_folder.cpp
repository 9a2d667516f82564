/*
 * Finds the source tree's content folder on first use and remembers it for the run, unless SetData
 * has supplied one.
 */
#include "client/devtools/project_folder.h"

#include "engine/content/files.h"
#include "engine/loop/per_run.h"

#include <filesystem>

namespace Dunmere {

static Engine::PerRun<std::string> projectDataFolder;

std::string ProjectFolder::Data() {
    if (projectDataFolder->empty()) { // any link of the build's copy leads there
        // Resolves the links in the path, and accepts a file that does not exist; the parent is
        // then the folder itself.
        const auto file = std::filesystem::weakly_canonical(Engine::Folders::content() + "/project.json");
        *projectDataFolder = file.parent_path().string();
    }
    return *projectDataFolder;
}

void ProjectFolder::SetData(std::string folder) { *projectDataFolder = std::move(folder); }

} // namespace Dunmere
