#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "engine/interface/ui_rect.h"
#include "engine/loop/routine.h"
#include "engine/text/text.h"

#include <memory>
#include <string>

namespace Dunmere {

class GameStateManager;
class PooledInstance;

// The moves that are left. Bought moves are counted up one by one, and those left over after a win fly to the board.
class MovesBar : public Kesmar::Behaviour {
public:
    struct ObjectLinks {
        Ref<Engine::SdfText> movesAmountText;
        Ref<Engine::UiRect> tweenTarget;
        Ref<Engine::SceneObject> movesToBoostersTrailFxBlueprint;
        Ref<Engine::SceneObject> movesToBoostersHitFxBlueprint; // switches itself off
    };

    void OnAwake() override;
    void OnStart() override;

    void UpdateMoves(int moves);
    void SetNormalColor(Engine::Colour color, bool overrideColor); // without the flag only the first one counts
    Running TweenMoveToGrid(Vector3 position);                     // one move flies to a place in the world
    Ref<Engine::UiRect> TweenTarget() const { return m_objectLinks.tweenTarget; }

private:
    void GamelogicInitialized(Ref<GameStateManager>);
    void MovesPurchased();
    void Show(int moves);
    Engine::Routine CountUp();
    Task CoTweenMoveToGrid(Vector3 position);
    static Task CoShowHit(Ref<Engine::SceneObject> hit, std::shared_ptr<PooledInstance> trail);

    ObjectLinks m_objectLinks;
    Engine::Colour m_normalColor, m_zeroMovesColor;
    std::string m_sortingLayerName; // of its own canvas, if it has one

    int m_moves = 0;
    bool m_purchasedMoves = false; // they are being counted up

    BOOST_DESCRIBE_CLASS(MovesBar, (Kesmar::Behaviour), (), (),
                         (m_objectLinks, m_normalColor, m_zeroMovesColor, m_sortingLayerName))
};
BOOST_DESCRIBE_STRUCT(MovesBar::ObjectLinks, (),
                      (movesAmountText, tweenTarget, movesToBoostersTrailFxBlueprint, movesToBoostersHitFxBlueprint))

} // namespace Dunmere
