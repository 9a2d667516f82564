/*
 * Small components that set or report a position once a frame: one sways an object by noise, one
 * hands its place to a material, one centres it before a camera.
 */
#include "client/board_view/effects/position_effects.h"

#include "engine/loop/time.h"
#include "engine/math/random.h"

namespace Highfold {

void PositionWiggle::update() {
    // Stretches the noise around zero: 0.75 gives 0.5 and 0.25 gives -0.5. Different rows keep x,
    // y and the angle from swaying in step.
    const auto sway = [t = m_timer + timeOffset](float row) { return 2 * Engine::noise(t, row) - 1; };
    const float reach = isDeprecatedUsing ? magnitude : posMagnitude;
    if (isPosWiggling) animatedObject->setLocalPosition(Vector3(sway(0.13479f), sway(17.52784f)) * reach);
    if (isRotWiggling) {
        Vector3 angles = animatedObject->angles();
        angles.z = sway(24.12234f) * rotMagnitude;
        animatedObject->setAngles(angles);
    }
    m_timer += Engine::Time::delta() * speed;
}

} // namespace Highfold

void PosSender::lateUpdate() {
    const Vector3 place = transform()->position();
    mat->set("_WorldPosX", place.x);
    mat->set("_WorldPosY", place.y);
}

void AlignToCamera::update() {
    if (!cam) return;
    Vector3 place = cam->viewportToWorld({0.5f, 0.5f, 0});
    // Keeps its own depth; only x and y follow the camera.
    place.z = transform()->position().z;
    transform()->setPosition(place);
}
