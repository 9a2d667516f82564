#pragma once

#include "base/fields.h"
#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/config/level_packs.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Base::Pack {
class ZipReader;
}

namespace Dunmere {

// The content that was delivered to this device, and the index that says where each file lies and which hash the
// backend gave it. The system may empty the folder at any time: a file that is gone or damaged counts as not cached,
// so the shipped content is used and the file is fetched again.
class FileCache : public Kesmar::SingletonBehaviour<FileCache, Kesmar::SingletonScopeGame> {
public:
    using LevelPool = Core::GameShared::LevelFTUEDifficultyPool;
    using LevelTagMeta = Core::GameShared::LevelTagMeta;
    using Hash = std::optional<std::string>; // none: the device has no such file

    enum class FileSource : int { Cache = 0 };

    // One file of the index.
    struct Item {
        std::string hash;
        std::string path;
        std::string version; // of the build that wrote it; level packs and the pool have none
        FileSource source = FileSource::Cache;
        std::string digest; // of the file as it was recorded: damaged JSON may still be JSON. Packs check themselves

        static void describe(Base::Record& record) { record.emptyAsNull({"version", "digest"}); }
    };
    using Group = std::map<std::string, Item>;

    // The index, as it is stored.
    struct Cache {
        std::optional<Item> masterConfig;
        Group levelPacks;                     // by the name of the pack
        Group chapterConfigs;                 // by the id of the chapter
        Group dialogueConfigs, localizations; // by the name of the file
        std::optional<LevelTagMeta> levelTagMeta;
        std::optional<Item> secretsLevelPool;
    };

    static std::string CachePath(); // these two end in a separator
    static std::string LevelCachePath() { return CachePath() + "levels/"; }
    static std::string CacheFile() { return CachePath() + "fileCache.json"; }
    static std::string MasterConfigFile() { return CachePath() + "masterConfig.json"; }
    static std::string GetChapterConfigFile(int chapterId);

    void OnAwake() override { Load(); }

    static void Load(); // an index that cannot be read clears the cache
    static void Save();
    static void Clear();
    static void Validate(); // drops the entries that an update of the app or a missing file has ended
    static bool ValidateItem(const Item& item, bool checkVersion);

    // The master configuration. Its signature is the hash under which it was cached.
    static bool ValidateMasterConfig();
    static std::string GetMasterConfigurationHash(); // of the shipped one when none is cached
    static std::shared_ptr<MasterConfiguration> GetMasterConfiguration();
    static void GetMasterConfigurationAsync(std::function<void(std::shared_ptr<MasterConfiguration>)> callback);
    static void CacheMasterConfiguration(const MasterConfiguration& masterConfig, const std::string& hash);
    static void CacheMasterConfigurationAsync(std::shared_ptr<const MasterConfiguration> masterConfig, std::string hash,
                                              std::function<void()> callback);

    static bool ValidateChapterConfig(int chapterId);
    static Hash GetChapterConfigurationHash(int chapterId);
    static Hash GetChapterConfigurationHash(const std::string& chapterConfigFileName);
    static std::optional<ChapterConfiguration> GetChapterConfiguration(int chapterId);
    static void CacheChapterConfiguration(const ChapterConfiguration& config, const std::string& hash);

    // Dialogues and texts. Their names come from the backend; one that is no plain file name is refused.
    template<class DialogueConfig> static void
    CacheDialogueConfig(const DialogueConfig& config, const std::string& configFileName, const std::string& hash) {
        StoreNamed(Index().dialogueConfigs, configFileName, Base::toJson(config), hash);
    }
    static Hash GetDialogueConfigHash(const std::string& configFileName);
    static std::vector<std::string> DialogueConfigPaths();
    static void CacheLocalizationFile(const std::string& locFileName, const std::string& path, const std::string& hash);
    static Hash GetLocalizationHash(const std::string& locFileName);
    static std::vector<std::string> LocalizationFilePaths();

    // Levels. The first two leave the packs that ship to `LevelPackLoader`; the others look into them too.
    static bool LevelPackExists(const std::string& levelPackName);
    static std::shared_ptr<const LevelConfiguration> GetLevel(int levelId);
    static std::optional<std::string> GetLevelPath(int levelId); // its file in its pack
    static std::optional<std::string> GetLevelName(int levelId);
    static LevelDifficultyLabel GetLevelDifficultyLabel(int levelId);
    static Hash GetLevelPackHash(const std::string& levelPackName);
    static void CacheLevelPack(const std::string& levelPackName, std::string path, std::string hash);

    // The levels after the end of the content; none when no file is registered or it cannot be read.
    static std::optional<LevelPool> GetSecretsLevelPool();
    static void CacheSecretsLevelPool(std::string path, std::string hash);
    static std::string ShippedLevelPoolFile(); // the one file outside the cache that the index may name

    static std::string LevelTag();
    static std::string LevelTagHash();
    static void SetLevelTagMeta(LevelTagMeta meta);

private:
    using Archive = Base::Pack::ZipReader;
    using LevelPack = Core::GameShared::LevelPack;

    static Cache& Index() { return Instance()->m_cache; }

    static std::string DigestOf(std::string_view text);
    static std::optional<std::string> ReadIntact(const Item& item); // none when the file is gone or damaged
    static std::optional<Item> Store(const std::string& path, std::string_view text, const std::string& hash);
    static void StoreMasterConfig(std::string_view text, const std::string& hash);
    static void StoreNamed(Group& group, const std::string& name, std::string_view text, const std::string& hash);
    static void DropMasterConfig();
    static bool ValidateNamed(Group& group, const std::string& name);
    static std::vector<std::string> PathsOf(Group& group);

    static bool HasDeliveredPack(const std::string& name);
    static void ReadDeliveredPack(const std::string& name, Base::FunctionRef<void(Archive&, const LevelPack&)> use);
    static const LevelPack* ReadManifest(const std::string& name, Archive& archive, const std::string& path);
    static const LevelPack* ManifestWith(int levelId);
    static std::shared_ptr<const LevelConfiguration> LoadLevelConfigurationFromZip(const LevelPack& manifest,
                                                                                   int levelId, Archive& archive);

    Cache m_cache;
    std::map<std::string, LevelPack> m_levelPackManifests;
    std::optional<std::map<std::string, std::string>> m_shippedPackHashes; // once they were needed

    BOOST_DESCRIBE_CLASS(FileCache, (Kesmar::Behaviour), (), (), ())
};
BOOST_DESCRIBE_ENUM(FileCache::FileSource, Cache)
BOOST_DESCRIBE_STRUCT(FileCache::Item, (), (hash, path, version, source, digest))
BOOST_DESCRIBE_STRUCT(FileCache::Cache, (),
                      (masterConfig, levelPacks, chapterConfigs, dialogueConfigs, localizations, levelTagMeta,
                       secretsLevelPool))

} // namespace Dunmere
