/*
 * Picks the names of the delivered files to ask for, and puts the ones that arrive into the cache.
 * The getters derive names from the player's progress and the master configuration; the other half
 * receives a map from name to downloaded path and looks up each checksum by that same name. So the
 * names tie both halves together: whoever changes one in a getter must check the branches that
 * sort the arrivals. Chapters and texts are compared with the cached checksum before they are
 * parsed.
 */
#include "client/data/cache/file_cache.h"
#include "client/data/cache/json_helper.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/localization/localizer.h"
#include "client/level/flows/end_of_content_level_handler.h"
#include "client/online/delivery/asset_request.h"
#include "client/online/delivery/asset_update_system.h"
#include "client/story/content/story_data.h"
#include "client/story/content/story_manager.h"
#include "core/board/runtime/bounded_math.h"

#include <algorithm>
#include <filesystem>
#include <set>

namespace Dunmere {

using Core::GameShared::LevelPackOrderId;
using Core::GameShared::LevelTagMeta;
using Highfold::CutsceneChapterData;
using Kesmar::UI::Localizer;

constexpr int EndOfContentLevelsAhead = 5;

// What is asked for

static int NextSagaLevelNumber() { return Core::GameShared::BoundedSum(Player::Instance()->State().SagaProgress, 1); }

AssetUpdateSystem::Names AssetUpdateSystem::GetLevelPackAssetsToDownload(bool forceDownloadEverything) {
    Names names;
    const auto add = [&](int order, int pack) {
        const std::string name = LevelId::GetLevelPackAssetName(LevelId::GetNameForLevelPack(order, pack));
        if (std::ranges::find(names, name) == names.end()) names.push_back(name);
    };
    const auto player = Player::Instance();
    if (forceDownloadEverything) {
        for (const auto& [order, levelCount] : player->MasterConfig()->progressionConfig.levelCounts) {
            // Rounds up to whole packs and gives at least one. If a pack held 20 levels, 20 levels
            // would give 19 / 20 + 1 = 1 pack and 21 would give 2; a count of 0 is raised to 1 and
            // still gives pack 1.
            const int packs = (std::max(levelCount, 1) - 1) / LevelId::LEVELS_PER_PACK + 1;
            for (int pack = 1; pack <= packs; ++pack) add(order, pack);
        }
        return names;
    }

    const int pack = LevelId::GetLevelPackNumber(LevelId::Make(LevelPackOrderId::Saga, NextSagaLevelNumber()));
    add(LevelPackOrderId::Saga, pack);
    add(LevelPackOrderId::Saga, pack + 1);
    // Without a meta game or a cached pool the list stays at the two saga packs.
    if (const auto pool = player->HasMetaGame() ? FileCache::GetSecretsLevelPool() : std::nullopt) {
        for (const int id : player->EndOfContentLevelHandler().GetNextLevelIds(*pool, EndOfContentLevelsAhead)) {
            add(LevelId::GetLevelPackOrderId(id), LevelId::GetLevelPackNumber(id));
        }
    }
    return names;
}

void AssetUpdateSystem::AddChapterAssets(Names& assetsToLoad, int chapterId) {
    assetsToLoad.push_back("chapter" + std::to_string(chapterId) + ".json");
}

AssetUpdateSystem::Names AssetUpdateSystem::GetChapterAssetsToDownload(bool forceDownloadEverything) const {
    Names names;
    if (!m_fetchedMasterConfig) return names;
    const ProgressionConfiguration& progression = m_fetchedMasterConfig->progressionConfig;
    if (forceDownloadEverything) {
        for (const int id : progression.chapterOrder) AddChapterAssets(names, id);
        return names;
    }
    const auto next = progression.GetChapterLevel(NextSagaLevelNumber());
    // The chapter number is a position in `chapterOrder`, and GetChapterId turns it into the id
    // that the file name carries. A position past the end of the order has no chapter to ask for.
    if (next && next->chapterNumber <= progression.chapterOrder.Count()) {
        AddChapterAssets(names, progression.GetChapterId(next->chapterNumber));
    }
    return names;
}

AssetUpdateSystem::Names AssetUpdateSystem::GetDialogueAssetsToDownload() const {
    Names names;
    if (!m_fetchedMasterConfig) return names;
    const std::string current = Localizer::Instance()->CurrentLocale();
    for (const auto& chapter : Highfold::StoryData::EnumerateAllChapters(m_fetchedMasterConfig->storyConfig)) {
        const int episode = chapter.episodeNumber, number = chapter.chapterNumber;
        names.push_back(CutsceneChapterData::GetDialogueConfigKey(episode, number) + ".json");
        // The set drops the repeat when the current language is English. With 10 chapters another
        // language gives 10 * (1 + 2) + 1 = 31 names, English 10 * (1 + 1) + 1 = 21.
        for (const std::string& locale : std::set<std::string>{Localizer::ENGLISH_LOCALE_ID, current})
            names.push_back(CutsceneChapterData::GetLocalizationKey(episode, number, locale) + ".json");
    }
    names.push_back(current + ".json");
    return names;
}

AssetUpdateSystem::Names AssetUpdateSystem::GetClientAssetsToDownload() {
    return {LevelTagMeta::FILE_NAME, SECRETS_POOL_ASSET};
}

// What becomes of it

// One file that is no good does not cost the others.
static void ProcessEach(const AssetUpdateSystem::Files& assets, const std::string& kind,
                        Base::FunctionRef<void(const std::string& name, const std::string& path)> process) {
    for (const auto& [name, path] : assets) {
        const std::string what = kind + " " + name + " (" + path + "): ";
        try {
            process(name, path);
        } catch (const Base::JsonError& error) {
            Engine::Log::error("Failed to deserialize " + what + error.what());
        } catch (const std::exception& error) {
            Engine::Log::error("Failed to read " + what + error.what());
        }
    }
}

// Tells only same from different, with no order between versions: an older file put back on the
// server counts as new too.
static bool IsNewVersion(const std::string& name, const FileCache::Hash& cached, const std::string& checksum) {
    if (cached == checksum) return false;
    Engine::Log::info("Caching new version of " + name);
    return true;
}

void AssetUpdateSystem::ProcessLevelAssets(const Files& assets) {
    ProcessEach(assets, "level pack", [](const std::string& name, const std::string& path) {
        // The cache gets a pack's name without the extension, while chapters and texts keep the
        // full file name. No checksum is compared here before the file is handed over.
        FileCache::CacheLevelPack(std::filesystem::path(name).stem(), path, AssetRequest::ChecksumOf(name));
    });
}

void AssetUpdateSystem::ProcessChapterAssets(const Files& assets) {
    ProcessEach(assets, "chapter data", [](const std::string& name, const std::string& path) {
        const std::string checksum = AssetRequest::ChecksumOf(name);
        if (!IsNewVersion(name, FileCache::GetChapterConfigurationHash(name), checksum)) return;
        const auto config = JsonHelper::Deserialize<std::optional<ChapterConfiguration>>(path);
        // An empty result or a chapter with id 0 is not cached. Its checksum is not stored either,
        // so the same file counts as new again the next time it arrives.
        if (config && config->chapter.id != 0) FileCache::CacheChapterConfiguration(*config, checksum);
    });
}

void AssetUpdateSystem::ProcessDialogueAssets(const Files& assets) {
    ProcessEach(assets, "texts", [](const std::string& name, const std::string& path) {
        const std::string checksum = AssetRequest::ChecksumOf(name);
        // The start of the name decides the kind. The locale is asked for now, not when the
        // download began, so the general texts of a language the player has left since then may
        // match no branch and are then passed over.
        if (name.starts_with("dialogues")) {
            if (!IsNewVersion(name, FileCache::GetDialogueConfigHash(name), checksum)) return;
            const auto dialogues = JsonHelper::Deserialize<Highfold::StoryManager::DialogueConfig>(path);
            FileCache::CacheDialogueConfig(dialogues, name, checksum);
        } else if (name.starts_with("localization") || name.starts_with(Localizer::Instance()->CurrentLocale())) {
            if (!IsNewVersion(name, FileCache::GetLocalizationHash(name), checksum)) return;
            // Only a test: the object is not used, and the cache receives the path. If reading or
            // parsing throws, the caching below is skipped and ProcessEach logs the file.
            const Kesmar::UI::Localization readable(Engine::Files::read(path).value()); // or it throws
            FileCache::CacheLocalizationFile(name, path, checksum);
        }
    });
}

void AssetUpdateSystem::ProcessClientAssets(const Files& assets) {
    ProcessEach(assets, "level data", [](const std::string& name, const std::string& path) {
        if (name == LevelTagMeta::FILE_NAME) LoadLevelTagMeta(path);
        if (name == SECRETS_POOL_ASSET) FileCache::CacheSecretsLevelPool(path, AssetRequest::ChecksumOf(name));
    });
}

void AssetUpdateSystem::LoadLevelTagMeta(const std::string& filePath) {
    // Parsing comes first, so a broken file throws before the present tag data is replaced.
    FileCache::SetLevelTagMeta(JsonHelper::Deserialize<LevelTagMeta>(filePath));
}

void AssetUpdateSystem::LoadLocalization(const std::string& filePath) {
    Localizer::Instance()->LoadExternalLocalization(filePath);
}

} // namespace Dunmere
