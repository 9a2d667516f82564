/*
 * Finds a dialogue picture by its exact name with a linear search that skips empty slots; the
 * first match wins, and a miss is logged.
 */
#include "client/story/content/cutscene_chapter_resources.h"

namespace Highfold {

CutsceneChapterResources::Template CutsceneChapterResources::FindDialogueResource(const std::string& name,
                                                                                  const std::vector<Template>& list) {
    for (const Template& resource : list) {
        if (resource && resource->name() == name) return resource;
    }
    Engine::Log::warning("Dialogue resource '" + name + "' not found");
    return nullptr;
}

} // namespace Highfold
