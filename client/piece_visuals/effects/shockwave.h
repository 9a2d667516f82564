#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/skeleton_animation.h"

// Plays a clip when the skeleton tells "RiseShockWave".
class ShockwaveAnimation : public Engine::Component {
public:
    void enable() override;
    void disable() override;

private:
    void Told(Engine::TrackEntry::Ptr, const Engine::SkeletonData::Event& event);

    Ref<Engine::ClipPlayer> m_animation;
    Ref<Engine::SkeletonAnimation> armatureAnim;

    BOOST_DESCRIBE_CLASS(ShockwaveAnimation, (Engine::Component), (), (), (m_animation, armatureAnim))
};

// Sends a ripple over the screen from where its object is, when a clip calls for it.
class ShockwaveEffectAnimation : public Kesmar::Behaviour {
public:
    void DetonateOnAnimEvent();

private:
    BOOST_DESCRIBE_CLASS(ShockwaveEffectAnimation, (Kesmar::Behaviour), (DetonateOnAnimEvent), (), ())
};

// Sends a ripple over the screen from where its object is, when the skeleton tells "RiseShockWave".
class ShockwaveEffectArmature : public Kesmar::Behaviour {
public:
    void OnStart() override;

private:
    void Told(Engine::TrackEntry::Ptr, const Engine::SkeletonData::Event& event);

    Ref<Engine::SkeletonAnimation> armatureAnim;

    BOOST_DESCRIBE_CLASS(ShockwaveEffectArmature, (Kesmar::Behaviour), (), (), (armatureAnim))
};

// Takes the call of a clip for a ripple, and sends none: for an effect that borrows a clip but leaves the screen calm.
class CustomDistortion : public Engine::Component {
public:
    void ActivateRipple() {}

private:
    BOOST_DESCRIBE_CLASS(CustomDistortion, (Engine::Component), (ActivateRipple), (), ())
};
