/*
 * Plays a power-up: its picture is shown on the board, and the children of the action start at the
 * moment it hits. Both actions pass their cells and a strike function to one coroutine of the
 * handler, which calls strike once and waits for what it started. A tap passes its one cell as
 * both ends.
 */
#include "client/playback/actions/power_up_actions.h"

#include "client/common.h"
#include "client/level_ui/inventory/power_up_data.h"
#include "engine/loop/at_end.h"

namespace Dunmere {

Running GameActionHandler::PowerUpTapActivatedAction::Play() {
    // Names the base version, since this class's own Play would start the power-up again.
    const auto strike = [=, this] { return IGameAction::Play(); };
    return Start(Handler().CoActivatePowerUp(type, {x, y}, {x, y}, strike));
}

Running GameActionHandler::PowerUpSwapActivatedAction::Play() {
    const auto strike = [=, this] { return IGameAction::Play(); };
    return Start(Handler().CoActivatePowerUp(type, {fromX, fromY}, {toX, toY}, strike));
}

Task GameActionHandler::CoActivatePowerUp(PowerUpType type, Point from, Point to, std::function<Running()> strike) {
    struct Hit {
        bool hasCome = false;
        Running consequences;
    };
    const auto hit = std::make_shared<Hit>(); // the visuals may outlive this
    // Runs also when the coroutine is stopped halfway. A hit that the visuals report later then
    // finds hasCome set and does not touch the action.
    const Engine::AtEnd end = [this, hit] {
        hit->hasCome = true;
        --m_upcomingPowerUpActivations;
    };
    const auto onHit = [hit, strike] {
        // Only the first hit strikes. A second strike would play the same action again, which
        // throws.
        if (!std::exchange(hit->hasCome, true)) hit->consequences = strike();
    };

    if (const auto blueprint = Data::PowerUpData::Find(type)->Visuals()) {
        const auto visuals = Engine::instantiate(blueprint, m_gridView->transform());
        visuals->transform()->setLocalPosition(m_gridView->PointToPosition(from) +
                                               Vector3(0, 0, POWER_UP_ACTIVATION_Z));
        visuals->Activate(m_gridView, from.x, from.y, to.x, to.y, onHit);
        const auto isOver = [visuals] { return !visuals || !visuals->IsBlockingFlow(); };
        co_yield Co::WaitUntil(isOver);
    }
    onHit(); // if the visuals have none, or are gone before it
    // The visuals may be over while the children still play, so the coroutine waits for these too.
    co_yield Co::WaitOrContinue(hit->consequences);
}

} // namespace Dunmere
