#pragma once

#include "base/clock.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/managers/i_meta_game_inventory.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_exception.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/meta_game_operation.h"
#include "core/meta/operations/meta_game_operation_manager.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Core::GameShared {

// Keeps every line; "Warning: " and "Error: " stand before those that are.
class RecordingLogger : public MetaGameLogger {
public:
    void Log(const std::string& text) override { lines.push_back(text); }
    void LogWarning(const std::string& text) override { lines.push_back("Warning: " + text); }
    void LogError(const std::string& text) override { lines.push_back("Error: " + text); }
    using MetaGameLogger::LogCollection;
    void LogCollection(const std::string& title, const GenericList<std::string>& items) override;

    std::vector<std::string> Errors() const;

    std::vector<std::string> lines;
};

// A host whose clock, chance, levels and configuration the test sets. While it lives, all of the core has its time.
class TestHost : public MetaGameHost, public MetaGameOperationManager::IOperationListener, private IHardIAPFinder {
public:
    TestHost();
    ~TestHost() override;

    void Init() override;
    void LocationsUpdated() override { calls.push_back("LocationsUpdated"); }
    void QuestsUpdated() override { calls.push_back("QuestsUpdated"); }
    void QuestCompleted(int32_t questId) override { calls.push_back("QuestCompleted " + std::to_string(questId)); }
    void CollectionsUpdated() override { calls.push_back("CollectionsUpdated"); }
    void EventsUpdated() override { calls.push_back("EventsUpdated"); }

    Base::Date Now() const override { return now; }
    Base::TimeSpan ServerTimeOffset() const override { return serverTimeOffset; }
    int32_t RandomInt() override;
    int32_t Random(int32_t min, int32_t max) override; // throws for a number out of the range
    std::shared_ptr<const LevelConfiguration> LoadLevel(int32_t levelId) override;
    std::shared_ptr<const MasterConfiguration> MasterConfig() const override { return config; }
    IHardIAPFinder& HardIAPFinder() override { return *this; }
    std::string CurrentClientVersion() const override { return clientVersion; }

    // By type: "QuestStart".
    void OperationApplied(const std::shared_ptr<MetaGameOperation>& operation) override;

    Base::Date now = Base::Date::of(2024, 5, 1, 12).asUtc();
    Base::TimeSpan serverTimeOffset;
    std::vector<int32_t> randomNumbers; // given in turn; afterwards the lowest
    std::map<int32_t, std::shared_ptr<const LevelConfiguration>> levels;
    std::map<std::string, HardIAP> products;
    std::shared_ptr<MasterConfiguration> config = std::make_shared<MasterConfiguration>();
    std::string clientVersion = "1.0.0";

    std::vector<std::string> calls;                             // what the host was told, operations among it
    std::vector<std::shared_ptr<MetaGameOperation>> operations; // those that succeeded

private:
    const HardIAP* GetHardIAP(const std::string& productId, bool isCheatShop) override;
    int32_t NextRandom(int32_t otherwise);

    Base::Clock m_clockBefore;
    size_t m_randomNumbersUsed = 0;
};

// A meta game on such a host. It begins with an empty configuration, or with the one that is given.
//
//     TestMetaGame game(GameConfiguration());
//     game->InitPlayer();
//     EXPECT_EQ(game.host->SagaProgress, 0);
struct TestMetaGame {
    explicit TestMetaGame(const MasterConfiguration& configuration = {})
        : host(std::make_shared<TestHost>()), logger(std::make_shared<RecordingLogger>()) {
        *host->config = configuration;
        game = MetaGame::Create(host, logger, host.get());
    }
    MetaGame* operator->() const { return game.get(); }

    std::shared_ptr<TestHost> host;
    std::shared_ptr<RecordingLogger> logger;
    std::shared_ptr<MetaGame> game;
};

} // namespace Core::GameShared
