#pragma once

#include "client/common.h"
#include "client/framework/tasks/game_time_manager.h"
#include "engine/drawing/scene/renderer.h"
#include "engine/interface/image.h"
#include "engine/loop/routine.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/skeleton_animation.h"

#include <vector>

// Small components that effects are put together from. Those with a clock run on the time of the engine for "None".

// A curve in the plane between the first and the last of four points.
class Route : public Engine::Component {
public:
    const std::vector<Ref<Engine::Transform>>& ControlPoints() const { return m_controlPoints; }

private:
    std::vector<Ref<Engine::Transform>> m_controlPoints;

    BOOST_DESCRIBE_CLASS(Route, (Engine::Component), (), (), (m_controlPoints))
};

// Goes along one route after the other.
class Follow : public Engine::Component {
public:
    float speedModifier = 0; // routes a second
    void StartMovementSequence();

private:
    Engine::Routine GoByTheRoutes();

    std::vector<Ref<Route>> m_routes;
    float tParam = 0; // the share of the route that it has gone
    Vector2 objectPosition;

    BOOST_DESCRIBE_CLASS(Follow, (Engine::Component), (speedModifier, StartMovementSequence), (), (m_routes))
};

// Keeps its object above or below another one.
class FollowHorizontally : public Engine::Component {
public:
    Ref<Engine::SceneObject> goToFollow;
    void update() override;

private:
    BOOST_DESCRIBE_CLASS(FollowHorizontally, (Engine::Component), (goToFollow), (), ())
};

// Turns evenly about one axis.
class Rotate : public Kesmar::Behaviour {
public:
    enum class Axis : int { X = 0, Y = 1, Z = 2 };
    BOOST_DESCRIBE_NESTED_ENUM(Axis, X, Y, Z)

    void OnEnable() override { RegisterUpdate(); }
    void disable() override { UnregisterUpdate(); }
    void OnUpdate() override;

private:
    Axis m_axis = Axis::Z;
    float m_speed = 1; // degrees a second, clockwise
    GameTimeManager::Group m_clock = GameTimeManager::Group::None;

    BOOST_DESCRIBE_CLASS(Rotate, (Kesmar::Behaviour), (), (), (m_axis, m_speed, m_clock))
};

// Turns like another object, and stands where another object stands.
class CopyRotation : public Engine::Component {
public:
    Ref<Engine::Transform> copyFrom;
    void update() override { transform()->setAngles(copyFrom->angles()); }

private:
    BOOST_DESCRIBE_CLASS(CopyRotation, (Engine::Component), (copyFrom), (), ())
};
class CopyTransform : public Engine::Component {
public:
    Ref<Engine::Transform> copyFrom;
    void update() override;

private:
    BOOST_DESCRIBE_CLASS(CopyTransform, (Engine::Component), (copyFrom), (), ())
};

// Scrolls the texture of a renderer, or of a picture in a canvas.
class UVOffset : public Engine::Component {
public:
    void wake() override;
    void enable() override;
    void update() override;
    void SetOffset(float x, float y) { m_offset = m_currentOffset = {x, y}; }

private:
    GameTimeManager::Group m_clock = GameTimeManager::Group::Default;
    Vector2 m_speed; // widths of the texture a second
    Vector2 m_offset;
    bool m_resetOnEnable = true;
    bool m_useSharedMaterial = false; // which scrolls by itself, for all who use it

    Vector2 m_currentOffset;
    Ref<Engine::Renderer> m_renderer;
    Ref<Engine::RawImage> m_rawImage;

    BOOST_DESCRIBE_CLASS(UVOffset, (Engine::Component), (), (),
                         (m_clock, m_speed, m_offset, m_resetOnEnable, m_useSharedMaterial))
};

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

// Sends a ripple over the screen from where its object is: at the event of a clip, or when the skeleton tells
// "RiseShockWave".
class ShockwaveEffectAnimation : public Kesmar::Behaviour {
public:
    void DetonateOnAnimEvent();

private:
    BOOST_DESCRIBE_CLASS(ShockwaveEffectAnimation, (Kesmar::Behaviour), (DetonateOnAnimEvent), (), ())
};
class ShockwaveEffectArmature : public Kesmar::Behaviour {
public:
    void OnStart() override;

private:
    void Told(Engine::TrackEntry::Ptr, const Engine::SkeletonData::Event& event);

    Ref<Engine::SkeletonAnimation> armatureAnim;

    BOOST_DESCRIBE_CLASS(ShockwaveEffectArmature, (Kesmar::Behaviour), (), (), (armatureAnim))
};

// Does nothing; old templates name it.
class CustomDistortion : public Engine::Component {
public:
    void ActivateRipple() {}

private:
    BOOST_DESCRIBE_CLASS(CustomDistortion, (Engine::Component), (ActivateRipple), (), ())
};

// Tells the first scene that its opening clip is over.
class BlobControl : public Engine::Component {
public:
    void BlobAnimationEnd();

private:
    BOOST_DESCRIBE_CLASS(BlobControl, (Engine::Component), (BlobAnimationEnd), (), ())
};

namespace Dunmere {

// An effect that comes a while after the others.
struct TimedFX {
    Ref<Engine::SceneObject> blueprint;
    float delay = 0;
    Ref<Engine::UiRect> parent;

    static void Run(Ref<Engine::SceneObject> host, const std::vector<TimedFX>& effects);
};
BOOST_DESCRIBE_STRUCT(TimedFX, (), (blueprint, delay, parent))

} // namespace Dunmere
