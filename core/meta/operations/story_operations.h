#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/meta/operations/meta_game_operation.h"

#include <cstdint>
#include <optional>
#include <utility>

namespace Core::GameShared {

// Stores the player's place in the story.
struct StoryProgressOperation : MetaGameOperation {
    int32_t episode = 0;
    int32_t chapter = 0;
    int32_t action = 0;

    StoryProgressOperation() = default;
    StoryProgressOperation(int32_t episodeNumber, int32_t chapterNumber, int32_t actionNumber)
        : MetaGameOperation(OperationType::StoryProgress), episode(episodeNumber), chapter(chapterNumber),
          action(actionNumber) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(StoryProgressOperation, (MetaGameOperation), (episode, chapter, action))

// Notes a story action with the leads that it revealed, and gives the rewards that go with them.
struct CutsceneWatchedOperation : MetaGameOperation {
    struct RewardInfo {
        int32_t collectible = -1;           // index of the reward for leads, -1 for none
        int32_t entry = -1;                 // index of the reward for entering a chapter
        int32_t collectibleRewardIndex = 0; // where both tables stand after the action
        int32_t entryRewardIndex = 0;
    };

    int32_t actionId = 0;
    std::optional<GenericList<int32_t>> leads;
    std::optional<RewardInfo> info;

    CutsceneWatchedOperation() = default;
    CutsceneWatchedOperation(int32_t watchedAction, std::optional<GenericList<int32_t>> revealedLeads,
                             std::optional<RewardInfo> rewardInfo)
        : MetaGameOperation(OperationType::CutsceneWatched), actionId(watchedAction), leads(std::move(revealedLeads)),
          info(rewardInfo) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(CutsceneWatchedOperation::RewardInfo, (),
                      (collectible, entry, collectibleRewardIndex, entryRewardIndex))
BOOST_DESCRIBE_STRUCT(CutsceneWatchedOperation, (MetaGameOperation), (actionId, leads, info))

} // namespace Core::GameShared
