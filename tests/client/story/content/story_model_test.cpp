/*
 * Checks the story model without playing a cutscene: how actions are linked and ordered, where a
 * player stands, and what delivered files may change. Most tests describe chapters as rows, which
 * madeUpChapter turns into linked assets by setting their fields directly; addTwoChapters gives
 * several tests the same small graph. Chapters are added first and InitActions() is called after
 * them, since links also run from one chapter to the next. Progress lives in the state of the
 * player, which a test fills before RefreshCompletedActions() reads it. The later tests load the
 * shipped bundles instead and change the configuration or ask for single bundles.
 */
#include "base/text.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/story/content/story_manager.h"
#include "client/support/career_app.h"
#include "client/support/set_field.h"
#include "engine/content/assets.h"
#include "engine/content/files.h"

#include <gtest/gtest.h>

namespace Highfold {

namespace {

using Dunmere::LevelApp;
using Dunmere::Player;
using Ids = std::vector<int>;
constexpr auto Error = Engine::Log::Type::Error;

// An action of a made-up chapter. Those that follow are named by their rows; -1 is a reference that leads nowhere.
struct ActionRow {
    int id;
    // Places in the list of rows, counted from 0, not ids: {1, {1}} is the action with id 1, and
    // it leads to the second row.
    Ids next = {};
    // With 0 stars a Talk plays by itself; a price, or the type Go, makes the story wait for the
    // player.
    int stars = 1;
    CutsceneActionType type = CutsceneActionType::Talk;
    Ids alternatives = {};
    // The id of the item the action gives as a lead; 0 means none.
    int lead = 0;
};

Ref<JournalItemData> madeUpItem(int id) {
    const auto item = Engine::makeAsset<JournalItemData>("Item");
    setField(item, "m_id", id);
    setField(item, "m_icon", Engine::Assets::get<Engine::Sprite>("/art/icons/Stars"));
    return item;
}

// Works in two passes: all actions are made first and linked afterwards, so a row can point
// forwards, backwards or at itself. That is what allows the broken graphs of ReportsBrokenContent.
// Without rows the chapter gets no first action, which is one of those cases.
Ref<CutsceneChapterData> madeUpChapter(const std::vector<ActionRow>& rows, int number = 1, int notebookEntry = 0) {
    CutsceneActionData::Actions actions;
    for (const ActionRow& row : rows)
        actions.push_back(Engine::makeAsset<CutsceneActionData>("A" + Base::toText(row.id)));
    // Turns places into actions. A negative place becomes a null link; any other has to be smaller
    // than the number of rows.
    const auto at = [&](const Ids& places) {
        CutsceneActionData::Actions found;
        for (const int place : places) found.push_back(place < 0 ? nullptr : actions[std::size_t(place)]);
        return found;
    };
    for (std::size_t i = 0; i < rows.size(); ++i) {
        setField(actions[i], "m_id", rows[i].id);
        setField(actions[i], "m_actionType", rows[i].type);
        setField(actions[i], "m_cost", ConsumableBalance(ConsumableType::Stars, rows[i].stars));
        setField(actions[i], "m_nextActions", at(rows[i].next));
        setField(actions[i], "m_alternativeActions", at(rows[i].alternatives));
        if (rows[i].lead) setField(actions[i], "m_lead", madeUpItem(rows[i].lead));
    }
    const auto chapter = Engine::makeAsset<CutsceneChapterData>("Chapter");
    setField(chapter, "m_episodeNumber", 1);
    setField(chapter, "m_chapterNumber", number);
    if (!actions.empty()) setField(chapter, "m_firstAction", actions.front());
    if (notebookEntry) setField(chapter, "m_notebookEntry", madeUpItem(notebookEntry));
    return chapter;
}

// 1 > 2 (by itself) > 3 and 4 > 5 (by itself) > 6 (Go), and then 7 (by itself) > 8 > 9 (Go)
void addTwoChapters(StoryManager& story) {
    using enum CutsceneActionType;
    // Read with places: action 2 leads to {2, 3}, the third and fourth rows, which are actions 3
    // and 4. These name each other as alternatives and both lead to 5. The items are 21, the lead
    // of action 2, and 22, the notebook entry of the chapter.
    story.AddChapter(madeUpChapter({{1, {1}, 0},
                                    {2, {2, 3}, 0, ParanormalGo, {}, 21},
                                    {3, {4}, 1, Look, {3}},
                                    {4, {4}, 1, Look, {2}},
                                    {5, {5}, 0},
                                    {6, {}, 0, Go}},
                                   1, 22));
    // Places start again at 0 in each chapter, so {8, {2}} leads to action 9.
    story.AddChapter(madeUpChapter({{7, {1}, 0}, {8, {2}, 1, Look, {}, 23}, {9, {}, 0, Go}}, 2, 24));
    story.InitActions();
}

// A null becomes 0, which no valid action has as its id, so a missing link stays visible in a
// comparison.
template<class Assets> Ids idsOf(const Assets& assets) {
    Ids ids;
    for (const auto& asset : assets) ids.push_back(asset ? asset->Id() : 0);
    return ids;
}

// The load is a coroutine and moves only while the app runs. InitActions() has to wait for its
// end, as there are no loaded chapters to link before that.
void loadShippedStory(LevelApp& app, StoryManager& story) {
    const Running load = Kesmar::RunCoroutine(Player::Instance()->object(), story.LoadAssetBundles());
    ASSERT_TRUE(Dunmere::runUntil(app, [&] { return load->IsFinished(); }));
    story.InitActions();
}

} // namespace

TEST(StoryModel, LinksActionsInStoryOrder) {
    LevelApp app;
    StoryManager story;
    addTwoChapters(story);
    EXPECT_TRUE(story.Validate());
    // One branch is followed to its end before the next: 1, 2, 3, 5, 6, and then 4, whose
    // successor 5 is already in the list. Positions in this order matter to the tests below.
    EXPECT_EQ(idsOf(story.AllActions()), (Ids{1, 2, 3, 5, 6, 4, 7, 8, 9}));
    EXPECT_EQ(idsOf(story.AllItems()), (Ids{21, 22, 23, 24}));
    EXPECT_EQ(idsOf(story.FindCutsceneActionById(5)->Parents), (Ids{3, 4}));
    // The previous action is the neighbour in that list, hence 4, and not 6, with which the first
    // chapter ends.
    EXPECT_EQ(story.FindCutsceneActionById(7)->PreviousAction->Id(), 4);
    EXPECT_EQ(story.GetChapterData(1, 1)->LastAction()->Id(), 6);
    // Action 6 is a Go and does not count as progress. For the same reason the episode is complete
    // after 8 in the next test, although 9 is still to come.
    EXPECT_EQ(story.GetChapterData(1, 1)->LastActionWithProgress()->Id(), 5);
}

TEST(StoryModel, StandsWhereThePlayerHasToChoose) {
    const struct {
        Ids watched;
        // standsAt is the action that plays next by itself or, if the player has to choose, the
        // last one watched: 2 after {1}, and still 2 after {1, 2}. index is the place of the last
        // watched action in AllActions(), counted from 1, and -1 without one. After {1, 2, 4} it
        // is 6; after {1, 2, 4, 3} it drops to 3, for the order of watching decides and not the
        // furthest place.
        int standsAt, index;
        bool isEpisodeComplete = false, isEnd = false;
    } cases[] = {
        {{}, 1, -1},
        {{1}, 2, 1},
        {{1, 2}, 2, 2},     // not the next chapter, though that plays by itself
        {{1, 2, 99}, 2, 2}, // which only a newer program knows
        {{1, 2, 4}, 4, 6},  // its alternative is still open
        {{1, 2, 4, 3}, 5, 3},
        {{1, 2, 4, 3, 5}, 5, 4}, // a free `Go` waits for a tap
        {{1, 2, 4, 3, 5, 6}, 7, 5},
        {{1, 2, 4, 3, 5, 6, 7, 8}, 8, 8, true},
        {{1, 2, 4, 3, 5, 6, 7, 8, 9}, 9, 9, true, true},
    };
    LevelApp app;
    for (const auto& one : cases) {
        SCOPED_TRACE(testing::PrintToString(one.watched));
        StoryManager story;
        addTwoChapters(story);
        auto& state = Player::Instance()->State();
        // The state belongs to the app, which all cases share, so the ids of the case before have
        // to go. The story is new for each case.
        state.WatchedCutscenes.Clear();
        for (const int id : one.watched) state.WatchedCutscenes.Add(id);
        story.RefreshCompletedActions(state);
        EXPECT_EQ(story.GetNextCutsceneAction()->Id(), one.standsAt);
        EXPECT_EQ(story.GetLastWatchedActionIndex(), one.index);
        EXPECT_EQ(story.IsEpisodeProgressCompleted(1), one.isEpisodeComplete);
        // madeUpChapter puts every chapter into episode 1, so this asks for an episode that does
        // not exist.
        EXPECT_FALSE(story.IsEpisodeProgressCompleted(2));
        EXPECT_EQ(story.IsEndOfContent(), one.isEnd);
    }
}

TEST(StoryModel, ReportsBrokenContent) {
    const struct {
        std::vector<std::vector<ActionRow>> chapters;
        std::string error;
        // Only the repeated item id is reported and still accepted; the other cases make the whole
        // story invalid.
        bool isValid = false;
    } cases[] = {
        {{}, "Chapters list is empty"},
        {{{{0}}}, "Invalid id 0 in action A0"},
        {{{{7}}, {{7}}}, "Multiple occurrences of action id 7"},
        {{{{1, {-1, 1}}, {2}}}, "A1 has null in NextActions list"},
        {{{}, {{1}}}, "has no first action"},
        {{{{1, {1}}, {2, {0}}}}, "No ending action found"},
        {{{{.id = 1, .next = {1}, .lead = 5}, {.id = 2, .lead = 5}}}, "Multiple occurrences of item id 5", true},
    };
    LevelApp app;
    for (const auto& one : cases) {
        StoryManager story;
        for (const auto& rows : one.chapters) story.AddChapter(madeUpChapter(rows));
        // Runs before Validate(), so it has to cope with null links, empty chapters and circles
        // such as 1 > 2 > 1.
        story.InitActions();
        EXPECT_EQ(story.Validate(), one.isValid) << one.error;
        EXPECT_TRUE(app.log().has(Error, one.error)) << one.error;
    }
}

TEST(StoryModel, TurnsThePositionOfAnOldSaveIntoWatchedActionsOnce) {
    LevelApp app;
    StoryManager story;
    addTwoChapters(story);
    auto& state = Player::Instance()->State();
    // An old save knows only a position: episode, chapter, and the action within the chapter
    // counted from 0. It is used only while no action is recorded as watched.
    const auto watchedFrom = [&](Core::GameShared::StoryProgress position) {
        state.StoryProgress = position;
        story.RefreshCompletedActions(state);
        return Ids(state.WatchedCutscenes.begin(), state.WatchedCutscenes.end());
    };
    EXPECT_EQ(watchedFrom({1, 3, 0}), Ids());
    EXPECT_TRUE(app.log().has(Error, "Invalid episode/chapter number"));
    // The second chapter has the actions 7, 8 and 9 at 0 to 2, so 3 is just past its end. Nothing
    // is recorded, and the list stays empty for the next attempt.
    EXPECT_EQ(watchedFrom({1, 2, 3}), Ids());
    EXPECT_TRUE(app.log().has(Error, "Required chapter has 3 actions"));

    const Ids upToEight = {1, 2, 3, 5, 6, 4, 7, 8};
    // Position 1 of chapter 2 is action 8. Everything up to it in the order of AllActions() counts
    // as watched, both sides of the fork included.
    EXPECT_EQ(watchedFrom({1, 2, 1}), upToEight);
    EXPECT_EQ(idsOf(story.CollectedItems()), (Ids{21, 22, 23}));
    EXPECT_EQ(story.GetLastWatchedActionId(), 8);
    // This position would add 9, but the list is no longer empty and therefore wins.
    EXPECT_EQ(watchedFrom({1, 2, 2}), upToEight);
}

TEST(StoryModel, ACloneOfAChapterSharesOnlyItsAlternatives) {
    LevelApp app;
    StoryManager story;
    addTwoChapters(story);
    const auto chapter = story.GetChapterData(1, 1), clone = chapter->Clone();
    const auto originals = chapter->Actions(), copies = clone->Actions();
    ASSERT_EQ(idsOf(copies), idsOf(originals));
    for (std::size_t i = 0; i < copies.size(); ++i) {
        EXPECT_NE(copies[i], originals[i]);
        // The alternatives of a copy are still the original actions, so do not expect them among
        // the copies.
        EXPECT_EQ(copies[i]->AlternativeActions(), originals[i]->AlternativeActions());
        EXPECT_FALSE(copies[i]->Chapter);
    }
    // 3 and 4 both lead to 5. The copy has to make 5 once and let the branches meet again, not
    // give each branch its own.
    const auto& fork = copies[1]->NextActions();
    EXPECT_EQ(fork[0]->NextAction(), fork[1]->NextAction());
    EXPECT_NE(clone->NotebookEntry(), chapter->NotebookEntry());

    // The picture is copied down to its pixels: a texture of its own with the same content.
    const auto picture = originals[1]->Lead()->Icon(), copied = copies[1]->Lead()->PreviewImage();
    EXPECT_NE(copied->texture(), picture->texture());
    EXPECT_TRUE(copied->texture()->pixels() == picture->texture()->pixels());
    EXPECT_EQ(copied->size(), picture->size());
}

TEST(StoryModel, NeverPicksTheSameBackgroundTwiceInARow) {
    LevelApp app;
    StoryManager story;
    story.InitActions();
    // The width serves as the name of a picture: one of width 3 is written as bg_3.png, and pick()
    // answers 3 for it, or 0 if no texture came.
    const auto addPicture = [&](int width) {
        story.LevelBackgrounds.push_back("bg_" + Base::toText(width) + ".png");
        Engine::Files::write(Engine::Folders::temporaryCache() + "/" + story.LevelBackgrounds.back(),
                             Engine::makeAsset<Engine::Texture>("Picture", width, 1)->png());
    };
    const auto pick = [&] {
        const auto texture = story.LoadRandomBackgroundTexture();
        return texture ? texture->width() : 0;
    };
    EXPECT_EQ(pick(), 0);
    addPicture(3);
    // Braces evaluate from left to right, so the picks are compared in the order they were made.
    // With a single picture the second pick would repeat it and gives nothing instead.
    EXPECT_EQ((Ids{pick(), pick()}), (Ids{3, 0}));
    addPicture(4);
    // Two pictures can only alternate. The first has to be 4, because 3 was the last one shown,
    // even with an empty pick in between.
    EXPECT_EQ((Ids{pick(), pick(), pick(), pick()}), (Ids{4, 3, 4, 3}));

    story.ClearBackgrounds();
    story.LevelBackgrounds = {"gone.png"};
    EXPECT_EQ(pick(), 0);
}

TEST(StoryModel, DeliveredLinesReplaceThoseThatShip) {
    LevelApp app;
    StoryManager story;
    const auto dialogue = Engine::makeAsset<DialogueData>("talk");
    setField(dialogue, "m_dialugue", DialogueData::Dialogue{{{.text = "shipped"}}});
    // Takes a file the whole way, from disk through the loader into the same dialogue asset, so
    // each call builds on what the calls before it have left there.
    const auto firstLineAfter = [&](const std::string& file) {
        const std::string path = Engine::Folders::temporaryCache() + "/dialogues.json";
        Engine::Files::write(path, file);
        story.LoadCachedDialogues(path);
        story.UpdateDialogues({dialogue});
        return dialogue->Dialugue().lines.at(0).text;
    };
    // The unknown emotion name sits in another dialogue, yet it discards the whole file, and
    // "talk" keeps its line.
    EXPECT_EQ(firstLineAfter(R"({"talk": {"lines": [{"text": "half"}]}, "z": {"lines": [{"emotion": "No"}]}})"),
              "shipped");
    EXPECT_TRUE(app.log().has(Error, "Failed to load cached dialogues"));
    // An emotion given as an unknown number, unlike an unknown name, is let through.
    EXPECT_EQ(firstLineAfter(R"({"talk": {"lines": [{"text": "first", "emotion": 99}]}})"), "first");
    // A file that does not mention the dialogue leaves the line delivered earlier. An empty entry,
    // as in the last check, brings back the shipped one, which must therefore be remembered.
    EXPECT_EQ(firstLineAfter(R"({"other": {}})"), "first");
    EXPECT_EQ(firstLineAfter(R"({"talk": {"lines": [{"text": "later"}]}})"), "later");
    EXPECT_EQ(firstLineAfter(R"({"talk": {}})"), "shipped");
}

TEST(StoryModel, AToolCanWriteLines) {
    DialogueData::Dialogue dialogue;
    const std::string ofNothing = dialogue.GetHash();
    dialogue.GetOrCreateLine(1).SetTextLocKey("DIALOGUES/b");
    dialogue.GetOrCreateLine(0).SetTextLocKey("a");
    ASSERT_EQ(dialogue.lines.size(), 2u);
    // The text is stored without the prefix and TextLocKey() puts it in front: "a" reads as
    // "DIALOGUES/a", and "DIALOGUES/b" is kept as "b".
    EXPECT_EQ(dialogue.lines[0].TextLocKey() + " " + dialogue.lines[1].text, "DIALOGUES/a b");
    EXPECT_NE(dialogue.GetHash(), ofNothing);
    EXPECT_THROW(dialogue.GetOrCreateLine(-1), std::out_of_range);
}

TEST(StoryModel, FindsPortraitsByEmotionOrCustomName) {
    using enum DialogueEmotionData::CharacterEmotion;
    LevelApp app;
    const auto sad = Engine::make("sad"), smug = Engine::make("smug"), sly = Engine::make("sly");
    const auto data = Engine::makeAsset<DialogueEmotionData>("Emotions");
    setField(data, "m_emotions",
             std::vector<DialogueEmotionData::EmotionConfig>{
                 {Sad, sad, ""}, {Custom, smug, "smug"}, {Custom, sly, "sly"}, {NoPortrait, sad, ""}});
    // The name counts only for Custom. There case does not matter, an empty name takes the first
    // custom portrait, and an unknown one finds nothing. NoPortrait finds nothing even though the
    // table has a row for it.
    EXPECT_EQ(data->FindEmotionPortrait(Sad, "sly"), sad);
    EXPECT_EQ(data->FindEmotionPortrait(Custom, "SLY"), sly);
    EXPECT_EQ(data->FindEmotionPortrait(Custom, ""), smug);
    EXPECT_FALSE(data->FindEmotionPortrait(Custom, "shy"));
    EXPECT_FALSE(data->FindEmotionPortrait(NoPortrait, ""));
}

TEST(StoryModel, KeepsOneSceneBundleAndTheChapters) {
    LevelApp app;
    StoryManager story;
    loadShippedStory(app, story);
    const auto load = [&](const std::string& name) {
        Ref<Engine::Bundle> loaded;
        story.LoadCutsceneBundle(name, [&](Ref<Engine::Bundle> bundle) { loaded = bundle; });
        app.run(0.1f);
        return loaded;
    };
    const auto intro = load("cutscene_intro");
    ASSERT_TRUE(intro);
    EXPECT_EQ(load("cutscene_intro"), intro);
    // The bundle with the chapters is refused as a scene, and the refusal leaves the current scene
    // loaded.
    EXPECT_FALSE(load("cutscenes_data"));
    EXPECT_TRUE(app.log().has(Error, "Invalid cutscene bundle name"));
    EXPECT_TRUE(intro);

    EXPECT_TRUE(load("cutscene_episode1_chapter1"));
    // The reference is still held here but turns false, because loading the next scene has
    // unloaded its bundle. The chapters must survive that.
    EXPECT_FALSE(intro);
    EXPECT_EQ(story.AllChapters().front()->FirstAction()->Id(), 1);
    EXPECT_TRUE(story.GetEpisodeImage(1));
}

TEST(StoryModel, NamesOfADeliveredConfigurationLeadNowhereElse) {
    LevelApp app;
    StoryConfiguration& config = Dunmere::CareerApp::config().storyConfig;
    // Changed before the load, which reads these names. Each of the two now holds a path instead
    // of a plain name and has to be refused, even where a real bundle name follows it.
    config.episodes[0].chapters[4].chapterDataName = "../cutscenes_data/intro";
    config.characters[0].assetBundleName = "../Bundles/" + config.characters[0].assetBundleName;
    StoryManager story;
    loadShippedStory(app, story);
    EXPECT_TRUE(app.log().has(Error, "Could not extract ../cutscenes_data/intro"));
    EXPECT_EQ(story.AllChapters().size(), 5u);
    EXPECT_FALSE(story.FindCharacterEmotions(config.characters[0].id));
    // A bad name costs only its own character; the others keep their portraits.
    EXPECT_TRUE(story.FindCharacterEmotions(config.characters[1].id));

    config.intro = {}; // which counts as no story
    // Without an intro the configuration is passed over as a whole, so the shipped name is back in
    // place of the one changed above.
    EXPECT_EQ(StoryManager::Data()->AllChapters().back().chapterDataName, "episode1_chapter5");
}

} // namespace Highfold
