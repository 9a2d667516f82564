/*
 * Reports a booster without an icon, and one that has neither a price nor the mark of a reward, as
 * warnings only.
 */
#include "client/level_ui/pre_game_booster_data.h"

#include "client/level/data/validation_report.h"

namespace Dunmere::Data {

void PreGameBoosterData::Validate(ValidationReport& report) {
    if (!m_config.price && !m_config.isReward) {
        report.LogWarning("Missing pre-game booster consumable: " + name(), this);
    }
    if (!m_icon) report.LogWarning("Missing pre-game booster icon: " + name(), this);
}

} // namespace Dunmere::Data
