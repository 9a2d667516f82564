#pragma once

#include "base/describe.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/rewards/message.h"

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace Base {
class Record;
}

namespace Core::GameShared {

struct IMetaGameSyncedSaveData;
struct MasterConfiguration;

// What the player gets outside the board. A missing list is not an empty one.
struct MetaGameRewards {
    std::optional<GenericList<ConsumableBalance>> consumables;
    std::optional<GenericList<int32_t>> items; // collection items
    std::map<std::string, int32_t> eventProgress;

    // Empty lists count as missing.
    void CleanUp();
    bool HasConsumable(const std::string& type) const;
    bool HasCollectionItem(int32_t itemId) const;
    bool GivesCollectionItems() const { return items && !items->IsEmpty(); }
};
BOOST_DESCRIBE_STRUCT(MetaGameRewards, (), (consumables, items, eventProgress))

// Consumables that were earned or bought and wait to be claimed.
struct ItemBundle {
    enum class SourceType : int32_t {
        None = 0,
        HardIAP = 1,
        SoftIAP = 2,
        Quest = 3,
        MysteryBox = 4,
        GameEvent = 5,
        ClientUpdate = 6,
        GiftBox = 7,
        Donation = 8,
        SecretsLeaderboard = 9,
        SecretsTokenTrack = 10,
        SecretsLeaderboardUnlocked = 11,
        SecretsMysteryBox = 12,
        DailyLoginWeekly = 13,
        DailyLoginLongTerm = 14,
    };
    BOOST_DESCRIBE_NESTED_ENUM(SourceType, None, HardIAP, SoftIAP, Quest, MysteryBox, GameEvent, ClientUpdate, GiftBox,
                               Donation, SecretsLeaderboard, SecretsTokenTrack, SecretsLeaderboardUnlocked,
                               SecretsMysteryBox, DailyLoginWeekly, DailyLoginLongTerm)

    // Claimed when play starts, without asking the player.
    static constexpr std::array AUTO_CLAIM_SOURCES = {SourceType::None};

    std::string id; // unique among the bundles that wait
    SourceType source = SourceType::None;
    std::string sourceId; // of the quest, level, event or purchase
    std::optional<Message> message;
    std::optional<GenericList<int32_t>> items; // collection items
    std::optional<GenericList<ConsumableBalance>> consumables;

    bool CanGiveItems(const MasterConfiguration& masterConfig, const IMetaGameSyncedSaveData& saveData,
                      const std::string& eventId) const;

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(ItemBundle, (), (id, source, sourceId, message, items, consumables))

} // namespace Core::GameShared

extern template const Base::Record& Base::recordOf<Core::GameShared::MetaGameRewards>();
