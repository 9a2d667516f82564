// What the story maker has written keeps the rules on which playing, paying and the journal rely.
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/localization/localized_text.h"
#include "client/story/content/cutscene_chapter_resources.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/armature_track.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/text_tracks.h"
#include "client/support/career_app.h"
#include "client/support/story_reader.h"
#include "client/world/world_tutorials/ftue_manager.h"
#include "core/board/config/level_configuration.h"
#include "engine/content/assets.h"
#include "engine/device/screen.h"
#include "engine/drawing/scene/camera.h"
#include "engine/input/box_collider.h"
#include "engine/interface/image.h"
#include "engine/sound/sound_events.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <set>

namespace Highfold {

namespace {

using Dunmere::Player;
using Kesmar::UI::Localizer;
using StoryAction = Ref<CutsceneActionData>;

// Goes through the Player singleton, so each test sets up an app before its first call.
StoryManager& shippedStory() { return Player::Instance()->StoryManager(); }
bool isGo(StoryAction action) { return action->ActionType() == CutsceneActionType::Go; }

void expectText(const std::string& key) { EXPECT_TRUE(Localizer::HasLocalization(key)) << key; }

// Without becoming much smaller than the template has it.
void expectFits(const std::string& key, std::string_view box, std::string_view path) {
    // A text that the template has at size 40 is measured at 30, and must fit at that size.
    constexpr float Readable = 0.75f;
    const auto text = Dunmere::below(Engine::Assets::get<Engine::UiRect>(box), path)->get<Engine::SdfText>();
    Vector2 room = text->get<Engine::UiRect>()->sizeDelta();
    // A rect whose anchors differ stores its size as a difference from its parent, so the
    // differences are added up to the first ancestor with a size of its own: a text of -20 in a
    // panel of 300 has room for 280. This holds for anchors that span the whole parent, and needs
    // such an ancestor to exist.
    for (auto rect = text->get<Engine::UiRect>(); rect->anchorMin() != rect->anchorMax();) {
        rect = Engine::as<Engine::UiRect>(rect->parent());
        room += rect->sizeDelta();
    }
    Engine::TextStyle style = text->style();
    style.size *= Readable;
    // The words are wrapped at the room's width and looked up in the locale set at the moment, so
    // a caller that wants another language sets it first.
    const Vector2 size = Engine::TextLayout::measure(Localizer::Localize(key), style, room.x);
    EXPECT_TRUE(size.x <= room.x && size.y <= room.y) << Localizer::Localize(key) << " is too long for " << box;
}

void expectComplete(Ref<JournalItemData> item) {
    EXPECT_TRUE(item->IsValidId() && item->Icon() && item->JournalImage()) << item->name();
    expectText(item->NameLocKey());
    expectText(item->DescriptionLocKey());
}

// A fork is the set of actions that one action offers together. For A, B and C the alternatives of
// B must be A and C, in that order, and the three must meet again in the same next action. Each
// branch costs something, and none may carry a lead.
void expectSoundFork(const CutsceneActionData::Actions& fork) {
    for (const StoryAction& action : fork) {
        SCOPED_TRACE(action->name());
        auto others = fork;
        std::erase(others, action);
        EXPECT_EQ(action->AlternativeActions(), others);
        EXPECT_TRUE(action->Cost().amount > 0 && !action->Lead());
        // The first half matters: without it, branches that all end in nothing would count as
        // meeting again.
        EXPECT_TRUE(action->NextAction() && action->NextAction() == fork.front()->NextAction());
    }
}

// The world with the scene of the chapter that is the test's parameter; 0 is the intro.
class AuthoredScene : public testing::TestWithParam<int> {
protected:
    void SetUp() override {
        // The parameter is an index into the chapters, and at() throws for one that does not exist
        // instead of reading past the end.
        chapter = shippedStory().AllChapters().at(std::size_t(GetParam()));
        // The reader is placed before the action that follows the chapter's first. The intro needs
        // no such step, as the scene is there once the app has started. The scene is fetched only
        // after this, so that it is the right chapter's.
        if (GetParam() > 0) Dunmere::StoryReader(app).standBefore(chapter->FirstAction()->NextActions()[0]->Id(), 0);
        scene = CutsceneController::Instance();
        // A fatal failure in SetUp keeps the test body from running, so the tests can use scene
        // and timeline without checking them.
        ASSERT_TRUE(scene);
        timeline = scene->get<Engine::Director>()->timeline;
    }

