/*
 * Keeps a modifier's link to its object: Init sets it, Transfer points it at another object, and
 * Dispose clears it, after which Remove does nothing.
 */
#include "core/board/model/grid_object_modifier.h"

#include "core/board/model/grid_object_instance.h"

namespace Core::GameShared {

void GridObjectModifier::Init(Gamelogic* gamelogic, GridObjectInstance* instance) {
    m_gamelogic = gamelogic;
    m_instance = instance;
}

void GridObjectModifier::Transfer(GridObjectInstance* instance) { m_instance = instance; }

void GridObjectModifier::Dispose() {
    m_gamelogic = nullptr;
    m_instance = nullptr;
}

void GridObjectModifier::Remove() {
    if (m_instance) m_instance->RemoveModifier(this);
}

} // namespace Core::GameShared
