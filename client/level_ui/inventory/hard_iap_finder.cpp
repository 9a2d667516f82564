/*
 * Finds a product for real money by its virtual name in the billing list, or fills in a fixed
 * record for the cheat shop, and returns the address of the one member that holds the result.
 */
#include "client/level_ui/inventory/hard_iap_finder.h"

#include "client/framework/platform/build_info.h"
#include "client/online/backend/billing.h"
#include "client/online/session/session_manager.h"
#include "core/board/config/consumable_type.h"
#include "engine/log/log.h"

#include <algorithm>
#include <limits>

namespace Dunmere {

const HardIAP* HardIAPFinder::GetHardIAP(const std::string& id, bool cheatShop) {
    if (cheatShop) {
        // A build without cheats gets null here and does not fall through to the real products.
        if (!BuildInfo::HasCheats("GetHardIAP")) return nullptr;
        m_answer = {{"CoinPack1", {{ConsumableType::Coins, 1000}}}, "cheat-iap", 0};
        return &m_answer;
    }
    const auto session = SessionManager::Instance();
    if (!session->IsBillingInitialized()) {
        Engine::Log::error("Trying to get HardIAP before billing is initialized");
        return nullptr;
    }
    for (const auto& product : *session->Billing()->GetProducts()) {
        if (product.GetVirtualProductName() != id) continue;
        m_answer = ToHardIAP(product);
        return &m_answer;
    }
    return nullptr;
}

HardIAP HardIAPFinder::ToHardIAP(const Velcor::Billing::Product& product) {
    HardIAP iap;
    iap.id = iap.productId = product.GetVirtualProductName();
    for (const auto& [type, count] : product.GetItems()) iap.items.Add({type, count});
    // The price is unsigned, so it is capped at the largest signed value; a greater one could turn
    // negative in the cast.
    iap.referencePriceMicros = std::int64_t(
        std::min<std::uint64_t>(product.GetPrice().PriceAmountMicros, std::numeric_limits<std::int64_t>::max()));
    return iap;
}

} // namespace Dunmere
