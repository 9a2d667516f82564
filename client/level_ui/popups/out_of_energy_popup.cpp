#include "client/level_ui/popups/out_of_energy_popup.h"

#include "client/data/player.h"
#include "core/meta/managers/meta_game_inventory.h"

namespace Highfold {

void OutOfEnergyPopup::PurchaseClicked() {
    Dunmere::Player::Instance()->GetMetaGame()->Inventory().RefillEnergy(Core::GameShared::ConsumableGainType::Free);
    RunCallback("OnPurchase");
    Close();
}

} // namespace Highfold
