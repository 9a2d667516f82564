/*
 * Holds the pose of one figure and turns it into textured quads. Local bone values are set first,
 * placeBones works out axes and places from them, and build reads those, so a changed pose needs
 * placeBones before build. Slots name pictures by index, and setSkin resolves each index to a
 * region of the atlas. Bones, slots and regions run parallel to the lists in the data.
 */
#include "engine/motion/skeleton.h"

#include "engine/log/log.h"

#include <cmath>

namespace Engine {

Skeleton::Skeleton(Ref<SkeletonData> data) : m_data(data) {
    bones.resize(data->bones.size());
    slots.resize(data->slots.size());
    setSkin("default");
    setToSetupPose();
    placeBones();
}

float Skeleton::Bone::angle() const { return std::atan2(x.y, x.x) / Degrees; }

// A negative cross product of the axes means mirrored, which is always reported on y. A bone
// scaled by (-1, 1) therefore reads as scale (1, -1) with an angle of 180.
Vector2 Skeleton::Bone::scale() const {
    const bool isMirrored = x.x * y.y < x.y * y.x;
    return {x.length(), isMirrored ? -y.length() : y.length()};
}

const Skeleton::Bone* Skeleton::findBone(std::string_view name) const {
    for (std::size_t i = 0; i < bones.size(); ++i) {
        if (m_data->bones[i].name == name) return &bones[i];
    }
    return nullptr;
}

bool Skeleton::setSkin(std::string_view name) {
    const auto skin = m_data->skins.find(std::string(name));
    const bool isKnown = skin != m_data->skins.end();
    // The default skin needs no entry in the data: each picture then keeps its own region.
    if (!isKnown && name != "default") {
        Log::error("The skeleton " + m_data->name() + " has no skin " + std::string(name), m_data);
        return false;
    }
    m_skin = name;
    m_atlas = m_data->atlas ? m_data->atlas->atlas() : nullptr;
    // Filled in the order of picturesByIndex, because build looks regions up by the picture index
    // of a slot.
    m_regions.clear();
    for (const SkeletonData::Picture& picture : m_data->picturesByIndex()) {
        const std::string* region = &picture.region;
        if (isKnown) {
            if (const auto other = skin->second.find(picture.name); other != skin->second.end())
                region = &other->second;
        }
        m_regions.push_back(m_atlas ? m_atlas->find(*region) : nullptr);
        // An empty region name is a way to show nothing, so it is not reported.
        if (!m_regions.back() && !region->empty()) {
            Log::error("The skeleton " + m_data->name() + " finds no region " + *region + " in its atlas", m_data);
        }
    }
    return true;
}

Ref<Material> Skeleton::material() const {
    return m_atlas && !m_atlas->pages.empty() ? m_atlas->pages.front().material : nullptr;
}

void Skeleton::setBonesToSetupPose() {
    for (std::size_t i = 0; i < bones.size(); ++i) {
        const SkeletonData::Bone& bone = m_data->bones[i];
        bones[i].localPosition = bone.position * m_data->scale;
        bones[i].localScale = bone.scale;
        bones[i].localAngle = bone.angle;
    }
}

void Skeleton::setSlotsToSetupPose() {
    for (std::size_t i = 0; i < slots.size(); ++i) slots[i] = {m_data->slots[i].picture, m_data->slots[i].colour};
}

// Turns and scales the bone's own axes, then carries them and its position over into the parent's
// axes. Under a parent turned by 90 degrees, a local position of (40, 0) ends up at (0, 40) from
// the parent's place. Uneven scale in a parent can leave a child's axes no longer at right angles.
static Skeleton::Bone placed(Skeleton::Bone bone, const Skeleton::Bone* parent) {
    const float turn = bone.localAngle * Degrees, cos = std::cos(turn), sin = std::sin(turn);
    bone.x = Vector2{cos, sin} * bone.localScale.x;
    bone.y = Vector2{-sin, cos} * bone.localScale.y;
    bone.position = bone.localPosition;
    if (!parent) return bone;
    const auto vector = [parent](Vector2 v) { return parent->x * v.x + parent->y * v.y; };
    bone.x = vector(bone.x);
    bone.y = vector(bone.y);
    bone.position = parent->position + vector(bone.position);
    return bone;
}

void Skeleton::placeBones() {
    // One pass is enough because SkeletonData::changed makes sure that a parent stands before its
    // children, so it is already placed here.
    for (std::size_t i = 0; i < bones.size(); ++i) {
        const int parent = m_data->bones[i].parentIndex;
        bones[i] = placed(bones[i], parent < 0 ? nullptr : &bones[std::size_t(parent)]);
    }
}

void Skeleton::build(std::vector<Vertex>& quads, std::vector<Part>& parts, float unit) const {
    quads.clear();
    parts.clear();
    for (std::size_t i = 0; i < slots.size(); ++i) {
        const Slot& slot = slots[i];
        const auto* region = slot.picture < 0 ? nullptr : m_regions[std::size_t(slot.picture)];
        const Colour shade = slot.colour * colour;
        if (!region || shade.a <= 0) continue;
        const Ref<Texture>& texture = m_atlas->pages[region->page].texture;
        // Only neighbouring quads share a part, since slots must be drawn in their order. Textures
        // A, A, B, A give parts of 2, 1 and 1 quads.
        if (parts.empty() || parts.back().texture != texture) parts.push_back({texture});
        ++parts.back().quads;

        const SkeletonData::Picture& picture = m_data->picturesByIndex()[std::size_t(slot.picture)];
        // A picture is placed like a child of its slot's bone, from its own position, scale and
        // angle.
        const Bone place = placed({picture.position * m_data->scale, picture.scale, picture.angle, {}, {}, {}},
                                  &bones[std::size_t(m_data->slots[i].boneIndex)]);
        const Vector2 full{float(region->fullWidth), float(region->fullHeight)};
        const Vector2 size{float(region->width), float(region->height)};
        const auto vertex = [&](float x, float y) {
            // Pixels are measured from the pivot of the uncut picture. For an uncut one of 100 by
            // 50 with a central pivot, corner (1, 1) is at (50, 25), which 200 pixels per unit
            // make (0.25, 0.125).
            const Vector2 share{x, y},
                at = (region->offset - full * region->pivot + size * share) / region->pixelsPerUnit;
            return Vertex{(place.position + place.x * at.x + place.y * at.y) * unit,
                          {mix(region->u, region->u2, x), mix(region->v2, region->v, y)},
                          shade,
                          share};
        };
        // Bottom left, top left, top right, bottom right: the triangles of SkeletonAnimation count
        // on this order.
        for (const Vertex& corner : {vertex(0, 0), vertex(0, 1), vertex(1, 1), vertex(1, 0)}) quads.push_back(corner);
    }
}

} // namespace Engine
