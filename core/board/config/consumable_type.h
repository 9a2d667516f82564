#pragma once

#include <optional>
#include <string>

namespace Core::GameShared {

// The ids of consumables that the rules name. "BST_" begins the id of a booster, "UL_" that of an item which makes
// another consumable free for some minutes.
struct ConsumableType {
    static constexpr const char* None = "";
    static constexpr const char* Coins = "Coins";
    static constexpr const char* Moves = "Moves";
    static constexpr const char* XP = "XP";
    static constexpr const char* Energy = "Energy";
    static constexpr const char* Stars = "Stars";
    static constexpr const char* Moons = "Moons";
    static constexpr const char* SecretToken = "SecretToken";
    static constexpr const char* DummySecretsKey = "DummySecretsKey";
    static constexpr const char* UL_Lives = "UL_UnlimitedLives";
    static constexpr const char* UL_Disco = "UL_UnlimitedDisco";
    static constexpr const char* UL_RocketBomb = "UL_UnlimitedRocketBomb";
    static constexpr const char* UL_DoubleButterfly = "UL_UnlimitedDoubleButterfly";

    // What the item makes free: "Energy" or a booster. None for an ordinary consumable.
    static std::optional<std::string> MadeUnlimitedBy(const std::string& item);
};

} // namespace Core::GameShared
