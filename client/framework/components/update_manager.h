#pragma once

#include "client/framework/components/singleton_behaviour.h"

#include <array>
#include <vector>

namespace Kesmar::Managers {

// Calls all registered components once a frame in each phase.
class UpdateManager : public SingletonBehaviour<UpdateManager, SingletonScopeGame> {
public:
    enum class UpdatePhase : int { None = 0, Update = 1, LateUpdate = 2 };

    // These register even a component that is registered already. While the app quits they do nothing.
    static void Register(UpdatePhase phase, Engine::Ref<Behaviour> behaviour);
    static void RegisterHighPriority(UpdatePhase phase, Engine::Ref<Behaviour> behaviour);
    // During its own phase the component stays in the list until the pass ends.
    static void Unregister(UpdatePhase phase, Engine::Ref<Behaviour> behaviour);

    static constexpr bool framesFirst = true;
    void OnAwake() override;

private:
    static constexpr std::size_t INITIAL_UPDATE_LIST_SIZE = 128;
    using List = std::vector<Engine::Ref<Behaviour>>;

    void update() override { Run(UpdatePhase::Update, &Behaviour::OnUpdate); }
    void lateUpdate() override { Run(UpdatePhase::LateUpdate, &Behaviour::OnLateUpdate); }
    void Run(UpdatePhase phase, void (Behaviour::*hook)());
    List& ListOf(UpdatePhase phase) { return m_registeredBehaviours[std::size_t(phase)]; }

    std::array<List, 3> m_registeredBehaviours, m_unregisteredDuringUpdate; // by phase
    UpdatePhase m_currentPhase = UpdatePhase::None;
    std::vector<std::size_t> m_nullBehaviourIndices;

    BOOST_DESCRIBE_CLASS(UpdateManager, (Behaviour), (), (), ())
};

} // namespace Kesmar::Managers
