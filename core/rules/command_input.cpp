/*
 * Turns a stored player input into calls on the engine. Gamelogic::RunPendingCommand calls Run
 * after it has checked that the level still takes this kind of command, so nothing here checks it
 * again. The fields are passed on as they are, and no result comes back to the command.
 */
#include "core/rules/command_input.h"

#include "base/fields.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/economy.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

void MoveCommand::Run(Gamelogic* gamelogic) const { gamelogic->Move(fromX, fromY, toX, toY); }

void MovesPurchasedCommand::Run(Gamelogic* gamelogic) const {
    gamelogic->PurchaseMoves("MoveRefill", "Could not purchase a move refill");
}

// Bought outside the level, which may be at rest: what the purchase changes is shown at once.
void HardIAPPurchasedCommand::Run(Gamelogic* gamelogic) const {
    gamelogic->Economy().OnHardIAPPurchased(id);
    gamelogic->GridActionHandler().RunActions();
}

void SoftIAPPurchasedCommand::Run(Gamelogic* gamelogic) const {
    gamelogic->Economy().OnSoftIAPPurchased(id);
    gamelogic->GridActionHandler().RunActions();
}

void TriggerTileCommand::Run(Gamelogic* gamelogic) const { gamelogic->TriggerTile(x, y); }

void ActivatePowerUpCommand::Run(Gamelogic* gamelogic) const {
    // A tap leaves fromX at its default of -1: (powerUp, 3, 4) takes this branch with cell 3, 4. A
    // source in column 0 is a real one and goes to the other call.
    if (fromX < 0) {
        gamelogic->ActivatePowerUp(powerUp, toX, toY);
    } else {
        gamelogic->ActivatePowerUp(powerUp, fromX, fromY, toX, toY);
    }
}

void ActivatePreGameBoostersCommand::Run(Gamelogic* gamelogic) const { gamelogic->ActivatePreGameBoosters(); }

void MovesAcquiredFromAdCommand::Run(Gamelogic* gamelogic) const {
    gamelogic->PurchaseMoves("MoveRefillFromAd", "Could not purchase a move refill from ad");
}

} // namespace Core::GameShared

template const Base::Record& Base::recordOf<Core::GameShared::CommandInput>();
