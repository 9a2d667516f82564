// The events of the tutorials and of the story.
#include "client/data/configuration/game_data.h"
#include "client/data/player.h"
#include "client/level/flows/level_flow.h"
#include "client/services/analytics/reporting.h"
#include "client/story/content/story_manager.h"
#include "client/world/level_tutorials/ftue_data.h"

#include <algorithm>
#include <cstdio>

namespace Dunmere {
namespace Reporting {

using Core::GameShared::FTUEStep;

// How a step of the first session is reported.
struct FTUEStepInfo {
    FTUEStep step;
    const char* name;
    // A row that gives just a step and a name is reported as version 1, the same number that
    // LogLevelFTUEStep passes for the steps of levels.
    int version = 1;
};
// This table decides what LogFTUEStep reports. A step without a row here is dropped silently,
// before it is marked as logged.
static constexpr FTUEStepInfo FTUE_STEPS[] = {{FTUEStep::SplashPressPlay, "SplashPressPlay"}};

// The id of a level's step is this text followed by the level's label.
static constexpr Name<FTUEStep> LEVEL_FTUE_STEP_FORMAT[] = {
    {FTUEStep::StartLevelClicked, "StartLevelClicked_"},
    {FTUEStep::LevelLoaded, "LevelLoaded_"},
    {FTUEStep::LevelCompleted, "LevelCompleted_"},
};

// The precision in the format fills up with zeros but cuts nothing: 7 gives "007" and 1234 gives
// "1234". Sixteen characters hold any 32-bit int with its sign and the closing zero.
static std::string ThreeDigits(int number) {
    char text[16];
    std::snprintf(text, sizeof text, "%.3d", number);
    return text;
}

// An optional step ignores its funnel index and gets the fixed prefix "000_o". With the id "Intro"
// and index 12 the result is "012_Intro", or "000_o_Intro" when the step is optional.
static std::string GetTutorialStep(const std::string& tutorialId, int funnelIndex, bool isOptional) {
    return (isOptional ? "000_o" : ThreeDigits(funnelIndex)) + "_" + tutorialId;
}

static Args TutorialArgs(const std::string& step, int version) {
    Args args = CreatePlayerStateArgs();
    args.Add("tutorial_version", version);
    args.Add("tutorial_step", step);
    return args;
}

// Empty when there is no client configuration, when the step has no key for that level, or when
// the configuration does not list the key. The callers choose their own fallback: LogFTUEStep
// takes the index of the game data, LogLevelFTUEStep takes 0 and so reports nothing.
static std::optional<int> ConfiguredFunnelIndex(FTUEStep step, int level) {
    const auto config = Data::GameData::Get()->GetClientConfiguration();
    const auto key = FTUEData::GetFTUEStepIndexKey(step, level);
    if (!config || !key) return std::nullopt;
    const auto found = config->ftueStepIndices.find(*key);
    return found != config->ftueStepIndices.end() ? std::optional(found->second) : std::nullopt;
}

// The comma depends on the text so far being empty, so it stands only between numbers: 3 and 5
// give "3,5", and an empty list gives an empty text.
template<class Number> static std::string Joined(const std::vector<Number>& numbers) {
    std::string text;
    for (const Number number : numbers) text += (text.empty() ? "" : ",") + Base::toText(number);
    return text;
}

} // namespace Reporting

using Reporting::CreatePlayerStateArgs;
using Reporting::Guarded;

void Analytics::TutorialStarted(const std::string& tutorialId, int tutorialVersion, int funnelIndex, bool isOptional) {
    Guarded("Failed to log tutorial_step_start", [&] {
        const std::string step = Reporting::GetTutorialStep(tutorialId, funnelIndex, isOptional);
        Log("tutorial_step_start", Reporting::TutorialArgs(step, tutorialVersion));
        // The funnel gets the same step text as the event, but only for steps that are not
        // optional. If Log throws, the funnel step is not logged either.
        if (!isOptional) LogFunnelStep(step);
    });
}

void Analytics::TutorialExtraClicks(const std::string& tutorialId, int tutorialVersion, int funnelIndex,
                                    bool isOptional, int percentage) {
    Guarded("Failed to log tutorial_extra_clicks", [&] {
        // Built from the same three values as in TutorialStarted, so the events of one tutorial
        // carry the same tutorial_step. A caller must pass the same index and optional flag to
        // keep them matching.
        const std::string step = Reporting::GetTutorialStep(tutorialId, funnelIndex, isOptional);
        Args args = Reporting::TutorialArgs(step, tutorialVersion);
        args.Add("extra_click_percentage", percentage);
        Log("tutorial_extra_clicks", args);
    });
}

void Analytics::TutorialSkipped(const std::string& tutorialId, int tutorialVersion, int funnelIndex, bool isOptional) {
    Guarded("Failed to log tutorial_skipped", [&] {
        const std::string step = Reporting::GetTutorialStep(tutorialId, funnelIndex, isOptional);
        Log("tutorial_skipped", Reporting::TutorialArgs(step, tutorialVersion));
    });
}

// Reports a step that has a row in FTUE_STEPS and an entry in the game data. The flag logAlways
// lifts only the check for repeats; a step that lacks either of the two stays unreported.
void Analytics::LogFTUEStep(FTUEStep step, bool logAlways) {
    using namespace Reporting;
    Guarded("Failed to log " + std::string(Base::enumName(step)), [&] {
        const auto* info = std::ranges::find(FTUE_STEPS, step, &FTUEStepInfo::step);
        if (info == std::end(FTUE_STEPS)) return;
        // The insertion tests and marks in one go. The mark is set before the game data is
        // searched, so it stays even when no entry is found.
        const bool isNew = Counts().loggedFTUESteps.insert(step).second;
        if (!isNew && !logAlways) return;
        const auto& entries = Data::GameData::Get()->ftueData->FTUESteps();
        // This FTUEStepInfo belongs to FTUEData and holds the index and the optional flag, unlike
        // the struct of the same name above, which holds the name and version.
        const auto entry = std::ranges::find(entries, step, &FTUEData::FTUEStepInfo::step);
        if (entry == entries.end()) return;
        // A configured index wins over the one in the game data. TutorialStarted has its own
        // Guarded, so a failure in there is logged under its text and does not come back here.
        TutorialStarted(info->name, info->version, ConfiguredFunnelIndex(step, 0).value_or(entry->index),
                        entry->isOptional);
    });
}

void Analytics::LogLevelFTUEStep(FTUEStep step, const ILevelFlow& levelFlow) {
    using namespace Reporting;
    // The id is needed for the failure text, so it is built before Guarded begins. The step must
    // have a row in the table, because NameOf throws for others. StartLevelClicked with the label
    // "12" gives "StartLevelClicked_12".
    const std::string tutorialId = std::string(NameOf(LEVEL_FTUE_STEP_FORMAT, step)) + levelFlow.AnalyticsLevelLabel();
    Guarded("Failed to log " + tutorialId, [&] {
        const int level = levelFlow.SagaLevelNumber();
        auto& logged = Counts().loggedLevelFTUESteps;
        // Each pair of step and level is handled once; the same step on another level counts as
        // new.
        if (std::ranges::any_of(logged, [&](const auto& one) { return one.step == step && one.level == level; }))
            return;
        const int funnelIndex = ConfiguredFunnelIndex(step, level).value_or(0);
        // Zero means that the configuration has no place in the funnel for this step and level.
        // Nothing is sent then, yet the pair is still recorded below.
        if (funnelIndex > 0) TutorialStarted(tutorialId, 1, funnelIndex, false);
        // Recorded last, so that an exception while the index is looked up leaves the pair open
        // for the next call.
        logged.push_back({.locationId = {}, .level = level, .step = step});
    });
}

void Analytics::FTUE(EventFTUE eventFtue) {
    Guarded("Failed to log FTUE with id " + std::string(Base::enumName(eventFtue)), [&] {
        Args args;
        // The number is the enumerator's own value, so reordering EventFTUE would change what is
        // sent.
        args.Add("sequential_id", int(eventFtue));
        args.Add("ftue_description", eventFtue);
        Log("ftue", args);
    });
}

void Analytics::SkipDialogue(int actionId) {
    Guarded("Failed to log dialogue_skipped", [&] {
        Args args = CreatePlayerStateArgs();
        args.Add("action_id", actionId);
        Log("dialogue_skipped ", args); // the backend knows it with the blank
    });
}

void Analytics::LogDialogues(int actionId, const std::vector<float>& dialogues, const std::vector<int>& wordCount,
                             const std::vector<int>& characterCount) {
    // Negative ids are dropped without a log entry; 0 still passes.
    if (actionId < 0) return;
    Guarded("Failed to log dialogues", [&] {
        Args args = CreatePlayerStateArgs();
        args.Add("action_id", actionId);
        args.Add("dialogues_collection", Reporting::Joined(dialogues));
        args.Add("word_count", Reporting::Joined(wordCount));
        args.Add("character_count", Reporting::Joined(characterCount));
        const Highfold::StoryManager& story = Player::Instance()->StoryManager();
        // The index is that of the last watched action, not one looked up for actionId. It is -1
        // while nothing has been watched.
        args.Add("action_index", story.GetLastWatchedActionId() > 0 ? story.GetLastWatchedActionIndex() : -1);
        Log("dialogue_length", args);
    });
}

void Analytics::ChapterCompleted(int chapterId) {
    Report("chapter_complete", [&](Args& args) { args.Add("completed_chapter", chapterId); });
}

void Analytics::EpisodeCompleted(int episodeId) {
    Report("episode_complete", [&](Args& args) { args.Add("completed_episode", episodeId); });
}

void Analytics::CaseItemTooltipShown(int itemId) {
    Report("case_item_tooltip_shown", [&](Args& args) {
        // The id is split into its thousands and the rest, each filled up to three digits: 12045
        // becomes "012_045" and 7 becomes "000_007".
        args.Add("case_item", Reporting::ThreeDigits(itemId / 1000) + "_" + Reporting::ThreeDigits(itemId % 1000));
    });
}

} // namespace Dunmere
