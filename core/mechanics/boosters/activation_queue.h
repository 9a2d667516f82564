#pragma once

#include "core/board/model/deferred_activatable.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>

namespace Core::GameShared {

// An item of an `ActivationQueue`.
class IDeferActivatable {
public:
    virtual ~IDeferActivatable() = default;
    // Steps by which the item asks to be held back when it joins a chain that is already running; 0 for none.
    virtual int32_t DeferActivationBy() const { return 0; }
};

// What waits to act in a chain, in the order of arrival. Items that defer themselves line up one after another.
template<class T> class ActivationQueue {
public:
    bool IsEmpty() const { return m_activatables.IsEmpty() && m_deferredActivationQueue.IsEmpty(); }

    // None when the queue is empty.
    T* First() const {
        if (!m_activatables.IsEmpty()) return m_activatables[0];
        return m_deferredActivationQueue.IsEmpty() ? nullptr : m_deferredActivationQueue[0].deferrable;
    }

    void Add(T* item) {
        const int32_t deferBy = item->DeferActivationBy();
        if (deferBy <= 0 || m_activatables.IsEmpty()) {
            m_activatables.Add(item);
        } else {
            m_deferredActivationQueue.Add({item, deferBy * (m_deferredActivationQueue.Count() + 1)});
        }
    }

    // Lets the items go that were held back until this step, the last one first.
    void Step(int32_t step) {
        for (int32_t i = m_deferredActivationQueue.Count() - 1; i >= 0; --i) {
            if (m_deferredActivationQueue[i].deferSteps > step) continue;
            m_activatables.Add(m_deferredActivationQueue[i].deferrable);
            m_deferredActivationQueue.RemoveAt(i);
        }
    }

    // The items that may act now.
    const GenericList<T*>& GetActivatables() const { return m_activatables; }

    bool Contains(T* item) const { return m_activatables.Contains(item) || FindDeferred(item) >= 0; }

    void Remove(T* item) {
        if (m_activatables.Remove(item)) return;
        for (int32_t i = FindDeferred(item); i >= 0; i = FindDeferred(item)) m_deferredActivationQueue.RemoveAt(i);
    }

private:
    int32_t FindDeferred(T* item) const {
        return m_deferredActivationQueue.FindIndex(
            [item](const DeferredActivatable<T*>& deferred) { return deferred.deferrable == item; });
    }

    GenericList<T*> m_activatables;
    GenericList<DeferredActivatable<T*>> m_deferredActivationQueue;
};

} // namespace Core::GameShared
