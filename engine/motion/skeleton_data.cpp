/*
 * Turns the names in a skeleton's description into indexes, so that playing and drawing need no
 * search by name. After reading, changed links bones to parents, slots to bones and pictures, and
 * keys to what they move. It must run again after the lists change, because indexes and pointers
 * from before may no longer fit.
 */
#include "engine/motion/skeleton_data.h"

#include "engine/content/tree_reader.h"
#include "engine/motion/files.h"

#include <algorithm>
#include <span>
#include <stdexcept>

namespace Engine {

template<class List> static int indexOf(const List& list, const std::string& kind, const std::string& name) {
    const auto found = std::find_if(list.begin(), list.end(), [&](const auto& one) { return one.name == name; });
    if (found == list.end()) throw std::invalid_argument("there is no " + kind + " " + name);
    return int(found - list.begin());
}

// Gives each name one index, on first use. A name without a description gets a plain picture whose
// region has the same name.
int SkeletonData::pictureNamed(const std::string& name) {
    if (name.empty()) return -1;
    const auto known =
        std::find_if(m_pictures.begin(), m_pictures.end(), [&](const Picture& one) { return one.name == name; });
    if (known != m_pictures.end()) return int(known - m_pictures.begin());
    const auto described = pictures.find(name);
    Picture& picture = m_pictures.emplace_back(described == pictures.end() ? Picture() : described->second);
    picture.name = name;
    if (picture.region.empty()) picture.region = name;
    return int(m_pictures.size()) - 1;
}

void SkeletonData::changed() {
    m_pictures.clear();
    for (auto bone = bones.begin(); bone != bones.end(); ++bone) {
        if (bone->parent.empty()) continue;
        // The span ends just before this bone, so a parent that comes later, or the bone itself,
        // throws. This rules out circles and lets Skeleton place bones in one pass.
        bone->parentIndex =
            indexOf(std::span(bones.begin(), bone), "bone before " + bone->name + " called", bone->parent);
    }
    for (Slot& slot : slots) {
        slot.boneIndex = indexOf(bones, "bone", slot.bone);
        slot.picture = pictureNamed(slot.shows);
    }
    for (auto& [name, animation] : animations) {
        animation.bonesByIndex.clear();
        animation.slotsByIndex.clear();
        // The length only ever grows: a written length of 2 stays when the last key is at 1.5, and
        // becomes 3 with a key at 3.
        const auto reach = [&](float time) { animation.length = std::max(animation.length, time); };
        for (auto& [bone, keys] : animation.bones) {
            // The pointer stays good while entries are added, as std::map does not move them, but
            // a copied animation would still point into the old one.
            animation.bonesByIndex.emplace_back(indexOf(bones, "bone", bone), &keys);
            for (const ClipCurve* curve : {&keys.angle, &keys.position, &keys.scale}) reach(curve->length());
        }
        for (auto& [slot, keys] : animation.slots) {
            animation.slotsByIndex.emplace_back(indexOf(slots, "slot", slot), &keys);
            reach(keys.colour.length());
            for (ShownKey& key : keys.shows) {
                key.index = pictureNamed(key.picture);
                reach(key.time);
            }
        }
        // Playhead::tell expects times in order; a stable sort keeps events of the same time as
        // they were written.
        std::stable_sort(animation.events.begin(), animation.events.end(),
                         [](const Event& a, const Event& b) { return a.time < b.time; });
        if (!animation.events.empty()) reach(animation.events.back().time);
    }
}

Ref<Object> readSkeleton(const Assets::File& file) {
    const auto data = as<SkeletonData>(readAsset(file, Class::of<SkeletonData>()));
    // Reading fills only the described fields, so the indexes must be worked out before anyone
    // uses the data. An unknown name throws from here to the caller.
    data->changed();
    return data;
}

} // namespace Engine
