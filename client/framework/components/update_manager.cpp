/*
 * Keeps one list of components per phase and calls a hook on each entry when the frame reaches
 * that phase. Registering changes the list at once, even during a pass, while unregistering from
 * the running phase is queued until the pass is over. Destroyed components are noted during the
 * pass and erased after it.
 */
#include "client/framework/components/update_manager.h"

#include <algorithm>

namespace Kesmar::Managers {

void UpdateManager::OnAwake() {
    for (List& list : m_registeredBehaviours) list.reserve(INITIAL_UPDATE_LIST_SIZE);
}

void UpdateManager::Register(UpdatePhase phase, Engine::Ref<Behaviour> behaviour) {
    if (const auto manager = Instance()) manager->ListOf(phase).push_back(behaviour);
}

void UpdateManager::RegisterHighPriority(UpdatePhase phase, Engine::Ref<Behaviour> behaviour) {
    const auto manager = Instance();
    if (!manager) return;
    List& list = manager->ListOf(phase);
    list.insert(list.begin(), behaviour);
    if (phase != manager->m_currentPhase) return;
    // The insertion moved every entry back by one, so the noted positions must follow: an empty
    // entry noted at 2 is now at 3.
    for (std::size_t& index : manager->m_nullBehaviourIndices) ++index;
}

// Takes out one entry at most, so a component registered twice stays in the list once.
static void RemoveFirst(std::vector<Engine::Ref<Behaviour>>& list, Engine::Ref<Behaviour> behaviour) {
    const auto found =
        std::find_if(list.begin(), list.end(), [&](const auto& one) { return one.id() == behaviour.id(); });
    if (found != list.end()) list.erase(found);
}

void UpdateManager::Unregister(UpdatePhase phase, Engine::Ref<Behaviour> behaviour) {
    const auto manager = Instance();
    if (!manager) return;
    if (phase == manager->m_currentPhase) {
        // Erasing now would shift the entries behind it under the running loop, which would then
        // skip one.
        manager->m_unregisteredDuringUpdate[std::size_t(phase)].push_back(behaviour);
    } else {
        RemoveFirst(manager->ListOf(phase), behaviour);
    }
}

void UpdateManager::Run(UpdatePhase phase, void (Behaviour::*hook)()) {
    m_currentPhase = phase;
    List& list = ListOf(phase);
    for (std::size_t i = 0; i < list.size(); ++i) { // what registers meanwhile is called in the same pass
        if (const Engine::KeepAlive<Behaviour> behaviour = list[i]) {
            Engine::guarded([&] { (behaviour.get()->*hook)(); }, list[i]);
        } else {
            m_nullBehaviourIndices.push_back(i);
        }
    }
    // Goes from the back so that the remaining positions stay right: with 1 and 4 noted, erasing 1
    // first would move the other to 3.
    for (auto index = m_nullBehaviourIndices.rbegin(); index != m_nullBehaviourIndices.rend(); ++index) {
        list.erase(list.begin() + std::ptrdiff_t(*index));
    }
    m_nullBehaviourIndices.clear();

    List& removed = m_unregisteredDuringUpdate[std::size_t(phase)];
    for (const auto& behaviour : removed) RemoveFirst(list, behaviour);
    removed.clear();
    m_currentPhase = UpdatePhase::None;
}

} // namespace Kesmar::Managers
