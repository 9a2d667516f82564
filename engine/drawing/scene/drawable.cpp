/*
 * Resolves sorting layers by name and puts drawables on the stage's list. Disabling only clears a
 * flag; the entry stays until the stage drops it.
 */
#include "engine/drawing/scene/drawable.h"

#include "engine/content/project.h"
#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/stage.h"

#include <utility>

namespace Engine {

std::optional<SortingLayer> SortingLayer::find(std::string_view name) {
    SortingLayer layer;
    // Rank 0 is compared by its own name first, so "Default" is found even when the project lists
    // no layers. A negative rank means an unknown name.
    layer.m_rank = name == layer.name() ? 0 : Project::get().sortingLayer(name);
    return layer.m_rank < 0 ? std::nullopt : std::optional(layer);
}

const std::string& SortingLayer::name() const {
    static const std::string first = "Default"; // also without a project
    const std::vector<std::string>& names = Project::get().sortingLayers;
    return std::size_t(m_rank) < names.size() ? names[std::size_t(m_rank)] : first;
}

bool Drawable::setSortingLayer(std::string_view name) {
    const auto layer = SortingLayer::find(name);
    if (layer) m_sortingLayer = *layer;
    return layer.has_value();
}

// Layer 3 is seen when bit 3 is set, as in 8 >> 3 & 1; the default of -1 has every bit set.
bool Drawable::isSeenBy(const Camera* camera) const { return camera && camera->layers >> object()->layer() & 1; }

void Drawable::enable() {
    m_isShown = true;
    // Still listed if switched off and on before the stage drops it, so it must not be added
    // twice.
    if (!std::exchange(m_isListed, true)) Stage::current().drawables.push_back(this);
}
void Drawable::disable() { m_isShown = false; }

} // namespace Engine

void Base::CustomField<Engine::SortingLayer>::read(Engine::SortingLayer& value, JsonView json) {
    const auto layer = Engine::SortingLayer::find(json.text());
    if (!layer) json.fail("unknown sorting layer");
    value = *layer;
}
