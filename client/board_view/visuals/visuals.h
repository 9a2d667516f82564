#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "core/board/runtime/point.h"
#include "engine/objects/transform.h"

#include <optional>
#include <string>

namespace Core::GameShared {
enum class BoosterCombinations : std::int32_t;
} // namespace Core::GameShared

namespace Dunmere {

class ElementView;

// One look of a board piece: sprites, a skeleton, a tween. It stands on a pooled object of its own below the visuals
// root of an element view, which calls these hooks on all its visuals in the order in which they were attached.
//
// Tasks of one event run side by side on the clock of the board, and the event is over when all of them have ended.
// Whatever else a hook starts on its own object ends with `Dispose`. The object is used again: `Init` and `Dispose` of
// a subclass call those of the base.
class Visuals : public Kesmar::Behaviour {
public:
    using BoosterCombinations = Core::GameShared::BoosterCombinations;

    virtual void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay);
    virtual void PostInit(MatchGroup) {} // the element is complete; layers and cells have no group
    virtual void Dispose(bool immediate);
    virtual void SetVisible(bool) {}
    virtual void SetHitPoints(int) {} // at creation; damage comes as `CoDamaged`
    virtual void SetObjectiveValue(int) {}
    virtual void SetChildObjectiveValue(int) {}
    virtual void SetSortingLayer(const std::string&) {}
    virtual void SetSortingOrder(int) {}
    virtual void SetEdgesActive(const GridObjectEdges&) {}
    virtual void CreatedBooster() {} // its match makes a booster; just before `CoMatched`
    virtual Task CoCreated();
    virtual Task CoStartGlow();
    virtual Task CoStopGlow();
    virtual Task CoMatched(int indexInMatch);
    virtual Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup);
    virtual Task CoCollected();
    virtual Task CoActivated(BoosterCombinations combination, bool willActivateAgain);
    virtual Task CoSuggest(std::optional<Point> target); // where the suggested move takes it
    virtual Task CoReplaced();
    virtual Task CoStoppedSpinning();
    virtual void CascadeStarted() {}
    virtual Task CoCascaded();
    virtual Task CoConsumedObject(int objectiveValue); // on the consumer
    virtual Task CoCharged();
    virtual Task CoDetected();
    virtual void StopSuggest() {}
    virtual void MakeOverlay() { m_isOverlay = true; }
    virtual void BoosterQueued() {}
    virtual bool DelayDuplicateCollect() const { return false; }
    virtual bool KeepPositionForCollectDuplicate() const { return false; }

protected:
    Ref<ElementView> m_view;
    Ref<Engine::Transform> m_visualsRoot; // what tweens move and scale
    bool m_isOverlay = false;             // it draws a copy above the board

private:
    BOOST_DESCRIBE_CLASS(Visuals, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
