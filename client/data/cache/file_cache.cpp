/*
 * Stores delivered configurations, dialogues and texts as files, with one index of their paths,
 * hashes, versions and digests that all the static methods share through Instance(). Load fills
 * the index when the component wakes up. Writers go through Store, which writes the file first;
 * only then does the entry enter the index, and Save writes the index out. Readers check the
 * entry, read the file through ReadIntact, and drop an entry whose content cannot be used.
 */
#include "client/data/cache/file_cache.h"

#include "base/pack/crypto.h"
#include "base/text.h"
#include "client/data/cache/json_helper.h"
#include "client/data/cache/temporary_files.h"
#include "client/data/debug_switches.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/platform/device_info.h"
#include "client/framework/platform/json_processor.h"
#include "core/meta/config/master_configuration.h"
#include "engine/content/files.h"
#include "engine/content/resources.h"
#include "engine/log/log.h"

#include <stdexcept>

namespace Dunmere {

static std::string BuildVersion() {
    const BuildInfo* build = BuildInfo::Get();
    return build ? build->Version() : "";
}

static bool IsCachingDisabled() { return IsDebugSwitchOn(&DebugData::disableCaching); }

// None without a text, and for one that holds no such record.
template<class T> static std::unique_ptr<T> ParseCached(const std::optional<std::string>& text) {
    try {
        return text ? Base::fromJson<std::unique_ptr<T>>(*text) : nullptr;
    } catch (const Base::JsonError&) {
        return nullptr;
    }
}

// The index

std::string FileCache::CachePath() { return Kesmar::Platform::DeviceInfo::TemporaryCachePath() + "/cache/"; }

void FileCache::Load() {
    try {
        Index() = JsonHelper::Deserialize<Cache>(CacheFile());
    } catch (const std::exception& error) {
        Engine::Log::info("Could not load file cache: " + std::string(error.what()));
        // Clear leaves an empty index, so there is nothing to validate.
        return Clear();
    }
    Validate();
}

void FileCache::Save() {
    // The level folder lies inside the cache folder, so this one call provides both.
    Engine::Files::makeFolders(LevelCachePath());
    if (!Engine::Files::write(CacheFile(), Base::toJson(Index()))) Engine::Log::warning("Cannot write " + CacheFile());
}

void FileCache::Clear() {
    Engine::Log::info("Clearing file cache");
    Engine::Files::removeFolder(CachePath());
    Index() = {};
    // The parsed manifests belong to packs in the folder that was just removed, so they go
    // together with the index. Save then creates the folder again and writes the empty index.
    Instance()->m_levelPackManifests.clear();
    Save();
}

bool FileCache::ValidateItem(const Item& item, bool checkVersion) {
    // Only files of the cache are checked; an item from another source passes as it is.
    if (item.source != FileSource::Cache) return true;
    return TemporaryFiles::Exists(item.path) && (!checkVersion || item.version == BuildVersion());
}

void FileCache::Validate() {
    Cache& index = Index();
    // Chapter files must come from this build. Packs are checked only for their file, since their
    // items carry no version. Dialogues and texts are not looked at here but in ValidateNamed,
    // when they are asked for.
    std::erase_if(index.chapterConfigs, [](const auto& entry) { return !ValidateItem(entry.second, true); });
    bool isChanged =
        std::erase_if(index.levelPacks, [](const auto& entry) { return !ValidateItem(entry.second, false); });
    if (index.masterConfig && !ValidateItem(*index.masterConfig, true)) {
        index.masterConfig.reset();
        isChanged = true;
    }
    // The shipped pool lies outside the cache, so its path is accepted without a check.
    if (auto& pool = index.secretsLevelPool;
        pool && pool->path != ShippedLevelPoolFile() && !ValidateItem(*pool, false)) {
        pool.reset();
        isChanged = true;
    }
    if (isChanged) Save();
}

std::string FileCache::DigestOf(std::string_view text) { return Base::Pack::hex(Base::Pack::md5(text)); }

std::optional<std::string> FileCache::ReadIntact(const Item& item) {
    auto text = TemporaryFiles::Read(item.path);
    // An item without a digest is accepted as soon as its file can be read; with one, any change
    // to the text makes it count as missing.
    if (text && !item.digest.empty() && item.digest != DigestOf(*text)) text.reset();
    return text;
}

// The entry for the file; none when nothing was written.
std::optional<FileCache::Item> FileCache::Store(const std::string& path, std::string_view text,
                                                const std::string& hash) {
    // Callers treat this like a failed write and leave the index alone, so an older entry stays.
    if (IsCachingDisabled()) return {};
    PreWarm(); // its wake-up may clear the folder
    Engine::Files::makeFolders(LevelCachePath());
    if (Engine::Files::write(path, text))
        return Item{.hash = hash, .path = path, .version = BuildVersion(), .digest = DigestOf(text)};
    Engine::Log::error("Cannot write " + path);
    return {};
}

// The master configuration

bool FileCache::ValidateMasterConfig() {
    const std::optional<Item>& item = Index().masterConfig;
    // A missing file only makes the answer no and leaves the entry in place; a file from another
    // build is deleted together with its entry.
    if (!item || !TemporaryFiles::Exists(item->path)) return false;
    if (item->version == BuildVersion()) return true;
    Engine::Log::info("Client updated, deleting cached master config");
    DropMasterConfig();
    return false;
}

void FileCache::DropMasterConfig() {
    // The exchange empties the index and keeps the item, whose path is still needed to remove the
    // file.
    if (const auto item = std::exchange(Index().masterConfig, std::nullopt)) TemporaryFiles::Remove(item->path);
    Save();
}

std::string FileCache::GetMasterConfigurationHash() {
    if (ValidateMasterConfig()) return Index().masterConfig->hash;
    // Used when the cached configuration is absent or outdated. The build has to carry this
    // resource, since without it the call throws.
    if (auto shipped = Engine::Resources::text("MasterConfigurationHash")) return std::move(*shipped);
    throw std::runtime_error("Missing master config hash file");
}

// Hands null on after the warning, so that each reader decides itself whether to drop the entry.
static std::shared_ptr<MasterConfiguration> Signed(std::shared_ptr<MasterConfiguration> config,
                                                   const FileCache::Item& item) {
    if (config) {
        config->signature = item.hash;
    } else {
        Engine::Log::warning("Could not load master configuration from cache: " + item.path);
    }
    return config;
}

std::shared_ptr<MasterConfiguration> FileCache::GetMasterConfiguration() {
    if (!ValidateMasterConfig()) return nullptr;
    // A reference into the index, which DropMasterConfig empties, so the item must not be used
    // after that call.
    const Item& item = *Index().masterConfig;
    auto config = Signed(ParseCached<MasterConfiguration>(ReadIntact(item)), item);
    if (!config) DropMasterConfig();
    return config;
}

void FileCache::GetMasterConfigurationAsync(std::function<void(std::shared_ptr<MasterConfiguration>)> callback) {
    if (!ValidateMasterConfig()) return callback(nullptr);
    // A copy, because the index may change before the parsed result arrives.
    const Item item = *Index().masterConfig;
    Kesmar::JsonProcessor::Instance()->Deserialize<MasterConfiguration>(
        ReadIntact(item).value_or(""),
        [item, callback = std::move(callback)](std::unique_ptr<MasterConfiguration> parsed) {
            const auto config = Signed(std::move(parsed), item);
            const std::optional<Item>& now = Index().masterConfig; // another one may have arrived meanwhile
            // If the text with hash A fails to parse after a configuration with hash B was stored,
            // the hashes differ and B stays cached.
            if (!config && now && now->hash == item.hash) DropMasterConfig();
            callback(config);
        });
}

void FileCache::StoreMasterConfig(std::string_view text, const std::string& hash) {
    // The old entry is replaced only once the new file is written.
    if (const auto item = Store(MasterConfigFile(), text, hash)) {
        Index().masterConfig = item;
        Save();
    }
}

void FileCache::CacheMasterConfiguration(const MasterConfiguration& masterConfig, const std::string& hash) {
    StoreMasterConfig(Base::toJson(masterConfig), hash);
}

void FileCache::CacheMasterConfigurationAsync(std::shared_ptr<const MasterConfiguration> masterConfig, std::string hash,
                                              std::function<void()> callback) {
    // Skips the serialization too, but still calls back, so a waiting caller goes on.
    if (IsCachingDisabled()) return callback();
    Kesmar::JsonProcessor::Instance()->Serialize<MasterConfiguration>(
        std::move(masterConfig),
        [hash = std::move(hash), callback = std::move(callback)](std::optional<std::string> text) {
            if (text) StoreMasterConfig(*text, hash);
            // Also runs when there was no text or the write failed: it tells that the work is
            // over, not that the file is cached.
            callback();
        });
}

// Chapters

std::string FileCache::GetChapterConfigFile(int chapterId) {
    return CachePath() + "chapter" + std::to_string(chapterId) + ".json";
}

void FileCache::CacheChapterConfiguration(const ChapterConfiguration& config, const std::string& hash) {
    if (const auto item = Store(GetChapterConfigFile(config.chapter.id), Base::toJson(config), hash)) {
        Index().chapterConfigs[std::to_string(config.chapter.id)] = *item;
        Save();
    }
}

bool FileCache::ValidateChapterConfig(int chapterId) {
    Group& chapters = Index().chapterConfigs;
    const auto entry = chapters.find(std::to_string(chapterId));
    if (entry == chapters.end()) return false;
    if (entry->second.version == BuildVersion() && TemporaryFiles::Exists(entry->second.path)) return true;
    // Erased in memory only; the stored index loses the entry with the next Save.
    chapters.erase(entry);
    return false;
}

FileCache::Hash FileCache::GetChapterConfigurationHash(int chapterId) {
    // The lookup with [] would insert an empty item for an unknown id, so it runs only after the
    // validation has found the entry. The hashes of dialogues and texts are fetched in the same
    // way.
    return ValidateChapterConfig(chapterId) ? Hash(Index().chapterConfigs[std::to_string(chapterId)].hash) : Hash();
}

FileCache::Hash FileCache::GetChapterConfigurationHash(const std::string& chapterConfigFileName) {
    constexpr std::string_view word = "chapter";
    std::string_view rest = chapterConfigFileName;
    // Takes the first "chapter" that is followed by a number: for "chapter12.json" the rest is
    // "12.json", its digits end at position 2, and the id is 12. Where no number follows, the
    // search goes on in the remaining text, which gets shorter on each pass, so the loop ends.
    for (std::size_t at; (at = rest.find(word)) != rest.npos;) {
        rest.remove_prefix(at + word.size());
        const auto id = Base::toNumber<int>(rest.substr(0, rest.find_first_not_of("0123456789")));
        if (id) return GetChapterConfigurationHash(*id);
    }
    return {};
}

std::optional<ChapterConfiguration> FileCache::GetChapterConfiguration(int chapterId) {
    if (!ValidateChapterConfig(chapterId)) return {};
    const std::string id = std::to_string(chapterId);
    // Refers into the map, so the warning that prints its path has to come before the erase.
    const Item& item = Index().chapterConfigs[id];
    if (const auto config = ParseCached<ChapterConfiguration>(ReadIntact(item))) return std::move(*config);
    Engine::Log::warning("Could not load chapter " + id + " configuration from cache: " + item.path);
    Index().chapterConfigs.erase(id);
    Save();
    return {};
}

// Dialogues and texts

void FileCache::StoreNamed(Group& group, const std::string& name, std::string_view text, const std::string& hash) {
    const std::string path = CachePath() + name;
    // The index and the master configuration lie in the same folder, so a delivered name must not
    // overwrite them, nor lead out of the folder.
    if (!Engine::Files::below(CachePath(), name) || path == CacheFile() || path == MasterConfigFile()) {
        return Engine::Log::error("No name for a cached file: " + name);
    }
    if (const auto item = Store(path, text, hash)) {
        group[name] = *item;
        Save();
    }
}

bool FileCache::ValidateNamed(Group& group, const std::string& name) {
    const auto entry = group.find(name);
    if (entry == group.end()) return false;
    // Reads the whole file to compare its digest, so damage shows here and not first in the code
    // that uses the path. The version is not compared: a file that an earlier build cached stays
    // valid.
    if (ReadIntact(entry->second)) return true;
    group.erase(entry);
    Save();
    return false;
}

std::vector<std::string> FileCache::PathsOf(Group& group) {
    std::vector<std::string> paths;
    // Walks a copy, because ValidateNamed may erase the entry from the group, which would break a
    // loop over the group itself.
    for (const auto& [name, item] : Group(group)) {
        if (ValidateNamed(group, name)) paths.push_back(item.path);
    }
    return paths;
}

FileCache::Hash FileCache::GetDialogueConfigHash(const std::string& configFileName) {
    Group& dialogues = Index().dialogueConfigs;
    return ValidateNamed(dialogues, configFileName) ? Hash(dialogues[configFileName].hash) : Hash();
}

std::vector<std::string> FileCache::DialogueConfigPaths() { return PathsOf(Index().dialogueConfigs); }

void FileCache::CacheLocalizationFile(const std::string& locFileName, const std::string& path,
                                      const std::string& hash) {
    // The text is written again under the cache folder, and the index names that copy, not `path`.
    // The digest is taken from the text read here.
    const auto text = Engine::Files::read(path);
    if (!text) return Engine::Log::error("Cannot read " + path);
    StoreNamed(Index().localizations, locFileName, *text, hash);
}

FileCache::Hash FileCache::GetLocalizationHash(const std::string& locFileName) {
    Group& localizations = Index().localizations;
    return ValidateNamed(localizations, locFileName) ? Hash(localizations[locFileName].hash) : Hash();
}

std::vector<std::string> FileCache::LocalizationFilePaths() { return PathsOf(Index().localizations); }

} // namespace Dunmere
