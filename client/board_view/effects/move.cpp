/*
 * Moves an object at an even speed and halts it at the edge of a box. Move shifts the local
 * position in its update; MoveStopper checks the result in the late update, sets it back on the
 * edge and unregisters the Move. Enabling the stopper again brings back what the stop had hidden
 * or silenced.
 */
#include "client/board_view/effects/move.h"

#include "client/framework/components/scene_object_pool.h"
#include "engine/loop/time.h"

using Kesmar::ParticleUtils::RestoreEmission;
using Kesmar::ParticleUtils::StopEmission;

void Move::OnEnable() {
    m_isFirstUpdate = true;
    RegisterUpdate();
}

void Move::SetSpeed(Vector3 speed) {
    m_xSpeed = speed.x;
    m_ySpeed = speed.y;
    m_zSpeed = speed.z;
}

void Move::OnUpdate() {
    // The flag is cleared and the step skipped, so one update passes at the starting place.
    if (std::exchange(m_isFirstUpdate, false)) return;
    const bool hasClock = m_clock != GameTimeManager::Group::None;
    const float dt = (hasClock ? GameTimeManager::GetClock(m_clock)->Dt() : Engine::Time::delta()) * TimeScale;
    transform()->setLocalPosition(transform()->localPosition() + Speed() * dt);
}

void MoveStopper::OnStart() {
    m_move = get<Move>();
    RegisterLateUpdate();
}

void MoveStopper::OnEnable() {
    if (m_move) m_move->setEnabled(true);
    // StopMoving has unregistered the Move without disabling it, so it has to be registered again
    // here.
    if (m_move && !m_isActive) m_move->RegisterUpdate();
    for (const auto& object : m_hideOnStop) object->setActive(true);
    // The exchange leaves both lists empty: enabling again with no stop in between has nothing to
    // restore.
    RestoreEmission(std::exchange(m_particleSystems, {}), std::exchange(m_particleSystemSettings, {}));
    m_isActive = true;
}

void MoveStopper::OnLateUpdate() {
    if (!m_isActive || !m_bounds) return;
    Vector3 place = transform()->localPosition();
    // Being exactly on the edge counts as well. With min.x at -5, a place of -5.2 becomes -5 and
    // the move ends.
    if (place.x <= m_bounds->min.x) {
        place.x = m_bounds->min.x;
    } else if (place.x >= m_bounds->max.x) {
        place.x = m_bounds->max.x;
    } else if (place.y <= m_bounds->min.y) {
        place.y = m_bounds->min.y;
    } else if (place.y >= m_bounds->max.y) {
        place.y = m_bounds->max.y;
    } else {
        return;
    }
    // Has to come before StopMoving, which places its effect at this position.
    transform()->setLocalPosition(place);
    StopMoving();
}

void MoveStopper::StopMoving() {
    m_isActive = false;
    m_move->Stop();
    if (m_fxOnStop) {
        const auto effect = Kesmar::SceneObjectPool::New(m_fxOnStop);
        effect->transform()->setParent(transform()->parent(), Engine::Keep::Local);
        effect->transform()->setLocalPosition(transform()->localPosition());
        Kesmar::SceneObjectPool::Dispose(effect, 3.f, GameTimeManager::GetClock(m_move->Clock()));
    }
    for (const auto& object : m_hideOnStop) object->setActive(false);
    if (m_stopEmission) {
        m_particleSystems = getAllInChildren<Engine::ParticleSystem>();
        m_particleSystemSettings = StopEmission(m_particleSystems);
    }
}
