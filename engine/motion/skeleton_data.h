#pragma once

#include "engine/motion/clip.h"
#include "engine/motion/skeleton_atlas.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// A figure of bones with pictures on them, and how it moves, in a file "lamp.skeleton.json":
//
//   { "atlas": "/art/lamp/atlas",
//     "bones": [{ "name": "foot" }, { "name": "arm", "parent": "foot", "position": [0, 40], "angle": 90 }],
//     "slots": [{ "name": "arm", "bone": "arm", "shows": "arm" }, { "name": "light", "bone": "arm" }],
//     "pictures": { "light": { "region": "glow", "position": [20, 0] } },
//     "skins": { "red": { "arm": "arm_red" } },
//     "animations": {
//       "nod": { "bones": { "arm": { "angle": [[0, 0], [0.5, 30], [1, 0]] } },
//                "slots": { "light": { "shows": [{ "time": 0.5, "picture": "light" }, { "time": 0.8 }] } },
//                "events": [{ "time": 0.5, "name": "lit" }] } } }
//
// Lengths are in the units of a canvas. Slots are drawn in their order.
class SkeletonData final : public Asset {
public:
    struct Bone {
        std::string name;
        std::string parent; // stands before it; none for the first
        Vector2 position;
        float angle = 0;
        Vector2 scale{1, 1};

        int parentIndex = -1;
    };
    struct Slot {
        std::string name, bone;
        std::string shows; // a picture, or nothing
        Colour colour;

        int boneIndex = 0, picture = -1;
    };
    // How a region lies on its bone. Without an entry, a picture is the region of its name and lies straight.
    struct Picture {
        std::string region;
        Vector2 position;
        float angle = 0;
        Vector2 scale{1, 1};

        std::string name;
    };

    // Over time, on top of how the bone lies by itself.
    struct BoneKeys {
        ClipCurve angle, position, scale;
    };
    struct ShownKey {
        float time = 0;
        std::string picture;

        int index = -1;
    };
    struct SlotKeys {
        std::vector<ShownKey> shows;
        ClipCurve colour;
    };
    struct Event {
        float time = 0;
        std::string name;
        Argument data;
    };
    struct Animation {
        std::map<std::string, BoneKeys> bones;
        std::map<std::string, SlotKeys> slots;
        std::vector<Event> events;
        float length = 0; // it is at least as long as its last key or event says

        std::vector<std::pair<int, const BoneKeys*>> bonesByIndex;
        std::vector<std::pair<int, const SlotKeys*>> slotsByIndex;
    };

    Ref<SkeletonAtlasAsset> atlas;
    float scale = 0.01f; // from these lengths to those of the world
    std::vector<Bone> bones;
    std::vector<Slot> slots;
    std::map<std::string, Picture> pictures;
    // Regions by the pictures that show them instead; "" shows nothing.
    std::map<std::string, std::map<std::string, std::string>> skins;
    std::map<std::string, Animation> animations;

    void changed(); // after changes by code; throws std::invalid_argument
    const std::vector<Picture>& picturesByIndex() const { return m_pictures; }

private:
    int pictureNamed(const std::string& name); // -1 for none

    std::vector<Picture> m_pictures;

    BOOST_DESCRIBE_CLASS(SkeletonData, (Asset), (atlas, scale, bones, slots, pictures, skins, animations), (), ())
};
BOOST_DESCRIBE_STRUCT(SkeletonData::Bone, (), (name, parent, position, angle, scale))
BOOST_DESCRIBE_STRUCT(SkeletonData::Slot, (), (name, bone, shows, colour))
BOOST_DESCRIBE_STRUCT(SkeletonData::Picture, (), (region, position, angle, scale))
BOOST_DESCRIBE_STRUCT(SkeletonData::BoneKeys, (), (angle, position, scale))
BOOST_DESCRIBE_STRUCT(SkeletonData::ShownKey, (), (time, picture))
BOOST_DESCRIBE_STRUCT(SkeletonData::SlotKeys, (), (shows, colour))
BOOST_DESCRIBE_STRUCT(SkeletonData::Event, (), (time, name, data))
BOOST_DESCRIBE_STRUCT(SkeletonData::Animation, (), (bones, slots, events, length))

} // namespace Engine
