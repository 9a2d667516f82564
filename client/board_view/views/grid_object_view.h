#pragma once

#include "client/board_view/views/element_view.h"
#include "client/common.h"

#include <memory>

namespace Dunmere {

class GridObjectConsumption;

// The view of an object that the rules engine knows by its id. What happens to the object is a task here, which runs
// the hook of the same name on all visuals side by side, on the clock of the board, and waits for them.
class GridObjectView : public ElementView {
public:
    using BoosterCombinations = Core::GameShared::BoosterCombinations;

    enum class Type : int { Tile = 0, Layer = 1 };

    int id = 0;

    void Init(Ref<Dunmere::GridView> gridView) override;
    void PostInit(MatchGroup group) override;
    bool IsObjective() const override { return m_isObjective; }

    virtual Type ObjectType() const = 0;
    virtual Task CoHighlightGoal(std::int64_t progressLeft);
    virtual void SetSortingOrder(int order); // above the order of its cell; each visuals is one higher than the last
    virtual Task CoCreated();
    virtual Task CoStartGlow();
    virtual Task CoStopGlow();
    virtual Task CoMatched(int indexInMatch);
    virtual Task CoCollected(); // once in a life
    virtual Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup);
    virtual Task CoActivated(BoosterCombinations combination, bool willActivateAgain);
    virtual Task CoSuggest(std::optional<Point> target);
    virtual Task CoReplaced();
    virtual Task CoStoppedSpinning();
    virtual void CascadeStarted();
    virtual Task CoCascaded();
    Task CoConsumedObject(int objectiveValue);
    Task CoCharged();
    Task CoDetected();

    using Hook = std::function<Task(Visuals&)>;
    Task CoForEachVisual(Hook hook);

    void SetSortingLayer(const std::string& layer);
    void SetHitPoints(int hitPointsLeft);
    void SetEdgesActive(const GridObjectEdges& edges);
    void CreatedBooster();
    void UpdateObjectiveValue();
    void UpdateChildObjectiveValue();
    void StopHighlightGoal();

    int HitPoints() const { return m_hitPoints; }
    const GridObjectConfig* Config() const { return m_config; }
    void SetConfig(const GridObjectConfig* config) { m_config = config; }
    int Width() const; // in cells
    int Height() const;
    bool IsCollected() const { return m_isCollected; }
    bool HasBeenReplaced() const { return m_hasBeenReplaced; }
    // Its visuals remove it when they are done; the playback leaves it alone when the engine disposes the object.
    bool DisposedManually() const { return m_disposedManually; }
    void SetDisposedManually(bool manually) { m_disposedManually = manually; }
    // What it adds to its objective when it is collected, and what the object inside it adds.
    int ObjectiveValue() const { return m_objectiveValue; }
    void SetObjectiveValue(int value);
    int ChildObjectiveValue() const { return m_childObjectiveValue; }
    void SetChildObjectiveValue(int value);
    const Kesmar::SortingSettings& CollectSorting() const { return m_collectSorting; }
    // Consumers that wait for it to reach them.
    std::vector<std::shared_ptr<GridObjectConsumption>>& Consumers() { return m_consumers; }
    const std::vector<std::shared_ptr<GridObjectConsumption>>& Consumers() const { return m_consumers; }

protected:
    void FindIsObjective(ObjectiveType type); // outside of a level it stays as it is

private:
    Running RunForEachVisual(Hook hook);

    bool m_isCollected = false;
    bool m_isObjective = false; // the level asks for it
    int m_hitPoints = 0;
    bool m_disposedManually = false;
    bool m_hasBeenReplaced = false;
    Running m_goalHighlightCo;
    const GridObjectConfig* m_config = nullptr;
    int m_objectiveValue = 0;
    int m_childObjectiveValue = 0;
    Kesmar::SortingSettings m_collectSorting{"GridUIOverlay", 0};
    std::vector<std::shared_ptr<GridObjectConsumption>> m_consumers;

    BOOST_DESCRIBE_CLASS(GridObjectView, (ElementView), (), (), (m_collectSorting))
};

} // namespace Dunmere
