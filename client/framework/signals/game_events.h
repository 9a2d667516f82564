#pragma once

#include "client/framework/signals/signals.h"
#include "engine/objects/ref.h"

#include <cstdint>
#include <memory>
#include <string>

namespace Core::GameShared {
struct MetaGameOperation;
enum class GameState : std::int32_t;
enum class LevelDifficultyLabel : std::int32_t;
enum class MusicMood : std::int32_t;
enum class UIAction : std::int32_t;
} // namespace Core::GameShared
namespace Engine {
class Class;
}
namespace Kesmar {
class Coroutine;
}
namespace Velcor {
struct Product; // of the billing
}

namespace Dunmere {

class QuestGroupFlow;
enum class LevelEndReason : std::int32_t; // defined with the level scene

namespace GameEvents {

using Kesmar::Signal;

struct SaveDataUpdated : Signal<void()> {};
struct PlayerLoggedIn : Signal<void()> {};
struct FacebookLoggedIn : Signal<void()> {};
struct ProgressIncreased : Signal<void()> {};
struct QuestsUpdated : Signal<void()> {};
struct ConsumableUpdated : Signal<void()> {};
struct MetaGameOperationApplied : Signal<void(Core::GameShared::MetaGameOperation& operation, bool isReapply)> {};
struct StateUpdatedFromServer : Signal<void()> {};
struct GameStateChanged : Signal<void(Core::GameShared::GameState oldState, Core::GameShared::GameState newState)> {};
struct LocalSaveLoaded : Signal<void()> {};
struct WorldSceneLoaded : Signal<void()> {}; // each time the player is free to act in the world
struct WorldSceneReady : Signal<void()> {};  // right after that, when the progress is on its way to the server
struct ResumedFromBackground : Signal<void(float secondsInBackground)> {};
struct ServerTimeUpdated : Signal<void()> {};
struct VelcorSessionInitialized : Signal<void()> {};
struct VelcorPaymentInitialized : Signal<void()> {};
struct SingularEventSent : Signal<void(const std::string& eventName)> {};
struct UIActionForced : Signal<void(Core::GameShared::UIAction action)> {};
struct FTUEVisibilityChanged : Signal<void(bool visible)> {};
struct SceneWillChange : Signal<void(const Engine::Class& nextScene)> {}; // the class of its root
struct SceneChanged : Signal<void()> {};
struct SceneStarted : Signal<void()> {}; // any scene, once its loading screen has gone
struct QuestGroupFlowResumed : Signal<void(QuestGroupFlow& flow)> {};
struct LevelStartPopupPreAppear
    : Signal<std::shared_ptr<Kesmar::Coroutine>(int levelNumber, LevelEndReason levelEndReason)> {};
struct WorldSceneLoadingFinished : Signal<void()> {};
struct WorldSceneLevelCompleteFinished : Signal<void(int levelNumber)> {};
struct SplashAnimationEnd : Signal<void()> {};
struct EndOfProgressSequence : Signal<void()> {};
struct NextLevelDifficulty : Signal<void(Core::GameShared::LevelDifficultyLabel difficulty)> {};

// Nothing in the game fires these yet. The last four are heard already.
struct CollectionsUpdated : Signal<void()> {};
struct ProductPurchased : Signal<void(const Velcor::Product&)> {};
struct ChangeGameStateUI : Signal<void(Core::GameShared::GameState oldState, Core::GameShared::GameState newState)> {};
struct RefreshFlowsAfterCheatPopupClosed : Signal<void()> {};
struct MusicMoodChanged : Signal<void(Core::GameShared::MusicMood oldMood, Core::GameShared::MusicMood newMood)> {};
struct FullScreenBlockingStarted : Signal<void()> {};
struct FullScreenBlockingEnded : Signal<void()> {};
struct LocationsUpdated : Signal<void()> {};
struct GrindQuestProgressWillIncrease : Signal<void(int amount)> {};
struct GrindQuestProgressIncreased : Signal<void(int amount)> {};
struct ChapterAssetsLoaded : Signal<void()> {};

} // namespace GameEvents
} // namespace Dunmere
