#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/meta/config/story_content.h"

#include <cstdint>
#include <memory>

namespace Core::GameShared {

class MetaGame;
class MetaGameHost;
struct MasterConfiguration;

// Items in the order in which they were found, then those that are missing.
class CollectionItemSorting : public ICompare<CollectionItem> {
public:
    explicit CollectionItemSorting(const GenericList<int32_t>& completedQuests) : m_completedQuests(completedQuests) {}
    int32_t Compare(const CollectionItem& a, const CollectionItem& b) const override;

private:
    const GenericList<int32_t>& m_completedQuests;
};

// The evidence that quests bring.
class MetaGameCollectionManager {
public:
    explicit MetaGameCollectionManager(MetaGame& metaGame);

    bool IsCollectionItemFound(int32_t itemId) const;
    int32_t GetCollectionItemNumber(int32_t itemId) const; // from 1, in the order of `CollectionItemSorting`
    int32_t GetCollectionItemsCollected(int32_t collectionId) const;

private:
    MetaGame& m_metaGame;
    MetaGameHost& m_state;
    std::shared_ptr<const MasterConfiguration> m_masterConfig;
};

} // namespace Core::GameShared
