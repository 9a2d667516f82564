#pragma once

#include "client/board_view/visuals/visuals.h"
#include "client/common.h"
#include "engine/motion/tween.h"

namespace Dunmere {

class GridObjectView;
class GridView;
class HudObjectiveItem;

// Moves a piece that is a plain drawing: it wobbles when it is matched, tilts when it is hit, and when it is collected
// it flies to its objective in the interface or shrinks away, and then removes the view of the piece.
// It also has the flights that others use.
class TweenVisuals : public Visuals {
public:
    using SceneObject = Ref<Engine::SceneObject>;

    enum class CollectTweenType : int { Normal = 0, Reveal = 1 }; // at once, or after growing
    BOOST_DESCRIBE_NESTED_ENUM(CollectTweenType, Normal, Reveal)

    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    Task CoMatched(int indexInMatch) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;
    Task CoCollected() override;
    Task CoReplaced() override;
    Task CoStoppedSpinning() override;
    Task CoConsumedObject(int objectiveValue) override;

    void Reset();     // ends what moves the piece
    void Collected(); // it shrinks away, and its view is removed
    static void Collected(Ref<ElementView> view, bool hideOnCollect);
    static Tween PlayHitAnimation(Ref<Engine::Transform> visualsRoot);

    // A piece flies to its objective, counts there and is removed.
    static Task CoTweenToUI(Ref<ElementView> view, Ref<HudObjectiveItem> objectiveItem, float speed,
                            CollectTweenType collectTweenType, bool hideOnCollect);
    Task CoTweenToUI(Ref<HudObjectiveItem> objectiveItem, SceneObject obj, SceneObject target, float speed,
                     CollectTweenType collectTweenType);
    // Any object flies to the interface. The end of the turn waits for it; afterwards it is the caller's.
    static Task CoTweenToUI(Ref<GridView> gridView, SceneObject obj, SceneObject target, float speed,
                            CollectTweenType collectTweenType, float scale);
    // For looks with a flight of their own: what shows the piece goes to its objective, then the piece counts and is
    // removed.
    static Running FlyToObjective(GridObjectView& view, SceneObject flying, HudObjectiveItem& item);
    static void CountAndRemove(GridObjectView& view, Ref<HudObjectiveItem> item);
    static Task CoReveal(SceneObject obj, float endScale);
    static Task CoBounce(SceneObject obj, float endScale);
    static Task CoTweenToConsumer(SceneObject obj, Ref<ElementView> consumer, float speed);

private:
    // Set by the template
    bool m_collectToUI = true;
    float m_collectToUITweenSpeed = 1;
    bool m_incrementObjective = true;
    bool m_playHitAnimation = true;
    bool m_playMatchedAnimation = true;
    bool m_playConsumeAnimation = true;
    bool m_hideOnCollect = false;
    CollectTweenType m_collectTweenType = CollectTweenType::Normal;

    bool m_isCollected = false;

    BOOST_DESCRIBE_CLASS(TweenVisuals, (Visuals), (), (),
                         (m_collectToUI, m_collectToUITweenSpeed, m_incrementObjective, m_playHitAnimation,
                          m_playMatchedAnimation, m_playConsumeAnimation, m_hideOnCollect, m_collectTweenType))
};

} // namespace Dunmere
