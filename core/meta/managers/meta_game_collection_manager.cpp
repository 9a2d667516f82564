/*
 * Answers which collection items the player has found, joining the items and quests of the
 * configuration with the player's completed quests. Nothing is stored for an item itself: it is
 * tied to a quest, and its state follows from that quest or from chapter progress. The numbering
 * sorts items by the order of the completed quest list, so that order matters.
 */
#include "core/meta/managers/meta_game_collection_manager.h"

#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_host.h"

#include <utility>

namespace Core::GameShared {

int32_t CollectionItemSorting::Compare(const CollectionItem& a, const CollectionItem& b) const {
    const auto place = [this](const CollectionItem& item) {
        // Quests not completed share the position after the last one, so their items fall back to
        // the order of their ids. With completed quests 7 and 3, an item of quest 3 gets position
        // 1 and a missing one position 2.
        const int32_t position = m_completedQuests.IndexOf(item.questId);
        return std::pair(position < 0 ? m_completedQuests.Count() : position, item.id);
    };
    const auto first = place(a);
    const auto second = place(b);
    return (first > second) - (first < second);
}

MetaGameCollectionManager::MetaGameCollectionManager(MetaGame& metaGame)
    : m_metaGame(metaGame), m_state(metaGame.State()), m_masterConfig(m_state.MasterConfig()) {}

bool MetaGameCollectionManager::IsCollectionItemFound(int32_t itemId) const {
    const ProgressionConfiguration& progression = m_masterConfig->progressionConfig;
    // Secrets have their own progress, so an item is measured against the progress of its own
    // kind.
    const int32_t current =
        Chapter::IsSecrets(itemId) ? m_metaGame.SecretReportProgress() : m_metaGame.ChapterProgress();
    if (progression.GetChapterNumber(Chapter::ChapterFromId(itemId)) < current) return true; // left behind

    const CollectionItem* item = progression.FindCollectionItem(itemId);
    if (!item) throw Exception("Missing collection item: " + std::to_string(itemId));
    const Quest* quest = progression.FindQuest(item->questId);
    // The link from item to quest is not enough: the quest must also list the item among its
    // rewards.
    if (!quest || !quest->rewards || !quest->rewards->HasCollectionItem(itemId)) return false;
    if (m_metaGame.HasCompletedQuest(quest->id)) return true;
    // A quest whose state is completed counts even before it is in the completed list.
    const auto state = m_metaGame.GetQuestState(quest->id);
    return state && state->isCompleted;
}

int32_t MetaGameCollectionManager::GetCollectionItemNumber(int32_t itemId) const {
    const Collection* collection = m_masterConfig->progressionConfig.FindCollectionForItem(itemId);
    if (!collection) throw Exception("Missing collection for item: " + std::to_string(itemId));
    // The sorting is done on a local list because the configuration is shared and const.
    GenericList<CollectionItem> items = collection->items;
    items.Sort(CollectionItemSorting(m_state.CompletedQuests));
    return items.FindIndex([&](const CollectionItem& item) { return item.id == itemId; }) + 1;
}

int32_t MetaGameCollectionManager::GetCollectionItemsCollected(int32_t collectionId) const {
    const Collection* collection = m_masterConfig->progressionConfig.FindCollection(collectionId);
    if (!collection) throw Exception("Missing collection: " + std::to_string(collectionId));
    int32_t collected = 0;
    for (const CollectionItem& item : collection->items) collected += m_metaGame.HasCompletedQuest(item.questId);
    return collected;
}

} // namespace Core::GameShared
