#pragma once

#include "base/describe.h"

#include <cstdint>
#include <string>
#include <tuple>

namespace Core::GameShared {

class Gamelogic;
enum class PowerUpType : int32_t;

// The kind of a command as logs store it.
enum class GameCommand : int32_t {
    Spin = 0, // no command carries it any more
    Move = 1,
    MovesPurchased = 2,
    HardIAPPurchased = 3,
    SoftIAPPurchased = 4,
    TriggerTile = 5,
    ActivatePowerUp = 6,
    ActivatePreGameBoosters = 7,
    MovesAcquiredFromAd = 8,
};
BOOST_DESCRIBE_ENUM(GameCommand, Spin, Move, MovesPurchased, HardIAPPurchased, SoftIAPPurchased, TriggerTile,
                    ActivatePowerUp, ActivatePreGameBoosters, MovesAcquiredFromAd)

// Something the player did. Input logs store commands by their fields and replay them.
struct CommandInput {
    GameCommand command;

    virtual ~CommandInput() = default;
    virtual void Run(Gamelogic* gamelogic) const = 0;
    virtual bool CanRunAfterLevelFailed() const { return false; }
    virtual bool IsGameplayMove() const { return false; }

protected:
    explicit CommandInput(GameCommand kind) : command(kind) {}
    CommandInput(const CommandInput&) = default;
    CommandInput& operator=(const CommandInput&) = default;
};
BOOST_DESCRIBE_STRUCT(CommandInput, (), (command))

// The player swaps two neighbouring tiles.
struct MoveCommand : CommandInput {
    int32_t fromX = 0;
    int32_t fromY = 0;
    int32_t toX = 0;
    int32_t toY = 0;

    MoveCommand() : CommandInput(GameCommand::Move) {}
    MoveCommand(int32_t fromX, int32_t fromY, int32_t toX, int32_t toY)
        : CommandInput(GameCommand::Move), fromX(fromX), fromY(fromY), toX(toX), toY(toY) {}
    void Run(Gamelogic* gamelogic) const override;
    bool IsGameplayMove() const override { return true; }
};
BOOST_DESCRIBE_STRUCT(MoveCommand, (CommandInput), (fromX, fromY, toX, toY))

// The player buys more moves.
struct MovesPurchasedCommand : CommandInput {
    MovesPurchasedCommand() : CommandInput(GameCommand::MovesPurchased) {}
    void Run(Gamelogic* gamelogic) const override;
    bool CanRunAfterLevelFailed() const override { return true; }
};
BOOST_DESCRIBE_STRUCT(MovesPurchasedCommand, (CommandInput), ())

// The player has bought a product with money during the level.
struct HardIAPPurchasedCommand : CommandInput {
    std::string id;

    explicit HardIAPPurchasedCommand(const std::string& id = "")
        : CommandInput(GameCommand::HardIAPPurchased), id(id) {}
    void Run(Gamelogic* gamelogic) const override;
    bool CanRunAfterLevelFailed() const override { return true; }
};
BOOST_DESCRIBE_STRUCT(HardIAPPurchasedCommand, (CommandInput), (id))

// The player buys a product with consumables during the level.
struct SoftIAPPurchasedCommand : CommandInput {
    std::string id;

    explicit SoftIAPPurchasedCommand(const std::string& id = "")
        : CommandInput(GameCommand::SoftIAPPurchased), id(id) {}
    void Run(Gamelogic* gamelogic) const override;
    bool CanRunAfterLevelFailed() const override { return true; }
};
BOOST_DESCRIBE_STRUCT(SoftIAPPurchasedCommand, (CommandInput), (id))

// The player taps a booster.
struct TriggerTileCommand : CommandInput {
    int32_t x = -1;
    int32_t y = -1;

    TriggerTileCommand() : CommandInput(GameCommand::TriggerTile) {}
    TriggerTileCommand(int32_t x, int32_t y) : CommandInput(GameCommand::TriggerTile), x(x), y(y) {}
    void Run(Gamelogic* gamelogic) const override;
    bool IsGameplayMove() const override { return true; }
};
BOOST_DESCRIBE_STRUCT(TriggerTileCommand, (CommandInput), (x, y))

// A tap carries its cell in toX and toY only.
struct ActivatePowerUpCommand : CommandInput {
    PowerUpType powerUp{};
    int32_t fromX = -1;
    int32_t fromY = -1;
    int32_t toX = -1;
    int32_t toY = -1;

    ActivatePowerUpCommand() : CommandInput(GameCommand::ActivatePowerUp) {}
    ActivatePowerUpCommand(PowerUpType powerUp, int32_t x, int32_t y)
        : CommandInput(GameCommand::ActivatePowerUp), powerUp(powerUp), toX(x), toY(y) {}
    ActivatePowerUpCommand(PowerUpType powerUp, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY)
        : CommandInput(GameCommand::ActivatePowerUp), powerUp(powerUp), fromX(fromX), fromY(fromY), toX(toX), toY(toY) {
    }
    void Run(Gamelogic* gamelogic) const override;
    bool IsGameplayMove() const override { return true; }
};
BOOST_DESCRIBE_STRUCT(ActivatePowerUpCommand, (CommandInput), (powerUp, fromX, fromY, toX, toY))

// Puts the boosters chosen before the level on the board.
struct ActivatePreGameBoostersCommand : CommandInput {
    ActivatePreGameBoostersCommand() : CommandInput(GameCommand::ActivatePreGameBoosters) {}
    void Run(Gamelogic* gamelogic) const override;
};
BOOST_DESCRIBE_STRUCT(ActivatePreGameBoostersCommand, (CommandInput), ())

// The player gets more moves for watching an advertisement.
struct MovesAcquiredFromAdCommand : CommandInput {
    MovesAcquiredFromAdCommand() : CommandInput(GameCommand::MovesAcquiredFromAd) {}
    void Run(Gamelogic* gamelogic) const override;
    bool CanRunAfterLevelFailed() const override { return true; }
};
BOOST_DESCRIBE_STRUCT(MovesAcquiredFromAdCommand, (CommandInput), ())

} // namespace Core::GameShared

namespace Base {
class JsonView;
template<class T> struct Choice;
} // namespace Base

// Stored commands say with their kind which class they are of.
template<> struct Base::Choice<Core::GameShared::CommandInput> {
    using Classes = std::tuple<Core::GameShared::MoveCommand, Core::GameShared::MovesPurchasedCommand,
                               Core::GameShared::HardIAPPurchasedCommand, Core::GameShared::SoftIAPPurchasedCommand,
                               Core::GameShared::TriggerTileCommand, Core::GameShared::ActivatePowerUpCommand,
                               Core::GameShared::ActivatePreGameBoostersCommand,
                               Core::GameShared::MovesAcquiredFromAdCommand>; // in the order of their kinds
    static int index(JsonView content);
};

extern template const Base::Record& Base::recordOf<Core::GameShared::CommandInput>();
