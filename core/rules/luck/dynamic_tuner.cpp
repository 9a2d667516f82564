/*
 * Lowers the drop weights of unwanted colours in the first tile group by an amount that rules
 * derive from the player's state. A tuning runs one way: the entries are gathered by colour, the
 * triggers are boiled down to at most two winning rules, the decrement is taken from the colours
 * in priority order, and the outcome goes to the game stats. This happens at level start and, once
 * gameplay events are listened to, before a move that follows a purchase. The colour groups hold
 * pointers into the caller's tile list, so that list must not grow or move while a tuning runs.
 */
#include "core/rules/luck/dynamic_tuner.h"

#include "base/fields.h"
#include "core/board/config/core_configuration.h"
#include "core/board/config/level_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/runtime/bounded_math.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/enum_text.h"
#include "core/meta/rewards/purchases.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/game_stats.h"

#include <algorithm>
#include <array>
#include <set>

namespace Core::GameShared {

namespace {

// ListenGameplayEvents and Dispose share this list, so what is registered is also unregistered.
// OnEvent takes whatever is neither PreGameplayMove nor HardIAPPurchased for a SoftIAP, so a
// further type here needs its own branch there.
constexpr std::array PurchaseEvents = {GameEventType::HardIAPPurchased, GameEventType::SoftIAPPurchased,
                                       GameEventType::PreGameplayMove};

std::string WeightsText(const RandomTileGroup& group) {
    std::string text;
    for (const AllowedNewTile& allowed : group.tiles)
        text += " " + allowed.tile.ToString() + "=" + std::to_string(allowed.probability);
    return text;
}

} // namespace

// The order matters on a tie: GetPreferredRules keeps the earlier trigger when two ask for the
// same amount.
const GenericList<DynamicTunerTrigger> DynamicTuner::LEVEL_START_TRIGGERS = {
    DynamicTunerTrigger::LevelFail, DynamicTunerTrigger::NewDayFirstLevelFail, DynamicTunerTrigger::Purchase};

// White is not in the list although IsAdjustableType accepts it: it counts in
// CountAdjustableTypes, but its weight is not lowered.
const GenericList<TileType> DynamicTuner::WEIGHT_DECREMENT_PRIORITY = {
    TileType::MatchableViolet, TileType::MatchablePurple, TileType::MatchableOrange,
    TileType::MatchableGreen,  TileType::MatchableBlue,   TileType::MatchableRed};

// Leaves m_config null unless rules, a state and a tunable level are all present, and IsInert
// reads just that pointer. Configuration, level and stats are kept by address, so they must
// outlive the tuner.
DynamicTuner::DynamicTuner(const CoreConfiguration& coreConfig, const LevelConfiguration& level,
                           const std::optional<DynamicTunerState>& state, GameStats& gameStats) {
    if (!coreConfig.dynamicTuner || coreConfig.dynamicTuner->rules.IsEmpty()) return;
    if (!state || !CanTuneLevel(level)) return;
    m_levelConfig = &level;
    m_state = state;
    m_config = &*coreConfig.dynamicTuner;
    m_gameStats = &gameStats;
}

bool DynamicTuner::CanTuneLevel(const LevelConfiguration& level) {
    return !level.HasForcedMoves() && !level.HasFixedSeed();
}

bool DynamicTuner::CanHaveEffectOnLevel(const LevelConfiguration& level) {
    if (!CanTuneLevel(level)) return false;
    // The type is read from runtimeGroupedTile, so the configured groups are first turned into
    // run-time ones. Looking at group 0 alone matches what ApplyTuning changes.
    const GenericList<RandomTileGroup> tileGroups = RandomTileGroup::InitGroups(level.tileGroups);
    if (tileGroups.IsEmpty()) return false;
    return tileGroups[0].tiles.FindIndex([&level](const AllowedNewTile& tile) {
        const TileType type = tile.runtimeGroupedTile->type;
        return IsAdjustableType(type) && !IsWanted(level, type);
    }) >= 0;
}

// A range check that leans on the order of the enum: a value inserted between red and white would
// count as a colour too.
bool DynamicTuner::IsAdjustableType(TileType type) {
    return type >= TileType::MatchableRed && type <= TileType::MatchableWhite;
}

void DynamicTuner::ApplyLevelStartTuning(GenericList<RandomTileGroup>& tileGroups) {
    ApplyTuning(tileGroups, LEVEL_START_TRIGGERS);
}

void DynamicTuner::ApplyTuning(GenericList<RandomTileGroup>& tileGroups,
                               const GenericList<DynamicTunerTrigger>& triggers) {
    if (IsInert() || tileGroups.IsEmpty()) return;
    GenericList<TuningGroup> tuningGroups = GetTuningGroups(*m_levelConfig, tileGroups[0]);
    const PreferredRules rules = GetPreferredRules(triggers, tuningGroups);
    // Without a winning rule the stats stay untouched as well, so a trigger is recorded only if
    // its rule asked for something.
    if (!rules.primary && !rules.secondary) return;
    // Turning configuration and state into JSON is wasted work without a logger, hence the guard.
    // The weights are printed before and after because the tuning overwrites them.
    if (DebugUtil::HasLogger()) {
        std::string priorities;
        for (const TuningGroup& tuningGroup : tuningGroups) priorities += " " + EnumText(tuningGroup.type);
        DebugUtil::Print("Tuning with " + Base::toJson(*m_config) + " in state " + Base::toJson(*m_state) +
                         ", priorities:" + priorities + ", weights:" + WeightsText(tileGroups[0]));
    }
    const int32_t decrement = ApplyPreferredRules(rules, tuningGroups, CountAdjustableTypes(tileGroups[0]));
    if (DebugUtil::HasLogger()) {
        DebugUtil::Print("Tuned by " + std::to_string(decrement) + ", weights:" + WeightsText(tileGroups[0]));
    }
    RecordEffect(rules, decrement);
}

// ApplyPreferredRules is const yet writes weights through the pointers in the groups. Taking the
// tile groups by value makes those pointers lead into the copy; a reference here would turn this
// query into a real tuning.
int32_t DynamicTuner::GetTotalDecrement(GenericList<RandomTileGroup> tileGroups,
                                        const GenericList<DynamicTunerTrigger>& triggers) const {
    if (IsInert() || tileGroups.IsEmpty()) return 0;
    GenericList<TuningGroup> tuningGroups = GetTuningGroups(*m_levelConfig, tileGroups[0]);
    const PreferredRules rules = GetPreferredRules(triggers, tuningGroups);
    return ApplyPreferredRules(rules, tuningGroups, CountAdjustableTypes(tileGroups[0]));
}

// An inert tuner registers nothing and keeps m_gamelogic null, which is what lets OnEvent and
// AddTrigger use m_state without checking it.
void DynamicTuner::ListenGameplayEvents(Gamelogic& gamelogic) {
    if (IsInert()) return;
    m_gamelogic = &gamelogic;
    for (const GameEventType type : PurchaseEvents) gamelogic.EventManager().RegisterEventCallback(type, this);
}

// The event manager is handed `this` and no destructor takes it back, so this must run while both
// objects are alive. Clearing the pointer makes a second call harmless.
void DynamicTuner::Dispose() {
    if (!m_gamelogic) return;
    for (const GameEventType type : PurchaseEvents) m_gamelogic->EventManager().UnregisterEventCallback(type, this);
    m_gamelogic = nullptr;
}

void DynamicTuner::OnEvent(const GameEventManager::Event& event) {
    if (!m_gamelogic) return;
    if (event.Type == GameEventType::PreGameplayMove) {
        TuneAfterPurchase();
    } else if (event.Type == GameEventType::HardIAPPurchased) {
        // The move count serves as a time stamp that TuneAfterPurchase compares. The trigger goes
        // into m_state because rules are checked against that state when the tuning comes.
        m_hardIapPurchasePoint = m_gamelogic->GamePlayMovesMade;
        AddTrigger(DynamicTunerTrigger::Purchase);
    } else if (event.Get<const SoftIAP*>()->id == "MoveRefill") {
        m_extraMovesPurchasePoint = m_gamelogic->GamePlayMovesMade;
        AddTrigger(DynamicTunerTrigger::ExtraMoves);
    }
}

void DynamicTuner::AddTrigger(DynamicTunerTrigger trigger) {
    if (!m_state->HasTrigger(trigger)) m_state->triggers.Add(trigger);
}

// A purchase counts while the number of moves made is still the one noted at the purchase. Bought
// after 7 moves, it tunes when PreGameplayMove arrives at 7 and no longer at 8. ExtraMoves is
// added first and so wins a tie.
void DynamicTuner::TuneAfterPurchase() {
    GenericList<DynamicTunerTrigger> triggers;
    const int32_t movesMade = m_gamelogic->GamePlayMovesMade;
    if (m_extraMovesPurchasePoint == movesMade) triggers.Add(DynamicTunerTrigger::ExtraMoves);
    if (m_hardIapPurchasePoint == movesMade) triggers.Add(DynamicTunerTrigger::Purchase);
    if (!triggers.IsEmpty()) ApplyTuning(m_gamelogic->GridControl().GridObjectFactory().TileGroups(), triggers);
}

// Needs at least one tile, which GetTuningGroups ensures by dropping empty groups.
int32_t DynamicTuner::TuningGroup::FirstWeight() const { return tiles[0]->probability; }

int32_t DynamicTuner::TuningGroup::Weight() const {
    int32_t weight = 0;
    for (const AllowedNewTile* tile : tiles) weight = std::max(weight, tile->probability);
    return weight;
}

void DynamicTuner::TuningGroup::SetWeight(int32_t weight) {
    for (AllowedNewTile* tile : tiles) tile->probability = weight;
}

// Takes the same amount from each entry and stops at 0: lowering 10 and 4 by 6 gives 4 and 0.
void DynamicTuner::TuningGroup::LowerWeight(int32_t decrement) {
    for (AllowedNewTile* tile : tiles) tile->probability = std::max(tile->probability - decrement, 0);
}

bool DynamicTuner::IsWanted(const LevelConfiguration& level, TileType type) {
    const ObjectiveType wanted = Objective::ObjectiveFromTile(type);
    if (wanted == ObjectiveType::None) return false;
    const auto wantsIt = [wanted](const Objective& objective) { return objective.type == wanted; };
    if (level.objectives.FindIndex(wantsIt) >= 0) return true;
    // Goals of expansion areas count from the start, so a colour needed later in the level is not
    // made rare now.
    for (const SubGrid& subGrid : level.subGrids) {
        for (const ExpansionArea& area : subGrid.expansionAreas) {
            if (area.objectives.FindIndex(wantsIt) >= 0) return true;
        }
    }
    return false;
}

GenericList<DynamicTuner::TuningGroup> DynamicTuner::GetTuningGroups(const LevelConfiguration& level,
                                                                     RandomTileGroup& tileGroup) {
    GenericList<TuningGroup> tuningGroups;
    for (const TileType type : WEIGHT_DECREMENT_PRIORITY) {
        if (IsWanted(level, type)) continue;
        TuningGroup tuningGroup{type, {}};
        for (AllowedNewTile& tile : tileGroup.tiles) {
            if (tile.runtimeGroupedTile->type == type) tuningGroup.tiles.Add(&tile);
        }
        // Colours whose weight is already 0 stay in the list, so they still take up a position in
        // ApplyPreferredRules.
        if (!tuningGroup.tiles.IsEmpty()) tuningGroups.Add(tuningGroup);
    }
    return tuningGroups;
}

// Counts distinct colours, wanted or not and whatever their weight, so several entries of one
// colour count once.
int32_t DynamicTuner::CountAdjustableTypes(const RandomTileGroup& tileGroup) {
    std::set<TileType> types;
    for (const AllowedNewTile& tile : tileGroup.tiles) {
        if (IsAdjustableType(tile.runtimeGroupedTile->type)) types.insert(tile.runtimeGroupedTile->type);
    }
    return static_cast<int32_t>(types.size());
}

DynamicTunerRule::Effect DynamicTuner::GetMaxDecrement(const DynamicTunerRule& rule,
                                                       const GenericList<TuningGroup>& tuningGroups) const {
    const int32_t step = m_config->decrementStep;
    // A rule that can express its wish in steps is done here, whatever its trigger. The
    // weight-based part below is for the two purchase triggers.
    if (const auto steps = rule.GetGenericDecrementSteps(*m_state)) {
        return {BoundedProduct(steps->primary, step), BoundedProduct(steps->secondary, step)};
    }
    const bool isExtraMoves = rule.trigger == DynamicTunerTrigger::ExtraMoves;
    if (!isExtraMoves && rule.trigger != DynamicTunerTrigger::Purchase) return {};

    // The first colour that is left decides.
    const int32_t index =
        tuningGroups.FindIndex([](const TuningGroup& tuningGroup) { return tuningGroup.FirstWeight() > 0; });
    if (index < 0) return {};
    const int32_t weight = tuningGroups[index].FirstWeight();
    // A colour at or below the floor is taken whole and the decrement reaches on into the next
    // one. With weight 3, secondaryDecrement 2 and step 5 the rule asks for 3 + 10 = 13.
    if (weight <= m_config->limits.minMatchableWeight)
        return {BoundedSum(weight, BoundedProduct(rule.secondaryDecrement, step)), 0};
    // Above the floor the request stays within this colour. With weight 30, primaryDecrement 2 and
    // step 10, a Purchase asks for 20 and ExtraMoves for the full 30.
    return {isExtraMoves ? weight : std::min(weight, BoundedProduct(rule.primaryDecrement, step)), 0};
}

// Primary and secondary are won separately, so they can come from different rules. Requests of
// {20, 0} and {10, 15} combine to 20 from the first rule and 15 from the second.
DynamicTuner::PreferredRules DynamicTuner::GetPreferredRules(const GenericList<DynamicTunerTrigger>& triggers,
                                                             const GenericList<TuningGroup>& tuningGroups) const {
    PreferredRules preferred;
    for (const DynamicTunerTrigger trigger : triggers) {
        const DynamicTunerRule* rule = m_config->FindRule(trigger);
        if (!rule || !rule->IsActive(*m_state)) continue;
        const DynamicTunerRule::Effect decrement = GetMaxDecrement(*rule, tuningGroups);
        if (decrement.primary > preferred.decrement.primary) {
            preferred.primary = rule;
            preferred.decrement.primary = decrement.primary;
        }
        if (decrement.secondary > preferred.decrement.secondary) {
            preferred.secondary = rule;
            preferred.decrement.secondary = decrement.secondary;
        }
    }
    return preferred;
}

// Empties colours in priority order until the request is met. With a floor of 5, weights 20 and 30
// and 25 wanted, the first drops to 0 and the second gives the remaining 5, ending at 25.
int32_t DynamicTuner::ApplyPreferredRules(const PreferredRules& rules, GenericList<TuningGroup>& tuningGroups,
                                          int32_t adjustableTypeCount) const {
    const DynamicTunerLimits& limits = m_config->limits;
    const int32_t wanted = rules.decrement.Total();
    int32_t applied = 0;
    // Keeps enough colours out of reach. With 6 adjustable types and minUntunedMatchables 3,
    // groups 0 to 2 may be tuned and the loop ends at 3. Skipped groups use up a position too.
    for (int32_t i = 0; i < tuningGroups.Count() && adjustableTypeCount - i > limits.minUntunedMatchables; ++i) {
        TuningGroup& tuningGroup = tuningGroups[i];
        const int32_t weight = tuningGroup.Weight();
        if (weight <= 0) continue;

        const int32_t remaining = wanted - applied;
        // The rule whose share is being spent decides whether a colour may vanish when its weight
        // equals exactly what remains.
        const DynamicTunerRule* rule = applied < rules.decrement.primary ? rules.primary : rules.secondary;
        const bool mayRemove = rule && rule->CanDecreaseLastMatchableToZero() && weight == remaining;
        if (weight <= limits.minMatchableWeight || weight < remaining || mayRemove) {
            tuningGroup.SetWeight(0);
            applied += weight;
            if (applied >= wanted) break;
        } else if (weight - remaining < limits.minMatchableWeight) {
            // Too little would be left, so the colour stops at the floor and the rest of the
            // request is dropped. With weight 12, remaining 10 and floor 5 it is set to 5 and 7 is
            // counted.
            tuningGroup.SetWeight(limits.minMatchableWeight);
            return applied + weight - limits.minMatchableWeight;
        } else {
            tuningGroup.LowerWeight(remaining);
            return wanted;
        }
    }
    // Removing a colour at or below the floor can take more than was asked, so the answer is
    // capped at the request.
    return std::min(applied, wanted);
}

void DynamicTuner::RecordEffect(const PreferredRules& rules, int32_t decrement) {
    if (!m_gameStats->dynamicTunerStats) m_gameStats->dynamicTunerStats = GameStats::DynamicTunerStats();
    GameStats::DynamicTunerStats& stats = *m_gameStats->dynamicTunerStats;
    // Stats count whole steps, not weight: a decrement of 12 at step 5 adds 2. The check prevents
    // a division by zero.
    if (m_config->decrementStep != 0) stats.totalDecrement += decrement / m_config->decrementStep;
    for (const DynamicTunerRule* rule : {rules.primary, rules.secondary}) {
        if (rule) stats.triggers.insert(rule->trigger);
    }
}

} // namespace Core::GameShared
