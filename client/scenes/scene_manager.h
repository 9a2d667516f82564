#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/framework/tasks/coroutine.h"
#include "client/scenes/scene_view.h"
#include "engine/drawing/assets/material.h"
#include "engine/drawing/assets/texture.h"

#include <any>
#include <memory>
#include <string>
#include <vector>

namespace Dunmere {

// Changes from one scene to the next behind the loading screen, and hands the new one its data. The way leads through
// "Empty", so that the old scene's memory is free before the new one takes its own. Scenes are named by the class of
// their root.
class SceneManager : public Kesmar::SingletonBehaviour<SceneManager, Kesmar::SingletonScopeGame> {
public:
    // What the player sees meanwhile.
    struct SceneChangeSettings {
        bool showSpinner = true;
        bool showBackground = true;
        Ref<Engine::Texture> background{};
        Ref<Engine::Material> backgroundMaterial{};
        float minDuration = 0; // seconds
    };

    // Changes run in the order in which they were asked for. Data: a shared pointer to what the scene's root expects.
    template<class T> static Running LoadScene(std::any data = {}) { return LoadScene<T>(std::move(data), {}); }
    template<class T> static Running LoadScene(std::any data, const SceneChangeSettings& settings) {
        return LoadScene(Engine::Class::of<T>(), std::move(data), settings);
    }
    template<class T> static bool IsIn() { return Instance()->CurrentSceneType() == &Engine::Class::of<T>(); }
    template<class T> static bool CameFrom() { return Instance()->m_previousSceneType == &Engine::Class::of<T>(); }
    static bool IsFirstScene() { return !Instance()->m_previousSceneType; }
    static bool IsSceneLoaded(const std::vector<std::string>& names); // any of them
    static std::vector<std::string> GetActiveSceneNames();

    void OnAwake() override;

    void SceneLoaded() { m_isSceneLoaded = true; } // the scene's root says it
    bool IsChangingScene() const { return m_isChangingScene; }
    const std::any& SceneData() const { return m_sceneData; }
    Ref<SceneView> CurrentSceneView() const { return m_currentSceneView; }

private:
    struct Change {
        const Engine::Class* root;
        std::string scene;
        std::any data;
        SceneChangeSettings settings;
    };

    static Running LoadScene(const Engine::Class& root, std::any data, const SceneChangeSettings& settings);
    const Engine::Class* CurrentSceneType();
    void PlayerLoggedIn();
    Task CoFirstScene();
    Task CoLoadScene(Change change);
    void StartScene();

    bool m_isChangingScene = false;
    bool m_isSceneLoaded = false;
    const Engine::Class* m_currentSceneType = nullptr;
    const Engine::Class* m_previousSceneType = nullptr;
    std::any m_sceneData;
    Ref<SceneView> m_currentSceneView;
    std::vector<const Change*> m_changes; // the one that runs, and those that wait

    BOOST_DESCRIBE_CLASS(SceneManager, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
