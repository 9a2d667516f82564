#pragma once

#include "client/board_view/visuals/visuals.h"
#include "client/common.h"
#include "client/piece_visuals/animation/armature_records.h"

#include <string>
#include <vector>

namespace Dunmere {

// What all visuals that play animations have around them, whatever plays these: effects, sounds, and the pace of the
// board's clock.
class AnimatedVisuals : public Visuals {
public:
    void Dispose(bool immediate) override;
    void SetHitPoints(int hitPointsLeft) override;

protected:
    // For the end of `Init`, when the players are known. It lasts until `Dispose`.
    void FollowBoardClock();
    virtual void UpdateTimeScale(float timeScale) = 0; // 0 in a pause

    void CreateIdleFx();
    void CreateHitFx();
    void CreateCollectFx();                               // those of its skin
    void ShowHit(int hitPointsLeft);                      // sound and effects, then the new hit points
    void ShowCollected();                                 // effects and sound
    bool IsLiftedByTutorial() const;                      // then its sorting layer is the tutorial's
    int HitPointsLeft() const { return m_hitPointsLeft; } // at least 1

    // Another number after each `Dispose`. A task on another object asks after a wait whether this is still its piece.
    int Life() const { return m_life; }

    std::string m_skinName;

private:
    void TimeScaleChanged(float timeScale, bool) { UpdateTimeScale(timeScale); }

    // Set by the template
    Effects m_hitFx;
    std::vector<HPHitFx> m_hpHitFx; // in place of those, by the hit points before the hit
    std::vector<ArmatureVisualsCollectFX> m_collectFx;
    Effects m_idleFx; // for as long as the piece lives
    std::string m_damagedAudioEvent;
    std::string m_collectedAudioEvent;

    Effects m_createdIdleFx;
    int m_hitPointsLeft = 1;
    int m_life = 0;

    BOOST_DESCRIBE_CLASS(AnimatedVisuals, (Visuals), (), (),
                         (m_hitFx, m_hpHitFx, m_collectFx, m_idleFx, m_damagedAudioEvent, m_collectedAudioEvent))
};

} // namespace Dunmere
