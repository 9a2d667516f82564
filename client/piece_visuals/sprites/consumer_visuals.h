#pragma once

#include "client/common.h"
#include "client/piece_visuals/sprites/frame_sprite_visuals.h"
#include "engine/interface/canvas.h"
#include "engine/text/text.h"

#include <memory>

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

// Shows what a consumer wants and how many of them. It takes its view away when it has them all.
class ConsumerVisuals : public FrameSpriteVisuals, public IConsumerVisuals {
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

private:
    Task CoSetTargetDelayed(ObjectiveType type, int target);
    void AddObjectiveVisuals(ObjectiveType type, int target);
    void ShowCount();

    // Set by the template
    Ref<Engine::SpriteRenderer> m_iconRenderer;
    Ref<Engine::SdfText> m_hpCounter;
    int m_iconSortingOffset = 0;
    Ref<ObjectiveSprites> m_objectiveSprites;
    Ref<Engine::Transform> m_tweenTarget;

    int m_hitPoints = 0; // how many it still wants

    BOOST_DESCRIBE_CLASS(ConsumerVisuals, (FrameSpriteVisuals), (), (),
                         (m_iconRenderer, m_hpCounter, m_iconSortingOffset, m_objectiveSprites, m_tweenTarget))
};

} // namespace Dunmere
