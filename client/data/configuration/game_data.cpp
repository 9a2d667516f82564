/*
 * Loads the configuration that ships with the app and decides whether it or the player's own
 * counts. GameData::Get reads it on the first call and keeps the instance. The getters ask Live
 * for the player's master configuration each time, so their answers can change once a player has
 * one. GetMasterConfiguration puts the separate records together into one signed whole.
 */
#include "client/data/configuration/game_data.h"

#include "base/fields.h"
#include "base/pack/crypto.h"
#include "client/data/player.h"
#include "client/framework/platform/build_info.h"
#include "client/services/notifications/notifications_config.h"
#include "client/story/content/story_data.h"
#include "client/world/level_tutorials/ftue_data.h"
#include "engine/content/assets.h"
#include "engine/content/files.h"
#include "engine/content/resources.h"
#include "engine/device/device.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

namespace Dunmere::Data {

using namespace Core::GameShared;

void EconomyData::Load(EconomyConfiguration config) {
    for (const ConsumableConfig& consumable : config.consumables) {
        // The asset is added even when it is null, so the list keeps one entry per configured
        // consumable and readers have to test for null, as GetConsumableData does.
        const auto& asset =
            consumables.emplace_back(Engine::Assets::get<ConsumableData>("/consumables/" + consumable.type));
        if (asset) {
            asset->SetConfig(consumable);
        } else {
            Engine::Log::error("No data for " + consumable.type);
        }
    }
    for (ProgressionRewardBox& box : config.progressionRewardBoxes) {
        if (box.rewards) box.rewards->CleanUp();
    }
    // Moved last, because both loops above still read from `config`.
    m_config = std::move(config);
}

Ref<ConsumableData> EconomyData::GetConsumableData(std::string_view id) const {
    const auto found =
        std::find_if(consumables.begin(), consumables.end(), [id](const auto& one) { return one && one->Id() == id; });
    return found != consumables.end() ? *found : nullptr;
}

Ref<Engine::Sprite> EconomyData::GetConsumableIcon(std::string_view id) const {
    const Ref<ConsumableData> data = GetConsumableData(id);
    return data ? data->Icon() : nullptr;
}

// Consumables without an asset count as well: 5 consumables and 3 inventory packages make 8 steps.
int EconomyData::ValidationStepCount() const {
    return int(consumables.size()) + m_config.iapItemConfig.inventoryPackages.Count();
}

Ref<GameData> GameData::Get() {
    if (!*s_instance) {
        const auto data = Engine::Resources::asset<GameData>("GameData");
        if (!data) throw std::runtime_error("The game has no data");
        // The instance is set only after loading succeeds, so a failure leaves it empty and the
        // next call tries again. Nothing in LoadConfiguration may call Get, which would start
        // loading anew.
        data->LoadConfiguration();
        *s_instance = data;
    }
    return *s_instance;
}

// A missing file and malformed JSON both throw, so a record that cannot be read stops the loading.
template<class T> static T Read(const char* name) {
    const std::string path = Engine::Folders::content() + "/configuration/" + name + ".json";
    const auto text = Engine::Files::read(path);
    if (!text) throw std::runtime_error("Cannot read " + path);
    return Base::fromJson<T>(*text);
}

void GameData::LoadConfiguration() {
    staticConfig->Load(Read<StaticConfiguration>("static"));
    economyConfig.Load(Read<EconomyConfiguration>("economy"));
    progressionConfig.Load(Read<ProgressionData::Source>("progression"));
    clientConfig = ClientData(Read<ClientConfiguration>("client"));
    // Needs clientConfig, so it has to come after the line that reads "client".
    analyzerCoreConfig = clientConfig.BuildConfig().core; // levels are analysed as they are played
    for (TessikConfiguration& behaviour : Read<std::vector<TessikConfiguration>>("bots")) {
        // The name is used here, before the next line moves the behaviour away.
        tessikConfigs.push_back(Engine::makeAsset<TessikData>(behaviour.name));
        tessikConfigs.back()->data = std::move(behaviour);
    }
    // A separate copy, shared by those who ask for the bundled configuration; later changes to
    // staticConfig do not reach it.
    m_bundledStatic = std::make_shared<StaticConfiguration>(staticConfig->GetConfiguration());
}

// Null without a player, and also when the player has no master configuration; the getters below
// then fall back to what ships.
static std::shared_ptr<const MasterConfiguration> Live() {
    return Player::IsInstantiated() ? Player::Instance()->MasterConfig() : nullptr;
}

std::shared_ptr<const ProgressionConfiguration> GameData::GetProgressionConfig() const {
    // The result points at a part but shares ownership of the whole master, so a caller can keep
    // it after the player has moved on to another one. The fallback is a fresh copy for each call.
    if (const auto master = Live()) return {master, &master->progressionConfig};
    return std::make_shared<ProgressionConfiguration>(progressionConfig.BuildConfig());
}
std::shared_ptr<const StaticConfiguration> GameData::GetStaticConfiguration() const {
    if (const auto master = Live()) return {master, &master->staticConfig};
    return m_bundledStatic;
}
std::shared_ptr<const EconomyConfiguration> GameData::GetEconomyConfiguration() const {
    if (const auto master = Live()) return {master, &master->economyConfig};
    return std::make_shared<EconomyConfiguration>(economyConfig.BuildConfig());
}
std::shared_ptr<const ClientConfiguration> GameData::GetClientConfiguration() const {
    if (const auto master = Live()) return {master, &master->clientConfig};
    return Player::IsInstantiated() ? std::make_shared<ClientConfiguration>(clientConfig.BuildConfig()) : nullptr;
}

const LuckConfiguration* GameData::GetTournamentLuckConfiguration(std::string_view id, bool isLevelEditor) const {
    if (id.empty()) id = "tournamentDefault";
    // The level editor skips the player's configuration and goes straight to the one that ships.
    if (const auto master = isLevelEditor ? nullptr : Live()) {
        return master->GetLuckConfiguration(MasterConfiguration::LevelType::Tournament, id);
    }
    return staticConfig->GetLuckConfiguration(id);
}

const GameData::TessikConfiguration& GameData::GetTessikConfiguration(int index) const {
    const bool playerHasSome = Player::IsInstantiated() && !Player::Instance()->TessikConfigurations().empty();
    // The player's list replaces the shipped one as a whole, so the index counts within whichever
    // is used. An index out of range throws, and so does a negative one, which turns into a huge
    // std::size_t.
    if (playerHasSome) return Player::Instance()->TessikConfigurations().at(std::size_t(index));
    return tessikConfigs.at(std::size_t(index))->data;
}

std::shared_ptr<const MasterConfiguration> GameData::GetMasterConfiguration() const {
    auto master = std::make_shared<MasterConfiguration>();
    master->version = Engine::device().version;
    master->storyConfig = storyData->BundledConfig();
    master->progressionConfig = progressionConfig.BuildConfig();
    master->economyConfig = economyConfig.BuildConfig();
    master->staticConfig = *GetStaticConfiguration();
    master->clientConfig = clientConfig.BuildConfig();
    // The chapters are found through the progression configuration, so that has to be set before,
    // and the loop below needs the chapters in place.
    master->ApplyChapterConfigurations(ProgressionData::LoadBundledChapters(master->progressionConfig));
    for (const auto& chapter : master->progressionConfig.chapters) {
        for (const std::string& bundle : chapter.requiredBundles) {
            // A bundle that two chapters require is listed once.
            if (!master->assetBundles.Contains(bundle)) master->assetBundles.Add(bundle);
        }
    }
    // Comes last, because the hash covers the master as it is now; a field set afterwards would
    // not be reflected in the signature.
    master->signature = Base::Pack::hex(Base::Pack::md5(Base::toJson(*master)));
    return master;
}

std::string GameData::GetDunmerePath(const std::string& resourcePath) {
    const char* folder = std::getenv("DNT_PATH");
    // The variable counts only when it is not empty and cheats are enabled for it; otherwise the
    // folder beside the data folder is tried.
    const bool isSet = folder && *folder && BuildInfo::HasCheats("DNT_PATH");
    const std::string project = isSet ? folder : Engine::Folders::data() + "/../DunmereTales";
    const std::string path = project + "/" + resourcePath;
    return Engine::Files::exists(path) ? path : resourcePath;
}

// "Assets/GameData/Levels/a.json" gives "Levels/a.json", and a path without that beginning gives
// none.
std::optional<std::string> GameDataUtil::ExtractLevelPath(std::string_view levelPath) {
    const std::string_view parent = GameData::LEVELS_PARENT_PATH;
    if (!levelPath.starts_with(parent)) return std::nullopt;
    return std::string(levelPath.substr(parent.size()));
}
std::string GameDataUtil::TryExtractLevelPath(std::string_view levelPath) {
    return ExtractLevelPath(levelPath).value_or(std::string(levelPath));
}

} // namespace Dunmere::Data
