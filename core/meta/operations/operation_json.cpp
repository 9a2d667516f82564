/*
 * Turns operations into JSON and back by means of a fixed table of classes. The table has a row
 * for each OperationType, placed by its number, with one class for rules up to version 8 and one
 * for later rules. Writing searches it for the object's runtime type. Reading takes the type and
 * version from the text, picks the class through GetOperationClassType, makes an empty object and
 * fills its members.
 */
#include "core/meta/operations/operation_json.h"

#include "base/fields.h"
#include "core/meta/meta_game_exception.h"
#include "core/meta/operations/bundle_operations.h"
#include "core/meta/operations/cheat_operations.h"
#include "core/meta/operations/claim_secrets_quest_progress_operation.h"
#include "core/meta/operations/event_level_operations.h"
#include "core/meta/operations/event_operations.h"
#include "core/meta/operations/inventory_operations.h"
#include "core/meta/operations/level_complete_operations.h"
#include "core/meta/operations/progress_quest_sync_operation.h"
#include "core/meta/operations/quest_operations.h"
#include "core/meta/operations/session_operations.h"
#include "core/meta/operations/single_player_operations.h"
#include "core/meta/operations/story_operations.h"

#include <iterator>
#include <typeinfo>

namespace Core::GameShared {

namespace {

template<class Operation> constexpr OperationClass Class{
    .Make = []() -> std::shared_ptr<MetaGameOperation> { return std::make_shared<Operation>(); },
    .Fields = &Base::typeOf<Operation>,
    .Id = &typeid(Operation),
};

// A null entry means that the type has no class under those rules.
struct Row {
    const OperationClass* upToVersion8 = nullptr;
    const OperationClass* now = nullptr;
};

template<class Operation> constexpr Row Same{&Class<Operation>, &Class<Operation>};
// Reading such a type with metaVersion 9 ends in the exception of GetOperationClassType.
template<class Operation> constexpr Row Old{&Class<Operation>, nullptr};

// By the number of the type. No text from outside can name anything else.
constexpr Row Classes[] = {
    {}, // None
    Same<GameInitOperation>,
    Old<ProgressQuestSyncOperation>,
    Same<InventoryDepositOperation>,
    Same<InventoryWithdrawOperation>,
    {&Class<SagaLevelCompleteOperation>, &Class<EmberwickLevelCompleteOperation>},
    Same<EndGameLevelCompleteOperation>,
    Same<SecretsLevelCompleteOperation>,
    Same<WinStreakProgressOperation>,
    Same<GameEventLevelStartOperation>,
    Same<GameEventStateCleanUpOperation>,
    Old<QuestStartOperation>,
    Old<QuestCompleteOperation>,
    Old<ClaimSubTaskOperation>,
    Same<ClaimItemBundleOperation>,
    Same<SoftIAPPurchaseOperation>,
    Same<SetUserValueOperation>,
    Same<UpdateVersionOperation>,
    Same<JoinEventOperation>,
    Same<ClaimEventRewardOperation>,
    Same<CheatOperation>,
    Same<UpdateClientVersionOperation>,
    Same<StartSessionOperation>,
    Same<GiftBoxOperation>,
    {}, // ActivateConsumables
    Old<ClaimSecretsQuestProgressOperation>,
    Same<CutsceneWatchedOperation>,
    Same<StoryProgressOperation>,
    Same<CheatStoryProgressOperation>,
    Same<SeamLevelCompleteOperation>,
    Same<FtueEndOperation>,
    Same<SinglePlayerEventOperation>,
    Same<SinglePlayerJoinEventOperation>,
    Same<SinglePlayerClaimOperation>,
    Same<SinglePlayerEndOperation>,
    Same<PlayerStateRequestOperation>,
};
// The last type is 35, so there must be 36 rows. Only the count is checked: two swapped rows would
// still compile, so a new row has to stand at the place of its number.
static_assert(std::size(Classes) == size_t(OperationType::PlayerStateRequest) + 1);

} // namespace

const OperationClass& MetaGameOperation::GetOperationClassType(OperationType type, int32_t metaVersion) {
    // The number is used directly as the index, so type must be a declared enumerator.
    // ReadOperation gets it by looking up a name.
    const Row& row = Classes[int32_t(type)];
    // SagaLevel at version 8 gives SagaLevelCompleteOperation, at version 9
    // EmberwickLevelCompleteOperation.
    const OperationClass* found = metaVersion > MetaGameOperation::LAST_QUEST_VERSION ? row.now : row.upToVersion8;
    if (found) return *found;
    throw MetaGameException(500, "Class type mapping missing for meta game operation type: " +
                                     std::string(Base::enumName(type)));
}

void WriteOperation(const MetaGameOperation& operation, Base::JsonWriter& json) {
    for (const Row& row : Classes) {
        for (const OperationClass* known : {row.upToVersion8, row.now}) {
            // The match is exact: a class derived from a listed one would not be recognised and
            // needs an entry of its own.
            if (!known || *known->Id != typeid(operation)) continue;
            // The cast to void yields the start of the complete object, which the member
            // description of the concrete class counts from.
            return Base::write(*known->Fields, dynamic_cast<const void*>(&operation), json);
        }
    }
    throw Exception(std::string("No operation: ") + typeid(operation).name());
}

std::shared_ptr<MetaGameOperation> ReadOperation(Base::JsonView json) {
    // JSON that is no object, or whose type is missing or not a text, ends up with an empty name,
    // which no enumerator has.
    const Base::JsonView typeMember = json.isObject() ? json["type"] : Base::JsonView();
    const std::string_view name = typeMember && typeMember.isText() ? typeMember.text() : "";
    // Only a name counts here, while other enumerators may be written as numbers too.
    const auto type = Base::enumValue<OperationType>(name);
    if (!type) throw Exception("Could not parse client operation type: " + std::string(name));

    // Text without a version counts as version 0 and so gets the class of the older rules.
    int32_t metaVersion = 0;
    if (const Base::JsonView version = json["metaVersion"]) Base::read(metaVersion, version);
    const OperationClass& found = MetaGameOperation::GetOperationClassType(*type, metaVersion);
    auto operation = found.Make();
    // These two have no arguments, so their only constructor stamps them. What the text leaves out must stay unset.
    if (*type == OperationType::FtueEndReward || *type == OperationType::ProgressQuestSync) {
        operation->metaVersion = 0;
        operation->timestamp = 0;
    }
    // Fills the version once more, this time in the object; above it was needed early to choose
    // the class.
    Base::read(*found.Fields, dynamic_cast<void*>(operation.get()), json);
    return operation;
}

} // namespace Core::GameShared
