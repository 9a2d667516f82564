#pragma once

#include "engine/loop/async_op.h"
#include "engine/objects/scene_object.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

enum class LoadMode { Single, Additive };

// The loading of a scene. It takes over at the beginning of a frame.
class SceneLoad final : public AsyncOp {
public:
    SceneLoad(std::string name, LoadMode mode) : m_name(std::move(name)), m_mode(mode) {}
    float progress() const override { return isDone() ? 1.f : 0.9f; }
    // While held back it stops in front of the change, with progress 0.9.
    bool mayTakeOver = true;

private:
    friend class Scenes;
    const std::string m_name;
    const LoadMode m_mode;
};

class Scenes {
public:
    // None, with an error in the log, when there is no such scene.
    static std::shared_ptr<SceneLoad> load(std::string_view name, LoadMode mode = LoadMode::Single);
    static std::vector<std::string> names(); // of the loaded ones, in the order of their loading

    static void step(); // the frame does it: loads take over that may
};

// Searches see active objects only: those of all scenes in the order of their loading and then the kept ones, each in
// the order of the hierarchy. A component whose turn to wake has not come yet wakes now.
template<class T> Ref<T> find();
template<class T> std::vector<Ref<T>> findAll();
Ref<SceneObject> find(std::string_view name);
Ref<SceneObject> findTagged(std::string_view tag);
std::vector<Ref<SceneObject>> findAllTagged(std::string_view tag);

// Until `visit` says true.
void visitActive(Base::FunctionRef<bool(Component*)> visit);
void wakeNow(Component* component);

template<class T> Ref<T> find() {
    Component* match = nullptr;
    visitActive([&](Component* component) { return as<T>(component) && (match = component); });
    if (match) wakeNow(match);
    return as<T>(match);
}
template<class T> std::vector<Ref<T>> findAll() {
    std::vector<Ref<Component>> matches;
    visitActive([&](Component* component) {
        if (as<T>(component)) matches.push_back(component);
        return false;
    });
    std::vector<Ref<T>> all;
    for (const Ref<Component>& match : matches) {
        if (match) wakeNow(match.get()); // a wake-up may have destroyed the next one
        if (match) all.push_back(as<T>(match));
    }
    return all;
}

} // namespace Engine
