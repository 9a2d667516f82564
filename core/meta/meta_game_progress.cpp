// Where the player stands in the story, worked out from the levels won and the quests.

#include "core/board/runtime/bounded_math.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/managers/meta_game_quest_manager.h"
#include "core/meta/managers/quest_line.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/operations/event_level_operations.h"

#include <algorithm>

namespace Core::GameShared {

// The limit itself still counts as normal play: with a limit of 500, level 500 gives Normal and
// 501 gives EndGame.
GameState MetaGame::GameState() const {
    return m_state->MasterConfig()->clientConfig.endOfContentLevelLimit < CurrentLevelNumber() ? GameState::EndGame
                                                                                               : GameState::Normal;
}

// Levels won in the chapter that the player is in. Who is held back in an earlier one has won all of them.
static int32_t CountLevelsWon(const QuestLine& line, int32_t currentChapter) {
    // Without a level in the line there is no position to count from, so the progress is 0.
    const auto level = line.Level();
    if (!level) return 0;
    // In a current chapter of 30 levels, a line that stands at number 12 of it gives 12, while a
    // line whose level lies in another chapter gives all 30. The lower bound of 0 keeps a negative
    // count from passing as progress.
    return level->chapterNumber == currentChapter ? level->levelNumber : std::max(line.LevelCount(currentChapter), 0);
}

// Chapters

void MetaGame::InitCurrentChapter() {
    const auto config = m_state->MasterConfig();
    const QuestLine line = QuestLine::Story(*config, *m_state);
    // Without a level the cached chapter stays as it was, which on the first call means none.
    if (const auto level = line.Level()) SetCurrentChapter(line.GetCurrentChapter(*level));
}

void MetaGame::SetCurrentChapter(int32_t chapterNumber) {
    const auto config = m_state->MasterConfig();
    const ProgressionConfiguration& progression = config->progressionConfig;
    m_currentChapterProgress = std::min(chapterNumber, progression.chapterOrder.Count());
    // This uses the aliasing constructor of the shared pointer: it shares ownership of the
    // configuration but points at the chapter, and it still tests as null when no chapter was
    // found.
    m_currentChapter = {config, progression.FindChapter(progression.GetChapterId(m_currentChapterProgress))};
}

int32_t MetaGame::LevelProgress() const {
    const auto config = m_state->MasterConfig();
    return CountLevelsWon(QuestLine::Story(*config, *m_state), m_currentChapterProgress);
}

// Adds up the levels of the chapter's quests in order until they cover the levels won, and counts
// the Level quests on the way. With 4 levels won and quests of 3 levels, none (another type) and 5
// levels, the sums are 3, 3 and 8, and the result is 2.
int32_t MetaGame::SagaLevelProgress() const {
    const int32_t progress = LevelProgress();
    if (progress == 0 || !m_currentChapter) return 0;
    int32_t levels = 0;
    int32_t levelQuests = 0;
    for (const Quest& quest : m_currentChapter->quests) {
        levels = BoundedSum(levels, quest.LevelCount());
        levelQuests += quest.type == QuestType::Level;
        // Tested after counting, so the quest in which the sum reaches the progress is included.
        if (levels >= progress) break;
    }
    return levelQuests;
}

// Goes by the chapter that the quest id names, so active quests of other chapters are passed over.
std::shared_ptr<QuestState> MetaGame::FirstActiveQuest() const {
    if (!m_currentChapter) return nullptr;
    return m_state->ActiveQuests.Find([this](const std::shared_ptr<QuestState>& state) {
        return Chapter::ChapterFromId(state->id) == m_currentChapter->id;
    });
}

bool MetaGame::IsPastEndOfContent() const {
    return m_currentChapterProgress > m_state->MasterConfig()->progressionConfig.chapterOrder.Count();
}

// The sources are asked in order of rank. With secrets enabled, a cached event or an unclaimed
// leaderboard bundle decides first, then a running secrets event. After that comes the end game
// event, and only without any of these do the chapters and quests count.
bool MetaGame::IsEndOfContent() const {
    const auto config = m_state->MasterConfig();
    // An event is passed only beyond its threshold: with a threshold of 300, level 300 is not
    // enough and 301 is.
    const auto isPassed = [this](const auto& event) { return event.LevelThreshold() < CurrentLevelNumber(); };
    if (config->clientConfig.secretsEnabled) {
        if (m_cachedSecretEvent || GetBundle(ItemBundle::SourceType::SecretsLeaderboard)) return true;
        if (const auto secretsEvent = GetSecretsEvent()) return isPassed(*secretsEvent);
    }
    if (const auto endGameEvent = GetEndGameEvent()) return isPassed(*endGameEvent);
    if (IsPastEndOfContent()) return true;
    // Before the last chapter there is more to play, whatever the state of the quests.
    if (m_currentChapterProgress < config->progressionConfig.chapterOrder.Count()) return false;
    // In the last chapter it is enough that either the quests or the levels run out. The null test
    // has to come first because the quest check takes the chapter by reference.
    return !m_currentChapter || m_questManager->IsEndOfStoryQuestContent(*m_currentChapter) ||
           m_questManager->IsEndOfLevelContent();
}

// True when the secrets event asks for more levels than this configuration has: a threshold of 600
// against 550 levels gives true, against 600 levels false.
bool MetaGame::IsNewVersionAvailable() const {
    const auto secretsEvent = GetSecretsEvent();
    return secretsEvent &&
           m_state->MasterConfig()->progressionConfig.GetTotalLevelCount() < secretsEvent->LevelThreshold();
}

// Secret reports

void MetaGame::InitCurrentSecretReport() {
    const auto config = m_state->MasterConfig();
    const QuestLine line = QuestLine::Secrets(*config, *m_state);
    if (const auto level = line.Level()) SetCurrentSecretReport(line.GetCurrentChapter(*level));
}

// If chapters 1 to 3 have reports and chapter 4 has none, a chapterNumber of 6 stops at 4 with a
// null report, while 3 gives the third report. A number below 1 is kept as it is.
void MetaGame::SetCurrentSecretReport(int32_t chapterNumber) {
    const auto config = m_state->MasterConfig();
    const ProgressionConfiguration& progression = config->progressionConfig;
    const auto find = [&](int32_t number) { return progression.FindSecretReport(progression.GetChapterId(number)); };
    // A chapter without a report bars the way to those behind it.
    int32_t reached = std::min(chapterNumber, 1);
    while (reached < chapterNumber && find(reached)) ++reached;
    m_currentSecretReportProgress = reached;
    m_currentSecretReport = {config, find(reached)};
}

int32_t MetaGame::SecretsLevelProgress() const {
    const auto config = m_state->MasterConfig();
    return CountLevelsWon(QuestLine::Secrets(*config, *m_state), m_currentSecretReportProgress);
}

// A running secrets event sets the limit. Otherwise the number of reports does, with -1 when there
// are none.
int32_t MetaGame::MaxSecretReport() const {
    if (const auto secretsEvent = GetSecretsEvent()) return secretsEvent->MaxSecret();
    const int32_t reports = m_state->MasterConfig()->progressionConfig.secretReports.Count();
    return reports > 0 ? reports : -1;
}

bool MetaGame::IsSecretsEndOfContent() const {
    const auto config = m_state->MasterConfig();
    const ProgressionConfiguration& progression = config->progressionConfig;
    for (const auto& state : m_state->Secrets.activeQuests) {
        // A quest that the configuration does not know gives null here and keeps the content open
        // only if its state is completed.
        const Quest* quest = progression.TryFindQuest(state->id);
        if (state->isCompleted || (quest && quest->LevelCount() == 0)) return false; // there is something to claim
    }
    if (IsPastEndOfContent()) return true;
    // Reports still ahead mean that the end is not reached, even if the current one is used up.
    if (m_currentSecretReportProgress < progression.secretReports.Count()) return false;
    return !m_currentSecretReport || m_questManager->IsEndOfStoryQuestContent(*m_currentSecretReport);
}

std::string MetaGame::CurrentSecretsLocationId() const {
    const auto config = m_state->MasterConfig();
    const auto& quests = m_state->Secrets.activeQuests;
    const Quest* quest = quests.IsEmpty() ? nullptr : config->progressionConfig.TryFindQuest(quests[0]->id);
    // The fixed location stands in both when no secrets quest is active and when the configuration
    // does not know the first one.
    return quest ? quest->locationId : "LOC_PD";
}

// The look-up is shared with the operation that completes secrets levels, so a change there also
// moves the leaderboard lock and the clue check below.
bool MetaGame::IsSecretsBlockedByKeyQuest() const {
    return SecretsLevelCompleteOperation::GetBlockingKeyQuest(*m_state->MasterConfig(), *m_state) != nullptr;
}

bool MetaGame::IsSecretsLeaderboardUnlocked() const {
    return m_state->MasterConfig()->clientConfig.secretsLeaderboardAlwaysUnlocked || IsSecretsBlockedByKeyQuest();
}

bool MetaGame::CurrentSecretReportHasLeaderboard() const {
    return SecretsLevelCompleteOperation::IsAtLastSecretReport(*m_state->MasterConfig(), *m_state, MaxSecretReport());
}

bool MetaGame::HasCollectedAllSecretReportClues() const {
    if (IsSecretsBlockedByKeyQuest()) return true;
    const auto config = m_state->MasterConfig();
    for (const auto& state : m_state->Secrets.activeQuests) {
        const Quest* quest = config->progressionConfig.TryFindQuest(state->id);
        // A single quest of another type, or one that the configuration does not know, means that
        // clues are still open. With no active quests the loop finds nothing against it and the
        // answer is true.
        if (!quest || (quest->type != QuestType::Group && quest->type != QuestType::SecretsKey)) return false;
    }
    return true;
}

} // namespace Core::GameShared
