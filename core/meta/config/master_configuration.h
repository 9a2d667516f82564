#pragma once

#include "base/describe.h"
#include "core/board/config/static_configuration.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/config/client_configuration.h"
#include "core/meta/config/economy_configuration.h"
#include "core/meta/config/progression_configuration.h"
#include "core/meta/config/story_configuration.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Core::GameShared {

struct LevelConfiguration;

struct FileHash {
    std::string file;
    std::string hash;
};
BOOST_DESCRIBE_STRUCT(FileHash, (), (file, hash))

// The root of all configuration: made by the client from its own data, or delivered and cached.
struct MasterConfiguration {
    enum class LevelType : int32_t { None = 0, Saga = 1, Tournament = 2 };

    std::string version;
    std::string experiment;
    std::string abGroup;
    std::string timestamp;
    std::string forceUpdateVersion;
    ProgressionConfiguration progressionConfig;
    Highfold::StoryConfiguration storyConfig;
    EconomyConfiguration economyConfig;
    ClientConfiguration clientConfig;
    StaticConfiguration staticConfig;
    GenericList<std::string> assetBundles;
    GenericList<FileHash> chapterConfigHashes;
    std::string excelImportTimestamp;
    // Names the content: a digest of this record's JSON text, or the hash of the cached file that it came from.
    std::string signature;
    bool forceUpdate = false;

    // Looks for the id whatever its case, then for the default of the level type.
    const LuckConfiguration* GetLuckConfiguration(LevelType levelType, std::string_view id) const;
    const ClientConfiguration::AdsConfig* GetAdsConfiguration() const;
    // Puts the delivered chapters in and works out what follows from them: the levels of each chapter, the level that
    // brings each collection item and each reward box, and the one that opens each location.
    void ApplyChapterConfigurations(const GenericList<ChapterConfiguration>& delivered);
};
BOOST_DESCRIBE_STRUCT(MasterConfiguration, (),
                      (version, experiment, abGroup, timestamp, forceUpdateVersion, progressionConfig, storyConfig,
                       economyConfig, clientConfig, staticConfig, assetBundles, chapterConfigHashes,
                       excelImportTimestamp, signature, forceUpdate))

enum class LiveOpsEventType : int32_t { None = 0, EndGame = 1 };
BOOST_DESCRIBE_ENUM(LiveOpsEventType, None, EndGame)

enum class LiveOpsEventProgressionVector : int32_t { None = 0, SagaLevels = 1, EventLevels = 2 };
BOOST_DESCRIBE_ENUM(LiveOpsEventProgressionVector, None, SagaLevels, EventLevels)

// An event as the configuration plans it: when and where it runs, for whom, and what its ranks earn.
struct LiveOpsEventConfiguration {
    std::string id;
    LiveOpsEventType type = LiveOpsEventType::None;
    int64_t start = 0;
    int64_t end = 0;
    std::string locationId;
    int32_t maxSagaLevel = 0;
    int32_t maxSagaLevelGroupB = 0;
    GenericList<LiveOpsEventProgressionVector> progressionVectors;
    std::string levelAssetTag;
    GenericList<int32_t> levelDifficulties;
    GenericList<GenericList<ConsumableBalance>> rewards; // by rank
    GenericList<int32_t> levelIds;

    // Ranks count from 1.
    const GenericList<ConsumableBalance>* GetRewards(int32_t rank) const;
};
BOOST_DESCRIBE_STRUCT(LiveOpsEventConfiguration, (),
                      (id, type, start, end, locationId, maxSagaLevel, maxSagaLevelGroupB, progressionVectors,
                       levelAssetTag, levelDifficulties, rewards, levelIds))

// The version of the rules that client and server share.
class SharedCodeMeta {
public:
    static constexpr int32_t VERSION = 3;

    static int32_t Version() { return VERSION; }
    // Plays of any level can be played back by this version.
    static std::string GetPlaybackVersion(const StaticConfiguration&, const LevelConfiguration&) { return "0"; }
};

} // namespace Core::GameShared

extern template const Base::Record& Base::recordOf<Core::GameShared::MasterConfiguration>();
