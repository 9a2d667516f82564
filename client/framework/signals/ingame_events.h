/*
 * Declares the signals of a running level: its start and end, power-ups, moves, objectives, the
 * grid and its transitions. The structs hold no data; their type picks the listener list in
 * Signals, and the signature in the base says what a listener receives. Listeners run inside the
 * firing call, so arguments passed by reference can carry answers back.
 */
#pragma once

#include "client/framework/signals/signals.h"
#include "engine/objects/ref.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Core::GameShared {
// The fixed underlying type lets these enums be named here without their values. It has to match
// the one in their definition.
enum class ObjectiveType : std::int32_t;
enum class PowerUpType : std::int32_t;
} // namespace Core::GameShared
namespace Kesmar {
class Coroutine;
}

namespace Dunmere {

class BoosterBlockerView;
class GameStateManager;
class GridView;
class LayerView;

namespace GameEvents::Ingame {

using Core::GameShared::ObjectiveType;
using Core::GameShared::PowerUpType;
using Kesmar::Signal;
using Tasks = std::vector<std::shared_ptr<Kesmar::Coroutine>>;

struct GamelogicInitialized : Signal<void(Engine::Ref<GameStateManager> gameStateManager)> {};
struct PowerUpSelected : Signal<void(PowerUpType type)> {};
struct PowerUpUnselected : Signal<void(PowerUpType type)> {};
struct PowerUpTapActivated : Signal<void(PowerUpType type, int x, int y)> {};
// Carries both cells of the swap, the first pair being where it starts: 2, 3, 2, 4 goes from x 2,
// y 3 to x 2, y 4.
struct PowerUpSwapActivated : Signal<void(PowerUpType type, int fromX, int fromY, int toX, int toY)> {};
struct PowerUpClickedOutsideGrid : Signal<void()> {};
struct LevelLoaded : Signal<void()> {};
struct LevelStarted : Signal<void()> {};
// Fired with the result as a flag, while LevelCompleted carries the level's number instead.
struct LevelEnded : Signal<void(bool completed)> {};
struct LevelWillBeCompleted : Signal<void()> {};
struct OutOfMoves : Signal<void(int levelNumber)> {};
struct MovesPurchased : Signal<void()> {};
struct PreGameplayMove : Signal<void()> {};
struct RunActionsStarted : Signal<void()> {};
struct RunActionsEnded : Signal<void()> {};
struct GridCleared : Signal<void()> {};
struct DigBlockerHit : Signal<void()> {};
struct ObjectiveUpdated : Signal<void(ObjectiveType type, std::int64_t collected, std::int64_t maxValue)> {};
struct MovesUpdated : Signal<void(int moves)> {};
struct CurrencyBalanceUpdated : Signal<void(const std::string& type, std::int64_t amount)> {};
struct LevelCompleted : Signal<void(int levelNumber)> {};
struct HideObjectivesBanner : Signal<void()> {};
struct SwapStarted : Signal<void()> {};
struct SwapCanceled : Signal<void()> {};
struct CheatLevelCompleted : Signal<void()> {};
struct BoosterBlockerViewUpdated : Signal<void(Engine::Ref<BoosterBlockerView> view, bool enabled)> {};
// One signal for both directions: the flag tells whether the state begins or ends.
struct MovesLow : Signal<void(bool active)> {};
// The transition waits for the tasks that listeners add.
struct TransitionIn : Signal<void(Engine::Ref<GridView> gridView, Tasks& tasks)> {};
// The listeners share one vector, so they should append to it and leave the tasks of others in
// place.
struct TransitionOut : Signal<void(Engine::Ref<GridView> gridView, Tasks& tasks)> {};
struct ObjectivesBannerAppearing : Signal<void()> {};
struct ObjectivesBannerDisappeared : Signal<void()> {};
struct SlideGridStart : Signal<void()> {};
struct SlideGridEnd : Signal<void()> {};
// A tiled surface has lost a cell, and draws its borders anew.
struct TiledLayerCollected : Signal<void(Engine::Ref<LayerView> view)> {};

// Nothing in the game fires these yet.
struct PowerUpHighlighted : Signal<void(bool highlightVisible)> {};
struct ScoreUpdated : Signal<void(std::int64_t totalScore)> {};

} // namespace GameEvents::Ingame
} // namespace Dunmere
