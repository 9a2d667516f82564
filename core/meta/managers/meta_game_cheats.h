#pragma once

#include "core/meta/managers/meta_game_level_manager.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

class MetaGameHost;
class MetaGameInventory;

// Sets progress and balances at will, for development. An operation carries direct changes to the server.
class MetaGameCheats {
public:
    explicit MetaGameCheats(std::shared_ptr<MetaGame> metaGame);

    void SetConsumables(const std::string& type, int64_t amount);
    void RefillEnergy();

    void ActivateQuest(int32_t questId);
    void CompleteSecretsQuest(int32_t questId);
    void CompleteBlockingSecretsKeyQuest();

    MetaGameLevelManager::Session EnterLevel(IMetaGameLevelFlowHandler& handler);
    MetaGameLevelManager::Results CompleteLevel(IMetaGameLevelFlowHandler& handler);

    void SetChapterProgress(int32_t chapterNumber);
    void SetLevelProgress(int32_t levelNumber); // in the current chapter
    void SetSeamProgress(int32_t progress);
    int32_t GetSeamProgress() const;
    void SetSagaProgress(int32_t progress);
    void EndSecretEvent() {}
    void SetSecretReportProgress(int32_t chapterNumber);
    void SetSecretsLevelProgress(int32_t levelNumber); // in the current secret report
    void ResetLevelPools();

    std::optional<ItemBundle> PurchaseHardIAP(const std::string& productId);

    // The level from which on an event counts; 0 without such an event.
    void SetEndOfContentLevel(int32_t levelNumber);
    int32_t GetEndOfContentLevel() const;
    void SetSecretsLevel(int32_t levelNumber);
    int32_t GetSecretsLevel() const;
    void SetWinStreakStartLevel(int32_t levelNumber);
    int32_t GetWinStreakStartLevel() const;

    void SetDailyLoginState(int32_t cycle, int32_t day);
    void SetDailyLoginHoursFromPrevClaim(int32_t hours);

private:
    void ApplySnapshot();
    template<class T> std::shared_ptr<T> NextEvent() const; // the first that has not ended

    std::shared_ptr<MetaGame> m_metaGame;
    MetaGameHost& m_state;
    MetaGameInventory& m_inventory;
};

} // namespace Core::GameShared
