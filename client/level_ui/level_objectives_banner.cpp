/*
 * Reports a banner through signals: showing fires the appearing signal, and hiding runs the coin
 * callback, destroys the banner's object and then announces that it is gone.
 */
#include "client/level_ui/level_objectives_banner.h"

#include "client/framework/ingame_events.h"
#include "client/services/events.h"

namespace Dunmere {

using Kesmar::Signals;
namespace Ingame = GameEvents::Ingame;

void LevelObjectivesBanner::ShowObjectivesBanner() { Signals::Fire<Ingame::ObjectivesBannerAppearing>(); }

void LevelObjectivesBanner::HideObjectivesBanner(const std::function<void()>& spawnLevelCompleteCoinsCallback) {
    // Calling an empty std::function would throw, so the callback may be left out.
    if (spawnLevelCompleteCoinsCallback) spawnLevelCompleteCoinsCallback();
    Engine::destroy(object());
    Signals::Fire<Ingame::ObjectivesBannerDisappeared>();
    Signals::Fire<Highfold::Events::BannerRemoved>();
}

} // namespace Dunmere
