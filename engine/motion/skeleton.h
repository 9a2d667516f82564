#pragma once

#include "engine/drawing/gpu/painter.h"
#include "engine/motion/skeleton_data.h"

#include <span>
#include <string_view>
#include <vector>

namespace Engine {

// A figure as it stands now. All places are in its own space, in lengths of the world.
class Skeleton {
public:
    struct Bone {
        Vector2 localPosition, localScale;
        float localAngle;

        Vector2 x, y, position; // its axes and its place
        float angle() const;    // of the x axis, in degrees
        Vector2 scale() const;
    };
    struct Slot {
        int picture; // -1: shows nothing
        Colour colour;
    };

    explicit Skeleton(Ref<SkeletonData> data);
    const Ref<SkeletonData>& data() const { return m_data; }

    std::vector<Bone> bones;
    std::vector<Slot> slots;
    Colour colour; // of all

    const Bone* findBone(std::string_view name) const; // null for an unknown one

    const std::string& skin() const { return m_skin; }
    bool setSkin(std::string_view name); // what a slot shows stays; an unknown skin is an error and changes nothing

    void setToSetupPose() {
        setBonesToSetupPose();
        setSlotsToSetupPose();
    }
    void setBonesToSetupPose();
    void setSlotsToSetupPose();

    Ref<Material> material() const; // of its pictures; none: the plain one

    void placeBones(); // after changes of how they lie on each other

    // Four vertices a quad, and how many quads each texture has one after the other.
    struct Part {
        Ref<Texture> texture;
        std::size_t quads = 0;
    };
    void build(std::vector<Vertex>& quads, std::vector<Part>& parts, float unit) const;

private:
    Ref<SkeletonData> m_data;
    std::string m_skin;
    std::vector<const SkeletonAtlas::Region*> m_regions; // by picture
    const SkeletonAtlas* m_atlas = nullptr;
};

} // namespace Engine
