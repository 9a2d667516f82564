/*
 * Turns clicks and submits alike into the `click` event, provided the button is active and
 * interactable at that moment.
 */
#include "engine/interface/button.h"

#include "engine/interface/canvas.h"

namespace Engine {

bool Button::isInteractable() const { return m_isInteractable && Engine::isInteractable(*object()); }

void Button::pointerClick(const PointerEvent&) { submit(); }

void Button::submit() {
    if (isActive() && isInteractable()) click.fire();
}

} // namespace Engine
