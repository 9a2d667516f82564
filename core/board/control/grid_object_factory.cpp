/*
 * Turns configuration records into the tile and layer instances of a level, and ends them again.
 * The constructor indexes the records by type, sets up the random tile groups and makes one shared
 * Tile or Layer per type, which instances then point to. Creation takes an instance from the level
 * heap, gives it an id and its type, then attaches the configured components. Placeholders split
 * this in two: they are created bare and get their real type and components later. Disposal resets
 * the id to -1, which is how a second disposal is noticed.
 */
#include "core/board/control/grid_object_factory.h"

#include "core/board/config/override.h"
#include "core/board/config/static_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/enum_text.h"
#include "core/board/runtime/level_heap.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

namespace {

constexpr int32_t AddedMatchableWeight = 100;

// The index holds pointers into the given records, so these must outlive it and stay where they
// are. A repeated type throws instead of letting one record silently hide the other.
template<class Records> auto RecordsByType(const Records& records) {
    SortedEnumDictionary<decltype(records[0].type), const typename Records::value_type*> byType;
    for (const auto& record : records) {
        if (!byType.emplace(record.type, &record).second)
            throw Exception("Two records of type: " + EnumText(record.type));
    }
    return byType;
}

// A setting as the level gives it for this cell, or else as it is.
const std::string& SettingOf(ComponentType type, const KeyValue& setting, const Override* overrides) {
    if (!overrides) return setting.value;
    // The last matching field wins: if the overrides give the same component and key first 5 and
    // then 7, the result is 7.
    const int32_t index = overrides->fields.FindLastIndex(
        [&](const OverrideField& field) { return field.componentType == type && field.name == setting.key; });
    return index < 0 ? setting.value : overrides->fields[index].value;
}

} // namespace

GridObjectFactory::GridObjectFactory(Gamelogic& gamelogic, Grid& grid,
                                     const std::optional<GenericList<RandomTileGroup>>& tileGroups,
                                     const std::optional<GenericList<TileSpawnerGroup>>& spawnerGroups)
    : m_gamelogic(gamelogic), m_grid(grid),
      m_componentFactory(gamelogic.Heap(), gamelogic.StaticConfiguration().components),
      m_tileConfigs(RecordsByType(gamelogic.StaticConfiguration().tiles)),
      m_layerConfigs(RecordsByType(gamelogic.StaticConfiguration().layers)), m_originalTileGroups(tileGroups),
      m_originalSpawnerGroups(spawnerGroups) {
    InitTileAndSpawnerGroups(false);
    // Limits are registered here and not in InitTileAndSpawnerGroups, so rebuilding the groups
    // later does not register them again. The grid control is called before the tile and layer
    // types below exist.
    for (const AllowedNewTiles& tiles : m_tilesOfTileGroups) {
        for (const AllowedNewTile* tile : tiles) {
            m_gamelogic.GridControl().InitAllowedTileLimit(tile->runtimeGroupedTile, tile->totalLimit,
                                                           tile->onGridLimit);
        }
    }
    for (const auto& [type, config] : m_tileConfigs) {
        const Tile* tile = m_gamelogic.Heap().Make<Tile>(type, *config);
        (type == TileType::Placeholder ? m_placeholderTile : m_tileTypes[type]) = tile;
    }
    for (const auto& [type, config] : m_layerConfigs) {
        m_layerTypes[type] = m_gamelogic.Heap().Make<Layer>(type, *config);
    }
}

// Starts from the original groups each time, so matchables added by an earlier call are gone
// unless asked for again. Pointers to groups or allowed tiles obtained before the call must not be
// used after it.
void GridObjectFactory::InitTileAndSpawnerGroups(bool addAllMatchables) {
    m_tileGroups = RandomTileGroup::InitGroups(m_originalTileGroups);
    m_spawnerGroups = TileSpawnerGroup::InitGroups(m_originalSpawnerGroups);
    m_tilesOfTileGroups.Clear();
    m_tilesOfSpawnerGroups.Clear();
    m_allAllowedNewTiles.Clear();
    for (RandomTileGroup& group : m_tileGroups) {
        // Must come before the pointers are taken, because adding to the group's list can move its
        // elements.
        if (addAllMatchables) AddMissingMatchables(group);
        m_tilesOfTileGroups.Add(PointersTo(group.tiles));
    }
    for (const TileSpawnerGroup& spawner : m_spawnerGroups) m_tilesOfSpawnerGroups.Add(PointersTo(spawner.tiles));
    for (const AllowedNewTiles& tiles : m_tilesOfTileGroups) {
        for (const AllowedNewTile* tile : tiles) {
            // Tiles shared by several groups are listed once, represented by the entry of the
            // first group that has them. Tiles of spawner groups are not included.
            if (!ContainsAllowedNewTile(m_allAllowedNewTiles, *tile)) m_allAllowedNewTiles.Add(tile);
        }
    }
}

