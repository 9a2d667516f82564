#pragma once

#include "base/describe.h"
#include "core/board/config/piece_types.h"

#include <cstdint>

namespace Base {
class Record;
}

namespace Core::GameShared {

// What a level asks the player to collect.
enum class ObjectiveType : int32_t {
    None = 0,
    Score = 1,
    CascadingBox = 2,
    Dust = 4,
    Reveal = 6,
    Red = 7,
    Green = 8,
    Blue = 9,
    Purple = 10,
    Violet = 12,
    Brick = 19,
    Rescue = 21,
    Chain = 23,
    CaseFile = 24,
    Camera = 25,
    Orange = 27,
    LightBulb = 28,
    Carpet = 29,
    BubbleWrap = 30,
    PicketFence = 31,
    DonutBox = 32,
    Walnut = 33,
    FireHose = 34,
    TNT = 35,
    Mud = 36,
    ColorTNT = 37,
    Water = 38,
    Bookshelf = 39,
    Locket = 40,
    CustomShapeBlocker = 41,
    DetectableSuitcase = 42,
    Rope = 43,
    InflatingBalloon = 44,
    Net = 45,
    Blinders = 46,
    ElevatingBalloon = 47,
    CascadingBoxReskin = 48,
    Hedgehog = 49,
    DoubleCarpet = 50,
    ThreadWall = 51,
};
BOOST_DESCRIBE_ENUM(ObjectiveType, None, Score, CascadingBox, Dust, Reveal, Red, Green, Blue, Purple, Violet, Brick,
                    Rescue, Chain, CaseFile, Camera, Orange, LightBulb, Carpet, BubbleWrap, PicketFence, DonutBox,
                    Walnut, FireHose, TNT, Mud, ColorTNT, Water, Bookshelf, Locket, CustomShapeBlocker,
                    DetectableSuitcase, Rope, InflatingBalloon, Net, Blinders, ElevatingBalloon, CascadingBoxReskin,
                    Hedgehog, DoubleCarpet, ThreadWall)

// Where an auto-counted target is counted: in the level file or on the loaded board.
enum class AutoCountType : int32_t {
    LevelFile = 0,
    Runtime = 1,
};
BOOST_DESCRIBE_ENUM(AutoCountType, LevelFile, Runtime)

// One thing to collect, and how much of it. Also the one mapping between objectives and what counts for them;
// a value without a counterpart gives None.
struct Objective {
    ObjectiveType type = ObjectiveType::None;
    int32_t target = 0;
    bool autoCount = false;
    AutoCountType autoCountType = AutoCountType::LevelFile;

    int32_t GetHashCode() const;

    static TileType TileFromObjective(ObjectiveType type);
    static LayerType LayerFromObjective(ObjectiveType type);
    static MatchGroup MatchGroupFromObjective(ObjectiveType type);
    static ObjectiveType ObjectiveFromTile(TileType type);
    static ObjectiveType ObjectiveFromLayer(LayerType type);
    static ObjectiveType ObjectiveFromMatchGroup(MatchGroup group);

    static void describe(Base::Record& record);
    friend bool operator==(const Objective&, const Objective&) = default;
};
BOOST_DESCRIBE_STRUCT(Objective, (), (type, target, autoCount, autoCountType))

} // namespace Core::GameShared
