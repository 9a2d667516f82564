#include "client/playback/actions/power_up_actions.h"

namespace Dunmere {

using Running = IGameAction::Running;

Running GameActionHandler::PowerUpTapActivatedAction::Play(bool callDispose) {
    --Handler().m_upcomingPowerUpActivations;
    return IGameAction::Play(callDispose);
}

Running GameActionHandler::PowerUpSwapActivatedAction::Play(bool callDispose) {
    --Handler().m_upcomingPowerUpActivations;
    return IGameAction::Play(callDispose);
}

} // namespace Dunmere
