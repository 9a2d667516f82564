#pragma once

#include "client/framework/components/behaviour.h"
#include "client/framework/signals/signals.h"
#include "engine/drawing/scene/camera.h"

namespace Kesmar {
inline namespace CameraExtensions {

Engine::Rect GetOrthographicBounds(const Engine::Camera& camera); // what it sees of the world

} // namespace CameraExtensions

namespace Camera {

// Keeps a camera where another one is.
class FollowCamera : public Behaviour {
public:
    void OnAwake() override;
    void OnLateUpdate() override;

private:
    Engine::Ref<Engine::Camera> m_cameraToFollow;
    bool m_followPosition = true, m_followRotation = true, m_followZoom = true;
    Engine::Ref<Engine::Camera> m_camera;

    BOOST_DESCRIBE_CLASS(FollowCamera, (Behaviour), (), (),
                         (m_cameraToFollow, m_followPosition, m_followRotation, m_followZoom))
};

// Fired when a camera has been fitted to the screen anew.
struct CameraParametersChanged : Signal<void(Engine::Ref<Engine::Camera>)> {};

// Fits a camera whose scene is made for one shape of screen to the one that there is.
class AspectRatioHandler : public Engine::Component {
public:
    enum class Behaviour : int { ScaleDown = 0, ScaleUp = 1, ScaleBoth = 2 };

    float ReferenceWidth = 1334, ReferenceHeight = 750;
    float ReferenceOrthograthicSize = 0; // 0: that of the camera
    Behaviour ScalingBehaviour = Behaviour::ScaleBoth;

    void UpdateCameraParameters();
    void wake() override { UpdateCameraParameters(); }

private:
    void SetScale(float ratio);

    BOOST_DESCRIBE_CLASS(AspectRatioHandler, (Engine::Component),
                         (ReferenceWidth, ReferenceHeight, ReferenceOrthograthicSize, ScalingBehaviour), (), ())
};
BOOST_DESCRIBE_ENUM(AspectRatioHandler::Behaviour, ScaleDown, ScaleUp, ScaleBoth)

} // namespace Camera
} // namespace Kesmar
