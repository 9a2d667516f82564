#pragma once

#include "client/common.h"
#include "client/playback/game_action.h"

#include <concepts>
#include <deque>
#include <vector>

namespace Dunmere {

// The roots that have been recorded and not played yet: one for each phase of the engine.
class GameActionQueue {
public:
    void Enqueue(IGameAction& root) { m_roots.push_back(&root); }
    void Clear() { m_roots.clear(); }
    bool IsEmpty() const { return m_roots.empty(); }
    auto begin() const { return m_roots.begin(); }
    auto end() const { return m_roots.end(); }

    Task CoRun(); // one after another, also those that come meanwhile

    // The first root, or all of them, that is a U or derives from it.
    template<class U> U* Find() const {
        return Find<U>([](const U&) { return true; });
    }
    template<class U, std::predicate<const U&> Filter> U* Find(Filter&& accepts) const {
        for (IGameAction* root : m_roots) {
            if (U* found = dynamic_cast<U*>(root); found && accepts(*found)) return found;
        }
        return nullptr;
    }
    template<class U> std::vector<U*> FindAll() const {
        return FindAll<U>([](const U&) { return true; });
    }
    template<class U, std::predicate<const U&> Filter> std::vector<U*> FindAll(Filter&& accepts) const {
        std::vector<U*> all;
        for (IGameAction* root : m_roots) {
            if (U* found = dynamic_cast<U*>(root); found && accepts(*found)) all.push_back(found);
        }
        return all;
    }

private:
    std::deque<IGameAction*> m_roots;
};

} // namespace Dunmere
