/*
 * Drives the journal popup and its neighbours through a running story app and checks what a player
 * would see in them. The fixture rewrites parts of the story data and the episode configuration.
 * Its tests then stand after a chosen action with chosen collected items, tap the journal button
 * and read the object tree of the open book. Progress, people and memories are thus compared
 * against two inputs, the last action and the list of items. The remaining tests use plainer apps
 * for the item popup, the end-of-story popups and case collections.
 */
#include "client/data/player.h"
#include "client/story/content/story_manager.h"
#include "client/story/journal/base_case_collection_view.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/story/journal/end_of_story_popups.h"
#include "client/story/journal/episode_view.h"
#include "client/story/journal/journal_button.h"
#include "client/story/journal/journal_item_popup.h"
#include "client/story/journal/journal_popup.h"
#include "client/story/journal/memories_view.h"
#include "client/support/set_field.h"
#include "client/support/story_app.h"
#include "client/world/action_hotspot_hud.h"
#include "core/meta/meta_game_host.h"
#include "engine/content/assets.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using namespace Highfold;
using Kesmar::UI::PopupHost;
using ItemType = JournalItemData::ItemType;

namespace {

// The chapters are copied by value before Reset, because they have to be added again afterwards.
// InitActions comes last, so that it runs over the complete list, the optional new chapter
// included.
void reindexStory(Ref<CutsceneChapterData> newChapter = nullptr) {
    StoryManager& story = Player::Instance()->StoryManager();
    const auto chapters = story.AllChapters();
    story.Reset();
    for (const auto& chapter : chapters) story.AddChapter(chapter);
    if (newChapter) story.AddChapter(newChapter);
    story.InitActions();
}

// The small story, in which lead 21 is a thing and 22 a notebook entry, with two people and a second episode to come.
class JournalApp : public StoryApp {
public:
    JournalApp() {
        StoryManager& story = Player::Instance()->StoryManager();
        // Gives actions 3 and 9 a person each. The reindexing has to follow, since the tests later
        // look up 31 and 32 through the manager.
        setField(story.FindCutsceneActionById(3), "m_lead", makeItem(31, ItemType::Character, "Coins"));
        setField(story.FindCutsceneActionById(9), "m_lead", makeItem(32, ItemType::Character, "Stars"));
        reindexStory();

        // The chained assignment yields a reference to the app's own storyConfig, so the edits
        // below change what the running app is configured with.
        StoryConfiguration& configuration = config().storyConfig = StoryManager::Data()->Config();
        if (configuration.intro.chapterDataName.empty()) configuration.intro.chapterDataName = "intro";
        configuration.episodes.Clear();
        for (const int number : {1, 2}) {
            EpisodeConfiguration episode;
            episode.episodeNumber = number;
            for (const int chapter : {1, 2}) episode.chapters.Add({number, chapter, "chapter", {}});
            configuration.episodes.Add(episode);
        }
    }

    // One string serves as asset name, item name and icon file. The icon must be set before the
    // journal image, which is read back from it; that is why tests can compare a photo with
    // Icon(). It is static, so a test can make an item without building this app.
    static Ref<JournalItemData> makeItem(int id, ItemType type, const std::string& icon) {
        const auto item = Engine::makeAsset<JournalItemData>(icon);
        setField(item, "m_id", id);
        setField(item, "m_type", type);
        setField(item, "m_name", icon);
        setField(item, "m_icon", Engine::Assets::get<Engine::Sprite>("/art/icons/" + icon));
        setField(item, "m_journalImage", item->Icon());
        return item;
    }

