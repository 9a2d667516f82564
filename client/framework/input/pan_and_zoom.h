#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/drawing/scene/camera.h"
#include "engine/interface/ui_rect.h"

struct TouchEvent;

namespace Kesmar::Camera {

// Lets fingers move a camera over an area: one drags, two zoom. A drag takes the click from what lies under the finger.
class PanAndZoom : public Behaviour {
public:
    Engine::Ref<Engine::Camera> ActiveCamera() const { return m_activeCamera; }
    void SetActiveCamera(Engine::Ref<Engine::Camera> camera) { m_activeCamera = camera; }

    Engine::Vector3 Position() const { return m_activeCamera->transform()->position(); }
    void SetPosition(Engine::Vector3 position) { UpdatePositionWithLimits(position); }
    float Zoom() const; // from 0, the closest, to 1, the widest view
    void SetZoom(float zoom);
    void SetArea(Engine::Rect area) { m_area = area; } // that the camera may show, in the world
    void StopMovement() { m_cameraSpeed = {}; }
    void UpdateMultiTouch(const TouchEvent& first, const TouchEvent& second);

    void OnStart() override;
    void OnUpdate() override { UpdateCamera(); }

private:
    void UpdateCamera();
    bool ValidateTouch(const TouchEvent& touch) const;
    void CancelClick(const TouchEvent* first, const TouchEvent* second) const;
    static float GetPinchScale(const TouchEvent& first, const TouchEvent& second);
    void UpdateZoom(float scale);
    void UpdatePositionWithLimits(Engine::Vector3 target);

    bool m_allowTouchInput = true;
    bool m_allowTouchOnNothing = true;
    int m_screenReferenceHeight = 768;
    float m_panSpeed = 1;
    float m_minOrthographicSize = 1, m_maxOrthographicSize = 1;
    Engine::Ref<Engine::UiRect> m_areaTransform;
    float m_clickCancelThreshold = 0; // in heights of the screen
    int m_inputLayerMask = 0;
    Engine::Ref<Engine::Camera> m_activeCamera;
    Engine::Vector2 m_cameraSpeed; // in a frame
    Engine::Rect m_area;
    bool m_isValidTouch = false;

    BOOST_DESCRIBE_CLASS(PanAndZoom, (Behaviour), (), (),
                         (m_allowTouchInput, m_allowTouchOnNothing, m_screenReferenceHeight, m_panSpeed,
                          m_minOrthographicSize, m_maxOrthographicSize, m_areaTransform, m_clickCancelThreshold,
                          m_inputLayerMask))
};

} // namespace Kesmar::Camera
