/*
 * Translates between what a level asks for and the tiles, layers and colours that count for it.
 * Three constant tables pair an ObjectiveType with an item, and two linear searches read them in
 * either direction, so one row serves both ways. A colour objective such as Red stands in the tile
 * table and in the colour table. Two tile types are settled before the search, so the tile mapping
 * is not its own inverse.
 */
#include "core/board/config/objective.h"

#include <array>

namespace Core::GameShared {

namespace {

template<class Item> struct Mapping {
    ObjectiveType objective;
    Item item;
};
// Lets a row name only its two values. Item is deduced from the second, and std::array takes its
// element type from the rows, so the rows of one table must all hold the same enum.
template<class Item> Mapping(ObjectiveType, Item) -> Mapping<Item>;

// Each objective and each tile stands here once, so the order of the rows changes no result. Score
// has no row in any of the three tables and gives None from every lookup.
constexpr std::array Tiles = {
    Mapping{ObjectiveType::CascadingBox, TileType::CascadingBox},
    Mapping{ObjectiveType::Red, TileType::MatchableRed},
    Mapping{ObjectiveType::Green, TileType::MatchableGreen},
    Mapping{ObjectiveType::Blue, TileType::MatchableBlue},
    Mapping{ObjectiveType::Purple, TileType::MatchablePurple},
    Mapping{ObjectiveType::Violet, TileType::MatchableViolet},
    Mapping{ObjectiveType::Brick, TileType::Brick},
    Mapping{ObjectiveType::Rescue, TileType::RescueItem},
    Mapping{ObjectiveType::Chain, TileType::Chain},
    Mapping{ObjectiveType::CaseFile, TileType::CaseFile},
    Mapping{ObjectiveType::Camera, TileType::Camera},
    Mapping{ObjectiveType::Orange, TileType::MatchableOrange},
    Mapping{ObjectiveType::LightBulb, TileType::LightBulb},
    Mapping{ObjectiveType::BubbleWrap, TileType::BubbleWrap},
    Mapping{ObjectiveType::PicketFence, TileType::PicketFence},
    Mapping{ObjectiveType::DonutBox, TileType::DonutBox},
    Mapping{ObjectiveType::Walnut, TileType::Walnut},
    Mapping{ObjectiveType::FireHose, TileType::FireHose},
    Mapping{ObjectiveType::TNT, TileType::TNT},
    Mapping{ObjectiveType::ColorTNT, TileType::ColorTNT},
    Mapping{ObjectiveType::Water, TileType::WaterDrain},
    Mapping{ObjectiveType::Bookshelf, TileType::Bookshelf},
    Mapping{ObjectiveType::Locket, TileType::Locket},
    Mapping{ObjectiveType::CustomShapeBlocker, TileType::CustomShapeBlocker},
    Mapping{ObjectiveType::DetectableSuitcase, TileType::DetectableSuitcase},
    Mapping{ObjectiveType::Rope, TileType::Rope},
    Mapping{ObjectiveType::InflatingBalloon, TileType::InflatingBalloon},
    Mapping{ObjectiveType::ElevatingBalloon, TileType::ElevatingBalloon},
    Mapping{ObjectiveType::CascadingBoxReskin, TileType::CascadingBoxReskin},
    Mapping{ObjectiveType::Hedgehog, TileType::Hedgehog},
};

// One layer stands for each objective: Reveal leads to Reveal1x2 and back, while Reveal2x1 has no
// row and gives None. The same goes for DoubleDust, DoubleMud and Net2HP.
constexpr std::array Layers = {
    Mapping{ObjectiveType::Dust, LayerType::Dust},
    Mapping{ObjectiveType::Reveal, LayerType::Reveal1x2},
    Mapping{ObjectiveType::Carpet, LayerType::Carpet},
    Mapping{ObjectiveType::Mud, LayerType::Mud},
    Mapping{ObjectiveType::Net, LayerType::Net1HP},
    Mapping{ObjectiveType::Blinders, LayerType::BlindersHz},
    Mapping{ObjectiveType::DoubleCarpet, LayerType::DoubleCarpet2},
    Mapping{ObjectiveType::ThreadWall, LayerType::ThreadWallVtLeft},
};

// Cyan, White and MultiColor have no row, so ObjectiveFromMatchGroup gives None for them.
constexpr std::array Colors = {
    Mapping{ObjectiveType::Red, MatchGroup::Red},       Mapping{ObjectiveType::Green, MatchGroup::Green},
    Mapping{ObjectiveType::Blue, MatchGroup::Blue},     Mapping{ObjectiveType::Purple, MatchGroup::Purple},
    Mapping{ObjectiveType::Violet, MatchGroup::Violet}, Mapping{ObjectiveType::Orange, MatchGroup::Orange},
};

// Item has to be an enum with a None, which is the result when no row fits.
template<class Item, size_t Size> Item ItemOf(const std::array<Mapping<Item>, Size>& mappings, ObjectiveType type) {
    for (const auto& mapping : mappings) {
        if (mapping.objective == type) return mapping.item;
    }
    return Item::None;
}

template<class Item, size_t Size>
ObjectiveType ObjectiveOf(const std::array<Mapping<Item>, Size>& mappings, Item item) {
    for (const auto& mapping : mappings) {
        if (mapping.item == item) return mapping.objective;
    }
    return ObjectiveType::None;
}

} // namespace

// Mixes the same four fields that the equality compares, so equal objectives hash alike. The
// products are unsigned so that they wrap, where signed ones would overflow. Type Red (7) with
// target 20 and no auto count runs 7, then 2779 ^ 20 = 2767, then 1098499, and ends at 436104103.
int32_t Objective::GetHashCode() const {
    auto hash = static_cast<uint32_t>(type);
    hash = hash * 397 ^ static_cast<uint32_t>(target);
    hash = hash * 397 ^ (autoCount ? 1U : 0U);
    hash = hash * 397 ^ static_cast<uint32_t>(autoCountType);
    return static_cast<int32_t>(hash);
}

// Water gives WaterDrain here, although ObjectiveFromTile gives None for that tile.
TileType Objective::TileFromObjective(ObjectiveType type) { return ItemOf(Tiles, type); }
LayerType Objective::LayerFromObjective(ObjectiveType type) { return ItemOf(Layers, type); }
MatchGroup Objective::MatchGroupFromObjective(ObjectiveType type) { return ItemOf(Colors, type); }

ObjectiveType Objective::ObjectiveFromTile(TileType type) {
    // Drains count when water reaches them, never as tiles.
    if (type == TileType::WaterDrain) return ObjectiveType::None;
    // The path tile has no row of its own, so without this line it would give None. The way back
    // from the objective leads to CustomShapeBlocker, not to the path.
    if (type == TileType::CustomShapeBlockerPath) return ObjectiveType::CustomShapeBlocker;
    return ObjectiveOf(Tiles, type);
}

ObjectiveType Objective::ObjectiveFromLayer(LayerType type) { return ObjectiveOf(Layers, type); }
ObjectiveType Objective::ObjectiveFromMatchGroup(MatchGroup group) { return ObjectiveOf(Colors, group); }

} // namespace Core::GameShared
