#pragma once

#include "client/common.h"
#include "core/board/config/session_configuration.h"

#include <memory>

namespace Dunmere::Network::Data {

// The answer to entering a level: the level, and the seed and boosters of this play of it.
struct EnterLevelResponse {
    std::shared_ptr<const LevelConfiguration> levelConfig;
    SessionConfiguration sessionConfig;
};

} // namespace Dunmere::Network::Data
