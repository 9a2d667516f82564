/*
 * Builds a power-up's text key from its enumerator's name, so renaming an enumerator changes the
 * key.
 */
#include "client/level_ui/power_up_data.h"

#include "base/fields.h"

namespace Dunmere::Data {

std::string PowerUpData::Key(PowerUpType type) { return "CONSUMABLES/PWR_" + std::string(Base::enumName(type)); }

} // namespace Dunmere::Data
