/*
 * Turns the first two touches of the input manager into a pan or a zoom of an orthographic camera,
 * and keeps its view inside an area. Where the first finger comes down decides whether touches
 * count until the next one comes down. A drag sets a speed that fades afterwards; a pinch becomes
 * a scale and then a new size. A camera has to be there first, from OnStart or SetActiveCamera.
 */
#include "client/framework/input/pan_and_zoom.h"

#include "client/framework/input/input_manager.h"
#include "engine/device/screen.h"
#include "engine/input/event_system.h"

#include <algorithm>

namespace Kesmar::Camera {

using Engine::Screen;
using Engine::TouchPhase;
using Engine::Vector2;
using Engine::Vector3;

void PanAndZoom::OnStart() {
    m_activeCamera = get<Engine::Camera>();
    // Replaces an area set earlier; without a transform that one stays.
    if (m_areaTransform) {
        const Engine::Rect rect = m_areaTransform->rect();
        const Engine::Pose& pose = m_areaTransform->toWorld();
        const Vector2 size = pose.vector(rect.size);
        m_area = {Vector2(pose.point(rect.centre())) - size * 0.5f, size};
    }
    RegisterUpdate();
}

float PanAndZoom::Zoom() const {
    const float range = m_maxOrthographicSize - m_minOrthographicSize;
    // Equal limits, as by default, would divide by 0. With limits of 2 and 10, a size of 4 is a
    // zoom of 0.25.
    return range == 0 ? 0 : (m_activeCamera->orthographicSize - m_minOrthographicSize) / range;
}

void PanAndZoom::SetZoom(float zoom) {
    m_activeCamera->orthographicSize =
        Engine::mix(m_minOrthographicSize, m_maxOrthographicSize, std::clamp(zoom, 0.f, 1.f));
}

void PanAndZoom::UpdateCamera() {
    const auto input = m_allowTouchInput ? Managers::InputManager::Instance() : nullptr;
    const TouchEvent* first = input ? input->GetTouch(0) : nullptr;
    const TouchEvent* second = input ? input->GetTouch(1) : nullptr;
    // Without a drag the speed fades, from 10 to 8.5 to about 7.2, so the camera glides on. A drag
    // overwrites it below.
    m_cameraSpeed = m_cameraSpeed * 0.85f;
    // The answer outlives the finger, otherwise the return below would end the glide.
    if (first && first->phase == TouchPhase::Began) m_isValidTouch = ValidateTouch(*first);
    if (!m_isValidTouch) return;

    if (first && second) {
        UpdateMultiTouch(*first, *second);
    } else if (first && first->phase == TouchPhase::Moved) {
        // With 1536 pixels and a reference of 768 this is 2, so a finger crosses twice the pixels
        // for the same pan.
        const float height = float(Screen::height()) / float(m_screenReferenceHeight);
        m_cameraSpeed = Vector2(first->deltaPosition) * (m_activeCamera->orthographicSize * m_panSpeed / height);
    }
    CancelClick(first, second);
    // The camera goes against the finger so that the scene follows it. This also runs after a
    // zoom, since a wider view has tighter limits.
    UpdatePositionWithLimits(m_activeCamera->transform()->localPosition() - Vector3(m_cameraSpeed));
}

// Whether the finger has come down where it may move the camera.
bool PanAndZoom::ValidateTouch(const TouchEvent& touch) const {
    if (!Engine::EventSystem::current()) return false;
    const auto hits = Engine::EventSystem::cast(touch.position);
    return hits.empty() ? m_allowTouchOnNothing : (hits.front()->layer() & m_inputLayerMask) != 0;
}

void PanAndZoom::CancelClick(const TouchEvent* first, const TouchEvent* second) const {
    const float most = m_clickCancelThreshold * float(Screen::height());
    // Measured from where the finger came down, so slow drags add up. A threshold of 0.02 on 1000
    // pixels of height means 20 pixels.
    const auto isFar = [&](const TouchEvent* touch) {
        return touch && touch->phase == TouchPhase::Moved && (touch->position - touch->startPosition).length() >= most;
    };
    const auto events = Engine::EventSystem::current();
    if (!events || !events->selected() || !(isFar(first) || isFar(second))) return;
    events->release(events->selected());
    events->select(nullptr);
}

void PanAndZoom::UpdateMultiTouch(const TouchEvent& first, const TouchEvent& second) {
    UpdateZoom(GetPinchScale(first, second));
}

float PanAndZoom::GetPinchScale(const TouchEvent& first, const TouchEvent& second) {
    const Vector3 now = first.position - second.position;
    // Taking both movements back gives the earlier distance: 300 now and 200 before make a scale
    // of 1.5.
    const float distance = now.length(), before = (now - first.deltaPosition + second.deltaPosition).length();
    // Close fingers are not measured exactly enough.
    if (std::min(distance, before) < float(Screen::width()) / 20) {
        return distance > before ? 1 / 0.98f : distance < before ? 0.98f : 1;
    }
    return distance / before;
}

void PanAndZoom::UpdateZoom(float scale) {
    if (Engine::nearly(scale, 1)) return;
    // Spreading fingers shrink the size: 6 at a scale of 1.5 becomes 4. SetZoom holds it within
    // the limits.
    const float size = m_activeCamera->orthographicSize / scale, range = m_maxOrthographicSize - m_minOrthographicSize;
    SetZoom(range == 0 ? 0 : (size - m_minOrthographicSize) / range);
}

void PanAndZoom::UpdatePositionWithLimits(Vector3 target) {
    const Vector2 seen = m_activeCamera->viewportToWorld({1, 1}) - m_activeCamera->viewportToWorld({0, 0});
    // Half the view stays off each edge: an area from 0 to 100, seen 20 wide, lets the centre go
    // from 10 to 90.
    const Vector2 min = m_area.min + seen * 0.5f, max = m_area.max() - seen * 0.5f;
    // The area may be smaller than what is seen.
    const auto limit = [](float value, float low, float high) { return value < low ? low : std::min(value, high); };
    m_activeCamera->transform()->setLocalPosition(
        {limit(target.x, min.x, max.x), limit(target.y, min.y, max.y), target.z});
}

} // namespace Kesmar::Camera
