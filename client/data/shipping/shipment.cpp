/*
 * Derives two sets of files from the running engine's content: what the app ships with and what
 * the server hands out. The constructor reads the level packs, the bundles and the master
 * configuration once, and both Ship and Deliver work from those bytes, so the hashes in one set
 * match the files in the other. SettingsOf stands apart: it takes the gameConfig.json that Ship
 * has written and changes only the fields that differ from start to start. Reads and writes that
 * fail throw, which can leave a target folder partly updated.
 */
#include "client/data/shipping/shipment.h"

#include "base/fields.h"
#include "base/pack/crypto.h"
#include "base/pack/zip.h"
#include "client/data/bundles/asset_bundle_downloader.h"
#include "client/data/bundles/asset_bundle_manager.h"
#include "client/data/bundles/asset_bundle_policy.h"
#include "client/data/cache/file_cache.h"
#include "client/data/configuration/game_data.h"
#include "client/framework/platform/build_info.h"
#include "engine/content/files.h"
#include "engine/device/device.h"

#include <filesystem>
#include <stdexcept>

namespace Dunmere {

using Core::GameShared::LevelPack;
using Core::GameShared::LevelPackOrderId;
using Core::GameShared::LevelTagMeta;
using Engine::Files;
using Engine::Folders;
using Kesmar::AssetBundleDownloader;
using Kesmar::AssetBundleManager;

// Near the end of the levels the game asks for the packs that would follow.
constexpr int EmptyPacksAfterTheLast = 2;

static std::string HashOf(std::string_view bytes) { return Base::Pack::hex(Base::Pack::md5(bytes)); }

// Turns the empty result of a failed read into an exception that names the path, so callers need
// no check of their own.
static std::string MustRead(const std::string& path) {
    auto bytes = Files::read(path);
    if (!bytes) throw std::runtime_error("Cannot read " + path);
    return std::move(*bytes);
}

static std::map<std::string, std::string> ReadFolder(const std::string& folder) {
    std::map<std::string, std::string> files;
    for (const std::string& name : Files::list(folder)) files[name] = MustRead(folder + "/" + name);
    return files;
}

// A missing file reads as empty optional, which differs from any bytes, so it is written too.
// Files that are already equal stay untouched, and files that are not in the map are left where
// they are.
static void WriteChanged(const std::string& folder, const std::map<std::string, std::string>& files) {
    std::filesystem::create_directories(folder);
    for (const auto& [name, bytes] : files) {
        const std::string path = folder + "/" + name;
        if (Files::read(path) != bytes && !Files::write(path, bytes)) throw std::runtime_error("Cannot write " + path);
    }
}

// The new files are written before the stale ones go, so a write that throws leaves the old files
// in place.
static void ReplaceFolder(const std::string& folder, const std::map<std::string, std::string>& files) {
    WriteChanged(folder, files);
    for (const std::string& name : Files::list(folder)) {
        if (!files.contains(name)) Files::remove(folder + "/" + name);
    }
}

// The game data must be loaded by now, because the master configuration is taken from it.
Shipment::Shipment()
    : m_master(Data::GameData::Get()->GetMasterConfiguration()),
      m_levelPacks(ReadFolder(Folders::content() + "/resources/LevelPacks")),
      m_bundles(Engine::packBundles(Folders::content() + "/bundles")) {}

// The key is the file name without its extension. The map keeps the keys sorted, so equal packs
// give equal text; Deliver relies on this when it hashes the text.
std::string Shipment::LevelHashes() const {
    std::map<std::string, std::string> hashes;
    for (const auto& [file, bytes] : m_levelPacks) hashes[std::filesystem::path(file).stem()] = HashOf(bytes);
    return Base::toJson(hashes);
}

std::string Shipment::BundleHashes() const {
    Kesmar::BundleHashMap hashes;
    for (const Engine::PackedBundle& bundle : m_bundles) hashes[bundle.name] = bundle.hash;
    return Base::toJson(hashes);
}

std::string Shipment::SettingsOf(const std::string& content, const Start& start) {
    auto build = Base::fromJson<BuildInfo>(MustRead(content + "/resources/gameConfig.json"));
    build.cheats = start.cheats;
    build.branch = start.branch;
    build.commitShort = start.commitShort;
    // No value turns automation off. A value that is an empty string turns it on with an empty
    // configuration name.
    build.enableAutomation = start.automation.has_value();
    build.automationConfig = start.automation.value_or("");
    build.automationSpeedIndex = start.automationSpeedIndex;
    return Base::toJson(build);
}

void Shipment::Ship() const {
    const std::string manifest = AssetBundlePolicy::PlatformName(Engine::device().platform).value();
    FileSet bundles = {{manifest, Engine::packManifest(manifest, m_bundles)}};
    AssetBundleManager::IncludedBundles included = {{manifest}};
    for (const Engine::PackedBundle& bundle : m_bundles) {
        // The manifest went in first, and emplace refuses a name that is taken, so no bundle can
        // overwrite it.
        if (!bundles.emplace(bundle.name, bundle.bytes).second)
            throw std::runtime_error("No bundle may be called " + manifest);
        included.included.push_back(bundle.name);
    }
    ReplaceFolder(AssetBundleManager::ShippedFolder(), bundles);

    // The revision is the number in the first seven hex digits of the signature: "000001f" gives
    // 31. Seven digits reach at most 268435455, which fits an int.
    BuildInfo build;
    build.buildVersion = Engine::device().version;
    // A cached configuration dies with the version that wrote it, so the revision follows the shipped one.
    build.buildRevision = std::to_string(std::stoi(m_master->signature.substr(0, 7), nullptr, 16));
    build.serverEnvironment = BuildInfo::Environment::Offline;
    build.distributionChannel = BuildInfo::DISTRIBUTION_CHANNEL_GOOGLE_PLAY;
    build.offlineAssets = true;
    // This folder also holds content that is not made here, such as the level packs, so nothing is
    // deleted from it.
    WriteChanged(Folders::content() + "/resources",
                 {{"gameConfig.json", Base::toJson(build, {.indented = true})},
                  {"MasterConfigurationHash.txt", m_master->signature},
                  {"LevelHashes.json", LevelHashes()},
                  {AssetBundleDownloader::ASSET_BUNDLE_CONFIG_FILE_NAME, BundleHashes()},
                  {AssetBundleManager::INCLUDED_ASSET_BUNDLES_FILE_NAME, Base::toJson(included)}});
}

void Shipment::Deliver(const std::string& folder) const {
    FileSet files = m_levelPacks;
    for (const char* whole : {"/resources/Chapters", "/resources/Localization", "/delivered"}) {
        // A merge keeps the entry that is already there, so for equal names the level packs win,
        // then the earlier folder. The assignments further down do overwrite.
        files.merge(ReadFolder(Folders::content() + whole));
    }

    MasterConfiguration unsignedMaster = *m_master; // its signature is the hash of this text
    unsignedMaster.signature.clear();
    files["masterConfig.json"] = Base::toJson(unsignedMaster);

    // Fills the first free numbers, counting only the packs it adds. With packs 1 to 40 present it
    // adds 41 and 42; if 7 were missing, it would add 7 and 41.
    for (int number = 1, added = 0; added < EmptyPacksAfterTheLast; ++number) {
        const std::string name =
            LevelId::GetLevelPackAssetName(LevelId::GetNameForLevelPack(LevelPackOrderId::Saga, number));
        if (files.contains(name)) continue;
        const LevelPack empty{.levelPackOrderId = LevelPackOrderId::Saga, .packNumber = number};
        files[name] = Base::Pack::writeZip({{"levels.json", Base::toJson(empty)}});
        ++added;
    }
    // The hash covers the text of all level hashes, so a change in one real pack changes the tag.
    // The empty packs are not part of it.
    files[LevelTagMeta::FILE_NAME] =
        Base::toJson(LevelTagMeta{"Saga-" + Engine::device().version, HashOf(LevelHashes())});
    files["SecretsLevelPool.json"] = MustRead(FileCache::ShippedLevelPoolFile());

    files[AssetBundleDownloader::ASSET_BUNDLE_CONFIG_FILE_NAME] = BundleHashes();
    for (const Engine::PackedBundle& bundle : m_bundles) {
        // The hash is part of the delivered name, while Ship stores the bundle under its plain
        // name. BundleHashes gives the pairs of name and hash that connect the two.
        files[AssetBundlePolicy::WithHash(bundle.name, bundle.hash)] = bundle.bytes;
    }
    ReplaceFolder(folder, files);
}

} // namespace Dunmere
