/*
 * Names the kinds of tiles, layers, colours, directions, spawn times, score rows and components as
 * 32-bit enums with fixed numbers. A Boost.Describe list after each enum repeats its enumerators,
 * which makes their names available to code that walks them at compile time. The two are kept in
 * step by hand: an enumerator missing from its list still compiles, but such a walk does not see
 * it. The numbers have gaps, so the lists, not a count from zero, tell which values exist.
 */
#pragma once

#include "base/describe.h"

#include <cstdint>

namespace Core::GameShared {

// What a tile is. The numbers enter descriptor ids and hashes, so they never change.
enum class TileType : int32_t {
    // Zero is the default of the tile fields in the configs, and what Objective::TileFromObjective
    // gives when no tile fits.
    None = 0,
    // The eight colours from here to MatchableWhite have the same numbers as their MatchGroup, 1
    // to 8. The match ends there: 9 is CascadingBox here and MultiColor in MatchGroup.
    MatchableRed = 1,
    MatchableGreen = 2,
    MatchableBlue = 3,
    MatchablePurple = 4,
    MatchableViolet = 5,
    MatchableCyan = 6,
    MatchableOrange = 7,
    MatchableWhite = 8,
    CascadingBox = 9,
    BoosterBomb = 12,
    BoosterLightning = 13,
    BoosterCross = 14,
    MatchableRandom = 15,
    Placeholder = 24,
    BoosterLineCleanerHorizontal = 29,
    BoosterLineCleanerVertical = 30,
    MatchableRandomNonMatching = 31,
    RescueItem = 38,
    Camera = 55,
    CaseFile = 72,
    Brick = 76,
    BoosterButterfly = 82,
    BlockDig1HP = 83,
    BlockDig = 86,
    EmptyCascadeBlocker = 88,
    BoosterLollipop = 89,
    CascadeSource = 91,
    LightBulb = 94,
    // A value of its own, distinct from None: a tile field that was never set holds 0, not 98.
    Empty = 98,
    Chain = 99,
    BubbleWrap = 100,
    Reference = 101,
    BlockConsumer = 102,
    BlockConsumer2x2 = 103,
    MatchableRandomGroup1 = 104,
    MatchableRandomGroup2 = 105,
    MatchableRandomGroup3 = 106,
    MatchableRandomGroup4 = 107,
    PicketFence = 108,
    DonutBox = 109,
    Walnut = 110,
    FireHose = 111,
    FireHoseEnd = 112,
    Pie = 113,
    TNT = 114,
    SpawnGroupGenerator = 115,
    ColoredBlockerBomb2x2 = 116,
    ColorTNT = 117,
    WaterSource = 118,
    // Reached from the Water objective, but gives no objective itself when looked up as a tile.
    WaterDrain = 119,
    Bookshelf = 120,
    Locket = 121,
    FireHosePath = 122,
    ColorCountBomb = 123,
    CustomShapeBlocker = 124,
    // Counts for the same objective as CustomShapeBlocker, by a special case in
    // Objective::ObjectiveFromTile.
    CustomShapeBlockerPath = 125,
    DetectableSuitcase = 126,
    SuitcaseProjectile = 127,
    Rope = 128,
    InflatingBalloon = 129,
    ElevatingBalloon = 130,
    CascadingBoxReskin = 131,
    Hedgehog = 132,
    // Lies above the highest tile number, 132. It is described like the others, so a walk over the
    // names meets it too and has to skip it if only real tiles are wanted.
    MaxValue = 200,
};
// The describe macros take a limited number of arguments, and 65 names are too many for one
// BOOST_DESCRIBE_ENUM. They are therefore split into two runs, of 40 and 25 names, between BEGIN
// and END. A new name can join the second run.
BOOST_DESCRIBE_ENUM_BEGIN(TileType)
BOOST_DESCRIBE_PP_FOR_EACH(BOOST_DESCRIBE_ENUM_ENTRY, TileType, None, MatchableRed, MatchableGreen, MatchableBlue,
                           MatchablePurple, MatchableViolet, MatchableCyan, MatchableOrange, MatchableWhite,
                           CascadingBox, BoosterBomb, BoosterLightning, BoosterCross, MatchableRandom, Placeholder,
                           BoosterLineCleanerHorizontal, BoosterLineCleanerVertical, MatchableRandomNonMatching,
                           RescueItem, Camera, CaseFile, Brick, BoosterButterfly, BlockDig1HP, BlockDig,
                           EmptyCascadeBlocker, BoosterLollipop, CascadeSource, LightBulb, Empty, Chain, BubbleWrap,
                           Reference, BlockConsumer, BlockConsumer2x2, MatchableRandomGroup1, MatchableRandomGroup2,
                           MatchableRandomGroup3, MatchableRandomGroup4, PicketFence)
BOOST_DESCRIBE_PP_FOR_EACH(BOOST_DESCRIBE_ENUM_ENTRY, TileType, DonutBox, Walnut, FireHose, FireHoseEnd, Pie, TNT,
                           SpawnGroupGenerator, ColoredBlockerBomb2x2, ColorTNT, WaterSource, WaterDrain, Bookshelf,
                           Locket, FireHosePath, ColorCountBomb, CustomShapeBlocker, CustomShapeBlockerPath,
                           DetectableSuitcase, SuitcaseProjectile, Rope, InflatingBalloon, ElevatingBalloon,
                           CascadingBoxReskin, Hedgehog, MaxValue)
BOOST_DESCRIBE_ENUM_END(TileType)

// What a layer in a cell is.
enum class LayerType : int32_t {
    // Layers are numbered apart from tiles: Reference is 3 here and 101 as a tile, so a bare
    // number says nothing without its enum.
    None = 0,
    Dust = 1,
    DoubleDust = 2,
    Reference = 3,
    Carpet = 5,
    Reveal1x2 = 6,
    Reveal2x1 = 7,
    Reveal2x3 = 9,
    Reveal3x2 = 10,
    Doubler = 11,
    Mud = 12,
    DoubleMud = 13,
    Water = 14,
    Detector = 15,
    Net1HP = 16,
    Net2HP = 17,
    Net3HP = 18,
    BlindersHz = 19,
    BlindersVt = 20,
    BlindersHzRoot = 21,
    BlindersVtRoot = 22,
    BlindersHzInv = 23,
    BlindersVtInv = 24,
    ElevatorSpawner = 25,
    ElevatorTarget = 26,
    DoubleCarpet1 = 27,
    DoubleCarpet2 = 28,
    // Of the two DoubleCarpet layers, this is the one paired with the DoubleCarpet objective;
    // DoubleCarpet1 gives None.
    ThreadWallVtLeft = 29,
    ThreadWallHzBottom = 30,
    ElevatorTargetThunder = 31,
    DetonatorPhonePath = 32,
    Flipboard = 33,
    FlipboardMirror = 34,
};
BOOST_DESCRIBE_ENUM(LayerType, None, Dust, DoubleDust, Reference, Carpet, Reveal1x2, Reveal2x1, Reveal2x3, Reveal3x2,
                    Doubler, Mud, DoubleMud, Water, Detector, Net1HP, Net2HP, Net3HP, BlindersHz, BlindersVt,
                    BlindersHzRoot, BlindersVtRoot, BlindersHzInv, BlindersVtInv, ElevatorSpawner, ElevatorTarget,
                    DoubleCarpet1, DoubleCarpet2, ThreadWallVtLeft, ThreadWallHzBottom, ElevatorTargetThunder,
                    DetonatorPhonePath, Flipboard, FlipboardMirror)

// Colour group of a tile. MultiColor matches every colour.
enum class MatchGroup : int32_t {
    None = 0,
    Red = 1,
    Green = 2,
    Blue = 3,
    Purple = 4,
    Violet = 5,
    Cyan = 6,
    Orange = 7,
    White = 8,
    // Has no objective of its own, so Objective::ObjectiveFromMatchGroup gives None for it.
    MultiColor = 9,
};
BOOST_DESCRIBE_ENUM(MatchGroup, None, Red, Green, Blue, Purple, Violet, Cyan, Orange, White, MultiColor)

enum class EffectDirection : int32_t {
    // Plain numbers, not flags to be combined: Left | Right is 1 | 2 = 3, which is Up, while
    // Horizontal is 5.
    None = 0,
    Left = 1,
    Right = 2,
    Up = 3,
    Down = 4,
    Horizontal = 5,
    Vertical = 6,
    Both = 7,
};
BOOST_DESCRIBE_ENUM(EffectDirection, None, Left, Right, Up, Down, Horizontal, Vertical, Both)

// When a new tile may come: at the first fill of a board, in refills, or both.
enum class SpawnType : int32_t {
    // Zero is a real choice here, as there is no None. The values are no bit mask either: Init is
    // 0 and would vanish in one, so a test has to compare with the wanted value and with Both.
    Init = 0,
    Cascade = 1,
    Both = 2,
};
BOOST_DESCRIBE_ENUM(SpawnType, Init, Cascade, Both)

// Row of the score table.
enum class ScoringGroup : int32_t {
    // Numbers do not carry over between enums even where names agree: BoosterBomb is 10 here, 12
    // as a tile and 3 as a component. Convert by name, not by cast.
    None = 0,
    BlockWood = 1,
    BlockStone = 2,
    BlockFrame = 3,
    LayerGlass = 4,
    LayerDoubleGlass = 5,
    BoosterLineCleaner = 9,
    BoosterBomb = 10,
    BoosterLightning = 11,
    BoosterButterfly = 12,
};
BOOST_DESCRIBE_ENUM(ScoringGroup, None, BlockWood, BlockStone, BlockFrame, LayerGlass, LayerDoubleGlass,
                    BoosterLineCleaner, BoosterBomb, BoosterLightning, BoosterButterfly)

// Kinds of behaviour components of tiles and layers.
enum class ComponentType : int32_t {
    // Has to stay zero, because an OverrideField starts with a value-initialised component type.
    // override.h also declares this enum ahead with int32_t as its base, so a change of the base
    // here must be made there as well.
    None = 0,
    // GridObjectConfig::BoosterType knows only the lightning, bomb, line cleaner and butterfly
    // components. A new booster component needs a case there, or its object counts as no booster.
    BoosterCross = 1,
    BoosterLightning = 2,
    BoosterBomb = 3,
    FramedTile = 4,
    Reveal = 5,
    Treasure = 6,
    BoosterLineCleaner = 9,
    BoosterBlocker = 11,
    RescueItem = 12,
    Consumer = 13,
    ObjectiveIncrement = 15,
    BoosterButterfly = 17,
    BoosterHammer = 18,
    BoosterLollipop = 19,
    SelfCollect = 20,
    ShrinkingTilePath = 21,
    Path = 23,
    ExplodeOnCollect = 24,
    Doubler = 25,
    WaterSource = 26,
    WaterDrain = 27,
    ItemGroups = 28,
    DamageRandom = 29,
    TilePathBlock = 30,
    AutoRemover = 31,
    Detector = 32,
    Detectable = 33,
    ClearLineOnCollect = 34,
    Blinder = 35,
    BreakableLayer = 36,
    ElevatorSpawner = 37,
    Elevator = 38,
};
BOOST_DESCRIBE_ENUM(ComponentType, None, BoosterCross, BoosterLightning, BoosterBomb, FramedTile, Reveal, Treasure,
                    BoosterLineCleaner, BoosterBlocker, RescueItem, Consumer, ObjectiveIncrement, BoosterButterfly,
                    BoosterHammer, BoosterLollipop, SelfCollect, ShrinkingTilePath, Path, ExplodeOnCollect, Doubler,
                    WaterSource, WaterDrain, ItemGroups, DamageRandom, TilePathBlock, AutoRemover, Detector, Detectable,
                    ClearLineOnCollect, Blinder, BreakableLayer, ElevatorSpawner, Elevator)

} // namespace Core::GameShared
