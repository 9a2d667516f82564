/*
 * Keeps a local position, angles and scale and works out the world pose from them on demand. A
 * change marks the transform and all that stands below it stale; the next toWorld recomputes the
 * pose, asking the parent for its own first. The setters for world values convert into the
 * parent's space and end in the local setters. A new parent or sibling index goes through World,
 * which keeps the lists.
 */
#include "engine/objects/transform.h"

#include "engine/objects/world.h"

#include <stdexcept>

namespace Engine {

void Transform::markStale() {
    m_stale = true;
    ++m_version;
    // moved stops at a child that is already stale, which is enough because everything below that
    // one is stale too.
    for (Transform* child : m_children) child->moved();
}

void Transform::refresh() const {
    const Pose local = Pose::of(m_position, m_angles, m_scale);
    m_world = m_parent ? m_parent->toWorld() * local : local;
    m_stale = false;
}

void Transform::setPosition(Vector3 position) {
    setLocalPosition(m_parent ? m_parent->toWorld().inverse().point(position) : position);
}

void Transform::setAngles(Vector3 angles) {
    if (!m_parent) return setLocalAngles(angles);
    const Vector3 outer = m_parent->toWorld().angles();
    if (outer == Vector3()) return setLocalAngles(angles);
    const Pose turned = Pose::of({}, outer, {1, 1, 1}).inverse() * Pose::of({}, angles, {1, 1, 1});
    setLocalAngles(turned.angles());
}

void Transform::adapt(const Pose& change) {
    m_position = change.point(m_position);
    const bool isTurned = change.x.y != 0 || change.x.z != 0 || change.y.x != 0 || change.y.z != 0 || change.z.x != 0 ||
                          change.z.y != 0 || change.x.x < 0 || change.y.y < 0 || change.z.z < 0;
    if (!isTurned) { // the numbers stay exactly as they were set
        // Leaving a parent at the origin with scale 2 for the root turns a local scale of 1 into 2
        // and a position of 3 into 6.
        m_scale = m_scale * Vector3(change.x.x, change.y.y, change.z.z);
        return;
    }
    const Pose pose = change * Pose::of({}, m_angles, m_scale);
    m_angles = pose.angles();
    m_scale = pose.scale();
}

void Transform::setParent(Ref<Transform> newParent, Keep keep) {
    mustExist();
    Transform* parent = newParent.get();
    if (parent && parent->isBelow(this)) {
        throw std::invalid_argument(name() + " cannot become a child of itself or of what stands below it");
    }
    // Neither parent nor scene means the root of a template, so passing none still goes on there
    // and puts it into a scene.
    if (parent == m_parent && (parent || m_scene)) return;
    if (keep == Keep::World) {
        const Pose outer = m_parent ? m_parent->toWorld() : Pose();
        adapt(parent ? parent->toWorld().inverse() * outer : outer);
    }
    World::current().place(*object(), parent);
}

Ref<Transform> Transform::root() const {
    const Transform* root = this;
    while (root->m_parent) root = root->m_parent;
    return const_cast<Transform*>(root);
}

bool Transform::isBelow(const Transform* other) const {
    const Transform* transform = this;
    while (transform && transform != other) transform = transform->m_parent;
    return transform != nullptr;
}

Ref<Transform> Transform::child(std::string_view path) const {
    const Transform* transform = this;
    while (transform) {
        const std::string_view name = path.substr(0, path.find('/'));
        const auto found = std::find_if(transform->m_children.begin(), transform->m_children.end(),
                                        [&](const Transform* child) { return child->name() == name; });
        if (found == transform->m_children.end()) return nullptr;
        if (name.size() == path.size()) return *found;
        // For "Panel/Close" the first round finds "Panel" and cuts 6 characters; the second finds
        // "Close", which is all that is left.
        path.remove_prefix(name.size() + 1);
        transform = *found;
    }
    return nullptr;
}

void Transform::detachChildren() {
    while (!m_children.empty()) m_children.front()->setParent(nullptr);
}

void Transform::setSiblingIndex(int index) {
    mustExist();
    std::vector<Transform*>& siblings = World::current().siblingsOf(*this);
    index = std::clamp(index, 0, int(siblings.size()) - 1);
    if (index == m_index) return;
    // The index is the final place: moving A to 1 in A B C leaves B C, then gives B A C.
    siblings.erase(siblings.begin() + m_index);
    siblings.insert(siblings.begin() + index, this);
    World::renumber(siblings, 0);
    placeChanged();
    World::tellChildrenChanged(m_parent);
}

} // namespace Engine
