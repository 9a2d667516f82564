#include "client/level_ui/inventory/inventory_system.h"

#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "core/board/config/consumable_type.h"

namespace Dunmere {

std::int64_t InventorySystem::GetAmount(const std::string& type) const {
    const auto scene = GameScene::Instance();
    if (type != ConsumableType::Energy && scene && scene->GameStateManager()->Gamelogic() &&
        !scene->GameStateManager()->HasLevelEnded()) {
        return scene->GameStateManager()->GetConsumableAmount(type);
    }
    return Player::Instance()->GetMetaGame()->GetConsumables(type);
}

bool InventorySystem::HasEnergy() const { return Player::IsEnergyInfinite() || GetAmount(ConsumableType::Energy) > 0; }

void InventorySystem::TryPurchase(Prices prices, std::function<void()> onSuccess, std::function<void(bool)> onFailure) {
    const bool isEnergyInfinite = Player::IsEnergyInfinite();
    for (const ConsumableBalance& price : prices) {
        if ((price.type != ConsumableType::Coins && isEnergyInfinite) || GetAmount(price.type) >= price.amount)
            continue;
        if (price.type == ConsumableType::Energy) {
            const auto again = [this, prices, onSuccess, onFailure] { TryPurchase(prices, onSuccess, onFailure); };
            Kesmar::UI::PopupHost::Show<Highfold::OutOfEnergyPopup>(Kesmar::ContentTable{{"OnPurchase", again}});
        }
        if (onFailure) onFailure(true);
        return;
    }
    if (onFailure) onFailure(false);
    onSuccess();
}

} // namespace Dunmere