    // Those of the root timeline's tracks, up to the beginning of the next action.
    template<class Marker> std::vector<Ref<Marker>> markersOf(StoryAction action) const {
        // The stretch includes its start but not its end, so a marker at the very moment the next
        // action begins belongs to that next action.
        const auto [start, end] = stretchOf(action);
        std::vector<Ref<Marker>> found;
        for (const Ref<Engine::Track>& track : timeline->tracks) {
            for (const Ref<Engine::Marker>& any : track->markers) {
                const auto marker = Engine::as<Marker>(any);
                if (marker && marker->time >= start && marker->time < end) found.push_back(marker);
            }
        }
        // Markers are collected track by track, so they are out of order until here. Callers rely
        // on back() being the latest; those at the same time keep the order of their tracks.
        std::ranges::stable_sort(found, {}, [](const auto& marker) { return marker->time; });
        return found;
    }
    std::pair<double, double> stretchOf(StoryAction action) const {
        // The value past the timeline's end gives the last action an end too. With markers at 0, 4
        // and 9 on a timeline of length 12, the action at 4 gets 4 to 9 and the one at 9 gets 9 to
        // 13.
        std::vector<double> starts = {timeline->length() + 1};
        double own = -1;
        for (const Ref<Engine::Marker>& marker : timeline->markers) {
            starts.push_back(marker->time);
            // Relies on the timeline's own markers all being ActionMarkers; signals and dialogues
            // belong on the tracks.
            if (Engine::as<ActionMarker>(marker)->Data() == action) own = marker->time;
        }
        EXPECT_GE(own, 0) << action->name() << " has no marker";
        std::erase_if(starts, [own](double time) { return time <= own; });
        return {own, std::ranges::min(starts)};
    }

    void expectPortrait(const std::string& who, DialogueData::CharacterEmotion emotion, const std::string& name) {
        const auto emotions = shippedStory().FindCharacterEmotions(who);
        // Comes before the case without a portrait, so even a speaker who shows none must be known
        // to the story. A failure leaves only this helper, and the test goes on with the next
        // line.
        ASSERT_TRUE(emotions) << who;
        if (emotion == DialogueData::CharacterEmotion::NoPortrait) return;
        const auto portrait = emotions->FindEmotionPortrait(emotion, name);
        ASSERT_TRUE(portrait) << who;
        // Building a portrait shows that it can be built, and is done once per character and
        // portrait in a test, however many lines use it.
        if (portraitsTried.insert(who + portrait->name()).second) Engine::destroy(Engine::instantiate(portrait));
    }
    static void expectFitsItsBox(const DialogueData::DialogueLine& line) {
        const auto box = Engine::Assets::get<Engine::UiRect>(
            line.HasFeaturedImage() ? "/templates/cutscene/FeaturedTextBox" : "/templates/cutscene/TextBox");
        const auto text = box->child("Text")->get<Kesmar::UI::LocalizedSdfText>();
        // The text's own size is a difference from the box, usually negative, so the sum is the
        // width at which the words wrap.
        const float width = box->sizeDelta().x + text->get<Engine::UiRect>()->sizeDelta().x;
        const auto heightOf = [&](std::string_view words) {
            return Engine::TextLayout::measure(words, text->style(), width).y;
        };
        const std::string words = Localizer::Localize(line.TextLocKey());
        // The limit is three lines, measured from a sample in the same style so that it follows
        // the template's font. The extra 1 absorbs rounding.
        EXPECT_LE(heightOf(words), heightOf("1\n2\n3") + 1) << words;
    }

