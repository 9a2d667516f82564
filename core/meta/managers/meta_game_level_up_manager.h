#pragma once

#include "core/board/runtime/bounded_math.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <memory>

namespace Core::GameShared {

class MetaGame;
class MetaGameHost;
struct XPLevelConfig;

// The player's level of experience. Levelling up is not part of the game yet.
class MetaGameLevelUpManager {
public:
    explicit MetaGameLevelUpManager(MetaGame& metaGame);

    int32_t XPLevel() const;
    float XPLevelProgress() const; // towards the next level, up to 1
    // None past the last level.
    const XPLevelConfig* GetXPLevelConfig(int32_t xpLevel) const;
    const XPLevelConfig* CurrentXPLevelConfig() const { return GetXPLevelConfig(XPLevel()); }
    const XPLevelConfig* NextXPLevelConfig() const { return GetXPLevelConfig(BoundedSum(XPLevel(), 1)); }
    int64_t MaxEnergy() const;
    bool CanLevelUp() const;
    std::shared_ptr<ItemBundle> LevelUp(); // changes and gives nothing

private:
    MetaGame& m_metaGame;
    MetaGameHost& m_state;
    std::shared_ptr<const MasterConfiguration> m_masterConfig;
};

} // namespace Core::GameShared
