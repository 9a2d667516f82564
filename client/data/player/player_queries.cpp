/*
 * Answers questions about the player's energy, levels, account and device records, drawing on the
 * meta game, the master configuration, the session and the saved data. The static methods go
 * through the one Player instance, so it must exist, and those about consumables also need its
 * meta game. Level difficulty passes through one chain: the game state decides where the label
 * comes from, the label becomes a number, and the number is narrowed to a tag. The few setters
 * here change memory only and leave saving to others.
 */
#include "base/text.h"
#include "client/data/cache/file_cache.h"
#include "client/data/configuration/game_data.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/level/flows/end_of_content_level_handler.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/online/session/session_manager.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/level_configuration.h"
#include "core/board/runtime/bounded_math.h"

#include <algorithm>
#include <stdexcept>

namespace Dunmere {

BuildInfo::Environment Player::Environment() { return BuildInfo::Get()->serverEnvironment; }

Core::GameShared::IHardIAPFinder& Player::HardIAPFinder() const { return State().HardIAPFinder(); }

std::optional<Player::ConsumptionSummary> Player::GetConsumptionSummary(const std::string& type,
                                                                        std::int64_t amount) const {
    // The lookup may find nothing here, unlike in StateOf, which passes true and relies on getting
    // a state. A missing one is logged and answered with the full amount and 0, so a request for 5
    // gives {5, 0}.
    if (const auto state = GetMetaGame()->GetConsumableState(type, false)) return state->GetConsumptionSummary(amount);
    Engine::Log::error("Consuming non-existent consumable: " + type);
    return ConsumptionSummary{amount, 0};
}

// Energy and unlimited items

std::int64_t Player::GetEnergy() {
    if (!GetPlayer() || !InventorySystem::Instance()->DependencyManager().IsSystemInitialized()) {
        throw std::logic_error("Getting energy before player & inventory have been initialized");
    }
    return Instance()->GetMetaGame()->GetConsumables(ConsumableType::Energy);
}

std::int64_t Player::GetEnergy(bool& isFull, Base::Date& nextEnergyTime) {
    const std::int64_t energy = GetEnergy();
    const MetaGame& metaGame = *Instance()->GetMetaGame();
    // Energy above the maximum counts as full too, for example 7 of 5.
    isFull = energy >= metaGame.MaxEnergy();
    nextEnergyTime = metaGame.NextEnergyTime();
    return energy;
}

Base::Date Player::GetEnergyFullTime(bool& isFull) {
    Base::Date nextEnergyTime;
    const std::int64_t energy = GetEnergy(isFull, nextEnergyTime);
    // A full player gets a default date, so callers have to look at isFull before they use the
    // result.
    if (isFull) return {};
    const EconomyConfiguration& economy = Instance()->m_masterConfig->economyConfig;
    // This also keeps the division below from dividing by zero.
    if (economy.energyRegenAmount == 0) return nextEnergyTime;
    // One unit less is counted so that the integer division gives the periods still needed after
    // the next one, rounded up. With a maximum of 5, energy 0 and 2 per period, it is 4 / 2 = 2
    // periods after nextEnergyTime, which makes three gains in all. With energy 1 it is 3 / 2 = 1.
    // The division must come before the multiplication by the seconds, or the rounding is lost.
    const std::int64_t missingThen = Instance()->GetMetaGame()->MaxEnergy() - energy - 1;
    return nextEnergyTime + missingThen / economy.energyRegenAmount * (economy.energyRegenSeconds * Base::Second);
}

// The reference points into the meta game's own state, so changes made through it, as in
// AddMinutesToUnlimitedLives, are lasting ones.
static Core::GameShared::ConsumableState& StateOf(const std::string& type) {
    return *Player::Instance()->GetMetaGame()->GetConsumableState(type, true);
}

// An empty type is answered first, so that no state is looked up for it.
bool Player::IsConsumableInfinite(const std::string& type) { return !type.empty() && StateOf(type).IsUnlimited(); }

bool Player::IsEnergyInfinite() { return IsConsumableInfinite(ConsumableType::Energy); }

Base::Date Player::GetConsumableInfiniteDateTime(const std::string& type) {
    return Base::Epoch + StateOf(type).timestamp * Base::Second;
}

Base::Date Player::GetEnergyInfiniteDateTime() { return GetConsumableInfiniteDateTime(ConsumableType::Energy); }

// This is a moment in seconds since the epoch, not the time that is left.
// GetEnergyInfiniteDateTime gives the same moment as a date.
std::int64_t Player::GetEnergyInfiniteTime() { return StateOf(ConsumableType::Energy).timestamp; }

void Player::AddMinutesToUnlimitedLives(std::int64_t minutes) {
    StateOf(ConsumableType::Energy).AddInifiniteTimeMin(minutes);
}

// Levels

// After the end of the content there is no number to go by: it is always the level that comes next.
static int DifficultyOf(const Player& player, int levelNumber) {
    // Level numbers start at 1, but the id counts from 0, so level 1 asks for index 0. At the end
    // of the game levelNumber is ignored.
    const auto label = player.GetMetaGame()->GameState() == GameState::EndGame
                           ? player.EndOfContentLevelHandler().GetNextLevelDifficultyLabel()
                           : FileCache::GetLevelDifficultyLabel(
                                 LevelId::Make(Core::GameShared::LevelPackOrderId::Saga, levelNumber - 1));
    return int(LevelConfiguration::LevelLabelToDifficulty(label));
}

int Player::CurrentLevelDifficulty() const { return DifficultyOf(*this, CurrentLevelNumber()); }

// Difficulties up to 1 give tag 0, 2 gives 1, and 3 or more give 2.
static int TagOfDifficulty(int difficulty) { return std::clamp(difficulty - 1, 0, 2); }

int Player::LevelTag() const { return TagOfDifficulty(CurrentLevelDifficulty()); }

int Player::LevelTagEndLevel() const {
    // After the saga there is no number to count back from, but the level that was won still stands on the screen.
    const auto scene = GameScene::Instance();
    // The gamelogic is checked because a scene can exist before its level does, and the
    // configuration is read only when there is one.
    if (scene && scene->GameStateManager()->Gamelogic() && GetMetaGame()->GameState() == GameState::EndGame) {
        const Core::GameShared::LevelDifficultyLabel label{
            scene->GameStateManager()->LevelConfiguration().difficultyLabel};
        return TagOfDifficulty(int(LevelConfiguration::LevelLabelToDifficulty(label)));
    }
    // The level that was won is one behind the current number: at 12 it is level 11 that counts.
    // At level 1 there is none before it, and the tag is 0.
    return CurrentLevelNumber() > 1 ? TagOfDifficulty(DifficultyOf(*this, CurrentLevelNumber() - 1)) : 0;
}

int Player::CurrentChapterFirstLevelNumber() const {
    // With a saga progress of 25 and a progress of 5 in the chapter, the result is 25 + (1 - 5) =
    // 21.
    return Core::GameShared::BoundedSum(SagaProgress(), 1 - LevelProgressInChapter());
}

// The account

AccountType Player::AccountType() const {
    // An initialized session decides. Before that the saved sign-ins stand in, and if several are
    // present, Apple goes before Google and Google before Facebook.
    if (const auto session = SessionManager::Instance(); session->IsSessionInitialized()) return session->AccountType();
    if (!Data().appleIdentityToken.empty()) return AccountType::Apple;
    if (!Data().googleIdentityToken.empty()) return AccountType::Google;
    return Data().facebookUserId.empty() ? AccountType::None : AccountType::Facebook;
}

bool Player::AnySignInAvailable() const {
    if (Environment() == BuildInfo::Environment::Offline) return false;
    const ClientConfiguration& client = m_masterConfig->clientConfig;
    // Facebook needs its switch and a build that is not for production, while Apple and Google
    // depend on their switches alone.
    return client.appleSignInEnabled || client.googleSignInEnabled ||
           (client.facebookSignInEnabled && !BuildInfo::IsProduction());
}

bool Player::IsLoggedInToFacebook() const { return Data().debug.useMarketingAvatars || !Data().facebookUserId.empty(); }

std::optional<std::string> Player::CustomerId() const {
    return Data().customerId.empty() ? std::nullopt : std::optional(Data().customerId);
}

// The pointer leads into the save data and is null while that has no player. Don't keep it across
// a load, which may replace what it points to.
Network::Data::Player* Player::GetPlayer() {
    auto& saved = Instance()->Data().player;
    return saved ? &saved->player : nullptr;
}

std::optional<Player::PlayerProfile> Player::GetProfile() {
    const Network::Data::Player* player = GetPlayer();
    if (!player) return std::nullopt;
    // The avatar is stored as text, the way SetProfile writes it. Text that is no number becomes
    // -1.
    const std::int32_t avatar = Base::toNumber<std::int32_t>(player->avatar).value_or(-1);
    return PlayerProfile{.tag = player->tag, .nick = player->name, .avatar = avatar};
}

// What only this device knows

std::optional<std::int64_t> Player::GetHighscore(const std::string& levelName) const {
    const auto found = LocalData().highscores.find(levelName);
    return found != LocalData().highscores.end() ? std::optional(found->second) : std::nullopt;
}

bool Player::SetHighscore(const std::string& levelName, std::int64_t score) {
    // An equal score is no new highscore: with 500 stored, 500 returns false and 501 is stored.
    if (const auto highscore = GetHighscore(levelName); highscore && *highscore >= score) return false;
    LocalData().highscores[levelName] = score;
    return true;
}

void Player::SavePurchaseShopSource(const std::string& virtualProductName, Analytics::ShopOpenSource source) {
    LocalData().iapShopSources[virtualProductName] = source;
}

Analytics::ShopOpenSource Player::GetPurchaseShopSource(const std::string& virtualProductName) const {
    const auto found = LocalData().iapShopSources.find(virtualProductName);
    // A product without a recorded source counts as bought through the shop button.
    return found != LocalData().iapShopSources.end() ? found->second : Analytics::ShopOpenSource::ShopButton;
}

void Player::LoadTessikConfigurations(std::optional<std::vector<TessikConfiguration>> configs) {
    // An empty list is a valid answer and leaves no configurations. Only a missing one brings in
    // those of the game data.
    if (configs) {
        m_tessikConfigs = std::move(*configs);
        return;
    }
    m_tessikConfigs.clear();
    for (const auto& asset : Data::GameData::Get()->tessikConfigs) m_tessikConfigs.push_back(asset->data);
}

} // namespace Dunmere