// The result points at the elements of the given list, so it is valid only while that list lives
// and does not grow.
GridObjectFactory::AllowedNewTiles GridObjectFactory::PointersTo(const GenericList<AllowedNewTile>& tiles) {
    auto pointers = AllowedNewTiles::WithCapacity(tiles.Count());
    for (const AllowedNewTile& tile : tiles) pointers.Add(&tile);
    return pointers;
}

// Only the outermost type is compared, so an entry with something nested inside still counts as
// present. A group with red and blue gains green, orange, violet and purple, each with a weight of
// 100.
void GridObjectFactory::AddMissingMatchables(RandomTileGroup& group) {
    constexpr TileType Matchables[] = {TileType::MatchableRed,    TileType::MatchableGreen,  TileType::MatchableBlue,
                                       TileType::MatchableOrange, TileType::MatchableViolet, TileType::MatchablePurple};
    for (const TileType type : Matchables) {
        const auto isOfType = [&](const AllowedNewTile& tile) { return tile.runtimeGroupedTile->type == type; };
        if (group.tiles.FindIndex(isOfType) >= 0) continue;
        AllowedNewTile tile;
        tile.tile = CompositeGroupedTileType(type);
        tile.probability = AddedMatchableWeight;
        // Needed before the entry is added: the next pass of the loop reads runtimeGroupedTile of
        // every entry it checks, including this one.
        tile.runtimeGroupedTile = tile.tile.BuildHierarchy();
        group.tiles.Add(tile);
    }
}

const TileObjectConfig& GridObjectFactory::GetTileConfig(TileType type) const {
    const auto config = m_tileConfigs.find(type);
    if (config == m_tileConfigs.end()) throw Exception("Trying to get missing tile config: " + EnumText(type));
    return *config->second;
}

const LayerObjectConfig& GridObjectFactory::GetLayerConfig(LayerType type) const {
    const auto config = m_layerConfigs.find(type);
    if (config == m_layerConfigs.end()) throw Exception("Trying to get missing layer config: " + EnumText(type));
    return *config->second;
}

const Tile* GridObjectFactory::GetTile(TileType type) const {
    const auto tile = m_tileTypes.find(type);
    if (tile == m_tileTypes.end()) throw Exception("Trying to get missing tile type: " + EnumText(type));
    return tile->second;
}

// The index comes from outside and may be out of range, which gives null and not an error.
const RandomTileGroup* GridObjectFactory::GetTileGroup(int32_t index) const {
    return index >= 0 && index < m_tileGroups.Count() ? &m_tileGroups[index] : nullptr;
}

const TileSpawnerGroup* GridObjectFactory::GetSpawnerGroup(int32_t index) const {
    return index >= 0 && index < m_spawnerGroups.Count() ? &m_spawnerGroups[index] : nullptr;
}

const GridObjectFactory::AllowedNewTiles& GridObjectFactory::GetAllowedNewTilesForGroup(int32_t tileGroup) const {
    // An index without a group, such as -1, means a choice from the tiles of all groups. Otherwise
    // the index fits both lists, as they are filled in step.
    return GetTileGroup(tileGroup) ? m_tilesOfTileGroups[tileGroup] : m_allAllowedNewTiles;
}

bool GridObjectFactory::IsBasicMatchable(const Tile& tile) {
    return tile.Group() != MatchGroup::None && !tile.IsMultiColor();
}

// Making and ending

template<class T> T* GridObjectFactory::NewInstance() {
    T* instance = m_gamelogic.Heap().Make<T>();
    instance->SetId(m_gamelogic.NewId());
    return instance;
}

TileInstance* GridObjectFactory::CreateTile(const Descriptor& descriptor, const Override* overrides) {
    // A random tile is replaced by a drawn one before any instance is made, and the overrides are
    // not passed on to it. MatchableRandomNonMatching is not resolved here, only in
    // FinalizePlaceholderTile.
    if (descriptor->type == TileType::MatchableRandom) return CreateRandomTile();
    const auto type = m_tileTypes.find(descriptor->type);
    if (type == m_tileTypes.end()) throw Exception("Tile config missing for: " + EnumText(descriptor->type));
    auto* tile = NewInstance<TileInstance>();
    // Type and descriptor go in first, so components find them set when their Init receives the
    // tile.
    tile->SetTile(&m_gamelogic, type->second, descriptor);
    InitializeComponents(tile, GetTileConfig(descriptor->type).components, descriptor.get(), overrides);
    return tile;
}

TileInstance* GridObjectFactory::CreateTile(TileType type, const Override* overrides) {
    return CreateTile(std::make_shared<const GroupedTileType>(type), overrides);
}

TileInstance* GridObjectFactory::CreateRandomTile() {
    constexpr int32_t MaxDraws = 100; // a group may list the random tile itself, which only asks for another draw
    for (int32_t i = 0; i < MaxDraws; ++i) {
        const Descriptor descriptor = GetRandomNewTileType(SpawnType::Init);
        // None means that the draw found nothing, so further draws are given up and the exception
        // follows.
        if (descriptor->type == TileType::None) break;
        // CreateTile calls back into this method only for MatchableRandom, which is excluded here,
        // so the two cannot recurse endlessly.
        if (descriptor->type != TileType::MatchableRandom) return CreateTile(descriptor);
    }
    throw Exception("Could not pick any random tile");
}

