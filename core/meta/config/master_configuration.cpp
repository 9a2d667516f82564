/*
 * Completes a master configuration once its chapters are delivered, and answers a few look-ups on
 * it. ApplyChapterConfigurations replaces the story content, then goes through the chapters in
 * order of play and writes the derived numbers back into the progression and economy data. The
 * walk finds collections through the progression configuration, so the chapters have to be in
 * place before it starts. Location unlock levels come last, because they are counted from the same
 * chapters.
 */
#include "core/meta/config/master_configuration.h"

#include "base/fields.h"
#include "base/text.h"
#include "core/board/runtime/bounded_math.h"

#include <algorithm>

namespace Core::GameShared {

// An id that is not found falls back to the default of the level type, except for None, which
// gives null. The default is searched in the same list, so the result can be null there as well.
const LuckConfiguration* MasterConfiguration::GetLuckConfiguration(LevelType levelType, std::string_view id) const {
    const auto find = [&](std::string_view wanted) -> const LuckConfiguration* {
        for (const LuckConfiguration& luck : staticConfig.luckConfigs)
            if (Base::equalIgnoringCase(luck.id, wanted)) return &luck;
        return nullptr;
    };
    const LuckConfiguration* asked = id.empty() ? nullptr : find(id);
    if (asked || levelType == LevelType::None) return asked;
    return find(levelType == LevelType::Tournament ? "tournamentDefault" : "sagaDefault");
}

const ClientConfiguration::AdsConfig* MasterConfiguration::GetAdsConfiguration() const {
    return clientConfig.ads ? &*clientConfig.ads : nullptr;
}

namespace {

// Follows the quests in the order of play and notes which level brings each collection item. The final item of a
// collection opens the next reward box one level later.
class RewardWalk {
public:
    RewardWalk(const ProgressionConfiguration& progression) : m_progression(progression) {}

    // The story and its secret reports count their levels and boxes apart from each other.
    struct Line {
        // Null when the configuration has no secrets. Items still get their levels then, but no
        // box is numbered.
        GenericList<ProgressionRewardBox>* boxes;
        int32_t levels = 0;
        int32_t nextBox = 0;
    };

    void Walk(const StoryContent& content, Line& line) {
        for (const Quest& quest : content.quests) {
            // The quest's own levels are added before its items are placed. With 10 levels so far,
            // a quest of 4 levels and 2 subtasks puts its items at 14 + 2 = 16, and the line goes
            // on from 14. A final item there gives its box level 17.
            line.levels = BoundedSum(line.levels, quest.LevelCount());
            if (!quest.rewards || !quest.rewards->items) continue;
            for (const int32_t itemId : *quest.rewards->items)
                Reach(itemId, BoundedSum(line.levels, quest.subTasks.Count()), line);
        }
    }

private:
    void Reach(int32_t itemId, int32_t level, Line& line) {
        const Collection* collection = m_progression.FindCollectionForItem(itemId);
        if (!collection) return;
        // The look-ups are made for readers; here the configuration is still being completed.
        const_cast<CollectionItem*>(collection->FindItem(itemId))->level = level;
        // The final item of the collection that opened the last box does not open another. This
        // memory is shared by the story and the secret reports, while their box positions are
        // separate.
        if (collection->id == m_lastCollection || !collection->IsFinalItem(itemId)) return;
        // Once the boxes run out, further final items change nothing.
        if (!line.boxes || line.nextBox >= line.boxes->Count()) return;
        (*line.boxes)[line.nextBox++].calculatedLevelNumber = BoundedSum(level, 1);
        m_lastCollection = collection->id;
    }

    const ProgressionConfiguration& m_progression;
    int32_t m_lastCollection = 0;
};

} // namespace

void MasterConfiguration::ApplyChapterConfigurations(const GenericList<ChapterConfiguration>& delivered) {
    ProgressionConfiguration& progression = progressionConfig;
    // Both lists and the combined triggers are rebuilt from scratch, so applying a second delivery
    // does not pile up on the first.
    progression.chapters.Clear();
    progression.secretReports.Clear();
    clientConfig.combinedFTUETriggers = clientConfig.ftueTriggers;
    for (const ChapterConfiguration& configuration : delivered) {
        progression.chapters.Add(configuration.chapter);
        if (configuration.secretReport) progression.secretReports.Add(*configuration.secretReport);
        clientConfig.combinedFTUETriggers.AddRange(configuration.ftueTriggers);
    }

    const int32_t chapterCount = progression.chapterOrder.Count();
    // A chapter that was not delivered keeps 0 levels, while a report that was not delivered keeps
    // -1, which the progress look-ups take as not known.
    progression.chapterEndProgress = GenericList<int32_t>::Filled(std::max(chapterCount, delivered.Count()), 0);
    progression.secretReportEndProgress = GenericList<int32_t>::Filled(chapterCount, -1);
    RewardWalk walk(progression);
    // Points at the live list, so the walk writes its level numbers straight into the economy
    // configuration.
    RewardWalk::Line story{&economyConfig.progressionRewardBoxes};
    RewardWalk::Line secrets{economyConfig.secrets ? &economyConfig.secrets->progressionRewardBoxes : nullptr};
    // Follows chapterOrder and not the order of delivery, since the running level counts depend on
    // the order of play.
    for (int32_t position = 0; position < chapterCount; ++position) {
        const int32_t chapterId = progression.chapterOrder[position];
        const Chapter* chapter = progression.FindChapter(chapterId);
        // Skips the chapter's secret report as well, even if that was delivered.
        if (!chapter) continue;
        progression.chapterEndProgress[position] = chapter->CountEndProgress();
        walk.Walk(*chapter, story);

        const SecretReport* report = progression.FindSecretReport(chapterId);
        if (!report) continue;
        progression.secretReportEndProgress[position] = report->CountEndProgress();
        walk.Walk(*report, secrets);
    }

    for (auto& [id, location] : progression.locations) location.id = id;
    // A location with a parent is left out here. Its quests count towards the parent's unlock
    // level instead.
    for (auto& [id, location] : progression.locations)
        if (!location.parent) location.unlockLevel = progression.GetLocationUnlockLevel(id);
}

// Rank 1 reads entry 0. A rank below 1 or past the list gives null.
const GenericList<ConsumableBalance>* LiveOpsEventConfiguration::GetRewards(int32_t rank) const {
    return rank >= 1 && rank <= rewards.Count() ? &rewards[rank - 1] : nullptr;
}

} // namespace Core::GameShared

template const Base::Record& Base::recordOf<Core::GameShared::MasterConfiguration>();
