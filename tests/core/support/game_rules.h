#pragma once

#include "content.h"
#include "core/board/config/static_configuration.h"
#include "core/meta/config/economy_configuration.h"
#include "core/meta/config/master_configuration.h"

namespace Core::GameShared {

// The rules that the game itself plays by.
inline const StaticConfiguration& GameRules() {
    static const auto rules = Content::Read<StaticConfiguration>("configuration/static.json");
    return rules;
}

inline const EconomyConfiguration& GameEconomy() {
    static const auto economy = Content::Read<EconomyConfiguration>("configuration/economy.json");
    return economy;
}

// All of the game's configuration, with its chapters.
const MasterConfiguration& GameConfiguration();

} // namespace Core::GameShared
