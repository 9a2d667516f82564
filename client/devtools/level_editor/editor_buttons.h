/*
 * Makes, marks and clears the buttons of the editor's panels. A blueprint needs a child "Label"
 * with a text and, where `ShowChosen` is used, a child "Chosen".
 */
#pragma once

#include "client/common.h"
#include "engine/interface/button.h"
#include "engine/interface/graphic.h"
#include "engine/objects/transform.h"
#include "engine/text/text.h"

#include <string>

// For the buttons that the editor's panels make.
namespace Dunmere::LevelEditor {

inline Ref<Engine::Button> AddButton(Ref<Engine::Button> blueprint, Ref<Engine::Transform> parent,
                                     const std::string& name, const std::string& label) {
    const auto button = Engine::instantiate(blueprint, parent);
    button->setName(name);
    button->transform()->child("Label")->get<Engine::SdfText>()->setText(label);
    return button;
}

inline void ShowChosen(Ref<Engine::Button> button, bool isChosen) {
    button->transform()->child("Chosen")->object()->setActive(isChosen);
}

// The child must be gone at once: if its destruction were put off, the count would not fall and
// the loop would not end.
inline void RemoveChildren(Ref<Engine::Transform> parent) {
    while (parent->childCount() > 0) Engine::destroyNow(parent->child(parent->childCount() - 1)->object());
}

} // namespace Dunmere::LevelEditor
