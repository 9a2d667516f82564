/*
 * Works out a collection's progress from the player's completed quests: an item counts as
 * collected once its quest is completed.
 */
#include "client/story/journal/base_case_collection_view.h"

#include "client/data/player.h"

#include <algorithm>

namespace Dunmere {

int BaseCaseCollectionView::CountCollectedItems(const Collection& collection) {
    const auto metaGame = Player::Instance()->GetMetaGame();
    const auto isCollected = [&](const auto& item) { return metaGame->HasCompletedQuest(item.questId); };
    return int(std::count_if(collection.items.begin(), collection.items.end(), isCollected));
}

static bool LacksAtMost(int collectionId, int missingItems) {
    const auto* collection = Player::Instance()->MasterConfig()->progressionConfig.FindCollection(collectionId);
    // Of 5 items, 4 are enough when one may be missing, and all 5 are needed when none may. An
    // unknown id gives false.
    return collection &&
           BaseCaseCollectionView::CountCollectedItems(*collection) >= collection->items.Count() - missingItems;
}

bool BaseCaseCollectionView::IsCollectionCompleted(int id) { return LacksAtMost(id, 1); }
bool BaseCaseCollectionView::IsCollectionCombined(int id) { return LacksAtMost(id, 0); }

} // namespace Dunmere
