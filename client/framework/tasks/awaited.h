#pragma once

#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <variant>

namespace Kesmar {

// What a callback brings to the task that asked. Each copy is such a callback, and may come after the task has ended:
//
//     const Awaited<bool> isLoaded;
//     Load(name, isLoaded);
//     while (!isLoaded) co_yield nullptr;
//     if (*isLoaded) ...
template<class T = std::monostate> class Awaited {
public:
    template<class... Given> void operator()(Given&&... given) const {
        if constexpr (std::is_same_v<T, std::monostate>) {
            m_value->emplace(); // that it came is all
        } else {
            m_value->emplace(std::forward<Given>(given)...);
        }
    }
    explicit operator bool() const { return m_value->has_value(); }
    const T& operator*() const { return **m_value; }
    const T* operator->() const { return &**m_value; }

private:
    std::shared_ptr<std::optional<T>> m_value = std::make_shared<std::optional<T>>();
};

} // namespace Kesmar
