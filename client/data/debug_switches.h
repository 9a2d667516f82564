#pragma once

#include "client/data/player.h"

namespace Dunmere {

// A switch of the developers in the present save. None counts in a build without cheats.
inline bool IsDebugSwitchOn(bool DebugData::*which) {
    const BuildInfo* build = BuildInfo::Get();
    if (!build || !build->cheats || !Player::IsInstantiated()) return false;
    return Player::Instance()->HasData() && Player::Instance()->Data().debug.*which;
}

} // namespace Dunmere
