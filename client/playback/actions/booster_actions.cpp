#include "client/playback/actions/booster_actions.h"

namespace Dunmere {

using Running = IGameAction::Running;

Running GameActionHandler::BoosterHitAction::Play(bool callDispose) {
    --Handler().m_upcomingBoosterHits;
    return IGameAction::Play(callDispose);
}

} // namespace Dunmere
