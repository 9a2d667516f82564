#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/framework/tasks/coroutine.h"
#include "client/level/scene_view.h"
#include "engine/drawing/assets/material.h"
#include "engine/drawing/assets/texture.h"

#include <any>
#include <memory>
#include <string>

namespace Dunmere {

// Changes from one scene to the next and hands it its data. Scenes are named by the class of their root.
// TODO(first version): there is no spinner, `SceneChangeSettings` is ignored, and nothing is unloaded between two
// scenes.
class SceneManager : public Kesmar::SingletonBehaviour<SceneManager, Kesmar::SingletonScopeGame> {
public:
    // What the player sees meanwhile.
    struct SceneChangeSettings {
        bool showSpinner = true;
        bool showBackground = true;
        Ref<Engine::Texture> background;
        Ref<Engine::Material> backgroundMaterial;
        float minDuration = 0; // seconds
    };

    // The change waits until one that runs is over. Data: a shared pointer to what the scene's root expects.
    template<class T> static Running LoadScene(std::any data = {}) { return LoadScene<T>(std::move(data), {}); }
    template<class T> static Running LoadScene(std::any data, const SceneChangeSettings&) {
        return LoadScene(Engine::Class::of<T>(), std::move(data));
    }
    template<class T> static bool IsIn() { return Instance()->m_currentScene == &Engine::Class::of<T>(); }
    template<class T> static bool CameFrom() { return Instance()->m_previousScene == &Engine::Class::of<T>(); }
    static bool IsFirstScene() { return !Instance()->m_previousScene; }

    void OnAwake() override;

    void SceneLoaded() { m_isSceneLoaded = true; } // the scene's root says it
    bool IsChangingScene() const { return m_isChangingScene; }
    const std::any& SceneData() const { return m_sceneData; }
    Ref<SceneView> CurrentSceneView() const { return m_currentSceneView; }

private:
    static Running LoadScene(const Engine::Class& root, std::any data);
    Task CoFirstScene();
    Task CoLoadScene(const Engine::Class* root, std::string name, std::any data);
    void StartScene();

    bool m_isChangingScene = false;
    bool m_isSceneLoaded = false;
    const Engine::Class* m_currentScene = nullptr; // the classes of their roots
    const Engine::Class* m_previousScene = nullptr;
    std::any m_sceneData;
    Ref<SceneView> m_currentSceneView;

    BOOST_DESCRIBE_CLASS(SceneManager, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
