// Everything that the server delivers, damaged: it is refused, or it can be used. LONG_TESTS=1 tries much more.
#include "base/pack/zip.h"
#include "build_folder.h"
#include "client/data/cache/file_cache.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/localization/localizer.h"
#include "client/story/content/story_manager.h"
#include "client/support/level_app.h"
#include "damage.h"
#include "engine/content/assets.h"
#include "engine/content/bundle.h"
#include "engine/content/files.h"
#include "engine/objects/scenes.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace Dunmere {

using Engine::Files;

namespace {

struct DeliveredFile {
    std::string name, bytes;
};

std::vector<DeliveredFile> deliveredFiles(const std::string& beginning) {
    std::vector<DeliveredFile> files;
    for (const std::string& name : Files::list(InBuild("delivered"))) {
        if (name.starts_with(beginning)) files.push_back({name, *Files::read(InBuild("delivered/" + name))});
    }
    // A beginning that matches nothing is reported here by name, so that a test does not pass for
    // lack of files.
    EXPECT_FALSE(files.empty()) << beginning;
    return files;
}

// Either the archive itself is damaged, or one of the files in it.
std::string damagedZip(const std::string& bytes, std::mt19937& random) {
    // One time in four the raw bytes are damaged, which mostly tries the reader of archives.
    // Otherwise one file inside is damaged and all are packed again, so that the archive opens and
    // the damage reaches whatever reads the contents.
    if (random() % 4 == 0) return DamagedBytes(bytes, random);
    Base::Pack::ZipReader archive(bytes);
    std::vector<Base::Pack::ZipFile> files;
    for (const std::string& name : archive.names()) files.push_back({name, *archive.read(name)});
    std::string& chosen = files[random() % files.size()].bytes;
    chosen = DamagedJson(chosen, random);
    return Base::Pack::writeZip(files);
}

// Puts the bytes where a download would lie and returns the path. The same name is overwritten in
// each round.
std::string downloadedFile(const std::string& name, std::string_view bytes) {
    const std::string path = Engine::Folders::temporaryCache() + "/" + name;
    Files::write(path, bytes);
    return path;
}

} // namespace

TEST(Damaged, LevelPacksLeaveALevelThatCanBePlayed) {
    LevelApp app;
    const std::string sound = deliveredFiles("SagaPack1.zip").at(0).bytes;
    std::mt19937 random = DamageRandom();
    // Stops after the first round that fails, and the trace names that round.
    for (int round = DamageRounds(60, 5'000); round > 0 && !testing::Test::HasFailure(); --round) {
        SCOPED_TRACE(round);
        FileCache::CacheLevelPack("SagaPack1", downloadedFile("SagaPack1.zip", damagedZip(sound, random)), "hash");
        // Gives an id from 1'000'001 to 1'000'020, so the damaged pack is asked for different
        // levels.
        const int levelId = 1'000'001 + int(random() % 20);
        const auto level = Player::Instance()->State().LoadLevel(levelId);
        // However bad the pack is, a level must come back, if need be the shipped one, and its
        // structure must raise no complaint.
        ASSERT_TRUE(level);
        EXPECT_EQ(level->CheckStructure(), std::nullopt);
        // The results are not compared: a damaged pack may give any name or label, as long as
        // asking does no harm.
        FileCache::GetLevelName(levelId);
        FileCache::GetLevelDifficultyLabel(levelId);
        app.log().clear();
    }
}

TEST(Damaged, BundlesAreRefusedOrUsed) {
    LevelApp app;
    std::vector<DeliveredFile> sound = deliveredFiles("cut");
    for (const DeliveredFile& file : deliveredFiles("character")) sound.push_back(file);
    std::mt19937 random = DamageRandom();
    int loaded = 0;
    const int count = DamageRounds(60, 10'000);
    for (int round = 0; round < count; ++round) {
        SCOPED_TRACE(round);
        const DeliveredFile& file = sound[random() % sound.size()];
        // Null means that the bundle was refused, which is a good outcome too. Only a bundle that
        // loads is used further.
        const auto bundle = Engine::Bundle::load(downloadedFile("bundle", damagedZip(file.bytes, random)));
        if (bundle) {
            ++loaded;
            // The names come from the sound archive, so the damaged bundle is also asked for
            // things that it may have lost.
            Base::Pack::ZipReader archive(file.bytes);
            const auto names = archive.names();
            const std::string name = names[random() % names.size()];
            // The path ends at the first dot of the file name: "Anchor.json" in the bundle "props"
            // would give "/bundles/props/Anchor".
            const std::string path = "/bundles/" + bundle->name() + "/" + name.substr(0, name.find('.'));
            if (name.ends_with(".scene.json")) {
                Engine::Scenes::load(name.substr(0, name.find('.')));
                app.run(0.1f);
            } else if (const auto look = Engine::Assets::get<Engine::SceneObject>(path)) {
                // Building the object and destroying it uses the damaged data, which merely
                // finding it might not do.
                Engine::destroy(Engine::instantiate(look));
            } else {
                Engine::Assets::get<Engine::Asset>(path);
            }
            // The next round loads from the same path, so neither the bundle nor its assets may
            // remain.
            bundle->unload(true);
        }
        app.step();
        app.log().clear();
    }
    // Guards the test itself: if nearly all were refused, using damaged bundles would go untried.
    // With 60 rounds at least 16 have to load.
    EXPECT_GT(loaded, count / 4);
}

TEST(Damaged, TextsAndDialoguesAreRefusedOrShown) {
    LevelApp app;
    const auto localizer = Kesmar::UI::Localizer::Instance();
    auto& story = Player::Instance()->StoryManager();
    const std::vector<DeliveredFile> texts = deliveredFiles("en-EN"), dialogues = deliveredFiles("dialogues_");
    std::mt19937 random = DamageRandom();
    for (int round = DamageRounds(60, 5'000); round > 0; --round) {
        SCOPED_TRACE(round);
        const std::string table = downloadedFile("texts.json", DamagedJson(texts[0].bytes, random));
        localizer->LoadExternalLocalization(table);
        // What these calls return is not checked; they only have to cope with whatever the damaged
        // table left behind.
        localizer->Localize("ENERGY/full");
        localizer->GetRandomChildKey("HINTS");
        const std::string& lines = dialogues[random() % dialogues.size()].bytes;
        // A JsonError is the one accepted way to refuse a dialogue. Any other exception leaves the
        // test and fails it.
        try {
            auto config = Base::fromJson<Highfold::StoryManager::DialogueConfig>(DamagedJson(lines, random));
            for (const auto& [name, dialogue] : config) {
                dialogue.GetHash();
                for (const auto& line : dialogue.lines) localizer->Localize(line.TextLocKey());
            }
            // The configuration is moved away here, so the walk over its lines has to come first.
            story.LoadDialogueConfig(std::move(config));
        } catch (const Base::JsonError&) {
        }
        app.log().clear();
    }
}

} // namespace Dunmere
