#pragma once

#include "engine/math/pose.h"
#include "engine/objects/scene_object.h"

namespace Engine {

struct Scene;

// What stays when an object gets another parent: its place in the world, or the one told to the parent.
enum class Keep : bool { World, Local };

// Where an object stands. Every object has exactly one; in a canvas it is a subclass with anchors.
// Angles are in degrees, read back as they were set, and turn about z first, then x, then y.
class Transform : public Component {
public:
    const Vector3& localPosition() const { return m_position; }
    const Vector3& localAngles() const { return m_angles; }
    const Vector3& localScale() const { return m_scale; }
    void setLocalPosition(Vector3 position) {
        m_position = position;
        moved();
    }
    void setLocalAngles(Vector3 angles) {
        m_angles = angles;
        moved();
    }
    void setLocalScale(Vector3 scale) {
        m_scale = scale;
        moved();
    }

    Vector3 position() const { return toWorld().origin; }
    Vector3 angles() const { return toWorld().angles(); }
    Vector3 scale() const { return toWorld().scale(); }
    void setPosition(Vector3 position);
    void setAngles(Vector3 angles);

    // The pose in the world, computed once after each change. `toWorld().point(p)` and `.vector(v)` lead there, those
    // of `toWorld().inverse()` back.
    const Pose& toWorld() const {
        if (m_stale) refresh();
        return m_world;
    }
    // Another number than the last time if the pose may have changed since. Read `toWorld` first.
    unsigned version() const { return m_version; }

    Ref<Transform> parent() const {
        mustExist();
        return m_parent;
    }
    void setParent(Ref<Transform> parent, Keep keep = Keep::World); // none: to the root of the current scene
    Ref<Transform> root() const;
    bool isBelow(const Transform* other) const; // or the same

    // Children that are marked for destruction still count.
    int childCount() const {
        mustExist();
        return int(m_children.size());
    }
    Ref<Transform> child(int index) const {
        mustExist();
        return m_children.at(std::size_t(index));
    }
    Ref<Transform> child(std::string_view path) const; // "Panel/Close"; none when there is no such child
    void detachChildren();                             // to the root of the scene, keeping their places in the world

    int siblingIndex() const { return m_index; }
    void setSiblingIndex(int index); // beyond the end: last
    void moveFirst() { setSiblingIndex(0); }
    void moveLast() { setSiblingIndex(std::numeric_limits<int>::max()); }

protected:
    // The pose is no longer what was read from `toWorld`.
    void moved() {
        mustExist();
        if (!m_stale) markStale();
    }
    // It or something above it has got another parent or another place among its siblings.
    virtual void placeChanged() {
        for (Transform* child : m_children) child->placeChanged();
    }

private:
    friend class SceneObject;
    friend class World;

    void markStale();
    void refresh() const;
    void adapt(const Pose& change); // to a new parent, so that the place in the world stays

    Vector3 m_position, m_angles, m_scale{1, 1, 1};
    mutable bool m_stale = true; // then those of all children are stale too
    unsigned m_version = 1;
    int m_index = 0;
    mutable Pose m_world;
    Transform* m_parent = nullptr;
    Scene* m_scene = nullptr; // at whose root it stands; none in a template and below a parent
    std::vector<Transform*> m_children;

    BOOST_DESCRIBE_CLASS(Transform, (Component), (), (), (m_position, m_angles, m_scale))
};

inline Transform& SceneObject::place() const { return static_cast<Transform&>(*m_components.front()); }
inline Ref<Transform> SceneObject::transform() const {
    mustExist();
    return &place();
}
inline Ref<Transform> Component::transform() const { return object()->transform(); }

Ref<SceneObject> make(std::string name, const Class& transform, Ref<Transform> parent);
template<class T> Ref<SceneObject> make(std::string name, Ref<Transform> parent) {
    return make(std::move(name), Class::of<T>(), parent);
}

} // namespace Engine
