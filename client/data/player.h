#pragma once

#include "client/common.h"
#include "client/data/local_data.h"
#include "client/framework/components/singleton_behaviour.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game.h"
#include "core/meta/state/consumable_state.h"
#include "core/rules/bot/tessik.h"
#include "core/rules/input_log.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class EndOfContentLevelHandler;

namespace Highfold {
class StoryManager;
}

namespace Dunmere {

class OfflineMetaGameState;
struct LevelEntryData;

// The player: progress, belongings and the configuration that counts now.
// TODO(first version): all of it lies in memory and begins anew with each start of the program; `Save` does nothing.
class Player : public Kesmar::SingletonBehaviour<Player, Kesmar::SingletonScopeGame>,
               private Core::GameShared::MetaGameOperationManager::IOperationListener {
public:
    using ConsumptionSummary = Core::GameShared::ConsumableConsumptionSummary;
    using LevelResults = MetaGameLevelManager::Results;

    void OnAwake() override;

    const std::shared_ptr<MetaGame>& GetMetaGame() const { return m_metaGame; }
    const std::shared_ptr<const MasterConfiguration>& MasterConfig() const { return m_masterConfig; }
    Highfold::StoryManager& StoryManager() const { return *m_storyManager; }
    OfflineMetaGameState& State() const { return *m_state; }
    Core::GameShared::IHardIAPFinder& HardIAPFinder() const;
    int CurrentLevelNumber() const { return m_metaGame->CurrentLevelNumber(); }
    int CurrentLevelDifficulty() const;                          // 2: hard, 3: extreme, else 0
    int LevelTag() const;                                        // of the next level. 1: hard, 2: extreme, else 0
    int LevelTagEndLevel() const;                                // the same for the level that was won last
    std::optional<std::string> CustomerId() const { return {}; } // TODO(first version): the backend gives it
    static bool IsStartOfContent() { return false; }
    // How spending so much would split. None when the player has less.
    std::optional<ConsumptionSummary> GetConsumptionSummary(const std::string& type, std::int64_t amount) const;
    ::EndOfContentLevelHandler& EndOfContentLevelHandler() const { return *m_endOfContentLevelHandler; }

    // Energy. Points come back in `MetaGame::Update`.
    static std::int64_t GetEnergy();
    static std::int64_t GetEnergy(bool& isFull, Base::Date& nextEnergyTime);
    static Base::Date GetEnergyFullTime(bool& isFull); // the empty date when it is full

    // What costs nothing for a while, and until when.
    static bool IsConsumableInfinite(const std::string& type);
    static bool IsPreGameBoosterInfinite(const std::string& type) { return IsConsumableInfinite(type); }
    static bool IsEnergyInfinite();
    static Base::Date GetConsumableInfiniteDateTime(const std::string& type);
    static Base::Date GetEnergyInfiniteDateTime();
    static std::int64_t GetEnergyInfiniteTime(); // in seconds since 1970
    static void AddMinutesToUnlimitedLives(std::int64_t minutes);

    // Reports the end of a level, won or not.
    LevelResults LevelCompleted(IMetaGameLevelFlowHandler& levelFlow, const Gamelogic* gamelogic);
    bool SetHighscore(const std::string& levelName, std::int64_t score); // whether it is one
    void Save() {}

    Dunmere::LocalData LocalData;
    std::shared_ptr<LevelEntryData> LastLevelEntryData;
    std::shared_ptr<InputLog> LastLevelInputLog;
    std::vector<Core::GameShared::Tessik::BehaviourConfig> TessikConfigs;

private:
    void OperationApplied(const std::shared_ptr<Core::GameShared::MetaGameOperation>& operation) override;

    std::shared_ptr<const MasterConfiguration> m_masterConfig;
    std::shared_ptr<OfflineMetaGameState> m_state;
    std::shared_ptr<MetaGame> m_metaGame;
    std::shared_ptr<::EndOfContentLevelHandler> m_endOfContentLevelHandler;
    std::shared_ptr<Highfold::StoryManager> m_storyManager;
    std::map<std::string, std::int64_t> m_highscores;

    BOOST_DESCRIBE_CLASS(Player, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
