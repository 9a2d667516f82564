#pragma once

#include "client/board_view/views/tile_view.h"
#include "client/common.h"

namespace Dunmere {

// A booster. Its hits push the tiles around them, as its template says.
class BoosterView : public TileView {
public:
    void PostInit(MatchGroup group) override;
    void AddForce(Vector2 force) override; // not while it activates
    Task CoCreated() override;
    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;
    bool DisposeManuallyAfterMatching() const override { return false; } // it stays until it has activated

    void SetRotated(bool rotated); // the other way that it clears
    bool IsRotated() const { return m_isRotated; }
    void BoosterQueued(); // it will activate later
    virtual bool IsActivating() const { return m_isActivating; }

    int Setting(ComponentType component, std::string_view key) const; // a number of its rules; else 0
    ::BoosterType BoosterType() const { return m_boosterType; }
    bool CollectedManually() const { return m_collectedManually; }
    float Force() const { return m_force; }
    int ForceDistance() const { return m_forceDistance; }                                        // in cells
    bool UseBoosterPositionForForceOrigin() const { return m_useBoosterPositionForForceOrigin; } // else the cell hit

private:
    void RotateVisuals();

    // Set by the template
    bool m_collectedManually = false;
    float m_force = 0;
    int m_forceDistance = 0;
    bool m_useBoosterPositionForForceOrigin = false;
    Kesmar::SortingSettings m_createdSorting; // while it appears

    bool m_isActivating = false;
    ::BoosterType m_boosterType{};
    bool m_isRotated = false;

    BOOST_DESCRIBE_CLASS(BoosterView, (TileView), (), (),
                         (m_collectedManually, m_force, m_forceDistance, m_useBoosterPositionForForceOrigin,
                          m_createdSorting))
};

// A booster that clears its row or its column.
class LineCleanerBoosterView : public BoosterView {
    BOOST_DESCRIBE_CLASS(LineCleanerBoosterView, (BoosterView), (), (), ())
};

// A booster that clears its row and its column.
class CrossBoosterView : public LineCleanerBoosterView {
    BOOST_DESCRIBE_CLASS(CrossBoosterView, (LineCleanerBoosterView), (), (), ())
};

// A booster that clears the cells around it.
class BombBoosterView : public BoosterView {
    BOOST_DESCRIBE_CLASS(BombBoosterView, (BoosterView), (), (), ())
};

} // namespace Dunmere
