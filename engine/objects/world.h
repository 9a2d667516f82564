#pragma once

#include "engine/objects/transform.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine {

struct Scene {
    std::string name;
    std::vector<Transform*> roots;
};

// All scenes of one run, and the life of everything that the engine owns. Only the engine includes this.
class World {
public:
    World();
    ~World(); // everything ends: what stands in scenes with all its hooks, then templates and assets
    World(const World&) = delete;
    static World& current();

    // Trees are built first, and wake when they have got their place.
    SceneObject& build(std::string name, const Class& transform);
    Component& build(SceneObject& object, const Class& type);
    void place(SceneObject& object, Transform* parent); // none: at the root of the current scene
    void own(Object& assetOrTemplate);                  // until the end of the run
    void adopt(Object& asset, const Class& type, std::string name);
    void destroyUnused();                                 // assets whose Refs are counted
    void attach(Transform& transform, Transform* parent); // the same, but nothing wakes
    Ref<Object> copy(Object& original, Transform* parent);
    std::pair<SceneObject*, Object*>
    duplicate(Object& original); // the copied tree, without a place, and the copy itself

    // After any change that may concern the activity of these trees.
    void refresh(const std::vector<Transform*>& trees);
    void refresh(Component& component);
    void wakeNow(Component& component);

    void doom(Object& object);
    void doomLater(Ref<Object> object, double time) { m_doomedLater.push_back({object, time}); }
    void destroyDoomed();
    void destroyNow(Object& object);

    void runStarts();
    void runUpdates() { m_updates.run(&Component::update); }
    void runLateUpdates() { m_lateUpdates.run(&Component::lateUpdate); }
    void tellPaused(bool paused);
    void tellFocused(bool focused);
    void tellQuit();

    // A scene that comes alone is built when all others are gone, except the kept one. `build` gives its root objects.
    void openScene(std::string name, bool alone, Base::FunctionRef<std::vector<SceneObject*>()> build);
    std::vector<std::string> sceneNames() const;
    void keep(SceneObject& object);
    std::vector<Transform*>& siblingsOf(Transform& transform); // none for the root of a template
    static void renumber(std::vector<Transform*>& siblings, int from);
    static void tellChildrenChanged(Transform* parent);
    static void tellRectChanged(Transform& place);

    // Every object in the order of searches, until `visit` says true.
    bool visit(See see, Base::FunctionRef<bool(SceneObject&)> visit) const;
    void visitActive(Base::FunctionRef<bool(Component*)> visit) const;

    // Whether it comes first in that order. Both stand in scenes.
    bool standsBefore(const Transform& one, const Transform& other) const;

    void atEnd(void* object, void (*clear)(void*)) { m_atEnd.emplace_back(object, clear); }

private:
    // Components in the order of their wake-ups, those of some classes before all others. What ends leaves a hole until
    // the next pass.
    class HookList {
    public:
        void add(Component& component);
        void remove(const Component& component);
        void run(void (Component::*hook)());

    private:
        struct Entry {
            std::uint32_t order;
            Component* component;
        };
        std::vector<Entry>& listOf(const Component& component) {
            return component.type().framesFirst ? m_first : m_rest;
        }
        void run(std::vector<Entry>& list, void (Component::*hook)());

        std::vector<Entry> m_first, m_rest;
        bool m_hasHoles = false;
    };
    struct Start {
        std::uint32_t order;
        Ref<Component> component;
        bool operator<(const Start& other) const { return order > other.order; } // the first one on top of the heap
    };
    struct Later {
        Ref<Object> object;
        double time;
    };

    SceneObject& copyTree(SceneObject& original);
    static void copyFields(SceneObject& original);
    static void forgetCopies(SceneObject& original);
    void spreadActivity(SceneObject& object, std::vector<Ref<Component>>& concerned);
    void spreadDoom(SceneObject& object);
    void awaitStart(Component& component);
    void destroyTree(SceneObject& object);
    void destroyPart(Component& component);
    void callDestroyed(Component& component);
    void detach(Transform& transform);
    void forget(Component& component);
    static void endRoutines(Component& component);
    static void mustNotBePlace(const Component& component);
    void tell(Class::Hook hook, Base::FunctionRef<void(Component&)> call);
    static void tell(Transform& place, Class::Hook hook, void (Component::*call)());
    void closeScenes(bool alsoKept);

    std::vector<std::unique_ptr<Scene>> m_scenes; // in the order of searches, the kept one last
    Scene* m_currentScene;
    HookList m_updates, m_lateUpdates;
    std::vector<Start> m_starts; // a heap
    std::vector<Ref<Object>> m_doomed;
    std::vector<Later> m_doomedLater;
    std::vector<Object*> m_owned;
    std::vector<std::pair<void*, void (*)(void*)>> m_atEnd;
    std::uint32_t m_lastOrder = 0;
};

} // namespace Engine
