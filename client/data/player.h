#pragma once

#include "client/common.h"
#include "client/data/account_type.h"
#include "client/data/saves/encrypted_file.h"
#include "client/data/saves/player_data.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/framework/platform/build_info.h"
#include "client/services/events/event_interfaces.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game.h"
#include "core/meta/state/consumable_state.h"
#include "core/meta/state/player_profile.h"
#include "core/rules/bot/tessik.h"
#include "core/rules/input_log.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class EndOfContentLevelHandler;

namespace Core::Wire {
struct LiveEvent;
}

namespace Highfold {
class StoryManager;
}

namespace Dunmere {

struct LevelEntryData;

// The player: the save of one account, the configuration that counts now, and the meta game over both. All three are
// replaced when another account is loaded and at each login, so nobody keeps them: ask each time.
//
// The save is there from the wake-up on, the meta game only once the player login has built it.
class Player : public Kesmar::SingletonBehaviour<Player, Kesmar::SingletonScopeGame>,
               public Highfold::Events::IEventModel {
public:
    using ConsumptionSummary = Core::GameShared::ConsumableConsumptionSummary;
    using LevelResults = MetaGameLevelManager::Results;
    using PlayerProfile = Core::GameShared::PlayerProfile;
    using SyncedSaveData = Core::GameShared::IMetaGameSyncedSaveData;
    using TessikConfiguration = Core::GameShared::Tessik::BehaviourConfig;

    // An account that has logged in on this device.
    struct PlayerListItem {
        std::string id;
        std::string refreshToken;
        bool hasFacebook = false;
    };

    static constexpr const char* GUEST_ID = "guest";

    void OnAwake() override;
    void OnStart() override;
    void OnDestroy() override;

    bool HasData() const { return m_data != nullptr; } // false only after `DeleteLocalPlayers`
    PlayerData& Data() const;
    Dunmere::LocalData& LocalData() const { return Data().localData; }
    OfflineMetaGameState& State() const { return *Data().metaGameState; }
    const std::shared_ptr<const MasterConfiguration>& MasterConfig() const { return m_masterConfig; }
    bool HasMetaGame() const { return m_metaGame != nullptr; }
    const std::shared_ptr<MetaGame>& GetMetaGame() const; // throws when there is none
    Highfold::StoryManager& StoryManager() const { return *m_storyManager; }
    ::EndOfContentLevelHandler& EndOfContentLevelHandler() const;
    Core::GameShared::IHardIAPFinder& HardIAPFinder() const;
    static BuildInfo::Environment Environment();

    // Files (player_files.cpp). An empty id is that of the guest.

    void Save();                      // a failure is logged, and told to the player once until another has worked
    void Load(const std::string& id); // saves the present player first; what cannot be read gives a new one
    void LoadGuest() { Load(GUEST_ID); }
    bool LoadLastPlayer(); // false: it was the guest
    void Reset();
    bool PlayerLoadCausedReset() const { return m_playerLoadCausedReset; } // an account has lost its save
    std::string SaveFileUserId() const { return m_velcorUserId.empty() ? GUEST_ID : m_velcorUserId; }
    std::string SavePath() const;
    std::string TempPath() const;
    static std::vector<PlayerListItem> LoadPlayers(); // the newest first; empty when the list cannot be read
    static void SavePlayers(const std::vector<PlayerListItem>& players);
    void DeleteLocalPlayers();     // their saves, the list and the preferences
    static void DeleteLocalSave(); // all that the game has written, but for the settings

    // Accounts and sessions (player_session.cpp)

    // A new account takes over the loaded save if that is the guest's, or that of an account which it replaces.
    void Login(const std::string& id, bool isRestore, const std::string& replaced = GUEST_ID);
    bool LoadPendingPlayer(); // whether the last login asked for another save
    static void DisconnectFacebook();
    static void DisconnectApple();
    static void DisconnectGoogle();
    void WaitLogin(std::function<void()> callback, bool showSpinner);
    void RestartSession(AccountAction accountAction); // through the splash scene, which calls the next one
    void SessionRestarted();
    bool IsRestartingSession() const { return m_isRestartingSession; }
    bool CanRestartSession() const;
    bool ShouldRestartSessionAfterUnpause() const;

    // Configuration and meta game (player_meta_game.cpp)

    void LoadMasterConfiguration(std::shared_ptr<const MasterConfiguration> masterConfig); // builds a new meta game
    void InitExistingPlayer(); // the server knows the player, and the save does not
    void InitStoryManager();
    // Reports the end of a level, won or not.
    LevelResults LevelCompleted(IMetaGameLevelFlowHandler& levelFlow, const Gamelogic* gamelogic);
    void QuestsUpdated();
    void EventsUpdated() { CheckGameState(); }
    void CheckGameState();

    // What the game server has answered (player_merge.cpp). Nothing is shared with the answer afterwards.

    void UpdateFromServerState(const SyncedSaveData& serverData);
    void SetProfile(const PlayerProfile& profile);

    // The model of the live events (player_events.cpp)

    void UpdateSinglePlayerEvents(const std::vector<Core::Wire::LiveEvent>& answer); // of the game server
    EventList& SinglePlayerEvents() override;
    void SetSinglePlayerEvents(EventList events) override { m_singlePlayerEvents = std::move(events); }
    int CurrentPlayerLevel() const override { return CurrentLevelNumber(); }
    int CurrentPlayerEndLevel() const override { return CurrentLevelNumber() - 1; }
    Ref<Engine::Sprite> GetRewardImage(const std::string& type) const override;
    void PlayLevelMeta() override;
    int LevelAttempts() const override;
    bool CurrentLevelHasTutorial() const override;
    bool IsBusy() const override;
    SyncedSaveData& GameEventState() override;
    Engine::Routine ProcessReward(std::string title, std::string subText, bool isLastReward,
                                  Highfold::Events::Rewards items) override;
    Ref<Engine::Component> Behaviour() override { return this; }
    void SendRewardAnalytics(const Highfold::Events::Rewards& items) override;
    void SendEventJoin(const std::string& eventId, const std::string& eventType, const Tiers& tiers,
                       std::int64_t lastUpdated) override;
    void SendEventUpdate(const std::string& eventId, int points) override;
    void SendEventEnd(const std::string& eventId) override;
    void SendEventClaim(const std::string& eventId, int rewardIndex) override;

    // Progress (player_queries.cpp, like all that follows)

    int CurrentLevelNumber() const { return GetMetaGame()->CurrentLevelNumber(); }
    int ChapterProgress() const { return GetMetaGame()->ChapterProgress(); }
    int SagaProgress() const { return GetMetaGame()->SagaProgress(); }
    int SeamProgress() const { return GetMetaGame()->SeamProgress(); }
    int LevelProgressInChapter() const { return GetMetaGame()->LevelProgress(); }
    int CurrentChapterFirstLevelNumber() const;
    int CurrentChapterId() const { return m_masterConfig->progressionConfig.GetChapterId(ChapterProgress()); }
    int CurrentLevelDifficulty() const; // 2: hard, 3: extreme, else 0
    int LevelTag() const override;
    int LevelTagEndLevel() const override;
    static bool IsStartOfContent() { return false; } // always: nothing comes before the first level

    // How spending so much would split. None when the player has less.
    std::optional<ConsumptionSummary> GetConsumptionSummary(const std::string& type, std::int64_t amount) const;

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

    // The account
    Dunmere::AccountType AccountType() const;
    bool AnySignInAvailable() const;
    bool IsLoggedInToFacebook() const;
    std::optional<std::string> CustomerId() const; // none until the backend has given one
    static Network::Data::Player* GetPlayer();     // these two are none before the first login
    static std::optional<PlayerProfile> GetProfile();

    // What only this device knows
    bool HasAllowedDownloads() const { return LocalData().hasAllowedDownloads; }
    std::optional<std::int64_t> GetHighscore(const std::string& levelName) const;
    bool SetHighscore(const std::string& levelName, std::int64_t score); // whether it is one
    void SavePurchaseShopSource(const std::string& virtualProductName, Analytics::ShopOpenSource source);
    Analytics::ShopOpenSource GetPurchaseShopSource(const std::string& virtualProductName) const;

    // For the developers' tools
    const std::vector<TessikConfiguration>& TessikConfigurations() const { return m_tessikConfigs; }
    void LoadTessikConfigurations(std::optional<std::vector<TessikConfiguration>> configs = {}); // or those that ship
    void
    CheatLevelCap(int endOfContentLevelLimit); // the one write into a shared configuration; until it is loaded anew
    std::shared_ptr<LevelEntryData> LastLevelEntryData;
    std::shared_ptr<InputLog> LastLevelInputLog;

private:
    void appPaused(bool paused) override;
    void appFocused(bool focused) override;
    Task CoWaitLogin(std::function<void()> callback, bool showSpinner);

    EncryptedFile::Result LoadSaveFile(const std::string& path);
    EncryptedFile::Result LoadSaveOrTempFile();
    void TellSaveFailure();

    void InitLoadedPlayer();
    void PrepareMasterConfiguration(MasterConfiguration masterConfig);
    void InitMetaGame();

    static void SyncStoryProgressRewards(SyncedSaveData& localData, const SyncedSaveData& serverData);
    void ReplaceInventory(SyncedSaveData& serverData);

    std::shared_ptr<PlayerData> m_data;
    std::shared_ptr<const MasterConfiguration> m_masterConfig;
    std::shared_ptr<MetaGame> m_metaGame;
    std::shared_ptr<Highfold::StoryManager> m_storyManager;
    std::shared_ptr<::EndOfContentLevelHandler> m_endOfContentLevelHandler;
    std::vector<TessikConfiguration> m_tessikConfigs;
    std::optional<EventList> m_singlePlayerEvents; // none: not yet taken from this save
    std::string m_velcorUserId;
    std::string m_playerToLoad; // from a login until `LoadPendingPlayer`
    bool m_playerLoadCausedReset = false;
    bool m_isSaveFailureTold = false;
    bool m_isRestartingSession = false;
    bool m_isGameStart = true;
    Base::Date m_timeWentToBackground;
    bool m_wasShowingAdOnPause = false;

    BOOST_DESCRIBE_CLASS(Player, (Kesmar::Behaviour), (), (), ())
};
BOOST_DESCRIBE_STRUCT(Player::PlayerListItem, (), (id, refreshToken, hasFacebook))

} // namespace Dunmere
