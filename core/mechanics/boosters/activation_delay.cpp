#include "core/mechanics/boosters/activation_delay.h"

#include "base/fields.h"
#include "core/board/config/core_configuration.h"
#include "core/board/runtime/primitive_hashtable.h"

namespace Core::GameShared {

std::string BoosterTimingKey(std::string_view key, const CoreConfiguration& coreConfig) {
    std::string name(key);
    const BoosterTimingVariant variant = coreConfig.boosterTimingVariant;
    if (variant != BoosterTimingVariant::Full) name += Base::enumName(variant);
    return name;
}

void ActivationDelay::SetConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) {
    constexpr std::string_view First = "activationDelay";
    constexpr std::string_view Second = "secondActivationDelay";
    const std::string ownFirst = BoosterTimingKey(First, coreConfig);
    if (config.Has(ownFirst)) {
        m_first = config.GetInt(ownFirst);
    } else if (config.Has(First)) {
        m_first = config.GetInt(First);
    }
    if (config.Has(Second)) m_second = config.GetInt(Second);
}

} // namespace Core::GameShared
