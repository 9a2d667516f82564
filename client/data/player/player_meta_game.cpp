/*
 * Turns a delivered or shipped configuration into the one the player uses, builds the meta game on
 * it, and records what play changes: levels, quests and the game state. A configuration is copied
 * and completed, then handed to the state, and only then does a meta game start its session with
 * it. The meta game works directly on the state inside the save data, so that data has to be
 * loaded before InitMetaGame. Results of play go to the device's local data and out as signals.
 */
#include "client/data/cache/file_cache.h"
#include "client/data/configuration/game_data.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/data/player/engine_meta_game_logger.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/support/date_time_utils.h"
#include "client/level/flows/end_of_content_level_handler.h"
#include "client/online/session/session_manager.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/online/sync/game_server.h"
#include "client/services/events/event_signals.h"
#include "client/story/content/story_manager.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/level_configuration.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "core/meta/meta_game_exception.h"
#include "core/rules/gamelogic.h"

#include <algorithm>
#include <stdexcept>

namespace Dunmere {

namespace Log = Engine::Log;

// Callers can use the result without a null check, because a missing meta game ends in an
// exception. The reference is to the member itself, so after a reload it shows the new meta game;
// copy the pointer to hold on to the old one.
const std::shared_ptr<MetaGame>& Player::GetMetaGame() const {
    if (!m_metaGame) throw std::logic_error("There is no meta game before the player login");
    return m_metaGame;
}

::EndOfContentLevelHandler& Player::EndOfContentLevelHandler() const {
    if (!m_endOfContentLevelHandler) throw std::logic_error("There are no levels before the player login");
    return *m_endOfContentLevelHandler;
}

// The configuration

static std::shared_ptr<const MasterConfiguration> ShippedConfiguration() {
    try {
        return Data::GameData::Get()->GetMasterConfiguration();
    } catch (const std::exception&) {
        Log::error("Could not build master config");
        throw;
    }
}

// The bundled chapters are applied unless the configuration already has as many chapters as its
// order lists. With 10 in the order and 8 chapters they are applied, with 10 and 10 they are not.
// The check for emptiness matters when both counts are 0, which would otherwise pass as complete.
static void ApplyAvailableChapterConfigurations(MasterConfiguration& masterConfig) {
    const ProgressionConfiguration& progression = masterConfig.progressionConfig;
    if (!progression.chapters.IsEmpty() && progression.chapters.Count() == progression.chapterOrder.Count()) return;
    masterConfig.ApplyChapterConfigurations(Data::ProgressionData::LoadBundledChapters(progression));
}

void Player::InitLoadedPlayer() {
    m_singlePlayerEvents.reset();
    std::shared_ptr<const MasterConfiguration> masterConfig = m_masterConfig;
    // With offline assets the current configuration is kept. Otherwise the cached one takes its
    // place even if it is null, and the shipped one then fills the gap.
    if (!BuildInfo::Get()->offlineAssets) masterConfig = FileCache::GetMasterConfiguration();
    if (!masterConfig) masterConfig = ShippedConfiguration();
    PrepareMasterConfiguration(*masterConfig);
}

// It works on a copy, because who holds the old configuration relies on its being constant.
void Player::PrepareMasterConfiguration(MasterConfiguration masterConfig) {
    masterConfig.staticConfig = *Data::GameData::Get()->GetBundledStaticConfiguration();
    ApplyAvailableChapterConfigurations(masterConfig);
    m_masterConfig = std::make_shared<MasterConfiguration>(std::move(masterConfig));
    State().SetMasterConfig(m_masterConfig);
    // A meta game that already exists starts its session again with the new configuration, so the
    // state must have received it by now. On a first load there is none yet, and
    // LoadMasterConfiguration starts the session after InitMetaGame.
    if (m_metaGame) m_metaGame->StartSession();
}

// Both attempts run through the same steps: first with the given configuration, then with the
// shipped one. An exception from the second attempt reaches the caller, as there is nothing left
// to fall back on.
void Player::LoadMasterConfiguration(std::shared_ptr<const MasterConfiguration> masterConfig) {
    const auto load = [this](const MasterConfiguration& config) {
        PrepareMasterConfiguration(config);
        Log::info("Loaded master configuration: " + m_masterConfig->version);
        // A timestamp that cannot be parsed leaves the earlier analytics value in place.
        if (const auto made = Base::readIso(m_masterConfig->timestamp)) {
            LocalData().analytics.configTimestamp = Kesmar::DateTimeUtils::ToMillisSinceEpoch(*made);
        }
        m_storyManager->LoadCachedAssets();
        InitMetaGame();
        if (m_metaGame->IsPlayerInitialized()) m_metaGame->StartSession();
    };
    try {
        load(*masterConfig);
    } catch (const Core::GameShared::MetaGameException&) {
        throw; // the save is a newer game's
    } catch (const std::exception& error) {
        // A delivered one may contradict itself. It is kept for the next start, and would lock the player out of each.
        Log::error(std::string("The configuration cannot be used: ") + error.what());
        // The failed attempt may have left a meta game behind, and PrepareMasterConfiguration
        // would start its session before InitMetaGame replaces it.
        m_metaGame = nullptr;
        load(*ShippedConfiguration());
    }
    SessionManager::Instance()->SetProfileField("player_level", CurrentLevelNumber());
}

void Player::CheatLevelCap(int endOfContentLevelLimit) {
    if (!BuildInfo::HasCheats("CheatLevelCap")) return;
    // The cast is well defined because PrepareMasterConfiguration creates the object as non-const.
    // Everyone who shares this configuration sees the new limit, until another one is prepared.
    const_cast<MasterConfiguration&>(*m_masterConfig).clientConfig.endOfContentLevelLimit = endOfContentLevelLimit;
}

// The meta game

void Player::InitMetaGame() {
    m_metaGame = MetaGame::Create(Data().metaGameState, std::make_shared<EngineMetaGameLogger>(),
                                  &ClientOperationManager::Listener());
    // The handler is made once and outlives the meta game, which is created anew with each loaded
    // configuration.
    if (!m_endOfContentLevelHandler) {
        m_endOfContentLevelHandler = std::make_shared<::EndOfContentLevelHandler>(SeamProgress());
    }
    // Saved player data means that the player is not new, so InitPlayer and the automation's
    // consumables below are skipped.
    if (m_data->player) return;

    m_data->player = Network::Data::SaveData();
    m_metaGame->InitPlayer();
    if (const BuildInfo* build = BuildInfo::Get(); build->cheats && build->enableAutomation) {
        for (const char* type : {ConsumableType::Energy, ConsumableType::Coins}) {
            m_metaGame->Cheats().SetConsumables(type, 999'999'999'999);
        }
    }
}

void Player::InitExistingPlayer() {
    if (Data().player) return;
    Log::info("Initializing local player data for an existing player");
    // The empty entry has to be set before InitMetaGame, which then returns early instead of
    // treating the player as new and calling InitPlayer.
    m_data->player = Network::Data::SaveData();
    InitMetaGame();
    State().Init();
}

void Player::InitStoryManager() {
    m_storyManager->InitActions();
    m_storyManager->RefreshCompletedActions(State());
}

Player::LevelResults Player::LevelCompleted(IMetaGameLevelFlowHandler& levelFlow, const Gamelogic* gamelogic) {
    const LevelResults results = GetMetaGame()->LevelCompleted(levelFlow, gamelogic);
    if (results.isCompleted) Signals::Fire<Highfold::Events::EndLevelComplete>(); // one save holds win and points
    Dunmere::LocalData& local = LocalData();
    // Without a gamelogic the name of the previous level stays, while the count still goes up.
    if (gamelogic) local.lastCompletedLevel = gamelogic->LevelConfiguration().name;
    local.levelsCompleted = Core::GameShared::BoundedSum(local.levelsCompleted, 1);
    Save();
    Signals::Fire<GameEvents::ProgressIncreased>();
    return results;
}

void Player::QuestsUpdated() {
    const auto& active = State().ActiveQuests;
    // The list is trimmed before the signal, so its listeners no longer find entries without an
    // active quest.
    std::erase_if(LocalData().questListQuests, [&](const std::string& entry) {
        return std::none_of(active.begin(), active.end(),
                            [&](const auto& quest) { return entry.starts_with(std::to_string(quest->id)); });
    });
    Signals::Fire<GameEvents::QuestsUpdated>();
}

void Player::CheckGameState() {
    const GameState announced = LocalData().gameState;
    if (announced == GameState::Secrets && !GameServer::IsLoggedIn()) return; // only the server knows of its end
    const GameState now = GetMetaGame()->GameState();
    if (now == announced) return;
    // The signal carries the old and the new state and fires before the new one is stored, so
    // listeners that read the local data still find the old one there.
    Signals::Fire<GameEvents::GameStateChanged>(announced, now);
    LocalData().gameState = now;
}

} // namespace Dunmere
