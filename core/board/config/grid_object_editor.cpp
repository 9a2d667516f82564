/*
 * Lists tile types in six named groups as fixed data, with nothing computed at run time. Each
 * array holds one subject, Groups pairs it with its category name, and the public span exposes
 * Groups. A new tile type joins an array; a new array also needs an entry in Groups, or callers do
 * not see it.
 */
#include "core/board/config/grid_object_editor.h"

namespace Core::GameShared {

namespace {

using enum TileType;

// The spans in Groups take their length from these arrays, so a type added to one needs no count
// elsewhere.
constexpr TileType Matchables[] = {MatchableRed,    MatchableGreen,  MatchableBlue,
                                   MatchableViolet, MatchableOrange, MatchablePurple};
constexpr TileType Boosters[] = {BoosterLineCleanerHorizontal,
                                 BoosterLineCleanerVertical,
                                 BoosterBomb,
                                 BoosterLightning,
                                 BoosterButterfly,
                                 BoosterLollipop};
constexpr TileType Blocks[] = {BlockDig, DonutBox, Bookshelf,        Pie,    ColoredBlockerBomb2x2,
                               TNT,      ColorTNT, InflatingBalloon, Locket, ColorCountBomb};
constexpr TileType Frames[] = {
    Chain, Rope, BubbleWrap, BlockConsumer, BlockConsumer2x2, CascadingBox, CascadingBoxReskin, Brick, PicketFence};
constexpr TileType Special[] = {RescueItem,      DetectableSuitcase, SuitcaseProjectile,
                                Camera,          CaseFile,           Walnut,
                                Hedgehog,        LightBulb,          FireHose,
                                FireHosePath,    FireHoseEnd,        WaterSource,
                                WaterDrain,      CustomShapeBlocker, CustomShapeBlockerPath,
                                ElevatingBalloon};
// The random matchables stand here and not under Matchables, which holds only the six fixed
// colours. None is TileType::None, through the using enum above.
constexpr TileType System[] = {None,
                               MatchableRandom,
                               MatchableRandomNonMatching,
                               MatchableRandomGroup1,
                               MatchableRandomGroup2,
                               MatchableRandomGroup3,
                               MatchableRandomGroup4,
                               Placeholder,
                               EmptyCascadeBlocker,
                               CascadeSource,
                               Reference,
                               Empty,
                               SpawnGroupGenerator};

constexpr GridObjectEditor::TileGroup Groups[] = {
    {"Matchables", Matchables}, {"Boosters", Boosters}, {"Blocks", Blocks},
    {"Frames", Frames},         {"Special", Special},   {"System", System},
};

} // namespace

// A span owns nothing: it refers to Groups, whose spans refer to the arrays above, so they must
// all have static storage.
const std::span<const GridObjectEditor::TileGroup> GridObjectEditor::EDITOR_TILE_GROUPS = Groups;

} // namespace Core::GameShared