LayerInstance* GridObjectFactory::CreateLayer(LayerType type, const Override* overrides) {
    const auto layerType = m_layerTypes.find(type);
    if (layerType == m_layerTypes.end()) throw Exception("Layer config missing for: " + EnumText(type));
    auto* layer = NewInstance<LayerInstance>();
    layer->SetLayer(&m_gamelogic, layerType->second);
    InitializeComponents(layer, GetLayerConfig(type).components, nullptr, overrides);
    return layer;
}

// A null descriptor marks the object as a layer, so tiles must always pass one. Components are
// attached and initialized one at a time in configuration order, so the Init of one runs before
// the later ones are attached.
void GridObjectFactory::InitializeComponents(GridObjectInstance* object, const GenericList<ComponentConfig>& configs,
                                             const GroupedTileType* descriptor, const Override* overrides) {
    for (const ComponentConfig& config : configs) {
        const bool isLayer = descriptor == nullptr;
        if (ComponentFactory::IsForLayers(config.type) != isLayer)
            throw Exception((isLayer ? "No component for layers: " : "No component for tiles: ") +
                            EnumText(config.type));
        GameComponent* component = m_componentFactory.New(config.type);
        // A component without configured settings gets no SetInstanceConfig call at all, even if
        // the overrides name it.
        if (!config.config.IsEmpty()) {
            PrimitiveHashtable settings;
            // Only keys present in the configuration are passed on. Overrides can change their
            // values but cannot introduce new keys.
            for (const KeyValue& setting : config.config) {
                settings.SetString(setting.key, SettingOf(config.type, setting, overrides));
            }
            component->SetInstanceConfig(m_gamelogic.CoreConfiguration(), settings);
        }
        object->AddComponent(component);
        if (descriptor) component->SetGroupedTileType(*descriptor);
        component->Init(object, &m_gamelogic);
    }
}

// The placeholder has neither descriptor nor components until FinalizePlaceholderTile supplies
// them.
TileInstance* GridObjectFactory::CreatePlaceholderTile() {
    DebugUtil::AssertTrue(m_placeholderTile != nullptr, "Tile config missing for: Placeholder");
    auto* placeholder = NewInstance<TileInstance>();
    placeholder->SetTile(&m_gamelogic, m_placeholderTile);
    return placeholder;
}

// Changes the placeholder in place, so its id and any pointers to it stay valid. It should run
// once per placeholder, as components are added and none are removed.
void GridObjectFactory::FinalizePlaceholderTile(TileInstance* placeholder, const Descriptor& descriptor) {
    Descriptor final = descriptor;
    if (descriptor->type == TileType::MatchableRandomNonMatching) {
        // The choice depends on the surroundings, so the placeholder must already be in a cell. If
        // no type avoids a match, any random one is accepted.
        final = GetNonMatchingTileType(*placeholder->Cell(), {}, SpawnType::Init);
        if (final->type == TileType::None) final = GetRandomNewTileType(SpawnType::Init);
    } else if (descriptor->type == TileType::MatchableRandom) {
        final = GetRandomNewTileType(SpawnType::Init);
    }
    const Tile* tile = GetTile(final->type);
    placeholder->SetTile(&m_gamelogic, tile, final);
    if (tile->CanChangeGroup()) {
        // A group named by the descriptor is kept, and None asks for a random allowed one.
        placeholder->SetGroup(final->group != MatchGroup::None ? final->group : GetRandomAllowedMatchGroup());
    }
    // Set before the components are attached, so their Init runs on a tile with its final group
    // and hit points.
    placeholder->SetHitPoints(final->hp);
    InitializeComponents(placeholder, GetTileConfig(final->type).components, final.get(), nullptr);
}

void GridObjectFactory::DisposeTile(TileInstance* tile, bool notify) {
    DebugUtil::AssertTrue(tile->Id() >= 0, "Trying to pool an object twice");
    // Reported while the tile still has its type and descriptor, and regardless of notify, which
    // governs only the action messages.
    m_gamelogic.GridControl().TileRemoved(tile->Type(), tile->GroupedTile().get());
    DisposeGridObject(tile, notify);
}

void GridObjectFactory::DisposeLayer(LayerInstance* layer, bool notify) {
    DebugUtil::AssertTrue(layer->Id() >= 0, "Trying to pool an object twice");
    DisposeGridObject(layer, notify);
}

void GridObjectFactory::DisposeGridObject(GridObjectInstance* object, bool notify) {
    if (notify) {
        // Sent before the id is reset below, since the message identifies the object by it.
        m_gamelogic.GridActionHandler().GridObjectDisposed(object->Id());
        m_gamelogic.GridActionHandler().EndAction();
    }
    object->Dispose(&m_gamelogic);
    // Comes last, so Dispose still runs with the real id. From here on the asserts in DisposeTile
    // and DisposeLayer reject the object.
    object->SetId(-1);
}

} // namespace Core::GameShared
