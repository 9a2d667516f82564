/*
 * Runs one scene change at a time as a coroutine, from the loading screen through the empty scene
 * to the wanted one. CoLoadScene sets the type and data of the next scene before its root awakes,
 * then waits until that root reports through SceneLoaded. The first scene has no load to wait for
 * and starts through CoFirstScene after login. In both cases SceneChanged is fired before
 * SceneStarted, and StartScene comes last.
 */
#include "client/scenes/scene_manager.h"

#include "base/text.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/online/startup/os_manager.h"
#include "client/online/startup/player_login_system.h"
#include "client/scenes/scene_load_spinner_popup.h"
#include "engine/loop/at_end.h"

#include <algorithm>
#include <map>

namespace Dunmere {

// From the class names of roots to the names that the engine loads by. A root without an entry
// here makes LoadScene log an error and return nullptr, with no change queued.
static const std::map<std::string_view, std::string> sceneNames = {
    {"Dunmere.SplashScene", "Splash"},
    {"Dunmere.WorldScene", "World"},
    {"Dunmere.GameScene", "Game"},
    {"Dunmere.LevelEditor.LevelEditorScene", "LevelEditor"}};

static constexpr int SlowLoadSeconds = 5;

static void LogMemoryForDevelopers() {
    if (const BuildInfo* build = BuildInfo::Get(); build && build->cheats) OSManager::LogMemoryUsage();
}

// It takes over at the beginning of the next frame, so the rest of this one still sees the old scene.
static std::shared_ptr<Engine::SceneLoad> BeginLoading(const std::string& scene) {
    auto load = Engine::Scenes::load(scene);
    if (!load) throw std::runtime_error("Scene cannot be loaded: " + scene);
    return load;
}

bool SceneManager::IsSceneLoaded(const std::vector<std::string>& names) {
    const std::vector<std::string> loaded = GetActiveSceneNames();
    return std::ranges::find_first_of(loaded, names) != loaded.end();
}

std::vector<std::string> SceneManager::GetActiveSceneNames() { return Engine::Scenes::names(); }

const Engine::Class* SceneManager::CurrentSceneType() {
    // Searches only while the type is unknown. During a change CoLoadScene sets the type itself,
    // so IsIn already answers for the new scene while it loads.
    if (!m_currentSceneType && (m_currentSceneView = Engine::find<SceneView>())) {
        m_currentSceneType = &m_currentSceneView->type();
    }
    return m_currentSceneType;
}

void SceneManager::OnAwake() {
    if (CurrentSceneType()) {
        PlayerLoginSystem::WhenFinished(Base::Callback<void()>::of<&SceneManager::PlayerLoggedIn>(this));
    } else {
        Signals::Fire<GameEvents::SceneChanged>();
        Signals::Fire<GameEvents::SceneStarted>();
    }
}

void SceneManager::PlayerLoggedIn() { Kesmar::RunCoroutine(object(), CoFirstScene()); }

// A change that comes first starts its own scene, which must not start twice.
Task SceneManager::CoFirstScene() {
    // The previous type stays set after a change, so this still tells that the first scene was
    // left when a whole change has passed since the last check.
    const auto isLeft = [this] { return m_isChangingScene || m_previousSceneType; };
    if (isLeft()) co_return;
    Signals::Fire<GameEvents::SceneChanged>();
    while (!m_isSceneLoaded && !isLeft()) co_yield nullptr;
    if (!isLeft()) StartScene();
}

void SceneManager::StartScene() {
    if (m_currentSceneView) m_currentSceneView->SceneStart();
    Signals::Fire<GameEvents::SceneStarted>();
}

Running SceneManager::LoadScene(const Engine::Class& root, std::any data, const SceneChangeSettings& settings) {
    const auto name = sceneNames.find(root.name);
    if (name == sceneNames.end()) {
        Engine::Log::error("Scene name missing: " + std::string(root.shortName));
        return nullptr;
    }
    Engine::Log::info("Scene load triggered: " + name->second);
    const auto manager = Instance();
    return Kesmar::RunCoroutine(manager->object(),
                                manager->CoLoadScene({&root, name->second, std::move(data), settings}));
}

static void ReleaseOldScene() {
    Engine::Log::info("Releasing memory");
    Engine::Resources::unloadUnused();
    LogMemoryForDevelopers();
}

static void TellOfNewScene() {
    // Each scene brings a camera of its own.
    Kesmar::UI::PopupHost::Instance()->ResetCamera();
    if (const auto audio = AudioWrappers::Core::AudioWrapper::Instance()) audio->RefreshAudioListener();
    Signals::Fire<GameEvents::SceneChanged>();
}

Task SceneManager::CoLoadScene(Change change) {
    {
        // The runner steps the newest task first, so waiting for the flag alone would turn the order round.
        m_changes.push_back(&change);
        // Guards run in reverse order: finish, declared later, clears the flag before this one
        // lets the next change through. The pointer in the queue stays valid because change lives
        // in the coroutine's frame.
        const Engine::AtEnd leaveQueue = [&] { std::erase(m_changes, &change); };
        while (m_changes.front() != &change) co_yield nullptr;

        m_isChangingScene = true;
        Ref<SceneLoadSpinnerPopup> spinner;
        const Engine::AtEnd finish = [&] {
            m_isChangingScene = false;
            if (spinner) Engine::destroy(spinner->object()); // the change has failed or was stopped
        };
        Engine::Log::info("Changing scene to: " + change.scene);
        if (change.settings.showSpinner) spinner = SceneLoadSpinnerPopup::ShowBefore(change.scene);
        while (spinner && spinner->IsAppearing()) co_yield nullptr;

        // Counted from when the spinner has appeared, so its fade uses up neither minDuration nor
        // the slow-load limit.
        const auto elapsed = [start = Engine::Time::unscaledNow()] {
            return float(Engine::Time::unscaledNow() - start);
        };
        Engine::Log::info("Loading empty scene");
        std::shared_ptr<Engine::SceneLoad> load = BeginLoading("Empty");
        Engine::Tweens::cancelAll();
        Signals::Fire<GameEvents::SceneWillChange>(*change.root);
        co_yield Co::Wait(load);
        m_isSceneLoaded = false; // only now the old scene can no longer set it
        co_yield nullptr;

        ReleaseOldScene();
        Engine::Log::info("Loading actual scene");
        load = BeginLoading(change.scene);
        // Type and data are set before the next yield, because the new scene can take over then
        // and its root copies SceneData in OnAwake.
        m_previousSceneType = std::exchange(m_currentSceneType, change.root);
        m_sceneData = std::move(change.data);
        Engine::Log::info("Waiting for scene to load");
        while (!load->isDone() && elapsed() <= SlowLoadSeconds) co_yield nullptr;
        if (elapsed() > SlowLoadSeconds) {
            Engine::Log::warning("Scene load has taken over " + Base::toText(SlowLoadSeconds) + " seconds");
        }
        while (!load->isDone()) co_yield nullptr;

        m_currentSceneView = Engine::find<SceneView>();
        m_sceneData.reset(); // its root has taken it
        co_yield nullptr;
        TellOfNewScene();
        // A root that never calls SceneLoaded holds up this change and those queued behind it.
        Engine::Log::info("Waiting for scene loaded notification");
        while (!m_isSceneLoaded) co_yield nullptr;

        // With minDuration 3 and 2.2 seconds elapsed, this waits another 0.8 before the screen
        // closes.
        if (elapsed() < change.settings.minDuration) co_yield Co::Wait(change.settings.minDuration - elapsed());
        // The reference turns null once the popup is destroyed, so the loop below waits out its
        // closing and finish has nothing left to destroy.
        if (spinner) spinner->Close();
        while (spinner) co_yield nullptr;
        LogMemoryForDevelopers();
    }
    // Outside the block, so the flag is already cleared and the queue left when SceneStart runs.
    Engine::Log::info("Scene starting");
    StartScene(); // which may ask for the next change
}

} // namespace Dunmere
