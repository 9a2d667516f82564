#pragma once

#include "engine/objects/scene_object.h"

// Opens any level for a developer, as soon as the world has started. Without one it does nothing.
class RadadedorGameLauncher : public Engine::Component {
public:
    static void Launch(int levelNumber); // of the saga

private:
    void wake() override;
    void WorldSceneStarts();
    void SceneStarted();

    int m_levelId = 0;

    BOOST_DESCRIBE_CLASS(RadadedorGameLauncher, (Engine::Component), (), (), (m_levelId))
};
