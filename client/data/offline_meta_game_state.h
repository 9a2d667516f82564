#pragma once

#include "client/common.h"
#include "core/meta/managers/i_meta_game_inventory.h"
#include "core/meta/meta_game_host.h"

#include <memory>

namespace Highfold {
class LevelPackLoader;
}

namespace Dunmere {

// What the meta game runs on.
// TODO(first version): the player's state lies in memory alone and is new at each start.
class OfflineMetaGameState final : public Core::GameShared::MetaGameHost, private Core::GameShared::IHardIAPFinder {
public:
    explicit OfflineMetaGameState(std::shared_ptr<const MasterConfiguration> masterConfig);
    ~OfflineMetaGameState() override;

    void Init() override;
    void QuestsUpdated() override;
    void QuestCompleted(int32_t) override {}
    void EventsUpdated() override {}

    Base::Date Now() const override;
    Base::TimeSpan ServerTimeOffset() const override { return {}; }
    int32_t RandomInt() override;
    int32_t Random(int32_t min, int32_t max) override;
    std::shared_ptr<const LevelConfiguration> LoadLevel(int32_t levelId) override;
    std::shared_ptr<const MasterConfiguration> MasterConfig() const override { return m_masterConfig; }
    Core::GameShared::IHardIAPFinder& HardIAPFinder() override { return *this; }
    std::string CurrentClientVersion() const override;

private:
    const HardIAP* GetHardIAP(const std::string& productId, bool isCheatShop) override;

    std::shared_ptr<const MasterConfiguration> m_masterConfig;
    std::unique_ptr<Highfold::LevelPackLoader> m_levelPackLoader;
};

} // namespace Dunmere
