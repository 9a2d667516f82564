#pragma once

#include "client/board_view/visuals/queued_visuals.h"
#include "client/common.h"
#include "client/piece_visuals/animation/armature_player.h"
#include "engine/motion/clip_player.h"

namespace Dunmere {

class HudObjectiveItem;

// Marks all visuals that are drawn with a skeleton.
class IArmatureVisuals {
public:
    virtual ~IArmatureVisuals() = default;
};

// What visuals with a skeleton have in common, whatever their animations are called.
class ArmatureVisualsBase : public QueuedVisuals<ArmatureVisualsAnimation>, public IArmatureVisuals {
public:
    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void PostInit(MatchGroup group) override;
    void Dispose(bool immediate) override;
    void SetVisible(bool visible) override; // out of sight it also keeps its pose
    void SetSortingLayer(const std::string& layer) override;
    void SetSortingOrder(int order) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;
    Task CoCollected() override;
    Task CoReplaced() override;
    void CascadeStarted() override;
    Task CoCascaded() override;
    void StopSuggest() override;

    bool IsAnimating() const { return m_player.IsAnimating(); }
    void SetSetupPose();
    void SetSkin(const std::string& skinName); // an unknown one changes nothing
    // Whether a player of clips has this one.
    static bool HasAnimation(const Engine::ClipPlayer& player, const Ref<Engine::Clip>& clip);

protected:
    virtual void InitAnimations() {}
    virtual void OnPrePlayAnimation(const QueuedAnimation&) {} // it begins to move now

    // What happens on the board, and the animation that shows it; null for none. `Rest` is what a piece does otherwise.
    enum class Moment { Rest, Idle, Damaged, Collected, Cleared, Replaced, Cascading, Cascaded };
    virtual const ArmatureVisualsAnimation* AnimationOf(Moment moment) const = 0;

    const Ref<DunmereSkeletonAnimation>& Animator() const { return m_animator; }
    bool m_isSuggesting = false; // set by a subclass that moves then

private:
    Running Show(Moment moment, bool clearTracks);
    PlayedAnimation Play(const QueuedAnimation& request) override;
    Task CoTweenToHud(Ref<HudObjectiveItem> item);
    void UpdateTimeScale(float timeScale) override { m_animator->timeScale = timeScale; }

    // Set by the template
    Ref<DunmereSkeletonAnimation> m_animator; // none: the first one below
    bool m_disableAnimatorWhenNotAnimating = false;
    std::vector<ArmatureVisualsSkinConfig> m_skins;
    std::string m_defaultSkinName = "default";

    ArmaturePlayer m_player;

    BOOST_DESCRIBE_CLASS(ArmatureVisualsBase, (QueuedVisuals), (), (),
                         (m_animator, m_disableAnimatorWhenNotAnimating, m_skins, m_defaultSkinName))
};

// Visuals with a skeleton whose animations have names of their own. `TAnimTypes` lists them, with one for "none".
template<class TAnimTypes> class ArmatureVisuals : public ArmatureVisualsBase {
public:
    class IAnimations {
    public:
        virtual ~IAnimations() = default;
        virtual const ArmatureVisualsAnimation* GetAnimation(TAnimTypes type) const = 0; // null for none
        // What to play for what happens on the board.
        virtual TAnimTypes Idle() const = 0;
        virtual TAnimTypes Damaged() const = 0;
        virtual TAnimTypes Collected() const = 0; // flies to its objective
        virtual TAnimTypes Cleared() const = 0;   // goes without one
        virtual TAnimTypes Replaced() const = 0;
        virtual TAnimTypes Cascading() const = 0;
        virtual TAnimTypes Cascaded() const = 0;
    };

    using ArmatureVisualsBase::HasAnimation;
    using ArmatureVisualsBase::QueueAnimation;
    using ArmatureVisualsBase::SetAnimation;
    Running SetAnimation(TAnimTypes type, bool clearTracks) {
        const ArmatureVisualsAnimation* animation = m_animations->GetAnimation(type);
        return animation ? SetAnimation(*animation, clearTracks) : nullptr;
    }
    Running QueueAnimation(TAnimTypes type) {
        const ArmatureVisualsAnimation* animation = m_animations->GetAnimation(type);
        return animation ? QueueAnimation(*animation, false) : nullptr;
    }
    bool HasAnimation(TAnimTypes type) const {
        const ArmatureVisualsAnimation* animation = m_animations->GetAnimation(type);
        return animation && !animation->clip.empty();
    }

    void SetAnimations(const IAnimations* animations) { m_animations = animations; } // before `PostInit`
    TAnimTypes IdleAnimation() const { return m_idleAnimation; } // from the beginning, and after each damage
    void SetIdleAnimation(TAnimTypes type) { m_idleAnimation = type; }

private:
    const ArmatureVisualsAnimation* AnimationOf(Moment moment) const override {
        const IAnimations& all = *m_animations;
        switch (moment) {
        case Moment::Rest:
            return all.GetAnimation(m_idleAnimation);
        case Moment::Idle:
            return all.GetAnimation(all.Idle());
        case Moment::Damaged:
            return all.GetAnimation(all.Damaged());
        case Moment::Collected:
            return all.GetAnimation(all.Collected());
        case Moment::Cleared:
            return all.GetAnimation(all.Cleared());
        case Moment::Replaced:
            return all.GetAnimation(all.Replaced());
        case Moment::Cascading:
            return all.GetAnimation(all.Cascading());
        case Moment::Cascaded:
            return all.GetAnimation(all.Cascaded());
        }
        return nullptr;
    }

    const IAnimations* m_animations = nullptr;
    TAnimTypes m_idleAnimation{};

    BOOST_DESCRIBE_CLASS(ArmatureVisuals, (ArmatureVisualsBase), (), (), ())
};

} // namespace Dunmere
