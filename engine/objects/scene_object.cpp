/*
 * Carries out what components, scene objects and the free functions promise, mostly by passing the
 * work to the current World. The methods here check that the object exists, change its own flags
 * or walk the hierarchy, and leave waking, activation and destruction to the World. Since hooks
 * may run during such calls, new objects are held by a Ref and tested again afterwards.
 */
#include "engine/objects/scene_object.h"

#include "engine/content/stored_calls.h"
#include "engine/log/log.h"
#include "engine/loop/time.h"
#include "engine/objects/scenes.h"
#include "engine/objects/world.h"

#include <stdexcept>

namespace Engine {

const std::string& Component::name() const { return object()->name(); }
void Component::setName(std::string name) { object()->setName(std::move(name)); }

void Component::setEnabled(bool enabled) {
    mustExist();
    if (enabled == this->enabled()) return;
    // The value is known to differ here, so flipping the bit sets it. On an inactive object
    // nothing else has to change yet.
    m_state ^= Enabled;
    if (m_object->isActive()) World::current().refresh(*this);
}

void SceneObject::setActive(bool active) {
    mustExist();
    if (active == m_isActiveSelf) return;
    m_isActiveSelf = active;
    World::current().refresh({&place()});
}

Component* SceneObject::addNew(const Class& type) {
    mustExist();
    World& world = World::current();
    Component& component = world.build(*this, type);
    // The wake-up may destroy the component. Then the Ref is none, the refresh is skipped and the
    // caller gets null.
    const Ref<Component> made = &component;
    world.wakeNow(component);
    if (made) world.refresh(component);
    return made.get();
}

bool SceneObject::visitChildren(See see, Visit visit) const {
    mustExist();
    // Being active includes all parents, so nothing below an inactive object can be active and the
    // whole branch is left out.
    if (see == See::Active && !m_isActive) return false;
    if (visit(*this)) return true;
    for (const Transform* child : place().m_children) {
        if (child->m_object->visitChildren(see, visit)) return true;
    }
    return false;
}

void SceneObject::visitParents(See see, Visit visit) const {
    mustExist();
    for (const SceneObject* object = this; object;) {
        // An inactive object is passed over but the climb goes on, because its parent may well be
        // active.
        if ((see == See::All || object->m_isActive) && visit(*object)) return;
        const Transform* parent = object->place().m_parent;
        object = parent ? parent->m_object : nullptr;
    }
}

void SceneObject::send(std::string_view function) {
    // The list is a copy made of Refs, so a called function may add or remove components without
    // upsetting the loop.
    for (const Ref<Component>& component : getAll<Component>()) {
        guarded([&] { call(component, function); }, component);
    }
}

Ref<SceneObject> make(std::string name, const Class& transform, Ref<Transform> parent) {
    World& world = World::current();
    SceneObject& object = world.build(std::move(name), transform);
    const Ref<SceneObject> made = &object;
    world.place(object, parent.get());
    return made;
}

Ref<Object> instantiate(Object& original, Ref<Transform> parent) {
    return World::current().copy(original, parent.get());
}

void destroy(Ref<Object> object) {
    if (object) World::current().doom(*object);
}
void destroy(Ref<Object> object, float seconds) {
    // The delay becomes a point in scaled time: 2.5 seconds asked for at 10 gives 12.5. A Ref that
    // is none is ignored.
    if (object) World::current().doomLater(object, Time::now() + double(seconds));
}
void destroyNow(Ref<Object> object) {
    if (object) World::current().destroyNow(*object);
}
// Unlike the destroy calls, this throws Gone for a Ref that is none.
void keep(Ref<SceneObject> object) { World::current().keep(*object); }

// Searches

void visitActive(Base::FunctionRef<bool(Component*)> visit) { World::current().visitActive(visit); }

void wakeNow(Component* component) { World::current().wakeNow(*component); }

static std::vector<Ref<SceneObject>> search(bool all, Base::FunctionRef<bool(const SceneObject&)> matches) {
    std::vector<Ref<SceneObject>> found;
    World::current().visit(See::Active, [&](SceneObject& object) {
        if (!matches(object)) return false;
        found.push_back(&object);
        // True ends the visit, so without `all` the list holds one match at most, the first in
        // visiting order.
        return !all;
    });
    return found;
}

Ref<SceneObject> find(std::string_view name) {
    const auto found = search(false, [&](const SceneObject& object) { return object.name() == name; });
    return found.empty() ? nullptr : found.front();
}
Ref<SceneObject> findTagged(std::string_view tag) {
    const auto found = search(false, [&](const SceneObject& object) { return object.tag() == tag; });
    return found.empty() ? nullptr : found.front();
}
std::vector<Ref<SceneObject>> findAllTagged(std::string_view tag) {
    return search(true, [&](const SceneObject& object) { return object.tag() == tag; });
}

} // namespace Engine
