#pragma once

#include "client/framework/tasks/coroutine.h"
#include "engine/objects/scene_object.h"

// Opens any level for a developer: it presses Play on the title screen, and goes on as soon as the world has started.
// Without a level it does nothing.
class RadadedorGameLauncher : public Engine::Component {
public:
    static void Launch(int levelNumber); // of the saga

private:
    void wake() override;
    Kesmar::Task CoPressPlay();
    void WorldSceneStarts();
    void SceneStarted();

    int m_levelId = 0;

    BOOST_DESCRIBE_CLASS(RadadedorGameLauncher, (Engine::Component), (), (), (m_levelId))
};
