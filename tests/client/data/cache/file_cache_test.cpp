/*
 * Checks that FileCache gives back what was delivered, falls back on what ships when a file is
 * outdated, gone or damaged, and never reaches outside its folder. fillCache stores one thing of
 * each kind under a hash of one letter, and cachedNow spells out the letters that can still be
 * read, so a test states what survived as a string such as "dtps". changeIndex edits the index on
 * disk and loads it again. All of this works on the folders of the running app, so the app has to
 * be made first.
 */
#include "base/pack/zip.h"
#include "client/data/bundles/asset_bundle_downloader.h"
#include "client/data/bundles/asset_bundle_manager.h"
#include "client/data/cache/file_cache.h"
#include "client/data/cache/json_helper.h"
#include "client/data/configuration/game_data.h"
#include "client/data/configuration/level_pack_loader.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/support/bundle_app.h"
#include "client/type_table.h"
#include "engine/content/files.h"
#include "engine/device/device.h"

#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <random>

namespace Dunmere {

using Engine::Files;

namespace {

// This is level 1'000'001: the log below calls the next one 1000002.
const int FirstLevel = LevelId::Make(1, 0);

// Writes to where a download would lie. Calling it again with the same name replaces the contents
// under a path that the cache may already hold.
std::string downloaded(const std::string& name, std::string_view bytes) {
    const std::string path = Engine::Folders::temporaryCache() + "/" + name;
    Files::write(path, bytes);
    return path;
}

// The first saga pack with one level in it, which is labelled extreme.
std::string packWith(const LevelConfiguration& level) {
    return Base::Pack::writeZip(
        {{"levels.json", R"({"levelPackOrderId": 1, "packNumber": 1, "levels": ["new/one.json"], "labels": [2]})"},
         {"new/one.json", Base::toJson(level)}});
}

// The shipped level with another name: it passes every check that the shipped one passes, and the
// name shows which of the two was loaded.
LevelConfiguration deliveredLevel() {
    LevelConfiguration level = *Highfold::LevelPackLoader().GetBundledLevel(FirstLevel);
    level.name = "delivered";
    return level;
}

void fillCache() {
    // Works on a copy, so that the game's own configuration keeps its values.
    MasterConfiguration master = *Data::GameData::Get()->GetMasterConfiguration();
    master.experiment = "delivered";
    FileCache::CacheMasterConfiguration(master, "m");
    FileCache::CacheChapterConfiguration(Data::ProgressionData::LoadBundledChapters(master.progressionConfig)[0], "c");
    FileCache::CacheDialogueConfig(std::map<std::string, int>{{"hello", 1}}, "dialogues_1.json", "d");
    FileCache::CacheLocalizationFile("en-EN.json", downloaded("en-EN.json", R"({"strings": {}})"), "t");
    FileCache::CacheLevelPack("SagaPack1", downloaded("SagaPack1.zip", packWith(deliveredLevel())), "p");
    FileCache::CacheSecretsLevelPool(downloaded("pool.json", R"({"ftueLevels": [1000001]})"), "s");
    // The tag is not among the letters of cachedNow; tests that care about it ask for it
    // separately.
    FileCache::SetLevelTagMeta({"tag", "h"});
}

// One letter for each thing of `fillCache` that the cache still gives.
std::string cachedNow() {
    std::string found;
    if (const auto master = FileCache::GetMasterConfiguration()) found += master->signature;
    // The hash is found by the file's name, whatever folder stands before it.
    if (FileCache::GetChapterConfiguration(1)) found += *FileCache::GetChapterConfigurationHash("a/chapter1.json");
    if (!FileCache::DialogueConfigPaths().empty())
        found += FileCache::GetDialogueConfigHash("dialogues_1.json").value_or("");
    if (!FileCache::LocalizationFilePaths().empty()) found += FileCache::GetLocalizationHash("en-EN.json").value_or("");
    // The level is asked for first, because the hash alone proves nothing: without a cached pack
    // it is that of the shipped one.
    if (FileCache::GetLevel(FirstLevel)) found += *FileCache::GetLevelPackHash("SagaPack1");
    if (FileCache::GetSecretsLevelPool()) found += "s";
    return found;
}

// Reads the file itself and not the index in memory, so it shows what would survive a restart.
FileCache::Cache storedIndex() { return JsonHelper::Deserialize<FileCache::Cache>(FileCache::CacheFile()); }

void changeIndex(const std::function<void(FileCache::Item&)>& change) {
    FileCache::Cache index = storedIndex();
    // The walk reaches each Item wherever it sits in the index, single or in a map, so a new kind
    // of entry needs no change here. The cast is sound only because the type is compared first.
    Base::walk(index, [&](const Base::Type& type, void* value) {
        if (&type == &Base::typeOf<FileCache::Item>) change(*static_cast<FileCache::Item*>(value));
    });
    JsonHelper::Serialize(FileCache::CacheFile(), index);
    // The change is on disk only, so the cache has to read its index again to see it.
    FileCache::Load();
}

} // namespace

TEST(FileCache, AnUpdateOfTheAppEndsOnlyConfigurationAndChapters) {
    Engine::TestApp app({.types = clientTypes});
    const std::string shipped = FileCache::GetMasterConfigurationHash();
    EXPECT_EQ(FileCache::LevelTag() + FileCache::LevelTagHash(), "Bundled-" + Engine::device().version + "NONE");
    fillCache();
    // Reading the index again proves that everything had been written to disk.
    FileCache::Load();
    EXPECT_EQ(cachedNow(), "mcdtps");
    EXPECT_EQ(FileCache::GetMasterConfigurationHash(), "m");

    // Gives all entries the version of another app. Master configuration and chapters, "m" and
    // "c", are dropped, while dialogues, texts, pack and pool stay.
    changeIndex([](FileCache::Item& item) { item.version = "0.0.1"; });
    // The entry has gone from the stored index as well, not only from memory.
    EXPECT_FALSE(storedIndex().masterConfig);
    EXPECT_EQ(cachedNow(), "dtps");
    EXPECT_EQ(FileCache::GetMasterConfigurationHash(), shipped);
    EXPECT_EQ(FileCache::LevelTag() + FileCache::LevelTagHash(), "tagh");
}

TEST(FileCache, WhatHasGoneIsFetchedAgain) {
    Engine::TestApp app({.types = clientTypes});
    const auto shipped = FileCache::GetLevelPackHash("SagaPack1");
    fillCache();
    // The files vanish while the index in memory still lists them.
    std::filesystem::remove_all(Engine::Folders::temporaryCache());
    EXPECT_EQ(cachedNow(), "");
    // A hash must not outlive its file, or the server's copy would seem to be here already. The
    // pack falls back on the shipped hash, and the text file has none.
    EXPECT_EQ(FileCache::GetLevelPackHash("SagaPack1"), shipped);
    EXPECT_FALSE(FileCache::GetLocalizationHash("en-EN.json"));
    fillCache();
    EXPECT_EQ(cachedNow(), "mcdtps");
}

TEST(FileCache, ADeliveredPackGoesBeforeTheShippedOne) {
    Engine::TestApp app({.types = clientTypes});
    const auto played = [](int id) { return Player::Instance()->State().LoadLevel(id)->name; };
    const std::string first = played(FirstLevel), second = played(FirstLevel + 1);
    // Only a delivered pack counts here, although the shipped one can be played.
    EXPECT_FALSE(FileCache::LevelPackExists("SagaPack1"));
    fillCache();
    EXPECT_EQ(played(FirstLevel), "delivered");
    // The name comes from the path in the pack, "new/one.json", and not from the level's own name,
    // which is "delivered".
    EXPECT_EQ(FileCache::GetLevelName(FirstLevel), "one");
    EXPECT_EQ(FileCache::GetLevelDifficultyLabel(FirstLevel), LevelDifficultyLabel::Extreme);

    // The delivered pack has one level, so the second is outside its list and the shipped one is
    // played instead.
    EXPECT_EQ(played(FirstLevel + 1), second);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Level 1000002 is outside levels array in SagaPack pack 1"));
    LevelConfiguration invalid = deliveredLevel();
    invalid.objectives.Clear();
    // Replaces the pack under the path that the cache already knows, without caching it again. The
    // next load reads the new contents.
    downloaded("SagaPack1.zip", packWith(invalid));
    EXPECT_EQ(played(FirstLevel), first);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Level new/one.json validation failed: Missing objectives"));

    LevelConfiguration unplayable = deliveredLevel();
    // The level can be read and has objectives, so only the check of its structure can turn it
    // down.
    unplayable.turns = 10'000;
    downloaded("SagaPack1.zip", packWith(unplayable));
    EXPECT_EQ(played(FirstLevel), first);
    EXPECT_TRUE(app.log().has(Engine::Log::Error,
                              "Level new/one.json validation failed: Invalid level structure: too many turns"));
}

TEST(FileCache, TheWorkerStoresAndReadsTheConfiguration) {
    Engine::TestApp app({.types = clientTypes});
    std::string signature;
    // The read is started from the callback of the write, so it cannot overtake it. The signature
    // starts out empty and stays so if either callback fails to come within the run.
    FileCache::CacheMasterConfigurationAsync(Data::GameData::Get()->GetMasterConfiguration(), "m", [&] {
        FileCache::GetMasterConfigurationAsync(
            [&](const auto& master) { signature = master ? master->signature : ""; });
    });
    app.run(0.2f);
    EXPECT_EQ(signature, "m");
}

TEST(FileCache, TouchesNothingOutsideItsFolder) {
    Engine::TestApp app({.types = clientTypes});
    const std::string save = Engine::Folders::persistent() + "/precious",
                      link = Engine::Folders::temporaryCache() + "/link";
    Files::write(save, "{}");
    std::filesystem::create_symlink(Engine::Folders::persistent(), link);
    // This path begins with the cache folder but climbs out of it by "..", so comparing beginnings
    // would not be enough. The link does the same without any "..".
    const std::string wayUp = FileCache::CachePath() + std::filesystem::relative(save, FileCache::CachePath()).string();
    for (const std::string& path : {save, link + "/precious", wayUp}) {
        for (const int source : {0, 1}) { // an entry of another source is not checked when the index is read
            // Filled again for each case, since the one before has spoiled all the entries.
            fillCache();
            changeIndex([&](FileCache::Item& item) {
                // The version is kept, so that an entry is refused for its path and not for its
                // age.
                item = {.path = path, .version = item.version, .source = FileCache::FileSource(source)};
            });
            EXPECT_EQ(cachedNow(), "") << path;
        }
    }
    // The first name leaves the folder; the other two are the cache's own files, which a dialogue
    // of that name would overwrite.
    for (const char* name : {"../precious", "fileCache.json", "masterConfig.json"}) {
        FileCache::CacheDialogueConfig(0, name, "d");
        EXPECT_TRUE(app.log().has(Engine::Log::Error, "No name for a cached file: " + std::string(name)));
    }
    EXPECT_EQ(Files::read(save), "{}");
}

// Whatever is damaged, the game gets what was delivered or what ships, and never a mixture that nobody has made.
TEST(FileCache, DamagedFilesCountAsMissing) {
    BundleApp app;
    const auto manager = Kesmar::AssetBundleManager::Instance();
    const std::string shippedLevel = Base::toJson(*Highfold::LevelPackLoader().GetBundledLevel(FirstLevel));
    // A fixed seed makes a failing round come back in the next run.
    std::mt19937 random(15);
    // There are eight victims, so 32 rounds damage each of them four times, and 1600 rounds 200
    // times.
    for (int round = 0; round < (std::getenv("LONG_TESTS") ? 1600 : 32); ++round) {
        SCOPED_TRACE(round);
        fillCache();
        manager->Downloader()->DownloadFiles("props", {"props"});
        app.velcor->deliver();
        const FileCache::Cache index = storedIndex();
        // Each path stands with the letters that must remain once that file is damaged: only its
        // own is lost. An empty string means that the exact result is not checked, just the level
        // and the bundle further down.
        const std::pair<std::string, std::string> victims[] = {
            {index.masterConfig->path, "cdtps"},
            {index.chapterConfigs.at("1").path, "mdtps"},
            {index.dialogueConfigs.at("dialogues_1.json").path, "mctps"},
            {index.localizations.at("en-EN.json").path, "mcdps"},
            {index.secretsLevelPool->path, "mcdtp"},
            {index.levelPacks.at("SagaPack1").path, ""}, // not every byte of these three matters
            {manager->Downloader()->GetDowloadedFilePath("props").value(), ""},
            {FileCache::CacheFile(), ""},
        };
        const auto& [path, left] = victims[round % std::size(victims)];
        std::string bytes = Files::read(path).value();
        const std::size_t at = random() % bytes.size();
        if (random() % 4 == 0) {
            // Cuts the file at a place before its end, so at least one byte is lost and possibly
            // all of them.
            bytes.resize(at);
        } else {
            // The shift binds tighter than the exclusive or, so exactly one of the lower seven
            // bits is flipped: 'a' (0x61) with a shift of 1 becomes 'c' (0x63). The byte always
            // changes, and plain ASCII stays ASCII.
            bytes[at] = char(bytes[at] ^ 1 << random() % 7);
        }
        Files::write(path, bytes);

        FileCache::Load();
        const std::string found = cachedNow();
        if (!left.empty()) {
            EXPECT_EQ(found, left);
        }
        const std::string level = Base::toJson(*Player::Instance()->State().LoadLevel(FirstLevel));
        // The level has to equal one of the two as a whole; a mixture of both would match neither.
        EXPECT_TRUE(level == shippedLevel || level == Base::toJson(deliveredLevel()));
        EXPECT_TRUE(manager->LoadAssetBundle("props"));
        // The next round has to read the bundle from disk again.
        manager->UnloadBundle("props", true);
        app.log().clear();
    }
}

TEST(ProgressionData, LeavesOutChaptersThatAreMissingOrEmpty) {
    const BundleContent content;
    // Has to be written before the app starts on this folder. The file exists but holds no
    // chapter, unlike chapter 99, which has no file.
    content.write("resources/Chapters/chapter2.json", "null");
    Engine::TestApp app({.content = content.folder()});
    const auto chapters = Data::ProgressionData::LoadBundledChapters({.chapterOrder = {3, 99, 2, 1}});
    // Of {3, 99, 2, 1} only 3 and 1 remain, in the order in which they were asked for.
    ASSERT_EQ(chapters.Count(), 2);
    EXPECT_EQ(chapters[0].chapter.id, 3);
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "Could not find chapter99"));
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "Could not load chapter 2 config"));
}

} // namespace Dunmere
