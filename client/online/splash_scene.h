#pragma once

#include "client/level/scene_view.h"

namespace Dunmere {

// The first scene.
// TODO(first version): there is nothing to wait for yet, so it goes straight on to the world.
class SplashScene : public SceneView {
public:
    void OnStart() override;
    void SceneStart() override;

private:
    BOOST_DESCRIBE_CLASS(SplashScene, (SceneView), (), (), ())
};

} // namespace Dunmere
