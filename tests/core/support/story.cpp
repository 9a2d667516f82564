/*
 * Builds chapter configurations from short strings and writes quest progress back as short
 * strings. QuestWriter reads its text one character at a time and adds quests to a StoryContent,
 * where a quest's id follows from its place in the list. Story runs it for each chapter and each
 * secret report that has text, then applies all chapters to the master configuration together.
 */
#include "core/support/story.h"

#include "core/meta/state/synced_save_data.h"

#include <string_view>

namespace Core::GameShared {
namespace {

class QuestWriter {
public:
    // Quest ids follow `idBefore`.
    QuestWriter(StoryContent& content, int32_t idBefore) : m_content(content), m_idBefore(idBefore) {}

    // Links the top-level quests into one chain, in which a group is a single link. With idBefore
    // 0, "L(CG2)K" makes L 1, the group 2, its members 3 and 4, and K 5, linked 1 to 2 to 5.
    void Write(std::string_view text) {
        m_text = text;
        m_content.startingQuest = m_idBefore + 1;
        int32_t last = 0;
        while (!m_text.empty()) {
            const char c = Take();
            if (c == ' ') continue;
            const int32_t quest = c == '(' ? WriteGroup() : c == '{' ? WriteChoices() : WriteQuest(c);
            Lead(last, quest);
            last = quest;
        }
    }

private:
    // There must be text left: a group or set of choices has to be closed, and a letter that takes
    // an amount needs its digit.
    char Take() {
        const char c = m_text.front();
        m_text.remove_prefix(1);
        return c;
    }

    int32_t Add(QuestType type) {
        Quest quest;
        quest.id = m_idBefore + m_content.quests.Count() + 1;
        quest.type = type;
        m_content.quests.Add(quest);
        return quest.id;
    }
    // Undoes the numbering in Add: with idBefore 100, quest 101 is at index 0.
    Quest& At(int32_t id) { return m_content.quests[id - m_idBefore - 1]; }

    void Lead(int32_t from, int32_t to) {
        if (from == 0) return;
        At(from).nextQuests.Add(to);
        At(to).requiredQuests.Add(from);
    }

    int32_t WriteQuest(char c) {
        if (c == 'L') return Add(QuestType::Level);
        if (c == 'C') return Add(QuestType::Click);
        if (c == 'K') return Add(QuestType::SecretsKey);
        // Letters not handled above make a Grind quest, except D. One digit follows directly, so
        // "D3" sets grindAmount to 3 and amounts go from 0 to 9.
        const int32_t quest = Add(c == 'D' ? QuestType::SecretsDig : QuestType::Grind);
        At(quest).grindAmount = Take() - '0';
        return quest;
    }

    int32_t WriteGroup() {
        const int32_t group = Add(QuestType::Group);
        for (char c = Take(); c != ')'; c = Take()) {
            if (c != ' ') AddSubTask(group, WriteQuest(c));
        }
        return group;
    }

    // A space ends a choice and the next letter starts another. With idBefore 0, "{LC K}" makes
    // the group 1, choice 2 leading to 3 and then 4, and choice 5 leading to 6. Only the choices
    // are subtasks of the group.
    int32_t WriteChoices() {
        const int32_t group = Add(QuestType::ChoiceGroup);
        int32_t choice = 0;
        int32_t last = 0;
        for (char c = Take(); c != '}'; c = Take()) {
            if (c == ' ') {
                choice = 0;
                continue;
            }
            if (choice == 0) {
                last = choice = Add(QuestType::Choice);
                AddSubTask(group, choice);
            }
            const int32_t quest = WriteQuest(c);
            At(quest).parentChoice = choice;
            Lead(last, quest);
            last = quest;
        }
        return group;
    }

    void AddSubTask(int32_t group, int32_t subTask) {
        At(subTask).parentGroup = group;
        At(group).subTasks.Add(subTask);
    }

    StoryContent& m_content;
    int32_t m_idBefore;
    std::string_view m_text;
};

// Completed 1 and 2, active 3 with count 2 and active 4 marked completed give "1 2 | 3:2 4*".
std::string ToText(const GenericList<int32_t>& completed, const GenericList<std::shared_ptr<QuestState>>& active) {
    std::string text;
    for (const int32_t id : completed) text += std::to_string(id) + " ";
    text += "|";
    for (const auto& state : active) {
        text += " " + std::to_string(state->id);
        if (state->count != 0) text += ":" + std::to_string(state->count);
        if (state->isCompleted) text += "*";
    }
    return text;
}

} // namespace

MasterConfiguration Story(const std::vector<std::string>& chapters, const std::vector<std::string>& secretReports) {
    MasterConfiguration master;
    master.progressionConfig.xpLevels = {{.maxEnergy = 5}};
    master.progressionConfig.levelCounts = {{.levelPackOrderId = 1, .levelCount = 1000}};
    GenericList<ChapterConfiguration> delivered;
    for (size_t i = 0; i < chapters.size(); ++i) {
        const auto id = static_cast<int32_t>(i + 1);
        master.progressionConfig.chapterOrder.Add(id);
        ChapterConfiguration chapter;
        chapter.chapter.id = id;
        QuestWriter(chapter.chapter, Chapter::MakeId(id, 0)).Write(chapters[i]);
        // A missing or empty text leaves the optional secretReport unset, so the list may be
        // shorter than the chapters.
        if (i < secretReports.size() && !secretReports[i].empty()) {
            chapter.secretReport.emplace().id = id;
            QuestWriter(*chapter.secretReport, Chapter::MakeId(id, Chapter::SECRET_REPORT_START_ID))
                .Write(secretReports[i]);
        }
        delivered.Add(chapter);
    }
    master.ApplyChapterConfigurations(delivered);
    return master;
}

std::string Quests(const IMetaGameSyncedSaveData& saveData) {
    return ToText(saveData.CompletedQuests, saveData.ActiveQuests);
}

std::string SecretsQuests(const IMetaGameSyncedSaveData& saveData) {
    return ToText(saveData.Secrets.completedQuests, saveData.Secrets.activeQuests);
}

} // namespace Core::GameShared
