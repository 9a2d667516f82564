#pragma once

#include "client/board_view/views/layer_view.h"
#include "client/common.h"
#include "core/mechanics/pieces/blinders.h"

#include <string>

namespace Dunmere {

class BlindersVisuals;

// One cell of a blind, which hangs in a chain from its root. The chain rattles as a whole, and folds from its free end
// towards the root. Only the root counts for an objective.
class BlindersLayerView : public LayerView {
public:
    using Blinders = Core::GameShared::Blinders;
    using View = Ref<BlindersLayerView>;

    void Init(Ref<Dunmere::GridView> gridView) override;
    void PostInit(MatchGroup group) override;
    void OnLateUpdate() override;
    void Dispose(bool immediate) override;
    ObjectiveType GetObjectiveType() const override;
    Task CoCascaded() override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;
    Task CoCollected() override; // until it has folded

    bool IsRoot() const { return m_blinderType == Blinders::BlinderType::Root; }
    Blinders::Direction Direction() const { return m_BlinderDirection; }
    Blinders::DirectionSign DirectionSign() const { return m_BlinderDirectionSign; }

    // Its neighbours in the chain, or none.
    View ViewFromSign(int sign) const; // +1: above it or to its right
    View AboveView() const { return ViewFromSign(+1); }
    View BelowView() const { return ViewFromSign(-1); }
    View NextView() const; // away from the root
    View PreviousView() const;
    View RootView() const;
    float GetBlinderLength() const; // of the chain, without those that are collected
    int GetBlinderIndex() const;    // 0 at the root; at most 50

    bool FoldRequested() const { return m_foldRequested; }
    bool HasFolded() const;
    bool IsTail() const { return !HasFolded() && IsEndFree(); }
    bool ShouldFold() const { return m_foldRequested && IsEndFree(); }
    bool IsNextFolding() const; // or about to

    void UpdateBlinderVisuals();
    void OnCascaded();
    void OnDamaged();

private:
    View ViewAt(Point cell) const;
    bool Accepts(const BlindersLayerView& neighbour) const;
    bool IsEndFree() const;
    void ForEachBlinderVisuals(void (BlindersVisuals::*action)());
    void ForWholeChain(void (BlindersLayerView::*action)());
    void SetBoosterBlockerActive(bool active) const; // that of the tile below it
    Task CoFoldAndCount();

    // From the name of its type
    std::string m_layerTypeStringLowered;
    Blinders::BlinderType m_blinderType = Blinders::BlinderType::None;
    Blinders::Direction m_BlinderDirection = Blinders::Direction::None;
    Blinders::DirectionSign m_BlinderDirectionSign = Blinders::DirectionSign::None;

    bool m_foldRequested = false;

    BOOST_DESCRIBE_CLASS(BlindersLayerView, (LayerView), (), (), ())
};

} // namespace Dunmere
