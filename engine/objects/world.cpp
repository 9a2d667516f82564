/*
 * Builds, places, wakes, updates and destroys the objects of one run. Trees are built and copied
 * without waking; attach puts them into the list of a parent or scene, and refresh then settles
 * what is active and calls wake, enable or disable. Waking gives a component the order number by
 * which starts and updates are sorted. Destruction is queued by doom for destroyDoomed or done at
 * once by destroyNow. Hooks may change or destroy objects while this code is at work, so flags are
 * set before the calls, and Refs or KeepAlive are held across them.
 */
#include "engine/objects/world.h"

#include "engine/content/type_table.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/loop/routine.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <stdexcept>

namespace Engine {

static World* running = nullptr;

World& World::current() {
    if (!running) throw std::logic_error("The engine does not run");
    return *running;
}

World::World() {
    if (running) throw std::logic_error("The engine runs already");
    running = this;
    m_scenes.push_back(std::make_unique<Scene>()); // for what is made before the first scene
    m_scenes.push_back(std::make_unique<Scene>()); // the kept objects
    m_currentScene = m_scenes.front().get();
}

World::~World() {
    // running is cleared last, so that hooks and clear functions can still reach World::current.
    // Owned objects go after the scenes, the newest first.
    closeScenes(true);
    while (!m_owned.empty()) destroyNow(*m_owned.back());
    for (std::size_t i = 0; i < m_atEnd.size(); ++i) m_atEnd[i].second(m_atEnd[i].first);
    running = nullptr;
}

void atEndOfRun(void* object, void (*clear)(void*)) { World::current().atEnd(object, clear); }

// Calls a hook of a component that may be destroyed by it.
template<class Call> static void callHook(Component& component, Call call) {
    const KeepAlive<Component> alive(&component);
    guarded([&] { call(component); }, &component);
}

// Making and placing

SceneObject& World::build(std::string name, const Class& transform) {
    auto* object = new SceneObject(std::move(name));
    object->m_class = &Class::of<SceneObject>();
    // The transform has to be the first component, because SceneObject::place reads the front of
    // the list.
    build(*object, transform);
    return *object;
}

Component& World::build(SceneObject& object, const Class& type) {
    if (!type.make) throw std::invalid_argument(std::string(type.name) + " cannot be made");
    auto* component = static_cast<Component*>(type.make());
    component->m_class = &type;
    component->m_object = &object;
    object.m_components.push_back(component);
    return *component;
}

void World::own(Object& object) { m_owned.push_back(&object); }

void World::adopt(Object& asset, const Class& type, std::string name) {
    asset.m_class = &type;
    asset.setName(std::move(name));
    own(asset);
}

std::vector<Transform*>& World::siblingsOf(Transform& transform) {
    // Stands in for the list of a transform with neither parent nor scene, such as the root of a
    // template or of a freshly built tree. It has to stay empty: detach takes an empty list to
    // mean that there is nothing to leave.
    static std::vector<Transform*> none;
    if (transform.m_parent) return transform.m_parent->m_children;
    return transform.m_scene ? transform.m_scene->roots : none;
}

void World::renumber(std::vector<Transform*>& siblings, int from) {
    // The indexes before `from` must be right already. After entry 2 of 5 is erased, only the new
    // 2 and 3 are written.
    for (int i = from; i < int(siblings.size()); ++i) siblings[std::size_t(i)]->m_index = i;
}

void World::tell(Transform& place, Class::Hook hook, void (Component::*call)()) {
    const std::vector<Component*>& components = place.m_object->m_components;
    const KeepAlive<SceneObject> alive(place.m_object);
    // By index, because a hook may add components. If one destroys the object, destroyTree empties
    // this list and so ends the loop, while KeepAlive holds the memory.
    for (std::size_t i = 0; i < components.size(); ++i) {
        Component& component = *components[i];
        if (!(component.m_class->hooks & hook) || !(component.m_state & Component::On)) continue;
        callHook(component, [call](Component& told) { (told.*call)(); });
    }
}
void World::tellChildrenChanged(Transform* parent) {
    if (parent) tell(*parent, Class::ChildrenChanged, &Component::childrenChanged);
}
void World::tellRectChanged(Transform& place) { tell(place, Class::RectChanged, &Component::rectChanged); }

void World::detach(Transform& transform) {
    std::vector<Transform*>& siblings = siblingsOf(transform);
    if (siblings.empty()) return;
    siblings.erase(siblings.begin() + transform.m_index);
    renumber(siblings, transform.m_index);
    transform.m_parent = nullptr;
    transform.m_scene = nullptr;
}

void World::attach(Transform& transform, Transform* parent) {
    transform.m_parent = parent;
    // Below a parent m_scene stays null; standsBefore counts on that when it compares siblings.
    if (!parent) transform.m_scene = transform.m_object->m_isKept ? m_scenes.back().get() : m_currentScene;
    std::vector<Transform*>& siblings = siblingsOf(transform);
    transform.m_index = int(siblings.size());
    siblings.push_back(&transform);
    // Called directly instead of through moved, so that the version grows even if the pose was
    // stale already.
    transform.markStale();
    transform.placeChanged();
    spreadDoom(*transform.m_object);
}

void World::place(SceneObject& object, Transform* parent) {
    Transform& transform = object.place();
    // Held as Refs because the hooks run by refresh may destroy either parent; tellChildrenChanged
    // then gets null and does nothing.
    const Ref<Transform> oldParent = transform.m_parent, newParent = parent;
    detach(transform);
    attach(transform, parent);
    refresh({&transform});
    tellChildrenChanged(oldParent.get());
    tellChildrenChanged(newParent.get());
}

// The first of three passes: it makes the objects and components and notes the counterparts in
// m_copy. copyFields comes when the whole tree exists, so that counterparts are known for later
// parts too, and forgetCopies clears the notes.
SceneObject& World::copyTree(SceneObject& original) {
    SceneObject& copy = build(original.m_name, original.place().type());
    copy.m_tag = original.m_tag;
    copy.m_layer = original.m_layer;
    copy.m_isActiveSelf = original.m_isActiveSelf;
    copy.m_isKept = original.m_isKept;
    original.m_copy = &copy;
    original.place().m_copy = &copy.place();
    for (std::size_t i = 1; i < original.m_components.size(); ++i) {
        Component& component = *original.m_components[i];
        if (component.m_state & Component::Doomed) continue;
        Component& made = build(copy, component.type());
        // Only Enabled is carried over, so the copy has yet to wake and start even if the original
        // has done both.
        made.m_state = component.m_state & Component::Enabled;
        component.m_copy = &made;
    }
    for (Transform* child : original.place().m_children) {
        if (!child->m_object->m_isMarked) attach(copyTree(*child->m_object).place(), &copy.place());
    }
    return copy;
}

void World::copyFields(SceneObject& original) {
    for (Component* component : original.m_components) {
        if (!component->m_copy) continue;
        if (const Description* description = component->type().description) {
            // dynamic_cast to void* gives the address of the complete object, not of its Component
            // part, to match the description of the concrete type.
            Base::copy(description->type, dynamic_cast<void*>(component->m_copy), dynamic_cast<void*>(component));
        } else {
            Log::error("No table of types has " + std::string(component->type().name) +
                           ", so its fields are not copied",
                       component);
        }
    }
    for (Transform* child : original.place().m_children) copyFields(*child->m_object);
}

void World::forgetCopies(SceneObject& original) {
    original.m_copy = nullptr;
    for (Component* component : original.m_components) component->m_copy = nullptr;
    for (Transform* child : original.place().m_children) forgetCopies(*child->m_object);
}

// During a duplication this leads from a part of the tree to its counterpart. Objects without one,
// and null, come back as they are.
Object* copyOf(Object* original) { return original && original->m_copy ? original->m_copy : original; }

std::pair<SceneObject*, Object*> World::duplicate(Object& original) {
    auto* component = as<Component>(&original);
    SceneObject& tree = component ? *component->m_object : static_cast<SceneObject&>(original);
    SceneObject& made = copyTree(tree);
    copyFields(tree);
    // Read before forgetCopies clears it. For a component the whole object around it is copied,
    // and this is the component's own counterpart, or null if it was doomed.
    Object* const copy = original.m_copy;
    forgetCopies(tree);
    return {&made, copy};
}

Ref<Object> World::copy(Object& original, Transform* parent) {
    const auto [tree, made] = duplicate(original);
    // Taken before place, because a hook that runs there may already destroy the copy.
    const Ref<Object> copy = made;
    tree->m_name += "(Clone)";
    place(*tree, parent);
    return copy;
}

// Activity

void World::spreadActivity(SceneObject& object, std::vector<Ref<Component>>& concerned) {
    const Transform& transform = object.place();
    // A root is active only in a scene, so the tree of a template, which has none, does not wake.
    const bool isOuterActive = transform.m_parent ? transform.m_parent->m_object->m_isActive : bool(transform.m_scene);
    const bool isActive = isOuterActive && object.m_isActiveSelf && !object.m_isEnding;
    // Activity below depends on this result and on the children's own flags, so an unchanged
    // result ends the walk here.
    if (isActive == object.m_isActive) return;
    object.m_isActive = isActive;
    for (Component* component : object.m_components) concerned.push_back(component);
    for (Transform* child : transform.m_children) spreadActivity(*child->m_object, concerned);
}

// Activity is settled for all trees before the first hook runs. Then everything wakes before
// anything is enabled: with A and B the calls are wake A, wake B, enable A, enable B. A Ref that
// is empty by then belonged to a component that an earlier hook destroyed.
void World::refresh(const std::vector<Transform*>& trees) {
    std::vector<Ref<Component>> concerned;
    for (Transform* tree : trees) spreadActivity(*tree->m_object, concerned);
    for (const Ref<Component>& component : concerned) {
        if (component) wakeNow(*component);
    }
    for (const Ref<Component>& component : concerned) {
        if (component) refresh(*component);
    }
}

void World::wakeNow(Component& component) {
    if ((component.m_state & Component::Woken) || !component.m_object->m_isActive) return;
    // Woken is set before the hook, so a nested call does not wake the component twice. Waking
    // keeps a nested refresh from enabling it before its wake hook has returned.
    component.m_state |= Component::Woken | Component::Waking;
    // Orders only grow, so appending to the update lists keeps them sorted, as HookList::remove
    // needs.
    component.m_order = ++m_lastOrder;
    if (component.m_class->hooks & Class::Update) m_updates.add(component);
    if (component.m_class->hooks & Class::LateUpdate) m_lateUpdates.add(component);
    const KeepAlive<Component> alive(&component);
    callHook(component, [](Component& told) { told.wake(); });
    component.m_state &= ~Component::Waking;
}

void World::refresh(Component& component) {
    const SceneObject& object = *component.m_object;
    const bool isOn = (component.m_state & Component::On) != 0;
    // Switching off the component alone leaves its routines running; here only an inactive object
    // ends them.
    if (!object.m_isActive) endRoutines(component);
    if (!object.m_isActive || !component.enabled()) {
        if (!isOn) return;
        // Cleared before the hook, so that a refresh from within it does not call disable again.
        component.m_state &= ~Component::On;
        callHook(component, [](Component& told) { told.disable(); });
    } else if (!isOn && (component.m_state & (Component::Woken | Component::Waking)) == Component::Woken &&
               !object.isDoomed(&component)) {
        component.m_state |= Component::On;
        awaitStart(component);
        callHook(component, [](Component& told) { told.enable(); });
    }
}

void World::endRoutines(Component& component) {
    if (!(component.m_state & Component::Routines)) return;
    component.m_state &= ~Component::Routines;
    stopRoutines(&component);
}

// The steps of a frame

void World::awaitStart(Component& component) {
    if (component.m_state & Component::Started) return;
    // Components with an update hook but no start hook are queued as well, because HookList::run
    // passes over what lacks Started. One that is switched off and on before its start is queued
    // twice, and runStarts drops the second entry.
    if (!(component.m_class->hooks & (Class::Start | Class::Update | Class::LateUpdate))) return;
    m_starts.push_back({component.m_order, &component});
    std::push_heap(m_starts.begin(), m_starts.end());
}

void World::runStarts() {
    // What a start hook wakes and enables joins the heap and starts within this same call.
    while (!m_starts.empty()) {
        std::pop_heap(m_starts.begin(), m_starts.end());
        Component* component = m_starts.back().component.get();
        m_starts.pop_back();
        // A dropped entry is made again when needed: by refresh when the component is switched on,
        // and by spreadDoom when it is no longer doomed.
        if (!component || !(component->m_state & Component::On) || (component->m_state & Component::Started) ||
            component->m_object->isDoomed(component)) {
            continue;
        }
        component->m_state |= Component::Started;
        callHook(*component, [](Component& told) { told.start(); });
    }
}

void World::HookList::add(Component& component) { listOf(component).push_back({component.m_order, &component}); }

void World::HookList::remove(const Component& component) {
    std::vector<Entry>& list = listOf(component);
    // The component must be in the list, which forget ensures by checking Woken. A hole keeps its
    // order, so later searches still work: removing 5 from 3, 5, 9 leaves 3, an empty 5, and 9.
    const auto found = std::lower_bound(list.begin(), list.end(), component.m_order,
                                        [](const Entry& entry, std::uint32_t order) { return entry.order < order; });
    found->component = nullptr;
    m_hasHoles = true;
}

void World::HookList::run(void (Component::*hook)()) {
    // Holes are closed only before a pass, so that a removal by a hook does not shift the entries
    // under the running index.
    if (m_hasHoles) {
        const auto isHole = [](const Entry& entry) { return !entry.component; };
        std::erase_if(m_first, isHole);
        std::erase_if(m_rest, isHole);
        m_hasHoles = false;
    }
    run(m_first, hook);
    run(m_rest, hook);
}

void World::HookList::run(std::vector<Entry>& list, void (Component::*hook)()) {
    for (std::size_t i = 0; i < list.size(); ++i) { // by index, because it grows when something wakes
        Component* component = list[i].component;
        constexpr auto wanted = Component::On | Component::Started;
        // A component that wakes during the pass is reached too, but passed over until runStarts
        // has set Started.
        if (!component || (component->m_state & wanted) != wanted || component->m_object->isDoomed(component)) continue;
        callHook(*component, [hook](Component& told) { (told.*hook)(); });
    }
}

void World::tell(Class::Hook hook, Base::FunctionRef<void(Component&)> call) {
    // Gathered first, because a hook may change the lists that visit walks through. Woken is
    // enough here, so components that are switched off are told too.
    std::vector<Ref<Component>> concerned;
    visit(See::All, [&](SceneObject& object) {
        for (Component* component : object.m_components) {
            if ((component->m_class->hooks & hook) && (component->m_state & Component::Woken)) {
                concerned.push_back(component);
            }
        }
        return false;
    });
    for (const Ref<Component>& component : concerned) {
        if (component) callHook(*component, [&](Component& told) { call(told); });
    }
}
void World::tellPaused(bool paused) {
    tell(Class::AppPaused, [=](Component& told) { told.appPaused(paused); });
}
void World::tellFocused(bool focused) {
    tell(Class::AppFocused, [=](Component& told) { told.appFocused(focused); });
}
void World::tellQuit() {
    tell(Class::AppQuits, [](Component& told) { told.appQuits(); });
}

// Destruction

// An object that is taken out from below a marked one stays.
void World::spreadDoom(SceneObject& object) {
    const Transform* parent = object.place().m_parent;
    const bool isDoomed = object.m_isMarked || (parent && parent->m_object->m_isDoomed);
    if (isDoomed == object.m_isDoomed) return;
    object.m_isDoomed = isDoomed;
    if (!isDoomed) {
        // runStarts may have dropped their entries while they were doomed; awaitStart ignores
        // those that have started.
        for (Component* component : object.m_components) {
            if (component->m_state & Component::On) awaitStart(*component);
        }
    }
    for (Transform* child : object.place().m_children) spreadDoom(*child->m_object);
}

void World::mustNotBePlace(const Component& component) {
    if (&component != &component.m_object->place()) return;
    throw std::invalid_argument("An object cannot be without its transform; destroy the object");
}

void World::doom(Object& object) {
    if (auto* sceneObject = as<SceneObject>(&object)) {
        // The mark keeps an object from being queued twice. What stands below is doomed but not
        // queued, since destroyTree takes it along.
        if (sceneObject->m_isMarked) return;
        sceneObject->m_isMarked = true;
        spreadDoom(*sceneObject);
    } else if (auto* component = as<Component>(&object)) {
        mustNotBePlace(*component);
        if (component->m_state & Component::Doomed) return;
        component->m_state |= Component::Doomed;
    }
    m_doomed.push_back(&object);
}

void World::destroyDoomed() {
    // doom calls no hooks and adds only to m_doomed, so the list being filtered does not change
    // underneath. An entry with time 5 stays at 4.9 and is doomed from 5 on.
    std::erase_if(m_doomedLater, [this](const Later& later) {
        if (Time::now() < later.time) return false;
        if (later.object) doom(*later.object);
        return true;
    });
    for (std::size_t i = 0; i < m_doomed.size(); ++i) { // hooks may add to them
        // Empty if the object has gone meanwhile, for example with a tree that was queued before
        // it.
        if (m_doomed[i]) destroyNow(*m_doomed[i]);
    }
    m_doomed.clear();
}

void World::destroyNow(Object& object) {
    if (auto* sceneObject = as<SceneObject>(&object)) return destroyTree(*sceneObject);
    if (auto* component = as<Component>(&object)) return destroyPart(*component);
    std::erase(m_owned, &object);
    object.end();
    object.release();
}

void World::callDestroyed(Component& component) {
    // A component that never woke is not told of its end, and Ended keeps nested destruction from
    // telling it twice.
    if (!(component.m_state & Component::Woken) || (component.m_state & Component::Ended)) return;
    component.m_state |= Component::Ended;
    callHook(component, [](Component& told) { told.destroyed(); });
}

void World::forget(Component& component) {
    if (!(component.m_state & Component::Woken)) return;
    if (component.m_class->hooks & Class::Update) m_updates.remove(component);
    if (component.m_class->hooks & Class::LateUpdate) m_lateUpdates.remove(component);
}

void World::destroyPart(Component& component) {
    mustNotBePlace(component);
    const KeepAlive<Component> alive(&component);
    // Without Enabled, refresh calls disable if the component was on; Doomed keeps it from coming
    // on again.
    component.m_state = (component.m_state | Component::Doomed) & ~Component::Enabled;
    refresh(component);
    if (component.exists()) callDestroyed(component);
    if (!component.exists()) return; // a hook has destroyed the whole object
    // Needed although refresh ran, because that ends routines only when the object is inactive.
    endRoutines(component);
    forget(component);
    std::erase(component.m_object->m_components, &component);
    component.end();
    component.release();
}

void World::destroyTree(SceneObject& object) {
    if (object.m_isEnding) return; // by a hook of its own
    const KeepAlive<SceneObject> alive(&object);
    // spreadActivity takes an ending object for inactive, so refresh disables the whole tree,
    // children included, before the first destroyed hook.
    object.m_isEnding = true;
    refresh({&object.place()}); // nothing below it wakes any more

    // Collected after the disable hooks, which may have changed the tree, and as Refs, since a
    // destroyed hook may end some of the others.
    std::vector<Ref<Component>> components;
    const auto collect = [&](auto& self, const SceneObject& part) -> void {
        for (Component* component : part.m_components) components.push_back(component);
        for (const Transform* child : part.place().m_children) self(self, *child->m_object);
    };
    if (object.exists()) collect(collect, object);
    for (const Ref<Component>& component : components) {
        if (component) callDestroyed(*component);
    }
    if (!object.exists()) return; // a hook has destroyed a parent

    const Ref<Transform> parent = object.place().m_parent;
    detach(object.place());
    // All references to the tree end before any memory goes.
    std::vector<Object*> ended;
    const auto end = [&](auto& self, SceneObject& part) -> void {
        // place() reads the first component, so both uses of it come before the components are
        // taken out. Children end before their parent.
        std::vector<Transform*> children = std::move(part.place().m_children);
        for (const Transform* child : children) self(self, *child->m_object);
        part.place().m_parent = nullptr;
        for (Component* component : std::exchange(part.m_components, {})) {
            forget(*component);
            component->end();
            ended.push_back(component);
        }
        part.end();
        ended.push_back(&part);
    };
    end(end, object);
    std::erase(m_owned, &object);
    for (Object* part : ended) part->release();
    tellChildrenChanged(parent.get());
}

void World::destroyUnused() {
    for (bool isDone = false; !isDone;) { // the last Ref to one may lie in another
        isDone = true;
        for (std::size_t i = m_owned.size(); i-- > 0;) {
            // Destroying one may take others along, so i can lie beyond the end: if destroying
            // entry 4 leaves only 2, then 3 and 2 are skipped.
            if (i >= m_owned.size() || !m_owned[i]->isUnused()) continue;
            destroyNow(*m_owned[i]);
            isDone = false;
        }
    }
}

// Scenes

void World::closeScenes(bool alsoKept) {
    // What a hook makes meanwhile goes too.
    const std::size_t count = m_scenes.size() - (alsoKept ? 0 : 1);
    // A hook in a later scene may put a new root into an earlier one, so the rounds go on until
    // one finds no root. destroyTree detaches the front root, which brings the next one forward.
    for (bool isEmpty = false; !isEmpty;) {
        isEmpty = true;
        for (std::size_t i = 0; i < count; ++i) {
            while (!m_scenes[i]->roots.empty()) {
                isEmpty = false;
                destroyNow(*m_scenes[i]->roots.front()->m_object);
            }
        }
    }
}

void World::openScene(std::string name, bool alone, Base::FunctionRef<std::vector<SceneObject*>()> build) {
    if (alone) {
        closeScenes(false);
        m_scenes.erase(m_scenes.begin(), m_scenes.end() - 1);
    }
    // Inserted before the last entry, because attach and closeScenes take the last one for the
    // scene of the kept objects.
    Scene* scene = m_scenes.insert(m_scenes.end() - 1, std::make_unique<Scene>())->get();
    scene->name = std::move(name);
    Scene* const current = alone ? scene : m_currentScene;
    if (alone) Time::s_now.sceneLoad = Time::now();
    // attach puts roots into m_currentScene, so the new scene takes that role while its trees are
    // attached. If it was added to others, the former one is back before refresh wakes anything,
    // and roots made by those hooks go there.
    m_currentScene = scene;
    std::vector<Transform*> trees;
    for (SceneObject* tree : build()) {
        attach(tree->place(), nullptr);
        trees.push_back(&tree->place());
    }
    m_currentScene = current;
    refresh(trees);
}

std::vector<std::string> World::sceneNames() const {
    std::vector<std::string> names;
    for (const auto& scene : m_scenes) {
        // The first scene of a run and that of the kept objects are made without a name, so they
        // are left out.
        if (!scene->name.empty()) names.push_back(scene->name);
    }
    return names;
}

void World::keep(SceneObject& object) {
    if (object.place().m_parent) {
        return Log::warning("Only an object without a parent can survive the loading of scenes", &object);
    }
    // Set before attach, which chooses the scene by this flag. A second call changes nothing.
    if (std::exchange(object.m_isKept, true)) return;
    detach(object.place());
    attach(object.place(), nullptr);
}

void World::visitActive(Base::FunctionRef<bool(Component*)> visit) const {
    this->visit(See::Active, [&](SceneObject& object) {
        for (Component* component : object.m_components) {
            // visit looks only at the doom of whole objects, so a component doomed by itself is
            // sorted out here.
            if (!object.isDoomed(component) && visit(component)) return true;
        }
        return false;
    });
}

bool World::visit(See see, Base::FunctionRef<bool(SceneObject&)> visit) const {
    const auto visitTree = [&](auto& self, SceneObject& object) -> bool {
        // The whole tree can be passed over, since everything below a doomed or inactive object is
        // doomed or inactive too.
        if (object.m_isDoomed || (see == See::Active && !object.m_isActive)) return false;
        if (visit(object)) return true;
        const std::vector<Transform*>& children = object.place().m_children;
        return std::any_of(children.begin(), children.end(),
                           [&](Transform* child) { return self(self, *child->m_object); });
    };
    for (const auto& scene : m_scenes) {
        for (Transform* root : scene->roots) {
            if (visitTree(visitTree, *root->m_object)) return true;
        }
    }
    return false;
}

bool World::standsBefore(const Transform& one, const Transform& other) const {
    if (one.m_parent == other.m_parent && one.m_scene == other.m_scene) return one.m_index < other.m_index;
    const auto depthOf = [](const Transform* transform) {
        int depth = 0;
        while ((transform = transform->m_parent)) ++depth;
        return depth;
    };
    const Transform *a = &one, *b = &other;
    // With depths 1 and 3 this is -2, so b climbs 2 steps to the depth of a. If they meet there,
    // one stands above the other and comes first.
    int above = depthOf(a) - depthOf(b);
    const bool isOuter = above < 0; // and so comes first if the other stands below it
    for (; above > 0; --above) a = a->m_parent;
    for (; above < 0; ++above) b = b->m_parent;
    if (a == b) return isOuter;
    while (a->m_parent != b->m_parent) {
        a = a->m_parent;
        b = b->m_parent;
    }
    // Both are now siblings or roots. Below a common parent both scenes are null, so the indexes
    // decide, as they do for roots of one scene; roots of different scenes follow the order of
    // m_scenes.
    if (a->m_scene == b->m_scene) return a->m_index < b->m_index;
    const auto scene = std::find_if(m_scenes.begin(), m_scenes.end(), [&](const auto& scene) {
        return scene.get() == a->m_scene || scene.get() == b->m_scene;
    });
    return scene->get() == a->m_scene;
}

} // namespace Engine
