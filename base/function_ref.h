#pragma once

#include <memory>
#include <type_traits>
#include <utility>

namespace Base {

// A callable that is used only during the call it is passed to. Never keep one.
template<class Signature> class FunctionRef;

template<class Result, class... Arguments> class FunctionRef<Result(Arguments...)> {
public:
    template<class Function>
    requires(!std::is_same_v<std::remove_cvref_t<Function>, FunctionRef> &&
             std::is_invocable_r_v<Result, Function&, Arguments...>) FunctionRef(Function&& function)
        : m_function(const_cast<void*>(static_cast<const void*>(std::addressof(function)))),
          m_call([](void* target, Arguments... arguments) -> Result {
              return (*static_cast<std::remove_reference_t<Function>*>(target))(std::forward<Arguments>(arguments)...);
          }) {}

    Result operator()(Arguments... arguments) const {
        return m_call(m_function, std::forward<Arguments>(arguments)...);
    }

private:
    void* m_function;
    Result (*m_call)(void*, Arguments...);
};

} // namespace Base
