#include "engine/objects/scenes.h"

#include "engine/content/files.h"
#include "engine/content/tree_reader.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/objects/world.h"

namespace Engine {

static PerRun<std::vector<std::shared_ptr<SceneLoad>>> pending;

static std::string pathOf(std::string_view name) {
    return Folders::content() + "/scenes/" + std::string(name) + ".scene.json";
}

std::shared_ptr<SceneLoad> Scenes::load(std::string_view name, LoadMode mode) {
    if (!Files::exists(pathOf(name))) {
        Log::error("There is no scene " + std::string(name));
        return nullptr;
    }
    return pending->emplace_back(std::make_shared<SceneLoad>(std::string(name), mode));
}

void Scenes::step() {
    const auto loads = std::exchange(*pending, {}); // what wakes may load the next one
    for (const auto& load : loads) {
        if (!load->mayTakeOver) {
            pending->push_back(load);
            continue;
        }
        World::current().openScene(load->m_name, load->m_mode == LoadMode::Single, [&] {
            std::vector<SceneObject*> roots;
            guarded([&] { roots = readScene(pathOf(load->m_name)); });
            return roots;
        });
        load->finish();
    }
}

std::vector<std::string> Scenes::names() { return World::current().sceneNames(); }

} // namespace Engine
