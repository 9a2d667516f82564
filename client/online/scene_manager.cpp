/*
 * Changes scenes in coroutines, one change at a time. `m_isChangingScene` is the lock on which
 * later changes wait frame by frame; `m_isSceneLoaded` is set by the root of the new scene and
 * holds back its start. The scene the game opens with is already there when the manager wakes, so
 * it skips the loading and the lock, but it is announced and waits for its root in the same way.
 */
#include "client/online/scene_manager.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"

#include <map>

namespace Dunmere {

static const std::map<std::string_view, std::string> sceneNames = {
    {"Dunmere.SplashScene", "Splash"}, {"Dunmere.WorldScene", "World"}, {"Dunmere.GameScene", "Game"}};

void SceneManager::OnAwake() {
    m_currentSceneView = Engine::find<SceneView>();
    if (!m_currentSceneView) return;
    m_currentScene = &m_currentSceneView->type();
    Kesmar::RunCoroutine(object(), CoFirstScene());
}

Task SceneManager::CoFirstScene() {
    Signals::Fire<GameEvents::SceneChanged>();
    while (!m_isSceneLoaded) co_yield nullptr;
    StartScene();
}

void SceneManager::StartScene() {
    if (m_currentSceneView) m_currentSceneView->SceneStart();
    Signals::Fire<GameEvents::SceneStarted>();
}

Running SceneManager::LoadScene(const Engine::Class& root, std::any data) {
    const auto name = sceneNames.find(root.name);
    if (name == sceneNames.end()) {
        Engine::Log::error("Scene name missing: " + std::string(root.shortName));
        return nullptr;
    }
    Engine::Log::info("Scene load triggered: " + name->second);
    const auto manager = Instance();
    return Kesmar::RunCoroutine(manager->object(), manager->CoLoadScene(&root, name->second, std::move(data)));
}

Task SceneManager::CoLoadScene(const Engine::Class* root, std::string name, std::any data) {
    while (m_isChangingScene) co_yield nullptr;
    m_isChangingScene = true;
    // Cleared before the load, because the new root may report during it; cleared later, that
    // report would be lost and the wait below would not end.
    m_isSceneLoaded = false;
    Engine::Log::info("Changing scene to: " + name);
    Engine::Tweens::cancelAll();
    Signals::Fire<GameEvents::SceneWillChange>(*root);

    m_previousScene = std::exchange(m_currentScene, root);
    // Must lie ready before the load, for the new root takes it while the scene comes up.
    m_sceneData = std::move(data);
    const std::shared_ptr<Engine::SceneLoad> load = Engine::Scenes::load(name);
    co_yield Co::Wait(load);
    m_currentSceneView = Engine::find<SceneView>();
    m_sceneData.reset(); // its root has taken it
    co_yield nullptr;
    // Each scene brings a camera of its own.
    Kesmar::UI::PopupHost::Instance()->ResetCamera();
    if (const auto audio = AudioWrappers::Core::AudioWrapper::Instance()) audio->RefreshAudioListener();
    Signals::Fire<GameEvents::SceneChanged>();
    while (!m_isSceneLoaded) co_yield nullptr;

    // Released before the start, so that a scene that asks for the next change as it starts finds
    // the way free.
    m_isChangingScene = false;
    Engine::Log::info("Scene starting");
    StartScene();
}

} // namespace Dunmere
