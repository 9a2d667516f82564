/*
 * Finds level packs and their levels, preferring what was delivered into the temporary cache to
 * what ships as resources, and keeps track of the secrets level pool and the level tag.
 * ReadDeliveredPack opens a delivered archive, lets ReadManifest keep the parsed manifest under
 * the pack's name, and hands both to a callback. ManifestWith answers for paths and labels from
 * the kept manifests, while GetLevel opens the archive on each call. Changes to the shared index
 * are followed by Save.
 */
#include "base/pack/zip.h"
#include "client/data/cache/file_cache.h"
#include "client/data/cache/temporary_files.h"
#include "client/data/configuration/game_data.h"
#include "client/data/configuration/level_pack_loader.h"
#include "engine/content/files.h"
#include "engine/content/resources.h"
#include "engine/device/device.h"
#include "engine/log/log.h"

#include <filesystem>

namespace Dunmere {

using Highfold::LevelPackLoader;

// Packs

FileCache::Hash FileCache::GetLevelPackHash(const std::string& levelPackName) {
    if (const auto entry = Index().levelPacks.find(levelPackName); entry != Index().levelPacks.end()) {
        return entry->second.hash;
    }
    auto& shipped = Instance()->m_shippedPackHashes;
    // Parsed on first need and then kept. Without the resource the map is empty, so a pack that
    // the index does not know gets a default Hash.
    if (!shipped) {
        shipped =
            Base::fromJson<std::map<std::string, std::string>>(Engine::Resources::text("LevelHashes").value_or("{}"));
    }
    const auto entry = shipped->find(levelPackName);
    return entry != shipped->end() ? Hash(entry->second) : Hash();
}

// Makes an entry or writes over the one of that name. HasDeliveredPack ignores entries whose
// source is not Cache, so the source has to be set too.
void FileCache::CacheLevelPack(const std::string& levelPackName, std::string path, std::string hash) {
    Item& item = Index().levelPacks[levelPackName];
    item.source = FileSource::Cache;
    item.hash = std::move(hash);
    item.path = std::move(path);
    Save();
}

// Also tidies the index: a Cache entry whose file is gone, or whose path leads out of the
// temporary folder, is erased and saved. Entries from another source stay and give false.
bool FileCache::HasDeliveredPack(const std::string& name) {
    Group& packs = Index().levelPacks;
    const auto entry = packs.find(name);
    if (entry == packs.end() || entry->second.source != FileSource::Cache) return false;
    if (TemporaryFiles::Exists(entry->second.path)) return true;
    packs.erase(entry);
    Save();
    return false;
}

bool FileCache::LevelPackExists(const std::string& levelPackName) {
    return !levelPackName.empty() && (HasDeliveredPack(levelPackName) || Engine::Resources::text(levelPackName));
}

// The result points into m_levelPackManifests, so reading the same pack again changes the object
// behind it. A Base::Pack::Error is not caught here; for a delivered pack it reaches
// ReadDeliveredPack, which removes the pack.
const FileCache::LevelPack* FileCache::ReadManifest(const std::string& name, Archive& archive,
                                                    const std::string& path) {
    try {
        const auto text = LevelPackLoader::ReadFile(archive, "levels.json");
        if (!text) return nullptr;
        LevelPack manifest = Base::fromJson<LevelPack>(*text);
        return &(Instance()->m_levelPackManifests[name] = std::move(manifest));
    } catch (const Base::JsonError&) {
        Engine::Log::error("Could not load level pack manifest from cache: " + path);
        return nullptr;
    }
}

// A pack that turns out to be damaged is deleted too: as long as it lies there, it would not be downloaded again.
void FileCache::ReadDeliveredPack(const std::string& name, Base::FunctionRef<void(Archive&, const LevelPack&)> use) {
    if (!HasDeliveredPack(name)) return;
    // A copy, because the entry that holds the path may be erased below.
    const std::string path = Index().levelPacks[name].path;
    try {
        Archive archive(TemporaryFiles::Read(path).value_or(""));
        // Returning skips the removal below, but only once `use` has finished: a pack error thrown
        // inside `use` still ends in the removal.
        if (const LevelPack* manifest = ReadManifest(name, archive, path)) return use(archive, *manifest);
    } catch (const Base::Pack::Error& error) {
        Engine::Log::warning("Could not load level pack from cache: " + path + ": " + error.what());
    }
    TemporaryFiles::Remove(path);
    Index().levelPacks.erase(name);
    // The manifest may have been stored before `use` failed, and would go on answering for a pack
    // that is gone.
    Instance()->m_levelPackManifests.erase(name);
    Save();
}

const FileCache::LevelPack* FileCache::ManifestWith(int levelId) {
    if (levelId <= 0) return nullptr;
    const std::string name = LevelId::GetLevelPackName(levelId);
    const auto& manifests = Instance()->m_levelPackManifests;
    // The callback is empty because the call is made for ReadManifest, which stores the manifest
    // that the next line looks up.
    if (!manifests.contains(name)) ReadDeliveredPack(name, [](Archive&, const LevelPack&) {});
    if (const auto known = manifests.find(name); known != manifests.end()) return &known->second;

    auto shipped = Engine::Resources::text("LevelPacks/" + name);
    if (!shipped) return nullptr;
    Archive archive(std::move(*shipped));
    return ReadManifest(name, archive, "");
}

// Levels

std::shared_ptr<const LevelConfiguration> FileCache::LoadLevelConfigurationFromZip(const LevelPack& manifest,
                                                                                   int levelId, Archive& archive) {
    const auto file = LevelPackLoader::GetLevelPathFromManifest(manifest, levelId);
    try {
        const auto text = file ? LevelPackLoader::ReadFile(archive, *file) : std::nullopt;
        if (!text) return nullptr;
        auto level = std::make_shared<const LevelConfiguration>(Base::fromJson<LevelConfiguration>(*text));
        auto problem = level->Validate(*Data::GameData::Get()->GetBundledStaticConfiguration());
        // The structure is checked only after validation has passed, so at most one problem is
        // logged.
        if (!problem) problem = level->CheckStructure();
        if (!problem) return level;
        Engine::Log::error("Level " + *file + " validation failed: " + *problem);
    } catch (const Base::JsonError&) {
        Engine::Log::warning("Could not load level file from cache: " + std::to_string(levelId));
    }
    return nullptr;
}

std::shared_ptr<const LevelConfiguration> FileCache::GetLevel(int levelId) {
    if (levelId <= 0) return nullptr;
    const std::string name = LevelId::GetLevelPackName(levelId);
    std::shared_ptr<const LevelConfiguration> level;
    ReadDeliveredPack(name, [&](Archive& archive, const LevelPack& manifest) {
        level = LoadLevelConfigurationFromZip(manifest, levelId, archive);
    });
    // A level that is missing or fails its checks in a readable delivered pack is looked for in
    // the shipped one, and the delivered pack stays.
    if (level) return level;

    auto resource = Engine::Resources::text(name);
    if (!resource) return nullptr;
    Archive archive(std::move(*resource));
    const LevelPack* manifest = ReadManifest(name, archive, "");
    return manifest ? LoadLevelConfigurationFromZip(*manifest, levelId, archive) : nullptr;
}

std::optional<std::string> FileCache::GetLevelPath(int levelId) {
    const LevelPack* manifest = ManifestWith(levelId);
    return manifest ? LevelPackLoader::GetLevelPathFromManifest(*manifest, levelId) : std::nullopt;
}

std::optional<std::string> FileCache::GetLevelName(int levelId) {
    const auto path = GetLevelPath(levelId);
    // A path such as "Levels/Forest_12.json" gives "Forest_12".
    return path ? std::optional(std::filesystem::path(*path).stem().string()) : std::nullopt;
}

LevelDifficultyLabel FileCache::GetLevelDifficultyLabel(int levelId) {
    const LevelPack* manifest = ManifestWith(levelId);
    if (!manifest || manifest->labels.IsEmpty()) return LevelDifficultyLabel::None;
    const int index = LevelId::GetIndexInLevelPack(levelId);
    // A pack without labels gives None silently, but an index past the end is logged: with 3
    // labels, index 2 is the last to have one.
    if (index >= 0 && index < manifest->labels.Count()) return LevelDifficultyLabel(manifest->labels[index]);
    Engine::Log::warning("Level " + std::to_string(levelId) + " is outside labels array in " +
                         LevelPackLoader::Describe(*manifest));
    return LevelDifficultyLabel::None;
}

// The pool and the tag

std::string FileCache::ShippedLevelPoolFile() { return Engine::Folders::streaming() + "/SecretsLevelPool.json"; }

void FileCache::CacheSecretsLevelPool(std::string path, std::string hash) {
    // Read before the path is moved into the item; an unreadable file leaves the digest empty.
    const auto text = TemporaryFiles::Read(path);
    Index().secretsLevelPool =
        Item{.hash = std::move(hash), .path = std::move(path), .digest = text ? DigestOf(*text) : ""};
    Save();
}

std::optional<FileCache::LevelPool> FileCache::GetSecretsLevelPool() {
    if (!Index().secretsLevelPool) return {};
    const Item& item = *Index().secretsLevelPool;
    try {
        const auto text = item.path == ShippedLevelPoolFile() ? Engine::Files::read(item.path) : ReadIntact(item);
        if (text) return Base::fromJson<LevelPool>(*text);
    } catch (const Base::JsonError&) {
        Engine::Log::error("Failed to deserialize end game level pool");
    }
    // Reached when the pool could not be read or parsed. The file goes first, because `item`
    // refers into the optional that is reset next.
    TemporaryFiles::Remove(item.path);
    Index().secretsLevelPool.reset();
    Save();
    return {};
}

std::string FileCache::LevelTag() {
    const auto& meta = Index().levelTagMeta;
    return meta ? meta->tag : "Bundled-" + Engine::device().version;
}

std::string FileCache::LevelTagHash() { return Index().levelTagMeta ? Index().levelTagMeta->hash : "NONE"; }

void FileCache::SetLevelTagMeta(LevelTagMeta meta) {
    Index().levelTagMeta = std::move(meta);
    Save();
}

} // namespace Dunmere
