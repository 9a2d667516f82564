#pragma once

#include "engine/drawing/particles/particle_system.h"

#include <vector>

// Stops the emission of particle systems for a while. What lives goes on.
namespace Kesmar::ParticleUtils {

struct EmissionSettings {
    Engine::ParticleNumber rateOverTime, rateOverDistance;
    std::vector<Engine::ParticleSystem::Burst> bursts;
};

using Systems = std::vector<Engine::Ref<Engine::ParticleSystem>>;

EmissionSettings StopEmission(const Engine::Ref<Engine::ParticleSystem>& system);
std::vector<EmissionSettings> StopEmission(const Systems& systems);
void RestoreEmission(const Engine::Ref<Engine::ParticleSystem>& system, const EmissionSettings& settings);
void RestoreEmission(const Systems& systems, const std::vector<EmissionSettings>& settings);

} // namespace Kesmar::ParticleUtils