    // Closing all popups first lets a test open the book several times. The items are written
    // straight into the state, so they need not match what the actions up to lastAction would have
    // brought, and their order is up to the test.
    void open(int lastAction, const GenericList<std::int32_t>& items) {
        PopupHost::CloseAll();
        Player::Instance()->GetMetaGame()->State().CollectedItems = items;
        standAfter(lastAction, 5);
        tapAt(*this, find<JournalButton>(), "Body/Button");
        journal = waitFor<JournalPopup>();
    }
    void turnTo(const std::string& page) { // by the end of its ribbon, which sticks out of the book
        tap(onScreen(below(journal, "Panel/Ribbons/" + page)) + Vector2(0, 30));
        run(0.1f);
    }
    // Searches the book anew at each call. Ask again after turning a page or choosing a tab
    // instead of keeping an earlier result.
    template<class T> std::vector<Ref<T>> all() { return journal->getAllInChildren<T>(); }
    template<class T> void tapNumber(std::size_t index) {
        tap(onScreen(all<T>().at(index)->object()));
        run(0.1f);
    }
    bool shows(std::string_view path) { return below(journal, path)->isActive(); }

    // A letter for each slot: a Lead, or an empty one with a Reward or without (?).
    std::string slots() {
        std::string text;
        for (const auto& slot : all<Clue>()) {
            const bool isFilled = bool(slot->getInChildren<LeadProgressImage>());
            // The question mark must show exactly when no lead image is present, so each call also
            // checks this for every slot it reads.
            EXPECT_NE(slot->QuestionMarkIcon()->isActive(), isFilled);
            // The reward marker is tested first: a filled slot that still showed its marker would
            // read R, not L. An L therefore also proves that the marker is gone.
            text += slot->Reward()->isActive() ? 'R' : isFilled ? 'L' : '?';
        }
        return text;
    }

