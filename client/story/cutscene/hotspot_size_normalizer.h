#pragma once

#include "client/common.h"
#include "engine/drawing/scene/camera.h"

#include <vector>

// Keeps hotspots the same size on the screen, however close the camera comes.
class HotspotSizeNormalizer : public Engine::Component {
public:
    std::vector<Ref<Engine::Transform>> hotspots;
    Ref<Engine::Camera> cam;

    void update() override {
        const float scale = cam->orthographicSize / UsualCameraSize;
        for (const auto& hotspot : hotspots) hotspot->setLocalScale({scale, scale, scale});
    }

private:
    static constexpr float UsualCameraSize = 3;

    BOOST_DESCRIBE_CLASS(HotspotSizeNormalizer, (Engine::Component), (hotspots, cam), (), ())
};
