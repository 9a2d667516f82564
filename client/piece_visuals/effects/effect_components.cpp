/*
 * Small components that move, turn, scroll or trigger effects, mostly a step per frame. Some take
 * their step from a selectable game clock, others from engine time. The shockwave classes and
 * BlobControl instead wait for an event or a call, and TimedFX schedules its effects in advance.
 */
#include "client/piece_visuals/effects/effect_components.h"

#include "client/board_view/effects/post_processing_stack.h"
#include "client/framework/graphics/shared_material_cache.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <cmath>

static float stepOf(GameTimeManager::Group clock) {
    // None has no clock to ask, so the engine's frame time stands in.
    return clock == GameTimeManager::Group::None ? Engine::Time::delta() : GameTimeManager::GetClock(clock)->Dt();
}

void Follow::StartMovementSequence() { Engine::start(this, GoByTheRoutes()); }

Engine::Routine Follow::GoByTheRoutes() {
    for (std::size_t i = 0; i < m_routes.size(); ++i) {
        // Each route needs four control points, as at() throws on a missing one. They are read
        // once, when the route begins.
        const auto& points = m_routes[i]->ControlPoints();
        const Vector2 p0 = points.at(0)->position(), p1 = points.at(1)->position(), p2 = points.at(2)->position(),
                      p3 = points.at(3)->position();
        for (tParam = 0; tParam < 1;) {
            const float t = tParam += Engine::Time::delta() * speedModifier, rest = 1 - t;
            // A cubic Bezier curve: at t = 0.5 the points weigh 1/8, 3/8, 3/8 and 1/8. A speed of
            // 0.5 takes about two seconds a route, however long it is.
            objectPosition =
                p0 * (rest * rest * rest) + p1 * (3 * rest * rest * t) + p2 * (3 * rest * t * t) + p3 * (t * t * t);
            transform()->setPosition(objectPosition);
            co_yield Engine::NextFrame();
        }
    }
}

void FollowHorizontally::update() {
    if (!goToFollow) return;
    Vector3 place = transform()->position();
    // Only x is taken over; height and depth remain its own.
    place.x = goToFollow->transform()->position().x;
    transform()->setPosition(place);
}

void Rotate::OnUpdate() {
    const Vector3 angles = transform()->localAngles();
    // Subtracted below: speed 90 and a step of 0.1 turn 30 into 21. The other two angles are set
    // to 0.
    const float turn = stepOf(m_clock) * m_speed;
    switch (m_axis) {
    case Axis::X:
        return transform()->setLocalAngles({angles.x - turn, 0, 0});
    case Axis::Y:
        return transform()->setLocalAngles({0, angles.y - turn, 0});
    case Axis::Z:
        return transform()->setLocalAngles({0, 0, angles.z - turn});
    }
}

void CopyTransform::update() {
    transform()->setPosition(copyFrom->position());
    transform()->setAngles(copyFrom->angles());
}

void UVOffset::wake() {
    m_renderer = get<Engine::Renderer>();
    m_rawImage = get<Engine::RawImage>();
    // In shared mode the cache gets offset, speed and clock once, and update does nothing.
    if (!m_useSharedMaterial || !m_renderer) return;
    auto* const clock = m_clock == GameTimeManager::Group::None ? nullptr : GameTimeManager::GetClock(m_clock);
    m_renderer->setSharedMaterial(
        Kesmar::SharedMaterialCache::Instance()->Get(m_renderer->sharedMaterial(), m_offset, m_speed, clock));
}

void UVOffset::enable() {
    if (m_resetOnEnable) m_currentOffset = m_offset;
}

void UVOffset::update() {
    if (m_useSharedMaterial) return;
    const Vector2 offset = m_currentOffset + m_speed * stepOf(m_clock);
    // Keeps the fraction, so the offset stays small however long it scrolls: 0.9 plus 0.3 becomes
    // 0.2. A negative offset keeps its sign.
    m_currentOffset = {std::fmod(offset.x, 1.f), std::fmod(offset.y, 1.f)};
    if (m_renderer) m_renderer->material()->setTextureOffset("_MainTex", m_currentOffset);
    if (m_rawImage) m_rawImage->setPart({m_currentOffset, m_rawImage->part().size});
}

using ToldListener = Engine::Event<Engine::TrackEntry::Ptr, const Engine::SkeletonData::Event&>::Listener;

void ShockwaveAnimation::enable() { armatureAnim->state().told.add(ToldListener::of<&ShockwaveAnimation::Told>(this)); }
void ShockwaveAnimation::disable() {
    // The armature may be gone before this component is disabled.
    if (armatureAnim) armatureAnim->state().told.remove(ToldListener::of<&ShockwaveAnimation::Told>(this));
}
void ShockwaveAnimation::Told(Engine::TrackEntry::Ptr, const Engine::SkeletonData::Event& event) {
    if (event.name == "RiseShockWave") m_animation->play();
}

void ShockwaveEffectAnimation::DetonateOnAnimEvent() {
    PostProcessingStack::AddEffectAt("Ripple", transform()->position());
}

void ShockwaveEffectArmature::OnStart() {
    Behaviour::OnStart();
    // Added at the start and not at each enabling, which is why Told asks whether the component is
    // active.
    if (armatureAnim) armatureAnim->state().told.add(ToldListener::of<&ShockwaveEffectArmature::Told>(this));
}
void ShockwaveEffectArmature::Told(Engine::TrackEntry::Ptr, const Engine::SkeletonData::Event& event) {
    if (event.name == "RiseShockWave" && isActive()) {
        PostProcessingStack::AddEffectAt("Ripple", transform()->position());
    }
}

void BlobControl::BlobAnimationEnd() { Signals::Fire<Dunmere::GameEvents::SplashAnimationEnd>(); }

void Dunmere::TimedFX::Run(Ref<Engine::SceneObject> host, const std::vector<TimedFX>& effects) {
    for (const TimedFX& effect : effects) {
        // Copies the effect, since the caller's list may be gone when the delay ends. Delays count
        // from the call, not from one another: 0.5 and 1 show at 0.5 and 1.
        const auto show = [effect] { Engine::instantiate(effect.blueprint, effect.parent); };
        Kesmar::Invoke(host, show, effect.delay);
    }
}