    Ref<JournalPopup> journal;
};

TEST(Journal, OpensAtTheCurrentChapterAndShowsEarlierOnes) {
    JournalApp app;
    app.open(8, {21, 31, 22});
    // Action 8 lies in the second chapter, which opens by itself. None of the three items belongs
    // to its six slots, hence no L and 0%.
    EXPECT_EQ(app.slots(), "R?R?RR");
    EXPECT_EQ(textAt(app.journal, "Panel/Episode/Progress/Percent"), "0%");
    EXPECT_EQ(app.all<CutsceneActionHotspotView>().size(), 1);
    EXPECT_TRUE(below(app.all<ChapterTab>().at(0), "Completed")->isActive());

    app.tapNumber<ChapterTab>(0);
    // The three collected items fill the first, second and last slot. The chapter stands at 100%
    // although three slots stay empty, so the percentage does not count filled slots.
    EXPECT_EQ(app.slots(), "LLR?RL");
    EXPECT_EQ(textAt(app.journal, "Panel/Episode/Progress/Percent"), "100%");
    EXPECT_TRUE(app.all<CutsceneActionHotspotView>().empty());

    // The index counts lead images, not slots: 1 is the second L, which belongs to item 31.
    app.tapNumber<LeadProgressImage>(1);
    EXPECT_EQ(app.waitFor<JournalItemPopup>()->GetContent<Ref<JournalItemData>>("item")->Id(), 31);
}

TEST(Journal, KeepsLaterChaptersLockedAndLeadsToTheHotspotOfAnAction) {
    JournalApp app;
    app.open(3, {21, 31});
    app.tapNumber<ChapterTab>(1);
    // The tap on the second tab changes nothing, so the figures still belong to the first chapter:
    // 2 / 7 is 0.2857, shown as 29%.
    EXPECT_EQ(textAt(app.journal, "Panel/Episode/Progress/Percent"), "29%");
    // The right end of the fill stands 0.02 short of the exact share: 0.2857 - 0.02 = 0.2657.
    EXPECT_NEAR(below(app.journal, "Panel/Episode/Progress/Bar/Room/Fill")->get<Engine::UiRect>()->anchorMax().x,
                2.f / 7 - 0.02f, 1e-4);

    // After action 3 the story forks, so two actions are offered at once. The second entry is
    // action 5, whose card must then appear in the world with the book closed.
    ASSERT_EQ(app.all<CutsceneActionHotspotView>().size(), 2);
    tapAt(app, app.all<CutsceneActionHotspotView>()[1], "Card/Buy");
    app.run(0.5f);
    EXPECT_TRUE(PopupHost::Empty());
    ASSERT_TRUE(app.actionHud());
    EXPECT_EQ(app.actionHud()->getInChildren<CutsceneActionHotspotView>()->ActionData()->Id(), 5);

    // Action 10 still has a hotspot in the world, which another test taps, but the book must not
    // offer it as a next step.
    app.open(9, {21, 31, 22, 32});
    EXPECT_TRUE(app.all<CutsceneActionHotspotView>().empty()) << "nothing follows the end of the story";
}

TEST(Journal, HasNoMarkersWithoutASchedule) {
    JournalApp app;
    // The schedule is emptied before the book is opened. Slots that would read R then read a
    // question mark, while the lead found stays.
    app.config().clientConfig.progressRewards->schedule.Clear();
    app.open(2, {21});
    EXPECT_EQ(app.slots(), "L?????");
}

TEST(Journal, ListsPeopleInTheOrderOfMeetingAndSkipsUnknownOnes) {
    JournalApp app;
    // The order is deliberate: 32 before 31 shows that the list follows the order of collecting,
    // not the ids. 999 exists nowhere and must cost an error in the log but no place in the list,
    // and 21 is not a person.
    app.open(8, {21, 999, 32, 31});
    app.turnTo("People");
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Item 999 not found"));
    EXPECT_FALSE(app.shows("Panel/Episode"));
    EXPECT_EQ(textAt(app.journal, "Panel/People/Title"), "People: 2 of 2");
    const auto photo = below(app.journal, "Panel/People/Photo")->get<Engine::Image>();
    StoryManager& story = Player::Instance()->StoryManager();
    // Without any tap the photo shows the person met first, here 32. The second child of the grid
    // then switches it to 31.
    EXPECT_EQ(photo->sprite(), story.FindItemById(32)->Icon());
    app.tap(onScreen(below(app.journal, "Panel/People/List/Grid")->transform()->child(1)->object()));
    EXPECT_EQ(photo->sprite(), story.FindItemById(31)->Icon());

    app.turnTo("Episode");
    // Coming back to a page must not leave a second set of tabs beside the first.
    EXPECT_EQ(app.all<ChapterTab>().size(), 2);
    // The items vanish while the book stays open, so the page has to read the state again when it
    // is turned to.
    Player::Instance()->GetMetaGame()->State().CollectedItems.Clear();
    app.turnTo("People");
    EXPECT_EQ(textAt(app.journal, "Panel/People/Title"), "People: 0 of 2");
    // The grid keeps a place for each of the two people even when neither has been met; only the
    // photo is hidden.
    EXPECT_EQ(below(app.journal, "Panel/People/List/Grid")->transform()->childCount(), 2);
    EXPECT_FALSE(app.shows("Panel/People/Photo"));
}

TEST(Journal, RemembersWhatWasFoundInStartedChapters) {
    JournalApp app;
    app.open(8, {21, 31, 22});
    app.turnTo("Memories");
    EXPECT_EQ(textAt(app.journal, "Panel/Memories/Completed"), "Cases solved: 0 of 2");
    ASSERT_EQ(app.all<EpisodeTab>().size(), 2);
    EXPECT_FALSE(app.all<EpisodeTab>()[1]->Toggle()->isInteractable());
    EXPECT_EQ(app.all<MemoriesChapterView>().size(), 1) << "the second has begun, but brought nothing yet";
    // Three items were collected, but two entries are expected, the first of them being 21.
    EXPECT_EQ(app.all<MemoriesChapterItem>().size(), 2);
    app.tapNumber<MemoriesChapterItem>(0);
    EXPECT_EQ(app.waitFor<JournalItemPopup>()->GetContent<Ref<JournalItemData>>("item")->Id(), 21);

    app.open(9, {21, 31, 22, 32});
    app.turnTo("Memories");
    // The second case already counts as solved after action 9, before the closing hotspot of
    // action 10 is tapped.
    EXPECT_EQ(textAt(app.journal, "Panel/Memories/Completed"), "Cases solved: 1 of 2");
    EXPECT_EQ(app.all<MemoriesChapterView>().size(), 2);
}

TEST(JournalItem, ShowsWhatSuitsItsKindAndOutlastsAHastyTap) {
    struct Case {
        ItemType type;
        bool isNew;
        std::string shown;
    };
    // The expected text joins the names of the active parts, each followed by a space, in the
    // order of the inner loop below. A new item gains a title, and a location shows none of the
    // four parts.
    const Case cases[] = {{ItemType::Lead, true, "LeadTitle Description "},
                          {ItemType::Lead, false, "Description "},
                          {ItemType::Character, true, "PersonTitle Picture/Name "},
                          {ItemType::Character, false, "Picture/Name "},
                          {ItemType::Location, true, ""}};
    CareerApp app;
    for (const Case& c : cases) {
        const auto popup = JournalItemPopup::Show(JournalApp::makeItem(1, c.type, "Coins"), c.isNew);
        std::string shown;
        for (const std::string part : {"LeadTitle", "PersonTitle", "Picture/Name", "Description"}) {
            if (below(popup, "Panel/" + part)->isActive()) shown += part + " ";
        }
        EXPECT_EQ(shown, c.shown);

        // The same tap is tried twice. About 0.3 seconds after opening it must be ignored, and
        // about 0.6 seconds after opening it must close the popup, so a change to the delay has to
        // stay between the two.
        app.run(0.3f);
        app.tap({20, 20});
        EXPECT_FALSE(PopupHost::Empty());
        app.run(0.3f);
        app.tap({20, 20});
        EXPECT_TRUE(PopupHost::Empty());
    }
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "MISSING OR EMPTY: INVENTORY/ITEMS/")); // its items have no texts
}

