#pragma once

#include "client/common.h"
#include "client/piece_visuals/boosters/booster_view.h"
#include "client/playback/lightning_hit.h"

#include <deque>
#include <unordered_map>

namespace Dunmere {

class CellView;

// A booster that strikes cells all over the board. Bolts fly to them one after another, and when the last has landed,
// the view plays the hits, which the playback has handed over for that.
//
// So that nothing has to be made while it strikes, bolts and the views of new tiles can be made ahead, a few a frame.
class LightningBoosterView : public BoosterView {
public:
    using Hits = std::vector<LightningHit>;
    using SceneObject = Ref<Engine::SceneObject>;

    struct TimingConfig { // in seconds
        float activationDelay = 0;
        float delayBeforeCollect = 0;
    };
    struct LightningFX {
        MatchGroup group{}; // of the tile that is struck
        SceneObject trailFx;
        SceneObject hitFx; // particles, or none
    };

    float animationSpeed = 1;

    void Init(Ref<Dunmere::GridView> gridView) override;
    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;
    bool IsActivating() const override { return m_isStriking; } // until its last hit has played

    // For the next activation. Explosion hits come so many steps after its beginning, without bolts.
    void SetAffectedObjects(Hits hits, std::vector<Ref<CellView>> affectedCells, Hits explodeHits);
    virtual int ExplodeDelaySteps() const { return 0; }
    Running PreLoadActivation(Hits hits); // none when it is too late for that

protected:
    virtual int HitDelaySteps() const;
    virtual float ActivationDuration() const; // until the hits
    virtual float BoltDuration() const { return ActivationDuration() / 3; }
    virtual Vector3 LightningStartGridPosition() const;
    virtual const LightningFX* GetLightningFx(MatchGroup group) const;
    virtual Task CoFireLightning(const LightningFX* fx, Point point, bool colorizeHits, float duration,
                                 BoosterCombinations combination);

    Running OnBoard(Task task) const; // runs with the board
    void Land(const LightningFX& fx, Point point, bool colorizeHits) const;

private:
    Task CoHit(Point point, float delay, bool colorizeHits, float duration, BoosterCombinations combination);
    Task CoExplode();
    Task CoPreload(Hits hits);
    Task CoPreloadTrailFx(Hits hits);
    Task CoPreloadTiles(Hits hits);
    void StopTilePreload();
    void AddPreloadedFx(SceneObject blueprint, SceneObject instance);
    SceneObject GetPreloadedFx(SceneObject blueprint); // none when there is none left
    void FreePreloadedFx();

    // Set by the template
    TimingConfig m_timings;
    std::vector<LightningFX> m_lightningFx;
    std::vector<Engine::Colour> m_hitColors; // of the cells that two lightnings strike
    bool m_waitActivationAnimationBeforeLightning = false;
    int m_maxPreloadsPerFrame = 3;

    const LightningFX* m_fx = nullptr; // of its own colour
    std::vector<Ref<CellView>> m_affectedCells;
    Hits m_lightningHits;
    Hits m_explodeHits;
    std::unordered_map<int, std::deque<SceneObject>> m_preloadedFx; // by the id of the template
    std::vector<Ref<TileView>> m_preloadedTiles;
    Running m_fxPreloadCo, m_tilePreloadCo;
    bool m_canStartPreload = false;
    bool m_isStriking = false;

    BOOST_DESCRIBE_CLASS(LightningBoosterView, (BoosterView), (), (),
                         (m_timings, m_lightningFx, m_hitColors, m_waitActivationAnimationBeforeLightning,
                          m_maxPreloadsPerFrame))
};
BOOST_DESCRIBE_STRUCT(LightningBoosterView::TimingConfig, (), (activationDelay, delayBeforeCollect))
BOOST_DESCRIBE_STRUCT(LightningBoosterView::LightningFX, (), (group, trailFx, hitFx))

// A lightning of one colour, which has a timing of its own in the rules.
class LollipopBoosterView : public LightningBoosterView {
protected:
    int HitDelaySteps() const override;

private:
    BOOST_DESCRIBE_CLASS(LollipopBoosterView, (LightningBoosterView), (), (), ())
};

} // namespace Dunmere
