/*
 * Turns a component type into a component object made on the level's heap. The constructor first
 * gathers the configured settings into one table per type; New later picks the class for a type
 * and hands it the settings if its constructor takes them. IsForLayers uses none of this state and
 * only sorts the types into those for layers and the rest. Both switches are kept by hand, so a
 * new component type needs a case in New, and one in IsForLayers if it belongs to layers.
 */
#include "core/board/control/component_factory.h"

#include "core/board/config/object_config.h"
#include "core/board/runtime/enum_text.h"
#include "core/board/runtime/level_heap.h"
#include "core/mechanics/boosters/booster_bomb_component.h"
#include "core/mechanics/boosters/booster_butterfly_component.h"
#include "core/mechanics/boosters/booster_lightning_component.h"
#include "core/mechanics/boosters/booster_line_cleaner_component.h"
#include "core/mechanics/boosters/simple_boosters.h"
#include "core/mechanics/paths/path_component.h"
#include "core/mechanics/paths/shrinking_tile_path.h"
#include "core/mechanics/paths/tile_path_block_component.h"
#include "core/mechanics/pieces/auto_remove_component.h"
#include "core/mechanics/pieces/blinders.h"
#include "core/mechanics/pieces/clear_line_on_collect_component.h"
#include "core/mechanics/pieces/consumer.h"
#include "core/mechanics/pieces/damage_random_component.h"
#include "core/mechanics/pieces/explode_on_collect_component.h"
#include "core/mechanics/pieces/framed_tile_component.h"
#include "core/mechanics/pieces/item_groups_component.h"
#include "core/mechanics/pieces/objective_increment_component.h"
#include "core/mechanics/pieces/rescue_component.h"
#include "core/mechanics/pieces/self_collect_component.h"
#include "core/mechanics/pieces/treasure_component.h"
#include "core/mechanics/terrain/breakable_layer_component.h"
#include "core/mechanics/terrain/detector.h"
#include "core/mechanics/terrain/doubler_component.h"
#include "core/mechanics/terrain/elevator.h"
#include "core/mechanics/terrain/reveal.h"
#include "core/mechanics/terrain/water.h"

namespace Core::GameShared {

ComponentFactory::ComponentFactory(LevelHeap& heap, const GenericList<ComponentConfig>& configs) : m_heap(heap) {
    for (const ComponentConfig& config : configs) {
        // This check has to come before the subscript below, which creates the entry and would
        // make every type look like a duplicate. A second config is refused rather than merged,
        // even if its settings are the same.
        if (m_configs.contains(config.type)) throw Exception("Two component configs of type: " + EnumText(config.type));
        // The entry is created even for a config without settings, so a second empty config of the
        // type is refused too. The reference lets the loop fill the stored table directly.
        PrimitiveHashtable& settings = m_configs[config.type];
        for (const KeyValue& setting : config.config) settings.SetString(setting.key, setting.value);
    }
}

// A type that is not listed, None included, counts as not for layers, so leaving out a layer type
// raises no error here. Related types can fall on different sides: Detector and ElevatorSpawner
// are for layers, while Detectable and Elevator are not.
bool ComponentFactory::IsForLayers(ComponentType type) {
    switch (type) {
    case ComponentType::AutoRemover:
    case ComponentType::Blinder:
    case ComponentType::BreakableLayer:
    case ComponentType::Detector:
    case ComponentType::Doubler:
    case ComponentType::ElevatorSpawner:
    case ComponentType::Reveal:
        return true;
    default:
        return false;
    }
}

// Calls Make on the heap for every request and keeps no record of the result. The switch has no
// default label, which lets a compiler warn about an enumerator without a case.
GameComponent* ComponentFactory::New(ComponentType type) {
    switch (type) {
    case ComponentType::BoosterCross:
        return m_heap.Make<BoosterCrossComponent>();
    case ComponentType::BoosterLightning:
        return m_heap.Make<BoosterLightningComponent>();
    case ComponentType::BoosterBomb:
        return m_heap.Make<BoosterBombComponent>();
    case ComponentType::FramedTile:
        return m_heap.Make<FramedTileComponent>();
    case ComponentType::Reveal:
        return m_heap.Make<RevealComponent>();
    case ComponentType::Treasure:
        // The only case that passes settings on. If no config named this type, the subscript adds
        // an empty table and the component gets that, so a missing config does not raise an error
        // at this point. New can therefore change `m_configs`.
        return m_heap.Make<TreasureComponent>(m_configs[type]);
    case ComponentType::BoosterLineCleaner:
        return m_heap.Make<BoosterLineCleanerComponent>();
    case ComponentType::BoosterBlocker:
        return m_heap.Make<BoosterBlockerComponent>();
    case ComponentType::RescueItem:
        return m_heap.Make<RescueComponent>();
    case ComponentType::Consumer:
        return m_heap.Make<ConsumerComponent>();
    case ComponentType::ObjectiveIncrement:
        return m_heap.Make<ObjectiveIncrementComponent>();
    case ComponentType::BoosterButterfly:
        return m_heap.Make<BoosterButterflyComponent>();
    case ComponentType::BoosterHammer:
        return m_heap.Make<BoosterHammerComponent>();
    case ComponentType::BoosterLollipop:
        return m_heap.Make<BoosterLollipopComponent>();
    case ComponentType::SelfCollect:
        return m_heap.Make<SelfCollectComponent>();
    case ComponentType::ShrinkingTilePath:
        return m_heap.Make<ShrinkingTilePathComponent>();
    case ComponentType::Path:
        return m_heap.Make<PathComponent>();
    case ComponentType::ExplodeOnCollect:
        return m_heap.Make<ExplodeOnCollectComponent>();
    case ComponentType::Doubler:
        return m_heap.Make<DoublerComponent>();
    case ComponentType::WaterSource:
        return m_heap.Make<WaterSourceComponent>();
    case ComponentType::WaterDrain:
        return m_heap.Make<WaterDrainComponent>();
    case ComponentType::ItemGroups:
        return m_heap.Make<ItemGroupsComponent>();
    case ComponentType::DamageRandom:
        return m_heap.Make<DamageRandomComponent>();
    case ComponentType::TilePathBlock:
        return m_heap.Make<TilePathBlockComponent>();
    case ComponentType::AutoRemover:
        return m_heap.Make<AutoRemoveComponent>();
    case ComponentType::Detector:
        return m_heap.Make<DetectorComponent>();
    case ComponentType::Detectable:
        return m_heap.Make<DetectableComponent>();
    case ComponentType::ClearLineOnCollect:
        return m_heap.Make<ClearLineOnCollectComponent>();
    case ComponentType::Blinder:
        return m_heap.Make<BlinderComponent>();
    case ComponentType::BreakableLayer:
        return m_heap.Make<BreakableLayerComponent>();
    case ComponentType::ElevatorSpawner:
        return m_heap.Make<ElevatorSpawnerComponent>();
    case ComponentType::Elevator:
        return m_heap.Make<ElevatorComponent>();
    // Listed by name so that the switch covers it; it leaves the switch and ends in the exception
    // below.
    case ComponentType::None:
        break;
    }
    // Reached for None and for a number that matches no enumerator, which an int32_t enum can hold
    // after a cast. Without the throw, control would run off the end of a function that must
    // return a pointer, which is undefined behaviour. Callers thus get a component or an
    // exception, and have to filter out None beforehand.
    throw Exception("No pool defined for component type:" + EnumText(type));
}

} // namespace Core::GameShared
