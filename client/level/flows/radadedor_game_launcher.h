#pragma once

#include "client/framework/tasks/coroutine.h"
#include "engine/objects/scene_object.h"

#include <string>

// Opens any level for a developer: it presses Play on the title screen, and goes on as soon as the world has started.
// Without a level it does nothing.
class RadadedorGameLauncher : public Engine::Component {
public:
    // A level of the saga. With an input log, in a form that `InputRunner` reads, it plays that.
    static void Launch(int levelNumber, std::string inputLog = {});

private:
    void wake() override;
    Kesmar::Task CoPressPlay();
    Kesmar::Task CoReplay();
    void WorldSceneStarts();
    void SceneStarted();

    int m_levelId = 0;
    std::string m_inputLog;

    BOOST_DESCRIBE_CLASS(RadadedorGameLauncher, (Engine::Component), (), (), (m_levelId))
};
