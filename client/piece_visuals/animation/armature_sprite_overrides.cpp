/*
 * Shows the hit points of a piece on a skeleton, which PostInit switches off and a hit point
 * animation switches on again. PostInit must come before SetHitPoints where skins differ by group,
 * since it stores the group that the lookup compares.
 */
#include "client/piece_visuals/animation/armature_sprite_overrides.h"

#include "base/fields.h"
#include "engine/log/log.h"

#include <algorithm>

namespace Dunmere {

void ArmatureSpriteOverrides::Init() {
    if (!m_renderer) m_renderer = m_animator->get<Engine::Renderer>();
}

void ArmatureSpriteOverrides::PostInit(MatchGroup group) {
    m_matchGroup = group;
    m_animator->setEnabled(false); // keeps its look
}

const ArmatureSpriteOverrides::HitPointConfig* ArmatureSpriteOverrides::GetHitPointConfig(int hp) const {
    const auto found = std::find_if(m_hitPointSkins.begin(), m_hitPointSkins.end(), [&](const HitPointConfig& config) {
        // The first match wins: with two entries for 2 hit points in different groups and
        // m_skinByMatchGroup off, the earlier one is taken.
        return config.hp == hp && (!m_skinByMatchGroup || config.group == m_matchGroup);
    });
    return found != m_hitPointSkins.end() ? &*found : nullptr;
}

void ArmatureSpriteOverrides::SetHitPoints(int hp) {
    if (!m_animator) return;
    if (const HitPointConfig* config = GetHitPointConfig(hp)) {
        if (!config->skin.empty()) m_animator->SetSkin(config->skin);
        if (!config->animation.empty()) {
            m_animator->state().setAnimation(0, config->animation, false);
            m_animator->setEnabled(true);
        }
        m_animator->update();
        m_animator->lateUpdate(); // it shows in this frame
    } else if (hp != 1) {
        // One hit point may go without an entry; for other numbers the look stays and an error is
        // logged.
        Engine::Log::error("Missing " + std::to_string(hp) + " hit point skin for " +
                               std::string(Base::enumName(m_matchGroup)) + " group: " + name(),
                           this);
    }
}

} // namespace Dunmere
