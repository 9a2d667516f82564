/*
 * Decides whether a finger could press a control right now, and presses it. IsClickable finds the
 * control's point on the screen, casts there and accepts only a hit that belongs to this control;
 * Click repeats that test before it acts. OnAwake must have run first, since it looks up the
 * button and the collider.
 */
#include "client/devtools/automation/tessik_automation_button.h"

#include "engine/drawing/scene/camera.h"
#include "engine/input/event_system.h"
#include "engine/interface/canvas.h"
#include "engine/log/log.h"

#include <ranges>

namespace Dunmere {

void TessikAutomationButton::OnAwake() {
    m_button = get<Engine::Button>();
    m_collider2D = get<Engine::BoxCollider>();
    if (!m_button && !m_collider2D)
        Engine::Log::error("Missing button or collider from TessikAutomationButton: " + name());
}

// A canvas without a camera already places its children in screen coordinates, so the position is
// used as it is.
std::optional<Vector2> TessikAutomationButton::ScreenPoint() const {
    const Vector3 place = transform()->position();
    if (const auto canvas = getInParents<Engine::Canvas>()) {
        const auto camera = canvas->touchCamera();
        return Vector2(camera ? camera->worldToScreen(place) : place);
    }
    // Interface, map and story have a camera each. A finger reaches it through the one that shows it.
    for (const auto& camera : std::views::reverse(Engine::Camera::all())) {
        const bool isInSight = Engine::Rect{{0, 0}, {1, 1}}.contains(Vector2(camera->worldToViewport(place)));
        // Shifting the mask brings the object's layer to the lowest bit: a mask of 36 and layer 5
        // give 1, so this camera shows it. Cameras that draw into a target are passed over.
        if (isInSight && !camera->target && camera->layers >> object()->layer() & 1)
            return Vector2(camera->worldToScreen(place));
    }
    return std::nullopt;
}

bool TessikAutomationButton::IsClickable() const {
    if (!exists() || !object()->isActive()) return false;
    if ((m_button && !(m_button->enabled() && m_button->isInteractable())) ||
        (m_collider2D && !m_collider2D->enabled()))
        return false;
    const auto events = Engine::EventSystem::current();
    const auto point = ScreenPoint();
    if (!events || !events->isActive() || !point) return false;
    const auto hits = Engine::EventSystem::cast(*point);
    if (hits.empty()) return false;
    // Only the front hit counts. If it lies in another button, that one covers this control.
    if (const auto button = hits.front()->getInParents<Engine::Button>()) return button == m_button;
    return hits.front()->getInParents<Engine::ClickHandler>() &&
           hits.front()->getInParents<TessikAutomationButton>().get() == this;
}

bool TessikAutomationButton::Click() {
    if (!IsClickable()) return false;
    // A button takes precedence over a collider beside it.
    if (m_button) return Engine::EventSystem::submit(object());
    if (!m_collider2D) return false;
    for (const auto& handler : object()->getAll<Engine::ClickHandler>()) handler->pointerClick({});
    return true;
}

} // namespace Dunmere
