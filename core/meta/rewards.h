#pragma once

#include "base/describe.h"
#include "core/board/generic_list.h"
#include "core/meta/consumable_balance.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace Core::GameShared {

// What the player gets outside the board. A missing list is not an empty one.
struct MetaGameRewards {
    std::optional<GenericList<ConsumableBalance>> consumables;
    std::optional<GenericList<int32_t>> items; // collection items
    std::map<std::string, int32_t> eventProgress;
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

    std::string id;
    SourceType source = SourceType::None;
    std::optional<GenericList<ConsumableBalance>> consumables;
};
BOOST_DESCRIBE_STRUCT(ItemBundle, (), (id, source, consumables))

} // namespace Core::GameShared
