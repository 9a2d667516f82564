#pragma once

#include "client/common.h"
#include "client/piece_visuals/sprites/frame_sprite_visuals.h"
#include "engine/drawing/scene/camera.h"
#include "engine/interface/canvas.h"
#include "engine/motion/animator.h"
#include "engine/text/text.h"

#include <string_view>
#include <vector>

namespace Dunmere {

// Visuals of a piece that takes others in.
class IConsumerVisuals {
public:
    virtual ~IConsumerVisuals() = default;
    virtual Ref<Engine::Transform> TweenTarget() const = 0; // where they fly to
    virtual int HitPoints() const = 0;                      // how many it still wants
    // What it wants, and how many. A task when it has to wait until it has all that it wanted before.
    virtual Running SetTarget(ObjectiveType type, int target) = 0;
};

class ObjectiveSprites;

// What the looks of all consumers have: they show what is wanted and how many of it, and take their view away when they
// have them all. `Look` is the kind of sprite visuals that draws the consumer itself.
template<class Look> class ConsumingVisuals : public Look, public IConsumerVisuals {
public:
    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void PostInit(MatchGroup group) override;
    void SetHitPoints(int) override {}
    void SetSortingLayer(const std::string& layer) override;
    void SetSortingOrder(int order) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;
    Task CoConsumedObject(int objectiveValue) override;
    Task CoCollected() override;

    Ref<Engine::Transform> TweenTarget() const override { return m_tweenTarget; }
    int HitPoints() const override { return m_hitPoints; }
    Running SetTarget(ObjectiveType type, int target) override;

protected:
    virtual void ShowConsumed() {} // a piece has arrived, and is counted

private:
    Task CoSetTargetDelayed(ObjectiveType type, int target);
    void AddObjectiveVisuals(ObjectiveType type, int target);
    void ShowCount();

    // Set by the template
    Ref<Engine::SpriteRenderer> m_iconRenderer;
    Ref<Engine::SdfText> m_hpCounter; // on a canvas, which is sorted by its own SortingOrderOffset
    int m_iconSortingOffset = 0;
    Ref<ObjectiveSprites> m_objectiveSprites;
    Ref<Engine::Transform> m_tweenTarget;

    int m_hitPoints = 0; // how many it still wants

    BOOST_DESCRIBE_CLASS(ConsumingVisuals, (Look), (), (),
                         (m_iconRenderer, m_hpCounter, m_iconSortingOffset, m_objectiveSprites, m_tweenTarget))
};
extern template class ConsumingVisuals<FrameSpriteVisuals>;
extern template class ConsumingVisuals<SpriteVisuals>;

// A consumer that may hold another tile.
class ConsumerVisuals : public ConsumingVisuals<FrameSpriteVisuals> {
    BOOST_DESCRIBE_CLASS(ConsumerVisuals, (ConsumingVisuals), (), (), ())
};

// A consumer with an animator, which hears "Collect" for each piece and "Complete" for the last one.
class ConsumerBoosterVisuals : public ConsumingVisuals<SpriteVisuals> {
public:
    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void Dispose(bool immediate) override;
    void SetSortingLayer(const std::string& layer) override;
    void SetSortingOrder(int order) override;
    void OnLateUpdate() override;

private:
    static constexpr std::string_view Collect = "Collect", Complete = "Complete";

    void ShowConsumed() override;

    // Set by the template
    std::vector<Ref<Engine::Transform>> GlowRenderers; // they face the camera, however the consumer tilts
    Ref<Engine::Animator> m_animator;
    std::vector<Ref<Engine::Renderer>> m_otherRenderersToSort;

    Ref<Engine::Camera> cam;

    BOOST_DESCRIBE_CLASS(ConsumerBoosterVisuals, (ConsumingVisuals), (), (),
                         (GlowRenderers, m_animator, m_otherRenderersToSort))
};

} // namespace Dunmere