    // What of the HUD lies on a hotspot, or that it is not on the screen. Empty if all is well.
    std::string obstacleOf(Ref<CutsceneActionHotspot> hotspot) {
        // Tries nine points, three by three, at 0.8 of the half size: a collider 100 wide is
        // probed at -40, 0 and 40 from its centre. The first point that is off the screen or under
        // a HUD image that is not fully transparent decides the answer.
        const Vector2 half = hotspot->get<Engine::BoxCollider>()->size * 0.5f;
        const Engine::Rect screen{{}, Engine::Screen::size()};
        for (const float x : {-0.8f, 0.f, 0.8f}) { // the ring is smaller than what takes taps
            for (const float y : {-0.8f, 0.f, 0.8f}) {
                const Vector3 place = hotspot->transform()->toWorld().point({half.x * x, half.y * y, 0});
                const Vector2 point(scene->CutsceneCamera()->worldToScreen(place));
                if (!screen.contains(point)) return "the edge of the screen";
                for (const auto& image : app.find("HUD")->getAllInChildren<Engine::Image>()) {
                    const auto rect = image->get<Engine::UiRect>();
                    if (image->colour().a > 0 && rect->rect().contains(*rect->fromScreen(point))) return image->name();
                }
            }
        }
        return "";
    }

    // Declared first, so it is built before the references below and destroyed after them.
    Dunmere::CareerApp app{Dunmere::GameOptions{.hasStory = true}};
    Ref<CutsceneChapterData> chapter;
    Ref<CutsceneController> scene;
    Ref<Engine::Timeline> timeline;
    std::set<std::string> portraitsTried;
};

} // namespace

// Ids that are wrong or taken are errors of the login, and fail every test.
TEST(AuthoredStory, HasChaptersThatCanBeEnteredAndCompleted) {
    Dunmere::LevelApp app;
    // The loops below see only what the player's story holds, so a chapter that is in the data but
    // did not get there would otherwise go unnoticed.
    ASSERT_EQ(shippedStory().AllChapters().size(), StoryManager::Data()->AllChapters().size());
    for (const auto& item : shippedStory().AllItems()) expectComplete(item);

    for (const auto& chapter : shippedStory().AllChapters()) {
        SCOPED_TRACE(chapter->name());
        const auto actions = chapter->Actions();
        EXPECT_TRUE(chapter->FirstAction()->AutoPlay());
        for (const StoryAction& action : actions) {
            SCOPED_TRACE(action->name());
            EXPECT_EQ(action->CutsceneName(), chapter->FirstAction()->CutsceneName());
            // Progress is what was paid, except for the action that leads on to another place,
            // which gives none whatever it costs.
            EXPECT_EQ(action->ProgressPoints(), isGo(action) ? 0 : action->Cost().amount);
            EXPECT_LE(action->Cost().amount, 3);
            if (!action->AutoPlay()) expectText(action->ActionNameLocKey());
            if (action->NextActions().size() > 1) expectSoundFork(action->NextActions());
        }
        // Episode 0 has no leads, notebook entry or closing Go action to count, so only the rules
        // above apply to it.
        if (chapter->EpisodeNumber() == 0) continue;

        const auto count = [&](auto isMeant) { return std::ranges::count_if(actions, isMeant); };
        EXPECT_EQ(count([](StoryAction action) { return bool(action->Lead()); }), 5);
        // As progress equals cost, a lead is thereby always something the player has paid for.
        EXPECT_EQ(count([](StoryAction action) { return action->Lead() && action->ProgressPoints() == 0; }), 0);
        EXPECT_GT(count([](StoryAction action) { return action->NextActions().size() > 1; }), 0);
        EXPECT_TRUE(chapter->NotebookEntry());
        EXPECT_EQ(count(isGo), 1);
        // The only Go action must be the chapter's last, with a single way to it, and the action
        // before it must give progress. The size is asserted because front() on an empty list is
        // undefined.
        const StoryAction go = chapter->LastAction();
        ASSERT_TRUE(isGo(go));
        ASSERT_EQ(go->Parents.size(), 1u);
        EXPECT_GT(go->Parents.front()->ProgressPoints(), 0);
    }
}

// The guide leads through them with the star of one level each.
TEST(AuthoredStory, BeginsWithFourSingleActionsOfOneStar) {
    Dunmere::LevelApp app;
    StoryAction action = shippedStory().GetChapterData(1, 1)->FirstAction();
    // The chapter's first action plays by itself and is not counted; the four checked are those
    // after it.
    for (int paid = 0; paid < 4; ++paid) {
        action = action->NextAction();
        ASSERT_TRUE(action);
        EXPECT_EQ(action->Cost().amount, 1);
    }
}

TEST(AuthoredStory, CostsNoMoreThanTheLevelsGive) {
    // Indexed by chapter number: the level by which the stars won must pay for that chapter and
    // all before it.
    constexpr int CompleteByLevel[] = {0, 10, 25, 45, 70, 100};
    Dunmere::LevelApp app;
    const MasterConfiguration& config = *Player::Instance()->MasterConfig();
    const auto starsOf = [&](int number) -> std::int64_t {
        if (number > config.clientConfig.endOfContentLevelLimit) return 1;
        // Levels count from 1 here but from 0 in their ids. Past the end of the content no level
        // is loaded, and one star is assumed; a level whose rewards hold no stars gives 0.
        const auto level =
            Player::Instance()->State().LoadLevel(LevelId::Make(Core::GameShared::LevelPackOrderId::Saga, number - 1));
        for (const ConsumableBalance& reward :
             config.economyConfig.GetLevelRewards(LevelDifficultyLabel(level->difficultyLabel))) {
            if (reward.type == ConsumableType::Stars) return reward.amount;
        }
        return 0;
    };

    // Fatal, because a chapter more than the table has would read past its end.
    ASSERT_EQ(shippedStory().AllChapters().size(), std::size(CompleteByLevel));
    // Both sums run on through the chapters, so stars left over from one chapter help to pay for
    // the next. For chapter 2, levels 1 to 25 are set against the costs of chapters 0, 1 and 2.
    std::int64_t cost = 0, earned = 0;
    int played = 0;
    for (const auto& chapter : shippedStory().AllChapters()) {
        for (const StoryAction& action : chapter->Actions()) cost += action->Cost().amount;
        while (played < CompleteByLevel[chapter->ChapterNumber()]) earned += starsOf(++played);
        EXPECT_GE(earned, cost) << chapter->name();
    }
    // Pins the total, so that a changed cost is noticed even while the levels still cover it.
    EXPECT_EQ(cost, 112);
}

TEST_P(AuthoredScene, EndsEachActionAfterItsDialoguesAndItems) {
    const auto guide = app.find<FTUE::FTUEManager>();
    int triggers = 0;
    for (const StoryAction& action : chapter->Actions()) {
        SCOPED_TRACE(action->name());
        const auto signals = markersOf<Engine::SignalEmitter>(action);
        const auto isEnd = [](const auto& emitter) { return emitter->signal->name() == "EndOfAction"; };
        // Fatal, since back() below needs at least one signal.
        ASSERT_EQ(std::ranges::count_if(signals, isEnd), 1);
        EXPECT_TRUE(isEnd(signals.back()));
        // More than three frames must lie between the end signal and the next action, at 30 frames
        // a second a tenth of a second, so that the signal is not passed over into the action that
        // follows.
        EXPECT_GT(stretchOf(action).second, signals.back()->time + 3 / timeline->frameRate);
        if (GetParam() > 0) {
            EXPECT_TRUE(markersOf<JournalItemSignalEmitter>(action).empty());
        }

        const auto dialogues = markersOf<DialogueSignalEmitter>(action);
        for (const auto& emitter : dialogues) {
            EXPECT_TRUE(
                emitter->Data()->name().starts_with("dialogue_" + std::to_string(action->Id()) + "_")); // unique
            for (int line = 0; line < std::ssize(emitter->Data()->Dialugue().lines); ++line) {
                if (!guide->IsCutsceneTutorialTrigger(emitter->Data()->name(), line)) continue;
                // A line that starts a tutorial may stand only in an action that plays by itself,
                // and in its last dialogue.
                EXPECT_TRUE(action->AutoPlay() && emitter == dialogues.back());
                ++triggers;
            }
        }
    }
    // The guide knows its trigger by the dialogue's name and line number, so renaming that
    // dialogue or moving its line shows up here as 0 for the intro.
    EXPECT_EQ(triggers, GetParam() == 0 ? 1 : 0);
}

TEST_P(AuthoredScene, HasAllThatItsLinesName) {
    using Style = DialogueData::CharacterNameStyle;
    for (const StoryAction& action : chapter->Actions()) {
        for (const auto& emitter : markersOf<DialogueSignalEmitter>(action)) {
            for (const DialogueData::DialogueLine& line : emitter->Data()->Dialugue().lines) {
                SCOPED_TRACE(line.text);
                expectText(line.TextLocKey());
                // The plain alias has one key for everybody. A custom alias uses the character
                // field as the end of its key, so "Baker" needs CHARACTERS/CUSTOM_ALIASES/Baker.
                // Other lines use the character's own name.
                expectText(line.nameStyle == Style::Alias         ? DialogueData::ALIAS_CHARACTER_KEY
                           : line.nameStyle == Style::CustomAlias ? "CHARACTERS/CUSTOM_ALIASES/" + line.character
                                                                  : line.CharacterLocKey());
                // The alias changes only the name that is shown: the portrait is still looked up
                // by the character field, which must therefore be known to the story in each
                // style.
                expectPortrait(line.character, line.emotion, line.customEmotion);
                if (line.HasSecondCharacter())
                    expectPortrait(line.secondCharacter, line.secondCharacterEmotion,
                                   line.secondCharacterCustomEmotion);
                EXPECT_TRUE(!line.HasReferenceImage() ||
                            scene->Resources()->FindReferenceImage(line.referenceImageName));
                EXPECT_TRUE(!line.HasFeaturedImage() || scene->Resources()->FindFeaturedImage(line.featuredImageName));
            }
        }
    }
}

TEST_P(AuthoredScene, HasTextsThatFitTheirBoxes) {
    // People are shown in the journal itself with name and description, other items in a popup of
    // their own, where only the description is measured.
    const auto expectFitting = [](Ref<JournalItemData> item) {
        if (item->Type() == JournalItemData::ItemType::Character) {
            expectFits(item->NameLocKey(), "/templates/journal/JournalPopup", "Panel/People/Name");
            expectFits(item->DescriptionLocKey(), "/templates/journal/JournalPopup", "Panel/People/Description");
        } else {
            expectFits(item->DescriptionLocKey(), "/templates/journal/JournalItemPopup", "Panel/Description/Text");
        }
    };
    // The locale is switched on the shared Localizer because the helpers look the words up there.
    // Lengths differ by language, so each text is measured in each of them.
    for (const std::string& locale : Localizer::Instance()->Locales()) {
        Localizer::Instance()->SetLocale(locale);
        if (chapter->NotebookEntry()) expectFitting(chapter->NotebookEntry());
        for (const StoryAction& action : chapter->Actions()) {
            SCOPED_TRACE(action->name());
            if (action->HasName())
                expectFits(action->ActionNameLocKey(), "/templates/cutscene/ActionCard", "Card/Name");
            if (action->Lead()) expectFitting(action->Lead());
            for (const auto& emitter : markersOf<DialogueSignalEmitter>(action)) {
                for (const DialogueData::DialogueLine& line : emitter->Data()->Dialugue().lines) expectFitsItsBox(line);
            }
        }
    }
}

TEST_P(AuthoredScene, HasAllThatItsTracksName) {
    // Directors nested in the scene have timelines of their own, so these are checked along with
    // the root one.
    for (const auto& director : scene->getAllInChildren<Engine::Director>()) {
        for (const Ref<Engine::Track>& track : director->timeline->tracks) {
            SCOPED_TRACE(track->object);
            // A track names its object by a path below the scene, and "." stands for the scene
            // itself.
            const auto object = track->object == "." ? scene->object() : Dunmere::below(scene, track->object);
            for (const Ref<Engine::TimelineClip>& clip : track->clips) {
                // The clip is tried as each kind in turn, and the cast gives null for the others.
                // Clip texts are stored without the DIALOGUES/ prefix that their keys have.
                if (const auto bubble = Engine::as<SpeechBubbleClip>(clip)) expectText("DIALOGUES/" + bubble->Text);
                if (const auto subtitle = Engine::as<SubtitleClip>(clip)) expectText("DIALOGUES/" + subtitle->Text);
                if (const auto sound = Engine::as<Engine::SoundClip>(clip)) {
                    EXPECT_TRUE(Engine::SoundEvents::current()->hasEvent(sound->event)) << sound->event;
                }
                if (const auto motion = Engine::as<ArmatureClip>(clip)) {
                    const auto skeleton = object->get<Engine::SkeletonAnimation>()->data;
                    EXPECT_TRUE(skeleton->animations.contains(motion->animationName)) << motion->animationName;
                }
            }
        }
    }
}

TEST_P(AuthoredScene, ShowsEachHotspotClearOfTheHud) {
    const auto hotspots = scene->getAllInChildren<CutsceneActionHotspot>(Engine::See::All);
    const auto idOf = [](const auto& hotspot) { return hotspot->NextActionId(); };
    // An action the player has to choose needs exactly one hotspot, as two would compete for the
    // same id; one that plays by itself must have none.
    for (const StoryAction& action : chapter->Actions())
        EXPECT_EQ(std::ranges::count(hotspots, action->Id(), idOf), action->AutoPlay() ? 0 : 1) << action->name();
    if (hotspots.empty()) return;

    // From 4:3 through about 16:9 to about 20:9, all at the same height, since the HUD and the
    // camera's view shift with the width.
    for (const Vector2 screen : {Vector2(1000, 750), Vector2(1334, 750), Vector2(1667, 750)}) {
        Engine::Screen::set(screen);
        app.run(0.1f);
        for (const StoryAction& action : chapter->Actions()) {
            // Jumps to where the action begins and lets the scene run briefly, so that camera and
            // hotspots stand where they do at that point of the story.
            scene->SetTimeByMarker(action->Id(), true);
            app.run(0.05f);
            // Hotspots can be offered both for what follows an action and for its alternatives, so
            // both are checked from the same view.
            for (const auto* offers : {&action->NextActions(), &action->AlternativeActions()}) {
                for (const StoryAction& offered : *offers) {
                    if (offered->AutoPlay()) continue;
                    EXPECT_EQ(obstacleOf(*std::ranges::find(hotspots, offered->Id(), idOf)), "")
                        << offered->name() << " after " << action->name() << ", " << screen.x << " wide";
                }
            }
        }
    }
}

// The end is exclusive, giving chapters 0 to 5. A new chapter has to be added here as well as to
// the table of levels, or its scene is not tested.
INSTANTIATE_TEST_SUITE_P(AuthoredStory, AuthoredScene, testing::Range(0, 6));

} // namespace Highfold
