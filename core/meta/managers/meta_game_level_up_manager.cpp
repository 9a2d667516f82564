/*
 * Reads the player's experience level from the host and compares the XP balance with the table of
 * levels in the configuration. Nothing is written here directly: the checks ask the inventory for
 * balances and leave the XP in place.
 */
#include "core/meta/managers/meta_game_level_up_manager.h"

#include "core/board/config/consumable_type.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/managers/meta_game_inventory.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/operations/bundle_operations.h"

#include <algorithm>

namespace Core::GameShared {

MetaGameLevelUpManager::MetaGameLevelUpManager(MetaGame& metaGame)
    : m_metaGame(metaGame), m_state(metaGame.State()), m_masterConfig(m_state.MasterConfig()) {}

int32_t MetaGameLevelUpManager::XPLevel() const { return m_state.XPLevel; }

const XPLevelConfig* MetaGameLevelUpManager::GetXPLevelConfig(int32_t xpLevel) const {
    const GenericList<XPLevelConfig>& levels = m_masterConfig->progressionConfig.xpLevels;
    // Levels count from 1 and the table from 0, so level 3 reads index 2. Level 0 and below read
    // the first entry.
    const int32_t index = std::max(xpLevel, 1) - 1;
    return index < levels.Count() ? &levels[index] : nullptr;
}

float MetaGameLevelUpManager::XPLevelProgress() const {
    const GenericList<XPLevelConfig>& levels = m_masterConfig->progressionConfig.xpLevels;
    // The current level used as an index gives the entry of the next level. At the last level
    // there is none, and progress counts as full.
    if (XPLevel() < 0 || XPLevel() >= levels.Count()) return 1;
    const auto xp = static_cast<float>(m_metaGame.Inventory().GetConsumables(ConsumableType::XP));
    const auto required = static_cast<float>(levels[XPLevel()].xpRequired);
    // With 150 of 200 this gives 0.75. A requirement of 0 yields 1 without a division, as long as
    // XP is not negative.
    return xp < required ? xp / required : 1;
}

int64_t MetaGameLevelUpManager::MaxEnergy() const {
    return ClaimItemBundleOperation::GetMaxEnergy(*m_masterConfig, XPLevel());
}

bool MetaGameLevelUpManager::CanLevelUp() const {
    const XPLevelConfig* next = NextXPLevelConfig();
    return next && m_metaGame.Inventory().CanPay(ConsumableType::XP, next->xpRequired);
}

std::shared_ptr<ItemBundle> MetaGameLevelUpManager::LevelUp() { return nullptr; }

} // namespace Core::GameShared
