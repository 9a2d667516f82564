/*
 * Lets client code write common types of the core, the engine and the framework by their short
 * names. The core's types are declared first, without their headers, and the using-declarations at
 * the end lift them into the global namespace together with names of `Engine` and `Kesmar`. A new
 * core type therefore needs both: a declaration in its own namespace and a using below. Every file
 * that includes this one gets the names, so another global type of the same name would clash.
 */
#pragma once

#include "client/framework/signals/signals.h"
#include "client/framework/tasks/coroutine.h"
#include "engine/math/vector.h"
#include "engine/motion/tween.h"

#include <cstdint>

// The names that all rooms of the client use without their namespaces. The core's types and `Co` are only declared
// here: who looks inside one includes its header.

namespace Core::GameShared {
// Incomplete types like these will do for pointers, references and function declarations. A member
// held by value, a base class or `sizeof` needs the full definition.
class Gamelogic;
class Grid;
class IMetaGameLevelFlowHandler;
class LevelId;
class MetaGame;
class MetaGameLevelManager;
class MoveSuggestionFinder;
// With its underlying type given, an enum is complete and can be held or passed by value, though
// its enumerators stay unknown. The type after the colon has to match the definition, or a file
// that sees both does not compile.
enum class BoosterType : int32_t;
enum class ComponentType : int32_t;
enum class EffectDirection : int32_t;
enum class GameState : int32_t;
enum class LayerType : int32_t;
enum class LevelDifficultyLabel : int32_t;
enum class MatchGroup : int32_t;
enum class ObjectiveType : int32_t;
enum class PowerUpType : int32_t;
enum class TileType : int32_t;
// Some compilers encode `struct` or `class` in linked names, so the word here has to be the one
// used in the definition.
struct ChapterConfiguration;
struct ClientConfiguration;
struct CommandInput;
struct ConsumableBalance;
struct ConsumableConfig;
struct ConsumableType;
struct ConveyorBelt;
struct CoreConfiguration;
struct EconomyConfiguration;
struct GridObjectConfig;
struct GridObjectEdges;
struct GroupedTileType;
struct HardIAP;
struct InputLog;
struct ItemBundle;
struct LayerObjectConfig;
struct LevelConfiguration;
struct Location;
struct LuckConfiguration;
struct MasterConfiguration;
struct MetaGameRewards;
struct Objective;
struct ObjectiveStatus;
struct Point;
struct PowerUpConfig;
struct PreGameBooster;
struct PreGameBoosterConfig;
struct ProgressionConfiguration;
struct Quest;
struct SessionConfiguration;
struct SoftIAP;
struct StaticConfiguration;
struct TileObjectConfig;
// The template parameters have to agree with those of the definition.
template<class T> class GenericList;
} // namespace Core::GameShared

namespace Kesmar {
// `Running`, `Signals` and `Task` are not declared here, so the included headers have to bring
// them in.
class Co;
}

using Core::GameShared::BoosterType;
using Core::GameShared::ChapterConfiguration;
using Core::GameShared::ClientConfiguration;
using Core::GameShared::CommandInput;
using Core::GameShared::ComponentType;
using Core::GameShared::ConsumableBalance;
using Core::GameShared::ConsumableConfig;
using Core::GameShared::ConsumableType;
using Core::GameShared::ConveyorBelt;
using Core::GameShared::CoreConfiguration;
using Core::GameShared::EconomyConfiguration;
using Core::GameShared::EffectDirection;
using Core::GameShared::Gamelogic;
using Core::GameShared::GameState;
using Core::GameShared::GenericList;
using Core::GameShared::Grid;
using Core::GameShared::GridObjectConfig;
using Core::GameShared::GridObjectEdges;
using Core::GameShared::GroupedTileType;
using Core::GameShared::HardIAP;
using Core::GameShared::IMetaGameLevelFlowHandler;
using Core::GameShared::InputLog;
using Core::GameShared::ItemBundle;
using Core::GameShared::LayerObjectConfig;
using Core::GameShared::LayerType;
using Core::GameShared::LevelConfiguration;
using Core::GameShared::LevelDifficultyLabel;
using Core::GameShared::LevelId;
using Core::GameShared::Location;
using Core::GameShared::LuckConfiguration;
using Core::GameShared::MasterConfiguration;
using Core::GameShared::MatchGroup;
using Core::GameShared::MetaGame;
using Core::GameShared::MetaGameLevelManager;
using Core::GameShared::MetaGameRewards;
using Core::GameShared::MoveSuggestionFinder;
using Core::GameShared::Objective;
using Core::GameShared::ObjectiveStatus;
using Core::GameShared::ObjectiveType;
using Core::GameShared::Point;
using Core::GameShared::PowerUpConfig;
using Core::GameShared::PowerUpType;
using Core::GameShared::PreGameBooster;
using Core::GameShared::PreGameBoosterConfig;
using Core::GameShared::ProgressionConfiguration;
using Core::GameShared::Quest;
using Core::GameShared::SessionConfiguration;
using Core::GameShared::SoftIAP;
using Core::GameShared::StaticConfiguration;
using Core::GameShared::TileObjectConfig;
using Core::GameShared::TileType;

using Engine::Ease;
using Engine::Ref;
using Engine::Tween;
using Engine::Vector2;
using Engine::Vector3;
using Kesmar::Co;
using Kesmar::Running;
using Kesmar::Signals;
using Kesmar::Task;
