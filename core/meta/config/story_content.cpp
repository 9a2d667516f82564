/*
 * Answers questions about the quests and collections of a chapter or secret report. Quests are
 * found by a position computed from their id, whereas collections and items are searched for by
 * id. A failed search gives null, but a quest number outside the list throws.
 */
#include "core/meta/config/story_content.h"

#include "base/fields.h"

namespace Core::GameShared {

int32_t Quest::LevelCount() const {
    switch (type) {
    case QuestType::Level:
        return 1;
    case QuestType::Grind:
    case QuestType::SecretsTrail:
    case QuestType::SecretsDig:
        return grindItem ? static_cast<int32_t>(grindItem->amount) : grindAmount;
    default:
        // Groups, choices, clicks and the secrets key add nothing to CountEndProgress.
        return 0;
    }
}

bool Quest::CanClaimImmediately() const {
    return type == QuestType::Choice || type == QuestType::Click || (type == QuestType::Grind && grindAmount == 0);
}

const CollectionItem* Collection::FindItem(int32_t itemId) const {
    for (const CollectionItem& item : items)
        if (item.id == itemId) return &item;
    return nullptr;
}

bool Collection::IsFinalItem(int32_t itemId) const {
    return phaseIndex >= 0 && !items.IsEmpty() && items[items.Count() - 1].id == itemId;
}

const Quest& StoryContent::FindQuest(int32_t questId) const {
    const int32_t index = Chapter::IndexFromId(questId);
    // Id 12003 gives index 2, while 12000 gives -1 and throws. The chapter part is not compared
    // with this content's id, so the caller must pick the right content.
    if (index < 0 || index >= quests.Count()) throw Exception("Invalid quest id: " + std::to_string(questId));
    return quests[index];
}

const Quest& SecretReport::FindQuest(int32_t questId) const {
    // Turns 12901 into 12001, thus index 0. The call is qualified because a plain one would
    // dispatch back to this override.
    return StoryContent::FindQuest(questId - Chapter::SECRET_REPORT_START_ID);
}

int32_t StoryContent::CountEndProgress() const {
    int32_t levels = 0;
    for (const Quest& quest : quests) levels += quest.LevelCount();
    return levels;
}

GenericList<const CollectionItem*> StoryContent::FindCollectionItemsByTag(CollectionItemTag tag) const {
    GenericList<const CollectionItem*> tagged;
    if (!collections) return tagged;
    for (const Collection& one : *collections)
        for (const CollectionItem& item : one.items)
            if (item.tag == tag) tagged.Add(&item);
    return tagged;
}

const ChapterPhase* StoryContent::FindPhase(int32_t index) const {
    return index >= 0 && index < phases.Count() ? &phases[index] : nullptr;
}

// The single collection is looked at only where there is no list of them.
template<class Test> static const Collection* FindFirst(const StoryContent& content, const Test& fits) {
    // A list that is present but empty still hides the single collection, and the result is null.
    if (!content.collections) return content.collection && fits(*content.collection) ? &*content.collection : nullptr;
    for (const Collection& collection : *content.collections)
        if (fits(collection)) return &collection;
    return nullptr;
}

const Collection* StoryContent::FindCollection(int32_t collectionId) const {
    return FindFirst(*this, [&](const Collection& collection) { return collection.id == collectionId; });
}

const Collection* StoryContent::FindCollectionForItem(int32_t itemId) const {
    return FindFirst(*this, [&](const Collection& collection) { return collection.FindItem(itemId) != nullptr; });
}

} // namespace Core::GameShared

// The header declares these extern, so without the instantiations here their users would not link.
template const Base::Record& Base::recordOf<Core::GameShared::ChapterConfiguration>();
template const Base::Record& Base::recordOf<Core::GameShared::StoryContent>();
