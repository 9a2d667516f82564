/*
 * Brings a meta game into play: for a player being set up, at the start of a session and after a
 * sync with the server. Each way in first has the host complete the save. Starting and syncing
 * then work out the cached chapter and report before the quest manager starts, and end with an
 * update. Only the session start checks versions, handles the new day and claims automatic
 * bundles.
 */
#include "core/meta/config/game_version.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/managers/meta_game_inventory.h"
#include "core/meta/managers/meta_game_quest_manager.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_exception.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/session_operations.h"

#include <algorithm>

namespace Core::GameShared {

void MetaGame::InitPlayer() {
    m_logger->Log("MetaGame init player");
    m_state->Init();
    m_state->LevelSession.reset();
    m_operationManager->Apply<GameInitOperation>(m_state->CurrentClientVersion());
}

void MetaGame::StartSession() {
    m_logger->Log("MetaGame start session");
    m_state->Init();
    CheckVersions();
    InitCurrentChapter();
    InitCurrentSecretReport();
    InitNewDay();
    m_questManager->StartSession(true);

    m_logger->LogCollection("Consumables before StartSessionOperation:", *m_state->Consumables);
    m_logger->LogCollection("Initial inventory state:", m_state->MasterConfig()->economyConfig.initialState.inventory);
    const auto secretsEvent = GetSecretsEvent();
    // Without a secrets event the operation gets 0 as the highest report.
    m_operationManager->Apply<StartSessionOperation>(secretsEvent ? secretsEvent->MaxSecret() : 0);
    m_logger->LogCollection("Consumables after StartSessionOperation:", *m_state->Consumables);

    ClaimAutomaticBundles();
    // Comes after the claims so that it also sees what the bundles brought.
    m_inventory->ActivateConsumables();
    Update();
}

void MetaGame::StateSynced() {
    m_state->Init();
    InitCurrentChapter();
    InitCurrentSecretReport();
    m_questManager->StartSession(false);
    Update();
}

void MetaGame::CheckVersions() {
    constexpr int32_t LocalVersion = 9;

    // A newer save is refused before anything else touches it, while an older one is upgraded.
    if (m_state->Version > MetaGameOperation::VERSION) throw MetaGameException(403, "Old client version");
    if (m_state->Version < MetaGameOperation::VERSION) m_operationManager->Apply<UpdateVersionOperation>();

    const std::string clientVersion = m_state->CurrentClientVersion();
    // An unreadable stored version is replaced like an older one, and testing it first keeps it
    // out of the comparison. A stored version newer than the client's stays.
    if (!GameVersion::IsReadable(m_state->ClientVersion) ||
        GameVersion(m_state->ClientVersion) < GameVersion(clientVersion))
        m_operationManager->Apply<UpdateClientVersionOperation>(clientVersion);

    // Only ever raises the number: 8 becomes 9, while 10 stays 10.
    m_state->LocalSaveVersion = std::max(m_state->LocalSaveVersion, LocalVersion);
}

// The day that the player calls so: it begins some hours after midnight.
static Base::Date DayOfPlay(Base::Date date, Base::TimeSpan beginsAfter) {
    // If the day begins 4 hours after midnight, 02:00 on the 5th moves to 22:00 on the 4th and so
    // counts as the 4th.
    const Base::Date moved = date - beginsAfter;
    // A date that was never set has no earlier one.
    return (date - moved == beginsAfter ? moved : date).midnight();
}

void MetaGame::InitNewDay() {
    const Base::TimeSpan beginsAfter = m_state->MasterConfig()->clientConfig.dayCheckHourOffset * Base::Hour;
    const Base::Date now = m_state->Now();
    if (DayOfPlay(m_state->SessionStartTime, beginsAfter) != DayOfPlay(now, beginsAfter)) {
        // Has to read the failures at the moment the day changes; later sessions on the same day
        // leave the flag as it is.
        m_state->IsNewDayStartAfterLevelFail = m_state->CurrentLevelFailures > 0;
        m_state->NewDayCurrentLevelFailures = 0;
    }
    // Set after the comparison, which needs the start of the previous session.
    m_state->SessionStartTime = now;
}

void MetaGame::ClaimAutomaticBundles() {
    for (const ItemBundle::SourceType source : ItemBundle::AUTO_CLAIM_SOURCES) {
        std::shared_ptr<ItemBundle> claimed;
        // Asks the source again after each claim, as it may hold several bundles.
        while (const auto bundle = m_inventory->GetBundle(source)) {
            if (bundle == claimed) break; // it did not go away
            try {
                m_inventory->ClaimBundle(bundle->id);
            } catch (const std::exception& error) {
                // A gift that this configuration does not know must not keep the player out.
                m_logger->LogError(error.what());
                // Leaves only the loop for this source, so the remaining sources still get their
                // turn.
                break;
            }
            // Holding the bundle itself keeps its address in use, so a new bundle cannot be
            // mistaken for the claimed one.
            claimed = bundle;
        }
    }
}

} // namespace Core::GameShared
