#pragma once

#include "core/meta/config/progression_configuration.h"

#include <cstdint>
#include <optional>

namespace Core::GameShared {

struct IMetaGameSyncedSaveData;
struct MasterConfiguration;

// The player's way through the story, or through its secret reports. Both lead over the same chapters, each with levels
// of its own.
class QuestLine {
public:
    static QuestLine Story(const MasterConfiguration& masterConfig, const IMetaGameSyncedSaveData& saveData) {
        return {masterConfig, saveData, false};
    }
    static QuestLine Secrets(const MasterConfiguration& masterConfig, const IMetaGameSyncedSaveData& saveData) {
        return {masterConfig, saveData, true};
    }
    // The line that the quest belongs to.
    static QuestLine Of(int32_t questId, const MasterConfiguration& masterConfig,
                        const IMetaGameSyncedSaveData& saveData) {
        return {masterConfig, saveData, Chapter::IsSecrets(questId)};
    }

    // The chapter and level that the player has reached. None past the end of all content.
    std::optional<ChapterLevel> Level() const;
    // The same, but a player past the end counts as standing at the end. None only without any content.
    std::optional<ChapterLevel> ReachedLevel() const;

    // Chapters by number. For one that the configuration lacks there is no content, and -1 levels.
    const StoryContent* FindContent(int32_t chapterNumber) const;
    int32_t LevelCount(int32_t chapterNumber) const;
    // False for a chapter without content, so that it holds no player back.
    bool HasOpenQuests(int32_t chapterNumber) const;
    // The levels can have led into the next chapter already; the player stays until all quests are completed.
    int32_t GetCurrentChapter(const ChapterLevel& level) const {
        return level.chapterNumber > 1 && HasOpenQuests(level.chapterNumber - 1) ? level.chapterNumber - 1
                                                                                 : level.chapterNumber;
    }

private:
    QuestLine(const MasterConfiguration& masterConfig, const IMetaGameSyncedSaveData& saveData, bool isSecrets)
        : m_masterConfig(masterConfig), m_saveData(saveData), m_isSecrets(isSecrets) {}

    const MasterConfiguration& m_masterConfig;
    const IMetaGameSyncedSaveData& m_saveData;
    bool m_isSecrets;
};

} // namespace Core::GameShared
