#pragma once

#include "client/common.h"
#include "client/level_ui/inventory/hard_iap_finder.h"
#include "core/meta/meta_game_host.h"

#include <memory>

namespace Highfold {
class LevelPackLoader;
}

namespace Dunmere {

// What the meta game runs on.
// TODO(first version): the player's state lies in memory alone and is new at each start.
class OfflineMetaGameState final : public Core::GameShared::MetaGameHost {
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
    Core::GameShared::IHardIAPFinder& HardIAPFinder() override { return m_hardIapFinder; }
    std::string CurrentClientVersion() const override;

private:
    std::shared_ptr<const MasterConfiguration> m_masterConfig;
    std::unique_ptr<Highfold::LevelPackLoader> m_levelPackLoader;
    Dunmere::HardIAPFinder m_hardIapFinder;
};

} // namespace Dunmere
