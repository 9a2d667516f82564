#pragma once

#include "client/common.h"
#include "client/online/backend/billing_records.h"
#include "core/meta/managers/i_meta_game_inventory.h"

namespace Dunmere {

// Tells the core what a product for real money holds and costs.
class HardIAPFinder final : public Core::GameShared::IHardIAPFinder {
public:
    // None when the store has no such product or is not ready. The record is good until the next question.
    const HardIAP* GetHardIAP(const std::string& id, bool cheatShop) override;

    static HardIAP ToHardIAP(const Velcor::Product& product);

private:
    HardIAP m_answer;
};

} // namespace Dunmere
