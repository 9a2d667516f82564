/*
 * Saves the emission settings of particle systems and sets them to zero, so that they can be put
 * back later.
 */
#include "client/framework/graphics/particle_utils.h"

namespace Kesmar::ParticleUtils {

EmissionSettings StopEmission(const Engine::Ref<Engine::ParticleSystem>& system) {
    // Copied before the zeroing. A second stop would return zeros, so the first result is the one
    // to keep.
    const EmissionSettings settings{system->rateOverTime, system->rateOverDistance, system->bursts};
    RestoreEmission(system, {0, 0, {}});
    return settings;
}

std::vector<EmissionSettings> StopEmission(const Systems& systems) {
    std::vector<EmissionSettings> settings;
    for (const auto& system : systems) settings.push_back(StopEmission(system));
    return settings;
}

void RestoreEmission(const Engine::Ref<Engine::ParticleSystem>& system, const EmissionSettings& settings) {
    system->rateOverTime = settings.rateOverTime;
    system->rateOverDistance = settings.rateOverDistance;
    system->bursts = settings.bursts;
}

void RestoreEmission(const Systems& systems, const std::vector<EmissionSettings>& settings) {
    // Pairs by index, so both lists need the same order; too few settings throw after the earlier
    // systems are restored.
    for (std::size_t i = 0; i < systems.size(); ++i) RestoreEmission(systems[i], settings.at(i));
}

} // namespace Kesmar::ParticleUtils
