#pragma once

#include "base/type_name.h"
#include "client/common.h"
#include "client/framework/components/object_pool.h"
#include "client/framework/tasks/coroutine.h"

#include <concepts>
#include <memory>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace Dunmere {

class GameActionHandler;
class GridView;

// Whether the children of an action play one after another or all at once. The parent waits for them in both cases.
enum class GameActionChildOrder : int { Sequential = 0, Concurrent = 1 };

// Something that the rules engine reported, waiting to be shown: a node of the tree that the engine opened and closed.
// Actions come from the pools of their handler. Each is played once, and it gives itself back when it has played,
// unless whoever took it out of its parent disposes it.
class IGameAction : public Kesmar::ObjectPool<>::Item {
public:
    virtual std::string_view Name() const = 0;
    virtual std::optional<int> Id() const { return {}; } // of the grid object that it is about

    virtual void PreProcess() {} // before anything plays, to regroup what was recorded
    virtual GameActionChildOrder ChildOrder() const { return GameActionChildOrder::Concurrent; }

    Running Run() { return Play(); } // once
    Running RunChildrenAndDispose();

    void AddChild(IGameAction& action);
    void RemoveChild(IGameAction& action); // the child keeps its `Parent`
    IGameAction* Parent() const { return m_parent; }
    const std::vector<IGameAction*>& Children() const { return m_children; }

    void Dispose() override; // not its children

    // The first child, or all of them in their order, whose own class is U. `Extract` also takes them out.
    template<class U> U* FindChild() const {
        return FindChild<U>([](const U&) { return true; });
    }
    template<class U, std::predicate<const U&> Filter> U* FindChild(Filter&& accepts) const {
        for (IGameAction* child : m_children) {
            if (U* found = Exactly<U>(child); found && accepts(*found)) return found;
        }
        return nullptr;
    }
    template<class U> U* FindChildById(int id) const {
        return FindChild<U>([id](const U& child) { return child.Id() == id; });
    }
    template<class U> void FindChildren(std::vector<U*>& result) const {
        for (IGameAction* child : m_children) {
            if (U* match = Exactly<U>(child)) result.push_back(match);
        }
    }
    template<class U> std::vector<U*> FindChildren() const {
        std::vector<U*> found;
        FindChildren(found);
        return found;
    }
    template<class U> U* ExtractChild() { return Extracted(FindChild<U>()); }
    template<class U, std::predicate<const U&> Filter> U* ExtractChild(Filter&& accepts) {
        return Extracted(FindChild<U>(std::forward<Filter>(accepts)));
    }
    template<class U> U* ExtractChildById(int id) { return Extracted(FindChildById<U>(id)); }
    template<class U> void ExtractChildren(std::vector<U*>& result) {
        ExtractChildren(result, [](const U&) { return true; });
    }
    template<class U, std::predicate<const U&> Filter> void ExtractChildren(std::vector<U*>& result, Filter&& accepts) {
        Extract(result, accepts, [](IGameAction* child) { return Exactly<U>(child); });
    }
    template<class U> std::vector<U*> ExtractChildren() {
        std::vector<U*> extracted;
        ExtractChildren(extracted);
        return extracted;
    }
    // Also those whose class derives from U.
    template<class U, std::predicate<const U&> Filter>
    void ExtractAssignableChildren(std::vector<U*>& result, Filter&& accepts) {
        Extract(result, accepts, [](IGameAction* child) { return dynamic_cast<U*>(child); });
    }
    template<class U> U* Parent() const { return Exactly<U>(m_parent); } // none if it is of another class
    template<class U> bool IsChildOf() const { return Parent<U>() != nullptr; }

protected:
    GameActionHandler& Handler() const { return *m_handler; }
    GridView& Board() const;

    // What an action class replaces. The one here plays the children and then the end; a second time it throws.
    virtual Running Play() { return PlayOnce(true); }
    // The same, for an action that still needs itself, and disposes itself later.
    Running PlayChildren() { return PlayOnce(false); }
    virtual const void* Kind() const = 0; // the same for all objects of one class

    virtual bool CallEnd() const { return false; } // `End` also without children
    virtual Running End() { return nullptr; }      // after the children
    virtual Task CoRun(bool callDispose);          // children and end
    Task CoRunChildren(bool disposeAfterDone);

    Running Start(Task task) const; // with the board, on its clock
    // Waits for all of them; none when all have ended.
    Running WaitForAll(std::vector<Running> running) const;
    template<class T> Running RunActions(const std::vector<T*>& actions) const {
        std::vector<Running> running;
        for (std::size_t i = 0; i < actions.size(); ++i) running.push_back(actions[i]->Run());
        return WaitForAll(std::move(running));
    }

private:
    friend class GameActionHandler;

    Running PlayOnce(bool callDispose);

    template<class U> static U* Exactly(IGameAction* action) {
        return action && action->Kind() == U::OwnKind() ? static_cast<U*>(action) : nullptr;
    }
    template<class U> U* Extracted(U* child) {
        if (child) RemoveChild(*child);
        return child;
    }
    template<class U, class Filter, class Cast>
    void Extract(std::vector<U*>& result, const Filter& accepts, const Cast& cast) {
        std::erase_if(m_children, [&](IGameAction* child) {
            U* const match = cast(child);
            if (!match || !accepts(*match)) return false;
            result.push_back(match);
            return true;
        });
    }

    GameActionHandler* m_handler = nullptr;
    IGameAction* m_parent = nullptr;
    std::vector<IGameAction*> m_children;
    bool m_hasRun = false;
};

// Base of the action class T. Its pool begins with `instances` of them and grows by as many.
template<class T, int instances = 1> class GameAction : public IGameAction {
public:
    static constexpr int Instances = instances;

    std::string_view Name() const final { return Base::shortTypeName<T>(); }
    static const void* OwnKind() { return &s_kind; }

protected:
    const void* Kind() const final { return &s_kind; }

private:
    static inline char s_kind = 0;
};

} // namespace Dunmere
