/*
 * Replaces a placeholder with a copy of its template when it wakes. Both variants share `Copy` for
 * the parent, name and local transform, then hand over the place among the siblings and destroy
 * the placeholder.
 */
#include "client/framework/components/blueprint_placeholder.h"

#include "engine/interface/ui_rect.h"

namespace Kesmar::UI {

static Engine::Ref<Engine::SceneObject> Copy(Engine::Ref<Engine::SceneObject> blueprint, const Behaviour& placeholder) {
    const auto from = placeholder.transform();
    const auto copy = Engine::instantiate(blueprint, from->parent());
    copy->setName(placeholder.name());
    const auto to = copy->transform();
    to->setLocalPosition(from->localPosition());
    to->setLocalAngles(from->localAngles());
    to->setLocalScale(from->localScale());
    return copy;
}

void BlueprintPlaceholder::OnAwake() {
    Copy(m_blueprint, *this)->transform()->setSiblingIndex(transform()->siblingIndex());
    Engine::destroy(object());
}

void UIBlueprintPlaceholder::OnAwake() {
    // Both the placeholder and the template need a `UiRect`, since neither result is checked.
    const auto from = get<Engine::UiRect>(), to = Copy(m_blueprint, *this)->get<Engine::UiRect>();
    to->setAnchors(from->anchorMin(), from->anchorMax());
    to->setPivot(from->pivot());
    to->setOffsets(from->offsetMin(), from->offsetMax());
    to->setSiblingIndex(from->siblingIndex());
    if (m_replaceImmediate) {
        // This has to come last, because `from` belongs to the object that goes away here.
        Engine::destroyNow(object());
    } else {
        Engine::destroy(object());
    }
}

} // namespace Kesmar::UI
