/*
 * Loads project.json from the content folder into one shared Project and turns the names of layers
 * into their positions in its lists.
 */
#include "engine/content/project.h"

#include "base/fields.h"
#include "engine/content/files.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"

#include <algorithm>

namespace Engine {

BOOST_DESCRIBE_STRUCT(Project, (), (sortingLayers, layers))

namespace {
struct LoadedProject {
    Project project;
    LoadedProject() {
        const std::string path = Folders::content() + "/project.json";
        guarded([&] {
            // A file that cannot be read leaves both lists empty, and each name then gives -1.
            if (const auto text = Files::read(path)) project = Base::fromJson<Project>(*text);
        });
    }
};
PerRun<LoadedProject> loaded;

int indexOf(const std::vector<std::string>& names, std::string_view name) {
    const auto found = std::find(names.begin(), names.end(), name);
    // In a list of "a", "b", "c" the name "b" gives 1. Of equal names the first one counts.
    return found == names.end() ? -1 : int(found - names.begin());
}
} // namespace

const Project& Project::get() { return loaded->project; }
int Project::sortingLayer(std::string_view name) const { return indexOf(sortingLayers, name); }
int Project::layer(std::string_view name) const { return indexOf(layers, name); }

} // namespace Engine
