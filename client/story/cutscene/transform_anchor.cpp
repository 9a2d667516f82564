/*
 * Follows the anchor's own movement, checked on waking and in each late update, and passes it on
 * to a camera and a list of targets. The camera is placed from the anchor's position, while
 * targets are shifted by a share of the last step.
 */
#include "client/story/cutscene/transform_anchor.h"

#include "client/framework/graphics/camera_view.h"

#include <algorithm>
#include <cmath>

namespace Highfold {

void TransformAnchor::wake() {
    Signals::Register<Kesmar::Camera::CameraParametersChanged, &TransformAnchor::OnCameraParametersChanged>(this);
    TryUpdateTargets();
}

void TransformAnchor::TryUpdateTargets() {
    const Vector3 position = transform()->position(), delta = position - m_currentPos;
    // A skipped step leaves m_currentPos alone, so tiny moves add up until they pass the threshold
    // on some axis.
    if (!m_forceUpdate && std::max({std::abs(delta.x), std::abs(delta.y), std::abs(delta.z)}) <= 0.0001f) return;
    m_deltaPos = delta;
    m_currentPos = position;
    UpdateTargets();
    m_forceUpdate = false;
}

void TransformAnchor::UpdateTargets() {
    if (m_targetCamera) UpdateTargetCamera(*m_targetCamera);
    for (const auto& [target, impact] : m_targets) {
        const Vector3 share(impact.x * m_deltaPos.x, impact.y * m_deltaPos.y, impact.z * m_deltaPos.z);
        if (target) target->setPosition(target->position() + share);
    }
}

void TransformAnchor::UpdateTargetCamera(Engine::Camera& targetCamera) const {
    const float halfWidth = Kesmar::GetOrthographicBounds(targetCamera).size.x / 2;
    const float x = m_currentPos.x - m_targetCameraPivot.x * halfWidth;
    // With a half width of 4, a pivot x of -1 puts the camera 4 to the right of the anchor, which
    // then sits at the left edge. The y pivot counts downwards, also in half widths: 0.5 puts the
    // camera 2 above the anchor.
    const float y = m_currentPos.y + m_targetCameraPivot.y * halfWidth;
    const auto place = targetCamera.transform();
    if (!std::isnan(x) && !std::isnan(y)) place->setPosition({x, y, place->position().z});
    if (useCameraSize) targetCamera.orthographicSize = cameraSize;
}

} // namespace Highfold
