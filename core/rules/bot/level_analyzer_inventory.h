#pragma once

#include "core/meta/config/economy_configuration.h"
#include "core/meta/meta_game_exception.h"
#include "core/rules/dummy_handlers.h"

#include <optional>
#include <string>

namespace Core::GameShared {

// The inventory of replays and test plays: it can pay for everything, and purchases give what they would give a player.
class LevelAnalyzerMetaGameInventory : public DummyMetaGameInventory {
public:
    // The configuration must outlive the inventory.
    explicit LevelAnalyzerMetaGameInventory(const EconomyConfiguration& economyConfig)
        : m_economyConfig(economyConfig) {}

    std::optional<ItemBundle> PurchaseSoftIAP(const std::string& id) override {
        const SoftIAP* product = m_economyConfig.GetSoftIAP(id);
        if (!product) throw MetaGameException(404, "Soft IAP missing: " + id);
        return ItemBundle{.id = id, .source = ItemBundle::SourceType::SoftIAP, .consumables = product->items};
    }

private:
    const EconomyConfiguration& m_economyConfig;
};

} // namespace Core::GameShared
