#pragma once

#include "core/board/config/piece_types.h"
#include "core/board/runtime/enum_dictionary.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/primitive_hashtable.h"

namespace Core::GameShared {

class GameComponent;
class LevelHeap;
struct ComponentConfig;

// Makes the behaviour components of one level. Every component is a fresh one and ends with its owner.
class ComponentFactory {
public:
    // The configurations hold the settings that all components of a type share, one entry a type.
    ComponentFactory(LevelHeap& heap, const GenericList<ComponentConfig>& configs);

    GameComponent* New(ComponentType type);
    static bool IsForLayers(ComponentType type); // the others are for tiles

private:
    LevelHeap& m_heap;
    SortedEnumDictionary<ComponentType, PrimitiveHashtable> m_configs;
};

} // namespace Core::GameShared
