/*
 * Queues scene loads and lets them take over when the frame calls `step`. `load` only checks that
 * the scene can be found and adds a request; `step` then has the World open each scene whose
 * request may proceed, reads its objects and finishes the request.
 */
#include "engine/objects/scenes.h"

#include "engine/content/bundle.h"
#include "engine/content/files.h"
#include "engine/content/tree_reader.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/objects/world.h"

namespace Engine {

static PerRun<std::vector<std::shared_ptr<SceneLoad>>> pending;

static std::optional<std::string> pathOf(std::string_view name) {
    // A scene file in the content folder wins over one of the same name in a bundle.
    const std::string shipped = Folders::content() + "/scenes/" + std::string(name) + ".scene.json";
    return Files::exists(shipped) ? shipped : Bundle::pathOfScene(name);
}

std::shared_ptr<SceneLoad> Scenes::load(std::string_view name, LoadMode mode) {
    if (!pathOf(name)) {
        Log::error("There is no scene " + std::string(name));
        return nullptr;
    }
    return pending->emplace_back(std::make_shared<SceneLoad>(std::string(name), mode));
}

void Scenes::step() {
    // The loop runs over its own list, so `pending` may grow meanwhile. If A is held back and B's
    // wake-up loads C, A and C wait for the next step.
    const auto loads = std::exchange(*pending, {}); // what wakes may load the next one
    for (const auto& load : loads) {
        if (!load->mayTakeOver) {
            pending->push_back(load);
            continue;
        }
        World::current().openScene(load->m_name, load->m_mode == LoadMode::Single, [&] {
            std::vector<SceneObject*> roots;
            // Its bundle may have been unloaded meanwhile. Then the scene is empty, with an error in the log.
            guarded([&] { roots = readScene(pathOf(load->m_name).value_or("")); });
            return roots;
        });
        load->finish();
    }
}

std::vector<std::string> Scenes::names() { return World::current().sceneNames(); }

} // namespace Engine
