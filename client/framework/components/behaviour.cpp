/*
 * Keeps a component's place in the update manager's two passes. One flag for each pass makes
 * repeated calls harmless: only a change of the flag reaches the manager.
 */
#include "client/framework/components/behaviour.h"

#include "client/framework/components/update_manager.h"

namespace Kesmar {

using Managers::UpdateManager;
using Phase = UpdateManager::UpdatePhase;

// An override has to call this one, or registrations that are still active are not taken back
// here.
void Behaviour::OnDestroy() {
    UnregisterUpdate();
    UnregisterLateUpdate();
}

void Behaviour::RegisterUpdate() {
    if (!std::exchange(m_updateRegistered, true)) UpdateManager::Register(Phase::Update, this);
}
// Shares its flag with `RegisterUpdate`, so the first call wins. To change the priority,
// unregister first.
void Behaviour::RegisterHighPriorityUpdate() {
    if (!std::exchange(m_updateRegistered, true)) UpdateManager::RegisterHighPriority(Phase::Update, this);
}
void Behaviour::UnregisterUpdate() {
    if (std::exchange(m_updateRegistered, false)) UpdateManager::Unregister(Phase::Update, this);
}
void Behaviour::RegisterLateUpdate() {
    if (!std::exchange(m_lateUpdateRegistered, true)) UpdateManager::Register(Phase::LateUpdate, this);
}
void Behaviour::RegisterHighPriorityLateUpdate() {
    if (!std::exchange(m_lateUpdateRegistered, true)) UpdateManager::RegisterHighPriority(Phase::LateUpdate, this);
}
void Behaviour::UnregisterLateUpdate() {
    if (std::exchange(m_lateUpdateRegistered, false)) UpdateManager::Unregister(Phase::LateUpdate, this);
}

void Behaviour::Destroy(Engine::Ref<Engine::SceneObject>& object) {
    Engine::destroy(object);
    object = nullptr;
}

} // namespace Kesmar
