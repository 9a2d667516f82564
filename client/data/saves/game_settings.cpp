/*
 * Loads the settings at the first call and gives later calls the same object; a load that throws
 * leaves the slot empty, so the next call tries again.
 */
#include "client/data/saves/game_settings.h"

#include "engine/content/files.h"
#include "engine/loop/per_run.h"

#include <optional>

namespace Dunmere {

const Base::Settings& GameSettings() {
    static Engine::PerRun<std::optional<Base::Settings>> settings;
    if (!*settings) *settings = Base::Settings::load(Engine::Folders::config());
    return **settings;
}

} // namespace Dunmere
