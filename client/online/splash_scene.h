#pragma once

#include "client/data/account_type.h"
#include "client/level/scene_view.h"

namespace Dunmere {

// The first scene, and the one through which a session restarts.
// TODO(first version): it has no buttons, and goes on to the world as soon as the player login has finished.
class SplashScene : public SceneView {
public:
    struct Data {
        bool restartSession = false;
        AccountAction accountAction = AccountAction::None;
        bool cheatReset = false;
    };

    void OnAwake() override;
    void OnStart() override;
    void SceneStart() override;

private:
    void PlayerLoggedIn();

    BOOST_DESCRIBE_CLASS(SplashScene, (SceneView), (), (), ())
};

} // namespace Dunmere
