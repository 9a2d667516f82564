/*
 * Gives a graphic its own copy of its material, so that changes to it do not reach others that
 * share the first one. The copy is made on Awake, on Start or when Material is first called, and
 * is destroyed with this component.
 */
#include "client/framework/views/graphic_material_copy.h"

#include "engine/interface/graphic.h"

namespace Kesmar::UI {

void GraphicMaterialCopy::OnAwake() {
    if (m_copyTiming == CopyTiming::Awake) CreateCopy();
}
void GraphicMaterialCopy::OnStart() {
    if (m_copyTiming == CopyTiming::Start) CreateCopy();
}
void GraphicMaterialCopy::OnDestroy() {
    Engine::destroy(std::exchange(m_materialCopy, nullptr));
    Behaviour::OnDestroy();
}

Engine::Ref<Engine::Material> GraphicMaterialCopy::Material() {
    CreateCopy();
    return m_materialCopy;
}

void GraphicMaterialCopy::CreateCopy() {
    const auto graphic = get<Engine::Graphic>();
    // Keeps to one copy. Without a graphic or a material nothing is made, and a later call tries
    // again.
    if (m_materialCopy || !graphic || !graphic->material()) return;
    m_materialCopy = graphic->material()->copy();
    graphic->setMaterial(m_materialCopy);
}

} // namespace Kesmar::UI
