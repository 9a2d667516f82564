/*
 * Declares the object that joins the saved state of the meta game with the services it asks for,
 * such as time, chance, levels and configuration. The configuration is handed in from outside and
 * shared, while the level loader belongs to this object alone.
 */
#pragma once

#include "client/common.h"
#include "client/level_ui/inventory/hard_iap_finder.h"
#include "core/meta/meta_game_host.h"

#include <memory>

namespace Highfold {
class LevelPackLoader;
}

namespace Dunmere {

// What the meta game runs on: the player's state as it is saved, and the way to the device.
class OfflineMetaGameState final : public Core::GameShared::MetaGameHost {
public:
    OfflineMetaGameState();
    // Defined in the source file because `LevelPackLoader` is only declared here, and `unique_ptr`
    // needs the whole type to delete it.
    ~OfflineMetaGameState() override;

    void Init() override;
    void QuestsUpdated() override;
    void QuestCompleted(int32_t) override {}
    void EventsUpdated() override;

    Base::Date Now() const override;
    Base::TimeSpan ServerTimeOffset() const override;
    int32_t RandomInt() override;
    int32_t Random(int32_t min, int32_t max) override;
    std::shared_ptr<const LevelConfiguration> LoadLevel(int32_t levelId) override;
    std::shared_ptr<const MasterConfiguration> MasterConfig() const override { return m_masterConfig; }
    Core::GameShared::IHardIAPFinder& HardIAPFinder() override { return m_hardIapFinder; }
    std::string CurrentClientVersion() const override;

    // Whoever holds the earlier configuration keeps it alive; later calls of `MasterConfig` get
    // the new one.
    void SetMasterConfig(std::shared_ptr<const MasterConfiguration> config) { m_masterConfig = std::move(config); }
    float Random();               // from 0 to 1, with both
    static std::string NewGuid(); // 36 characters

    int32_t LastWatchedCutsceneId() const; // 0 when none has been watched
    void SaveWatchedCutscene(int32_t actionId);
    void RemoveLastWatchedCutsceneOnFailure();

    int32_t ActiveCutscene = 0;

private:
    std::shared_ptr<const MasterConfiguration> m_masterConfig;
    std::unique_ptr<Highfold::LevelPackLoader> m_levelPackLoader;
    Dunmere::HardIAPFinder m_hardIapFinder;

    // The private members stay out of the description, so code that walks it does not see the
    // configuration, the loader or the finder.
    BOOST_DESCRIBE_CLASS(OfflineMetaGameState, (Core::GameShared::MetaGameHost), (ActiveCutscene), (), ())
};

} // namespace Dunmere