TEST(EndOfStory, IsRememberedSoThatANewChapterIsAnnouncedOnce) {
    StoryApp app;
    app.standAfter(9, 0);
    app.tapHotspot(10);
    tapAt(app, app.waitFor<EndOfStoryContentPopup>(), "Panel/Ok");
    // A second arrival must stay silent, because the end has been announced already.
    app.arrive();
    EXPECT_TRUE(PopupHost::Empty());

    // Action 11 in a third chapter continues the story beyond its former end. The story must be
    // reindexed before standing after action 9 again, or the manager would not know the chapter.
    const auto action = Engine::makeAsset<CutsceneActionData>("Action11");
    setField(action, "m_id", 11);
    const auto chapter = Engine::makeAsset<CutsceneChapterData>("Chapter3");
    setField(chapter, "m_firstAction", action);
    reindexStory(chapter);
    app.standAfter(9, 0);
    tapAt(app, app.waitFor<EndOfStoryContentNewContentPopup>(), "Panel/Ok");
    app.arrive();
    EXPECT_TRUE(PopupHost::Empty());
}

TEST(CaseCollection, IsCompletedOneItemBeforeItIsCombined) {
    CareerApp app;
    auto& chapter = app.config().progressionConfig.chapters[0];
    Core::GameShared::Collection collection;
    collection.id = chapter.quests[0].id;
    for (int i = 0; i < 3; ++i) {
        Core::GameShared::CollectionItem item;
        // Three quest ids are set apart from the collection's own, for example 150, 151 and 152
        // for a collection with id 100.
        item.questId = collection.id + 50 + i;
        collection.items.Add(item);
    }
    chapter.collections = GenericList<Core::GameShared::Collection>{collection};

    for (int found = 1; const auto& item : collection.items) {
        Player::Instance()->GetMetaGame()->State().CompletedQuests.Add(item.questId);
        // With three items, one found gives neither state, two give completed only, and three give
        // both. Completed therefore stays true once the collection is combined.
        EXPECT_EQ(BaseCaseCollectionView::IsCollectionCompleted(collection.id), found >= 2);
        EXPECT_EQ(BaseCaseCollectionView::IsCollectionCombined(collection.id), found == 3);
        ++found;
    }
    // An id without a collection must give false.
    EXPECT_FALSE(BaseCaseCollectionView::IsCollectionCompleted(collection.id + 1));
}

} // namespace
