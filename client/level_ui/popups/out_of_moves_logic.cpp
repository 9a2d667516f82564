/*
 * Turns the product of an offer into what its buttons show and do. GetButtonsInfo gathers price,
 * coins and the action of a press, and InitButtons puts them on the buttons.
 */
#include "client/level_ui/popups/out_of_moves_logic.h"

#include "client/framework/localization/formatting.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/rewards/purchases.h"

#include <algorithm>

void Highfold::LevelEnd::OutOfMovesButtons::InitButtons(const OutOfMovesInfo& info) {
    m_adsMoves->object()->setActive(info.ShowAds);
    m_coinTxt->SetArgument("number", Kesmar::Formatting::FormatNumber(info.CoinPrice));
    // Without this, a second call would make one press buy twice.
    m_coinsMoves->click.removeAll();
    m_coinsMoves->click.add(info.OnCoinsPurchase);
}

namespace Dunmere {

// Holds large amounts at the limit instead of letting them wrap: 3000000000 becomes 2147483647.
static std::int32_t ClampedAmount(std::int64_t amount) {
    return std::int32_t(std::clamp<std::int64_t>(amount, INT32_MIN, INT32_MAX));
}

Highfold::LevelEnd::OutOfMovesInfo OutOfMovesLogic::GetButtonsInfo(bool showAds,
                                                                   std::function<void(IOutOfMove&)> onPurchase) const {
    const SoftIAP* product = m_outOfMove.Product();
    // The action keeps only a pointer to the offer, so the offer must outlive the buttons that
    // hold it.
    const auto purchase = [offer = &m_outOfMove, onPurchase = std::move(onPurchase)] {
        if (onPurchase) onPurchase(*offer);
    };
    return {.ShowAds = showAds,
            .Coin = ClampedAmount(InventorySystem::Instance()->GetAmount(ConsumableType::Coins)),
            .CoinPrice = product && product->price ? ClampedAmount(product->price->amount) : 0,
            .OnCoinsPurchase = purchase};
}

std::int32_t OutOfMovesLogic::GetMoveCount() const {
    const SoftIAP* product = m_outOfMove.Product();
    if (!product) return 0;
    // Only the first entry of moves counts; a product without one gives 0.
    const auto moves = std::ranges::find(product->items, ConsumableType::Moves, &ConsumableBalance::type);
    return moves == product->items.end() ? 0 : ClampedAmount(moves->amount);
}

} // namespace Dunmere
