#pragma once

#include "base/describe.h"
#include "core/rules/matching/match_finder.h"

#include <array>
#include <cstdint>
#include <memory>
#include <variant>
#include <vector>

namespace Core::GameShared {

class BoosterComponent;
class Cell;
class DetectableComponent;
class LayerInstance;
class ObjectiveCondition;
class TileInstance;
enum class PowerUpType : int32_t;
struct CommandInput;
struct ConsumableBalance;
struct ConsumableEventData;
struct EdgeCrossingArg;
struct GameplayRewardCollectedEventArgs;
struct HardIAP;
struct IncrementObjectiveEventArgs;
struct MoveStats;
struct OnStateChangedEvent;
struct ScoreUpdateEventArgs;
struct SoftIAP;
struct TreasureCollectedEventArgs;

// What happens during the play of a level, with the parameter that each event carries.
enum class GameEventType : int32_t {
    Update = 0,
    ScoreUpdate = 1,    // const ScoreUpdateEventArgs*
    TileDamaged = 2,    // TileInstance*
    TileCollected = 3,  // TileInstance*
    LayerCollected = 4, // LayerInstance*
    LayerCreated = 5,   // LayerInstance*
    CascadeStarted = 6,
    CascadeStepEnded = 7,
    CascadeEnded = 8,
    BoosterTriggered = 9,  // BoosterComponent*
    BoosterActivated = 10, // BoosterComponent*
    RefillMoves = 11,
    TreasureCollected = 12, // const TreasureCollectedEventArgs*
    LevelCompleted = 13,
    LevelEnded = 14, // bool: won
    MoveStarted = 15,
    MoveEnded = 16,               // const MoveStats*
    MatchCollected = 17,          // const MatchFinder::Match*
    ConsumablesGained = 18,       // const ConsumableEventData*
    ConsumablesConsumed = 19,     // const ConsumableEventData*
    GameplayRewardCollected = 20, // const GameplayRewardCollectedEventArgs*
    ObjectiveUpdated = 21,        // ObjectiveCondition*
    SoftIAPPurchased = 22,        // const SoftIAP*
    HardIAPPurchased = 23,        // const HardIAP*
    MoveRefillPurchased = 24,     // int32_t: how many in this play
    BoosterWillActivate = 25,     // BoosterComponent*
    IncrementObjective = 26,      // const IncrementObjectiveEventArgs*
    GridCleared = 27,
    PowerUpActivated = 28, // PowerUpType
    GridReshuffled = 29,
    TileEnteredCell = 30, // TileInstance*
    TileLeftCell = 31,    // TileInstance*
    WaterSpread = 32,     // Cell*
    ExpansionAreaRevealed = 33,
    GridFilled = 34,
    TileCrossedEdge = 35,          // const EdgeCrossingArg*
    TileDetected = 36,             // DetectableComponent*
    MetaCollectibleCollected = 37, // const ConsumableBalance*
    PreGameplayMove = 38,          // const CommandInput*
    StateChanged = 39,             // const OnStateChangedEvent*
    TileCreated = 40,              // TileInstance*
};
BOOST_DESCRIBE_ENUM(GameEventType, Update, ScoreUpdate, TileDamaged, TileCollected, LayerCollected, LayerCreated,
                    CascadeStarted, CascadeStepEnded, CascadeEnded, BoosterTriggered, BoosterActivated, RefillMoves,
                    TreasureCollected, LevelCompleted, LevelEnded, MoveStarted, MoveEnded, MatchCollected,
                    ConsumablesGained, ConsumablesConsumed, GameplayRewardCollected, ObjectiveUpdated, SoftIAPPurchased,
                    HardIAPPurchased, MoveRefillPurchased, BoosterWillActivate, IncrementObjective, GridCleared,
                    PowerUpActivated, GridReshuffled, TileEnteredCell, TileLeftCell, WaterSpread, ExpansionAreaRevealed,
                    GridFilled, TileCrossedEdge, TileDetected, MetaCollectibleCollected, PreGameplayMove, StateChanged,
                    TileCreated)

// The bus of one play. A fire calls every listener of the event before it returns, in the order of registration, and
// this order is part of the game. Listeners may fire, register and unregister meanwhile; a running fire still calls
// everyone who was registered when it began, also those who have left since.
class GameEventManager {
public:
    using EventType = GameEventType;
    // Belongs to whoever fires the event, and is valid only until the fire ends.
    using Parameter =
        std::variant<std::monostate, bool, int32_t, PowerUpType, TileInstance*, LayerInstance*, Cell*,
                     BoosterComponent*, DetectableComponent*, ObjectiveCondition*, const MatchFinder::Match*,
                     const MoveStats*, const CommandInput*, const OnStateChangedEvent*, const EdgeCrossingArg*,
                     const ScoreUpdateEventArgs*, const TreasureCollectedEventArgs*,
                     const GameplayRewardCollectedEventArgs*, const IncrementObjectiveEventArgs*,
                     const ConsumableEventData*, const ConsumableBalance*, const SoftIAP*, const HardIAP*>;

    struct Event {
        EventType Type;
        GameEventManager::Parameter Parameter;

        // event.Get<TileInstance*>(). Throws when the event carries something else.
        template<class T> T Get() const { return std::get<T>(Parameter); }
    };

    class IEventListener {
    public:
        virtual ~IEventListener() = default;
        virtual void OnEvent(const Event& event) = 0;
    };

    GameEventManager() = default;
    ~GameEventManager();
    GameEventManager(const GameEventManager&) = delete;
    GameEventManager& operator=(const GameEventManager&) = delete;

    // For the parts of the engine, which unregister when they are disposed. Registering twice changes nothing.
    void RegisterEventCallback(EventType type, IEventListener* listener);
    void UnregisterEventCallback(EventType type, IEventListener* listener);

    // Keeps a listener from outside the engine registered for as long as it lives. Either may go first, the
    // subscription or the bus, and the subscription may go in the middle of a fire.
    class Subscription {
    public:
        Subscription() = default;
        Subscription(Subscription&&) = default;
        Subscription& operator=(Subscription&& other);
        ~Subscription() { Cancel(); }
        void Cancel();

    private:
        friend GameEventManager;
        struct Relay;
        explicit Subscription(std::shared_ptr<Relay> relay) : m_relay(std::move(relay)) {}

        std::shared_ptr<Relay> m_relay;
    };
    [[nodiscard]] Subscription Subscribe(EventType type, IEventListener* listener);

    void Fire(EventType type) { FireWithParameter(type, {}); }
    void FireWithParameter(EventType type, Parameter parameter);

    // Tells the log about listeners that are still registered.
    void Dispose();

private:
    using Listeners = std::vector<IEventListener*>;

    std::shared_ptr<Listeners>& ListenersOf(EventType type);
    // The list of a type for a change: a copy, if a fire is walking the old one.
    Listeners& Changeable(EventType type);

    std::array<std::shared_ptr<Listeners>, 41> m_listeners;
    std::vector<std::shared_ptr<Subscription::Relay>> m_relays;
};

} // namespace Core::GameShared
