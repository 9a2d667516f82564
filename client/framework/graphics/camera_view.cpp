/*
 * Works out what an orthographic camera sees, copies the pose and zoom of one camera to another,
 * and adapts a camera to the shape of the screen.
 */
#include "client/framework/graphics/camera_view.h"

#include "client/framework/platform/screen_utils.h"

namespace Kesmar {

Engine::Rect CameraExtensions::GetOrthographicBounds(const Engine::Camera& camera) {
    // The orthographic size is half the visible height: size 5 at an aspect ratio of 1.6 gives
    // bounds of 16 by 10, centred on the camera.
    const float height = 2 * camera.orthographicSize;
    const Engine::Vector2 size(height * Dunmere::ScreenUtils::AspectRatio(), height);
    return {Engine::Vector2(camera.transform()->position()) - size * 0.5f, size};
}

namespace Camera {

void FollowCamera::OnAwake() {
    m_camera = get<Engine::Camera>();
    if (m_followZoom) m_camera->isOrthographic = m_cameraToFollow->isOrthographic;
    RegisterLateUpdate();
}

void FollowCamera::OnLateUpdate() {
    const auto place = m_cameraToFollow->transform();
    if (m_followPosition) transform()->setPosition(place->position());
    if (m_followRotation) transform()->setAngles(place->angles());
    if (!m_followZoom) return;
    if (m_cameraToFollow->isOrthographic) {
        m_camera->orthographicSize = m_cameraToFollow->orthographicSize;
    } else {
        m_camera->fieldOfView = m_cameraToFollow->fieldOfView;
    }
}

void AspectRatioHandler::UpdateCameraParameters() {
    SetScale(Dunmere::ScreenUtils::AspectRatio() / (ReferenceWidth / ReferenceHeight));
}

void AspectRatioHandler::SetScale(float ratio) {
    // ScaleDown acts only on screens narrower than the reference and ScaleUp only on wider ones;
    // otherwise no signal is fired either.
    if (ScalingBehaviour == Behaviour::ScaleDown && ratio >= 1) return;
    if (ScalingBehaviour == Behaviour::ScaleUp && ratio <= 1) return;
    const auto camera = get<Engine::Camera>();
    if (camera->isOrthographic) {
        const float size = ReferenceOrthograthicSize > 0 ? ReferenceOrthograthicSize : camera->orthographicSize;
        // Keeps the visible width of the reference: at ratio 0.75 a size of 5 becomes about 6.67,
        // so a narrower screen shows more height.
        camera->orthographicSize = size / ratio;
    } else {
        camera->fieldOfView /= ratio;
    }
    Signals::Fire<CameraParametersChanged>(camera);
}

} // namespace Camera
} // namespace Kesmar
