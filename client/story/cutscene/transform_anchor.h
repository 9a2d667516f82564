#pragma once

#include "client/common.h"
#include "engine/drawing/scene/camera.h"

#include <vector>

namespace Highfold {

// Takes a camera along wherever it moves, and other objects by a share of the way: the layers of a place. Its way
// begins at the origin.
class TransformAnchor final : public Engine::Component {
public:
    struct Target {
        Ref<Engine::Transform> transform;
        Vector3 impact; // its share, axis by axis
    };

    bool useCameraSize = false;
    float cameraSize = 3; // the camera gets it whenever the anchor moves

    void wake() override;
    void lateUpdate() override { TryUpdateTargets(); }

    void TryUpdateTargets();

private:
    void UpdateTargets();
    void UpdateTargetCamera(Engine::Camera& targetCamera) const;
    void OnCameraParametersChanged(Ref<Engine::Camera>) { m_forceUpdate = true; }

    Ref<Engine::Camera> m_targetCamera;
    Vector2 m_targetCameraPivot{-1, 0}; // where the anchor is in its view, in half widths from the middle
    std::vector<Target> m_targets;

    Vector3 m_currentPos, m_deltaPos;
    bool m_forceUpdate = true;

    BOOST_DESCRIBE_CLASS(TransformAnchor, (Engine::Component), (useCameraSize, cameraSize), (),
                         (m_targetCamera, m_targetCameraPivot, m_targets))
};
BOOST_DESCRIBE_STRUCT(TransformAnchor::Target, (), (transform, impact))

} // namespace Highfold
