/*
 * Turns the engine's reports into lines of text: the report's name, then its values through the
 * Text overloads, indented by two spaces for each open node. Reports that are nodes go through
 * Open, which deepens the indentation until EndAction; the few without an end go through Leaf.
 * Create notes the id of a new object and Live checks ids that later reports name, so a wrong
 * order shows up as a fault in the text and in the running test.
 */
#include "core/support/recorder.h"

#include "base/fields.h"
#include "base/text.h"
#include "core/board/config/booster_types.h"
#include "core/board/config/match_config.h"
#include "core/board/config/power_up_config.h"
#include "core/board/config/sub_grid.h"
#include "core/board/model/grid_object_edges.h"
#include "core/mechanics/terrain/conveyor_belt.h"
#include "core/meta/rewards/gameplay_reward.h"

#include <gtest/gtest.h>

namespace Core::GameShared {

namespace {

// Leaf calls Text on each value, so a report can only carry types that have an overload here. Text
// has to arrive as std::string: a bare literal would prefer the conversion to bool below and come
// out as "true".
std::string Text(const std::string& text) { return text; }
std::string Text(bool value) { return value ? "true" : "false"; }
template<Base::Number T> std::string Text(T value) { return Base::toText(value); }
template<class T>
requires std::is_enum_v<T> std::string Text(T value) { return std::string(Base::enumName(value)); }
std::string Text(const Point& point) { return point.ToString(); }
std::string Text(const std::optional<Point>& point) { return point ? point->ToString() : "-"; }
std::string Text(const ConveyorBelt& belt) { return Text(belt.id); }
// Items stand in brackets with single spaces between them: 3 and 4 give "[3 4]", an empty list
// "[]". Overloads for item types belong above this template, since plain numbers and strings are
// matched only against what is declared before it.
template<class T> std::string Text(const GenericList<T>& list) {
    std::string text = "[";
    for (const T& item : list) text += (text.size() > 1 ? " " : "") + Text(item);
    return text + "]";
}
std::string Text(const std::shared_ptr<const ExpansionArea>& area) { return Text(area->area); }

// The types from the outside in.
std::string Text(const std::shared_ptr<const GroupedTileType>& descriptor) {
    std::string text;
    // Follows child until it is null: type A holding B, which holds C, gives "A/B/C".
    for (const GroupedTileType* level = descriptor.get(); level; level = level->child.get())
        text += (text.empty() ? "" : "/") + Text(level->type);
    return text;
}

std::string Text(const GridObjectEdges& edges) {
    std::string text;
    if (edges.left) text += " left";
    if (edges.right) text += " right";
    if (edges.top) text += " top";
    if (edges.bottom) text += " bottom";
    return text.empty() ? "none" : text.substr(1);
}

// What most objects have is left out of the line.
std::string Unless(int32_t usual, const char* name, int32_t value) {
    // The leading space lets callers join several of these without separators: Unless(1, "hp", 3)
    // gives " hp 3", while Unless(1, "hp", 1) adds nothing.
    return value == usual ? "" : " " + std::string(name) + " " + std::to_string(value);
}

} // namespace

// Only the text is handed over and emptied. The depth and the known ids stay, so a call in the
// middle of a batch does not disturb the indentation or the checks.
std::string Recorder::Take() { return std::exchange(m_text, {}); }

// Writes no line of its own. The fault is reported before the depth is reset, so it is indented
// below the nodes left open, and the reset keeps one missing EndAction from making later batches
// fail as well.
void Recorder::RunActions() {
    if (m_depth != 0) Fail("RunActions with " + std::to_string(m_depth) + " nodes open");
    m_depth = 0;
}
void Recorder::GroupActions() { Open("GroupActions"); }
void Recorder::SequenceActions() { Open("SequenceActions"); }
void Recorder::EndAction() {
    // Returning before the decrement keeps the depth from going below zero, which Leaf and Fail
    // rely on when they turn it into a number of spaces.
    if (m_depth == 0) return Fail("EndAction with no node open");
    --m_depth;
}

void Recorder::CellCreated(Point position, bool exists, bool isRescueExit, int32_t spawnerGroup) {
    Open("CellCreated", position, exists, isRescueExit, spawnerGroup);
}
void Recorder::LevelStarted() { Open("LevelStarted"); }
void Recorder::LevelCompleted() { Open("LevelCompleted"); }
void Recorder::LevelFailed() { Open("LevelFailed"); }
void Recorder::PreGameplayMove() { Open("PreGameplayMove"); }
void Recorder::CascadeStarted() { Open("CascadeStarted"); }
void Recorder::CascadeStep() { Open("CascadeStep"); }
void Recorder::CascadeEnded() { Leaf("CascadeEnded"); }
void Recorder::Reshuffle() { Open("Reshuffle"); }
void Recorder::CollectMatches() { Open("CollectMatches"); }
void Recorder::MatchCollected(const GenericList<int32_t>& ids, MatchType type, int64_t score, int64_t totalScore) {
    // The ids are written without Live, so a match may list objects that have already gone without
    // causing a fault.
    Open("MatchCollected", ids, type, score, totalScore);
}
void Recorder::BoosterChain(BoosterType boosterType, BoosterCombinations combination) {
    Open("BoosterChain", boosterType, combination);
}
// Live runs while the arguments are evaluated, before Open writes anything. A fault line therefore
// stands directly above the line of the report that caused it.
void Recorder::BoosterStep(int32_t id, int32_t step) { Open("BoosterStep", Live(id), step); }
void Recorder::BoosterHit(int32_t id, BoosterType type, Point position) {
    Open("BoosterHit", Live(id), type, position);
}
void Recorder::BoosterRotated(int32_t id) { Open("BoosterRotated", Live(id)); }
void Recorder::BoostersCombined(TileType firstBooster, MatchGroup firstBoosterGroup, TileType secondBooster,
                                MatchGroup secondBoosterGroup, BoosterCombinations combination) {
    Open("BoostersCombined", firstBooster, firstBoosterGroup, secondBooster, secondBoosterGroup, combination);
}
void Recorder::BoosterCharged(int32_t id) { Open("BoosterCharged", Live(id)); }
void Recorder::BoosterWillActivateAgain(int32_t id) { Open("BoosterWillActivateAgain", Live(id)); }
void Recorder::BoosterQueued(int32_t id) { Open("BoosterQueued", Live(id)); }
void Recorder::LevelCompleteBoosterCreated() { Open("LevelCompleteBoosterCreated"); }
void Recorder::ConveyorBeltsCreated(const GenericList<ConveyorBelt>& belts) { Open("ConveyorBeltsCreated", belts); }
void Recorder::ConveyorBeltUpdated(int32_t id) { Open("ConveyorBeltUpdated", id); }
void Recorder::ConveyorBeltGridObjectMoved(int32_t id, Point newPosition, std::optional<Point> warpIn) {
    Open("ConveyorBeltGridObjectMoved", Live(id), newPosition, warpIn);
}
void Recorder::ObjectiveUpdated(ObjectiveType type, int64_t collected, int64_t total) {
    Open("ObjectiveUpdated", type, collected, total);
}
void Recorder::SoftIAPPurchased(const std::string& id, const SoftIAP&) { Open("SoftIAPPurchased", id); }
void Recorder::GridCleared() { Open("GridCleared"); }
void Recorder::GridChanged(int32_t gridNumber, bool isPreview) { Open("GridChanged", gridNumber, isPreview); }
void Recorder::GridSlide(int32_t slideAmount, bool isLevelTop, bool isLevelBottom) {
    Open("GridSlide", slideAmount, isLevelTop, isLevelBottom);
}
void Recorder::ScoreUpdated(int64_t currentScore) { Open("ScoreUpdated", currentScore); }
void Recorder::TreasureCollected(const std::string& type, int64_t amount) { Open("TreasureCollected", type, amount); }
void Recorder::GameplayRewardCollected(GameplayRewardType type, TileType tileType, int64_t amount, int64_t totalScore) {
    Open("GameplayRewardCollected", type, tileType, amount, totalScore);
}
void Recorder::TileCreated(int32_t id, const std::shared_ptr<const GroupedTileType>& groupedTile,
                           TileType objectiveAlias, MatchGroup group, int32_t hitPoints, Point position,
                           int32_t objectiveValue, int32_t childObjectiveValue, bool isBoosterBlocker) {
    Create(id);
    // The alias is written only when it differs from the outermost type. Type A with alias B, no
    // group, 3 hit points and both objective values 1 gives "A as B hp 3" after the id and
    // position, if it blocks no boosters.
    const std::string alias = objectiveAlias == groupedTile->type ? "" : " as " + Text(objectiveAlias);
    Open("TileCreated", id, position,
         Text(groupedTile) + alias + (group == MatchGroup::None ? "" : " " + Text(group)) + Unless(1, "hp", hitPoints) +
             Unless(1, "value", objectiveValue) + Unless(1, "childValue", childObjectiveValue) +
             (isBoosterBlocker ? " blocksBoosters" : ""));
}
void Recorder::TileCascaded(int32_t id, Point newPosition) { Open("TileCascaded", Live(id), newPosition); }
void Recorder::TileDamaged(int32_t id, int32_t hitPointsLeft, MatchGroup damageGroup, int64_t score,
                           int64_t totalScore) {
    Open("TileDamaged", Live(id), hitPointsLeft, damageGroup, score, totalScore);
}
// Being collected, replaced or consumed does not end an object's life here. Its id stays valid
// until GridObjectDisposed, so further reports may still name it.
void Recorder::TileCollected(int32_t id, int64_t score, int64_t totalScore) {
    Open("TileCollected", Live(id), score, totalScore);
}
void Recorder::TileReplaced(int32_t id) { Open("TileReplaced", Live(id)); }
void Recorder::TileConsumed(int32_t id, int32_t consumerId) { Open("TileConsumed", Live(id), Live(consumerId)); }
void Recorder::TileCrossedDetector(int32_t id, int32_t detectorId, bool wasDetected) {
    Open("TileCrossedDetector", Live(id), Live(detectorId), wasDetected);
}
void Recorder::TilesSwapped(int32_t id1, Point p1, int32_t id2, Point p2, bool triggerBoosters) {
    // A second id of -1 stands for no object. It skips the check and is written as -1, while any
    // other unknown id is a fault.
    Open("TilesSwapped", Live(id1), p1, id2 == -1 ? -1 : Live(id2), p2, triggerBoosters);
}
void Recorder::ConsumerTargetChanged(int32_t id, ObjectiveType type, int32_t target) {
    Open("ConsumerTargetChanged", Live(id), type, target);
}
void Recorder::MetaCollectibleCreated(int32_t id, const std::string& type, int64_t amount) {
    // Live and not Create: the id belongs to an object that TileCreated or LayerCreated has
    // already reported, and Create would fault on its second use.
    Open("MetaCollectibleCreated", Live(id), type, amount);
}
void Recorder::MetaCollectibleRemoved(int32_t id, const std::string& type) {
    Open("MetaCollectibleRemoved", Live(id), type);
}
void Recorder::LayerCreated(int32_t id, LayerType type, LayerType objectiveAlias, int32_t hitPoints, Point position,
                            int32_t objectiveValue, int32_t indexInCell) {
    Create(id);
    // As with tiles, usual values are left out, and the usual index is 0: type A with alias A, 2
    // hit points, value 1 and index 1 gives "A hp 2 index 1".
    const std::string alias = objectiveAlias == type ? "" : " as " + Text(objectiveAlias);
    Open("LayerCreated", id, position,
         Text(type) + alias + Unless(1, "hp", hitPoints) + Unless(1, "value", objectiveValue) +
             Unless(0, "index", indexInCell));
}
void Recorder::LayerDamaged(int32_t id, int32_t hitPointsLeft, MatchGroup damageGroup, int64_t score,
                            int64_t totalScore) {
    Open("LayerDamaged", Live(id), hitPointsLeft, damageGroup, score, totalScore);
}
void Recorder::LayerCollected(int32_t id, int64_t score, int64_t totalScore) {
    Open("LayerCollected", Live(id), score, totalScore);
}
void Recorder::LayerReplaced(int32_t id) { Open("LayerReplaced", Live(id)); }
void Recorder::LayerConsumed(int32_t id, int32_t consumerId) { Open("LayerConsumed", Live(id), Live(consumerId)); }
void Recorder::CarpetSpread(Point position) { Open("CarpetSpread", position); }
void Recorder::WaterSpreadStarted() { Open("WaterSpreadStarted"); }
void Recorder::WaterSpread(Point from, Point to, int32_t distance) { Open("WaterSpread", from, to, distance); }
void Recorder::DoubleCarpetFluidSpread(Point from, Point to, int32_t squareDistance, float speed) {
    Open("DoubleCarpetFluidSpread", from, to, squareDistance, speed);
}
void Recorder::GridObjectObjectiveValueChanged(int32_t id, int32_t value) {
    Open("GridObjectObjectiveValueChanged", Live(id), value);
}
void Recorder::GridObjectChildObjectiveValueChanged(int32_t id, int32_t value) {
    Open("GridObjectChildObjectiveValueChanged", Live(id), value);
}
void Recorder::GridObjectEdgesUpdated(int32_t id, const GridObjectEdges& edges) {
    Open("GridObjectEdgesUpdated", Live(id), edges);
}
void Recorder::GridObjectDisposed(int32_t id) {
    // The covered parts of a large object go like any other, but nobody reports that they came.
    if (!m_goneIds.insert(id).second) Fail("Object " + std::to_string(id) + " is gone");
    // Erasing an unknown id does nothing, as covered parts need: they go straight into m_goneIds
    // without having been live. The id is then written directly, because Live would now fault on
    // it.
    m_liveIds.erase(id);
    Open("GridObjectDisposed", id);
}
void Recorder::PreGameBoosterCreated(const std::string& id) { Open("PreGameBoosterCreated", id); }
void Recorder::PowerUpActivated(PowerUpType type, int32_t x, int32_t y) { Open("PowerUpActivated", type, x, y); }
void Recorder::PowerUpActivated(PowerUpType type, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) {
    Open("PowerUpActivated", type, fromX, fromY, toX, toY);
}
void Recorder::TilePathCreated(int32_t id, const GenericList<Point>& path) { Open("TilePathCreated", Live(id), path); }
void Recorder::ShrinkingChargeChanged(int32_t id, int32_t currentCharge) {
    Open("ShrinkingChargeChanged", Live(id), currentCharge);
}
void Recorder::TilePathShrunk(int32_t shrinkingTileId, int32_t endPieceId, int32_t x, int32_t y) {
    Open("TilePathShrunk", Live(shrinkingTileId), Live(endPieceId), x, y);
}
void Recorder::ShrinkingCompleted(int32_t shrinkingTileId, int32_t targetId) {
    Open("ShrinkingCompleted", Live(shrinkingTileId), Live(targetId));
}
void Recorder::ElevationSequence() { Open("ElevationSequence"); }
void Recorder::Elevate(int32_t id, Point from, Point to, int32_t index) { Open("Elevate", Live(id), from, to, index); }
void Recorder::ExpansionAreaCreated(const std::shared_ptr<const ExpansionArea>& expansionArea) {
    Open("ExpansionAreaCreated", expansionArea);
}
void Recorder::ExpansionAreaRevealed(const std::shared_ptr<const ExpansionArea>& expansionArea) {
    Open("ExpansionAreaRevealed", expansionArea);
}
void Recorder::ExpansionAreaDisposed(const std::shared_ptr<const ExpansionArea>& expansionArea) {
    Open("ExpansionAreaDisposed", expansionArea);
}
void Recorder::Gained(const std::string& type, int64_t amountGained, int64_t totalAmount) {
    Leaf("Gained", type, amountGained, totalAmount);
}
void Recorder::Consumed(const std::string& type, int64_t amountConsumed, int64_t totalAmount) {
    Leaf("Consumed", type, amountConsumed, totalAmount);
}

// The depth rises after the line is written, so a node stands one level above its children. It
// rises even when writing is off, because EndAction and RunActions check the balance by it.
template<class... Values> void Recorder::Open(const char* name, const Values&... values) {
    Leaf(name, values...);
    ++m_depth;
}

// Text is looked up from here, so a member of Recorder with that name would hide all the overloads
// above.
template<class... Values> void Recorder::Leaf(const char* name, const Values&... values) {
    if (!m_isWriting) return;
    // At depth 2 a line starts with four spaces; BoosterStep for object 7 and step 1 then adds
    // "BoosterStep 7 1".
    m_text.append(2 * m_depth, ' ').append(name);
    ((m_text += ' ', m_text += Text(values)), ...);
    m_text += '\n';
}

// An id can be created once in the life of a recorder. Neither Take nor RunActions forgets ids, so
// one recorder cannot follow a second engine whose ids start over.
void Recorder::Create(int32_t id) {
    if (!m_liveIds.insert(id).second || m_goneIds.contains(id)) Fail("A second object " + std::to_string(id));
}

int32_t Recorder::Live(int32_t id) {
    // The gone ids are asked first, so that a disposed object is told apart from one whose
    // creation was not reported.
    if (m_goneIds.contains(id))
        Fail("Object " + std::to_string(id) + " is gone");
    else if (!m_liveIds.contains(id))
        Fail("Object " + std::to_string(id) + " was never created");
    return id;
}

void Recorder::Fail(const std::string& fault) {
    m_text.append(2 * m_depth, ' ').append("FAULT: ").append(fault).append("\n");
    // ADD_FAILURE marks the test as failed without stopping it. The message carries at most the
    // last 2000 characters: of a text of 5000, those from 3000 on.
    ADD_FAILURE() << fault << ", after:\n" << m_text.substr(m_text.size() > 2000 ? m_text.size() - 2000 : 0);
}

} // namespace Core::GameShared
