/*
 * Logs the singleton's name and keeps its object when a game scope singleton is made.
 */
#include "client/framework/components/singleton_behaviour.h"

namespace Kesmar {

void SingletonScopeGame::OnAwake(Engine::Ref<Engine::Component> target) const {
    Engine::Log::info("Game scope singleton: " + target->name());
    Engine::keep(target->object());
}

} // namespace Kesmar
