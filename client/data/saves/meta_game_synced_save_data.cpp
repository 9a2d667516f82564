/*
 * Holds a separate copy of the synced state and checks it against the live one. ApplyAndValidate
 * runs an operation on the copy, then Validate compares the two part by part and throws a Mismatch
 * at the first difference. The helpers take the copy's side first and the live side second; for
 * lists they compare the counts and then look for each of the copy's elements on the live side.
 */
#include "client/data/saves/meta_game_synced_save_data.h"

#include "base/fields.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/data/player/engine_meta_game_logger.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/operations/meta_game_operation.h"

namespace Dunmere {

using Core::GameShared::IMetaGameSyncedSaveData;
using QuestStates = GenericList<std::shared_ptr<Core::GameShared::QuestState>>;
using ConsumableStates = GenericList<std::shared_ptr<Core::GameShared::ConsumableState>>;

// Makes these three present from the start. The constructor that copies a source does not, so
// there they are present only if the source had them.
MetaGameSyncedSaveData::MetaGameSyncedSaveData() {
    Consumables.emplace();
    GameEventStates.emplace();
    DailyLoginBonusState.emplace();
}

MetaGameSyncedSaveData MetaGameSyncedSaveData::FromJson(std::string_view text) {
    MetaGameSyncedSaveData data;
    // The spelling has to be the one that ToJson uses, or text written by one would not carry the
    // names the other looks for.
    Base::read<IMetaGameSyncedSaveData>(data, Base::JsonDocument(text).root(), Base::Spelling::Second);
    return data;
}

std::string MetaGameSyncedSaveData::ToJson() const {
    return Base::toJson<IMetaGameSyncedSaveData>(*this, {.spelling = Base::Spelling::Second});
}

// Takes the last entry, not the largest id: a list of 3, 7, 5 gives 5. So the list has to stay in
// the order of watching.
std::int32_t MetaGameSyncedSaveData::LastWatchedCutsceneId() const {
    return WatchedCutscenes.IsEmpty() ? 0 : WatchedCutscenes[WatchedCutscenes.Count() - 1];
}

// The message is built before the call even when the check holds. It may therefore use only what
// is known to exist, and a null check needs its own Demand ahead of the one that dereferences.
static void Demand(bool holds, const std::string& message) {
    if (!holds) throw MetaGameSyncedSaveData::Mismatch(message);
}

// Order does not matter: 4, 9 matches 9, 4. With distinct ids, equal counts and every own id found
// mean that both lists hold the same ids.
static void ValidateIds(const GenericList<int32_t>& own, const GenericList<int32_t>& live, const std::string& name) {
    Demand(own.Count() == live.Count(), name + " count mismatch");
    for (const int32_t id : own) Demand(live.Contains(id), name + " id missing: " + std::to_string(id));
}

namespace {
// Lets active and secrets quests share one check while each keeps its own wording. The quest's id
// is appended to the last two texts, but not to the count.
struct QuestMessages {
    std::string count, missing, isCompleted;
};
} // namespace

// Quests are paired by id, not by position, and only their completion is compared; their other
// members can differ without a mismatch.
static void ValidateQuests(const QuestStates& own, const QuestStates& live, const QuestMessages& messages) {
    Demand(own.Count() == live.Count(), messages.count);
    for (const auto& quest : own) {
        const auto actual = live.Find([&](const auto& other) { return other->id == quest->id; });
        Demand(actual != nullptr, messages.missing + std::to_string(quest->id));
        Demand(actual->isCompleted == quest->isCompleted, messages.isCompleted + std::to_string(quest->id));
    }
}

// Energy has to go from both sides before the counts are compared, or an energy entry on one side
// alone would fail the check. An absent list counts as empty, so it matches a list that holds
// nothing but energy.
static ConsumableStates WithoutEnergy(const IMetaGameSyncedSaveData& data) {
    if (!data.Consumables) return {};
    return data.Consumables->FindAll([](const auto& state) { return state->type != ConsumableType::Energy; });
}

static void ValidateConsumables(const ConsumableStates& own, const ConsumableStates& live) {
    Demand(own.Count() == live.Count(), "Consumables count mismatch");
    for (const auto& state : own) {
        const auto actual = live.Find([&](const auto& other) { return other->type == state->type; });
        Demand(actual != nullptr, "Actual consumable missing: " + state->type);
        Demand(actual->amountFree == state->amountFree, "Consumables amountFree mismatch: " + state->type);
        Demand(actual->amountPaid == state->amountPaid, "Consumables amountPaid mismatch: " + state->type);
    }
}

static void ValidateBundle(const ItemBundle& own, const ItemBundle& live) {
    // Adds the bundle's id to each message, so that a mismatch tells which bundle it was found in.
    const auto demand = [&](bool holds, const std::string& what) {
        Demand(holds, "Bundles " + what + " mismatch: " + own.id);
    };
    demand(own.source == live.source, "source");
    demand(own.sourceId == live.sourceId, "sourceId");

    // Stands in for absent consumables, so none and an empty list are equal here. It is a named
    // object because the references below may bind to it until the function ends.
    const GenericList<ConsumableBalance> none;
    const auto& ownGoods = own.consumables ? *own.consumables : none;
    const auto& liveGoods = live.consumables ? *live.consumables : none;
    demand(ownGoods.Count() == liveGoods.Count(), "consumables count");
    // Goods are compared place by place, unlike quests and ids, so the same goods in another order
    // fail at the type.
    for (int i = 0; i < ownGoods.Count(); ++i) {
        demand(ownGoods[i].type == liveGoods[i].type, "consumables type");
        demand(ownGoods[i].amount == liveGoods[i].amount, "consumables amount");
    }

    // For items, absent and empty do differ. Once this holds, testing the own side alone is enough
    // to dereference both.
    demand(own.items.has_value() == live.items.has_value(), "items null");
    if (!own.items) return;
    demand(own.items->Count() == live.items->Count(), "items count");
    // Reads as many live items as there are own ones, so the count check above is what keeps it
    // within the live list.
    demand(std::equal(own.items->begin(), own.items->end(), live.items->begin()), "items");
}

// The operation changes this copy before anything is compared, and the change stays when Validate
// throws.
void MetaGameSyncedSaveData::ApplyAndValidate(Core::GameShared::MetaGameOperation& operation) {
    EngineMetaGameLogger logger;
    operation.Apply({*Player::Instance()->MasterConfig(), *this, nullptr, logger});
    Validate();
}

void MetaGameSyncedSaveData::Validate() const { Validate(Player::Instance()->State()); }

// The order of the checks decides what is reported: if both XPLevel and the quests differ, the
// message names XPLevel.
void MetaGameSyncedSaveData::Validate(const IMetaGameSyncedSaveData& live) const {
    Demand(Version == live.Version, "Version mismatch");
    Demand(SagaProgress == live.SagaProgress, "SagaProgress mismatch");
    Demand(XPLevel == live.XPLevel, "XPLevel mismatch");
    Demand(LastClaimedProgressionRewardBoxLevel == live.LastClaimedProgressionRewardBoxLevel,
           "LastClaimedProgressionRewardBoxLevel mismatch");

    Demand(UserData.size() == live.UserData.size(), "UserData count mismatch");
    for (const auto& [key, value] : UserData) {
        // Must come before the lookup below, where a missing key would throw std::out_of_range
        // instead of a Mismatch.
        Demand(live.UserData.contains(key), "UserData key mismatch: " + key);
        Demand(live.UserData.at(key) == value, "UserData value mismatch: " + key);
    }

    ValidateQuests(
        ActiveQuests, live.ActiveQuests,
        {"ActiveQuests count mismatch", "Actual active quest missing: ", "ActiveQuest isCompleted mismatch: "});
    ValidateIds(CompletedQuests, live.CompletedQuests, "CompletedQuests");
    ValidateIds(WatchedCutscenes, live.WatchedCutscenes, "WatchedCutscenes");
    ValidateIds(CollectedItems, live.CollectedItems, "CollectedItems");

    ValidateQuests(Secrets.activeQuests, live.Secrets.activeQuests,
                   {"Secrets.activeQuests count mismatch",
                    "Actual active secrets quest missing: ", "Secrets.activeQuests isCompleted mismatch: "});
    ValidateIds(Secrets.completedQuests, live.Secrets.completedQuests, "Secrets.completedQuests");
    Demand(Secrets.lastClaimedRewardBoxLevel == live.Secrets.lastClaimedRewardBoxLevel,
           "Secrets.lastClaimedRewardBoxLevel mismatch");

    ValidateConsumables(WithoutEnergy(*this), WithoutEnergy(live));

    Demand(Bundles.Count() == live.Bundles.Count(), "Bundles count mismatch");
    // Bundles may stand in any order, as they are paired by id; the contents of each pair are then
    // compared in order.
    for (const auto& bundle : Bundles) {
        const auto actual = live.Bundles.Find([&](const auto& other) { return other->id == bundle->id; });
        Demand(actual != nullptr, "Actual bundle missing: " + bundle->id);
        ValidateBundle(*bundle, *actual);
    }
}

} // namespace Dunmere
