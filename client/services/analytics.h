#pragma once

#include "client/common.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {
enum class FTUEStep : std::int32_t;
} // namespace Core::GameShared

namespace Dunmere {

class ILevelFlow;
struct LevelEntryData;

// What the game reports about its play.
// TODO(first version): the records are filled already, but nothing is sent yet.
class Analytics {
public:
    using FTUEStep = Core::GameShared::FTUEStep;

    // From where a level was entered, and how it was left
    enum class LevelEntryScreen : int {
        None = 0,
        Splash = 1,
        MapLocation = 2,
        LevelFailedRetry = 3,
        LevelExitRetry = 4,
        LevelFailedRetryRestart = 5,
    };
    enum class LevelExitScreen : int {
        None = 0,
        LevelCompleted = 1,
        LevelFailed = 2,
        LevelFailedRetry = 3,
        LevelFailedToMap = 4,
        LevelExitRetry = 5,
        LevelExitToMap = 6,
        LevelCompletedRematch = 7,
    };
    // For what something was paid
    enum class CurrencyUseTarget : int {
        None = 0,
        Energy = 1,
        Moves = 2,
        Level = 3,
        Activation = 4,
        Purchase = 5,
        Booster = 6,
        PowerUp = 7,
        SecretTile = 8,
        Stars = 9,
    };
    enum class ShopOpenSource : int {
        ShopButton = 0,
        OutOfMoves = 1,
        OutOfEnergy = 2,
        CraftingItem = 3,
        CraftingSlot = 4,
        CraftingSkip = 5,
        Encounter = 6,
        Inventory = 7,
        Collection = 8,
        Location = 9,
        ItemInfo = 10,
    };

    // Times are seconds of the engine.
    struct ClientLevelInfo {
        float levelStartTime = 0, levelEndTime = 0;
        LevelEntryScreen entryScreen = LevelEntryScreen::None;
        LevelExitScreen exitScreen = LevelExitScreen::None;
        float avgFps = 0, medianFps = 0, maxFps = 0, minFps = 0;
    };
    struct LevelStartInfo {
        float levelLoadStartTime = 0, levelLoadEndTime = 0;
        float networkCallStartTime = 0, networkCallEndTime = 0;
    };

    static void LevelStarted(const Gamelogic&, const LevelEntryData&, const ClientLevelInfo&) {}
    static void LevelEnded(const Gamelogic&, const LevelEntryData&, const ClientLevelInfo&) {}
    static void LogLevelFTUEStep(FTUEStep, const ILevelFlow&) {}
    static void LogLevelInputs(const std::string& /*inputs*/) {} // for developers
    static void ShopOpened(ShopOpenSource, const std::string& /*detail*/) {}
};

} // namespace Dunmere
