#pragma once

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <vector>

namespace Kesmar {

template<class T = void> class ObjectPool;

// What all pools of plain objects have in common.
template<> class ObjectPool<void> {
public:
    // Base of what a pool hands out.
    class Item {
    public:
        virtual ~Item() = default;
        virtual void ActivatedFromPool(ObjectPool& pool) { m_pool = &pool; }
        virtual void Dispose() { // back to its pool
            if (!m_pool) throw std::logic_error("The object comes from no pool");
            m_pool->TakeBack(*this);
        }

    private:
        ObjectPool* m_pool = nullptr;
    };

    virtual ~ObjectPool() = default;

protected:
    virtual void TakeBack(Item& item) = 0;
};

// Keeps plain objects of one class for the next use. The pool owns them, in use or not.
template<class T> class ObjectPool : public ObjectPool<void> {
public:
    ObjectPool(int initialCapacity, int numInitialInstances) {
        m_pool.reserve(std::size_t(std::max({initialCapacity, numInitialInstances, 0})));
        for (int i = 0; i < numInitialInstances; ++i) m_pool.push_back(Make());
    }

    T& New() {
        T* object = nullptr;
        if (m_pool.empty()) {
            object = Make();
        } else {
            object = m_pool.back();
            m_pool.pop_back();
        }
        object->ActivatedFromPool(*this);
        return *object;
    }

    void Dispose(T& object) {
        if (std::find(m_pool.begin(), m_pool.end(), &object) != m_pool.end()) {
            throw std::logic_error("Object disposed twice");
        }
        m_pool.push_back(&object);
    }

    int Instances() const { return int(m_all.size()); } // made so far

private:
    void TakeBack(Item& item) override { Dispose(static_cast<T&>(item)); }
    T* Make() { return m_all.emplace_back(std::make_unique<T>()).get(); }

    std::vector<std::unique_ptr<T>> m_all;
    std::vector<T*> m_pool; // the idle ones
};

} // namespace Kesmar
