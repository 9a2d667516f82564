/*
 * Builds the name of a timing setting for the configured variant and reads a booster's waiting
 * steps with it. A setting named for the variant wins over the plain one, and where neither is
 * there the delay keeps its earlier value.
 */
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
    constexpr std::string_view ACTIVATION_DELAY_KEY = "activationDelay";
    constexpr std::string_view SECOND_ACTIVATION_DELAY_KEY = "secondActivationDelay";
    const std::string ownFirst = BoosterTimingKey(ACTIVATION_DELAY_KEY, coreConfig);
    if (config.Has(ownFirst)) {
        m_activationDelay = config.GetSteps(ownFirst);
    } else if (config.Has(ACTIVATION_DELAY_KEY)) {
        m_activationDelay = config.GetSteps(ACTIVATION_DELAY_KEY);
    }
    // The second delay has no name per variant and is looked up under the plain key only.
    if (config.Has(SECOND_ACTIVATION_DELAY_KEY)) m_secondActivationDelay = config.GetSteps(SECOND_ACTIVATION_DELAY_KEY);
}

} // namespace Core::GameShared
