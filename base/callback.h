#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

namespace Base {

// How a callback knows whether its object still exists. A plain object has to outlive its callbacks. A room whose
// objects end earlier overloads `callbackHandle` for them, beside their class, with a handle that has
// - lock(): tests false once the object is gone; otherwise the result keeps the object's memory during a call;
// - ==: true for the same object, also after its end, when another one may stand at its address.
struct PlainHandle {
    bool lock() const { return true; }
    bool operator==(const PlainHandle&) const = default;
};
inline PlainHandle callbackHandle(const void*) { return {}; }

template<class Signature> class Callback;

// Something to call: an operation of an object, or a lambda.
//     Callback<void(int)>::of<&Popup::scoreChanged>(this)
// Two are equal when object and operation are equal, so a listener can be found again; a lambda equals only its copies.
// A callback is none, and calling it does nothing and gives an empty result, when it was never set or when its object
// is gone. It may be overwritten or destroyed while it runs.
template<class Result, class... Args> class Callback<Result(Args...)> {
public:
    Callback() = default;

    template<class Function>
    requires(!std::same_as<std::remove_cvref_t<Function>, Callback> &&
             std::is_invocable_r_v<Result, std::decay_t<Function>&, Args...>) Callback(Function&& function)
        : m_target(std::make_shared<Lambda<std::decay_t<Function>>>(std::forward<Function>(function))) {}

    // The object is a pointer, or a reference type of a room that gives its objects handles.
    template<auto operation, class Pointer> static Callback of(const Pointer& pointer) {
        auto* object = std::to_address(pointer);
        if (!object) return {};
        using Handle = decltype(callbackHandle(object));
        static_assert(std::is_pointer_v<Pointer> || !std::same_as<Handle, PlainHandle>,
                      "a callback does not keep its object: hold it elsewhere and give its plain pointer");
        Callback callback;
        callback.m_target = std::make_shared<Bound<operation, Handle>>(object, callbackHandle(object));
        return callback;
    }

    explicit operator bool() const { return m_target && m_target->exists(); }

    Result operator()(Args... args) const {
        const auto target = m_target; // the call may overwrite this callback
        if (!target) return Result();
        return target->call(std::forward<Args>(args)...);
    }

    friend bool operator==(const Callback& a, const Callback& b) {
        return a.m_target == b.m_target || (a.m_target && b.m_target && a.m_target->equals(*b.m_target));
    }

private:
    struct Target {
        virtual ~Target() = default;
        virtual Result call(Args&&... args) = 0;
        virtual bool exists() const { return true; }
        virtual const void* operation() const { return nullptr; }
        virtual bool equals(const Target&) const { return false; }
    };

    template<class Function> struct Lambda final : Target {
        template<class F> explicit Lambda(F&& f) : function(std::forward<F>(f)) {}
        Result call(Args&&... args) override {
            return static_cast<Result>(std::invoke(function, std::forward<Args>(args)...));
        }
        Function function;
    };

    template<class Member, class Class> static Class* ownerOf(Member Class::*);

    template<auto member, class Handle> struct Bound final : Target {
        using Owner = decltype(ownerOf(member));

        Bound(Owner o, Handle h) : object(o), handle(std::move(h)) {}
        Result call(Args&&... args) override {
            const auto alive = handle.lock();
            if (!alive) return Result();
            return static_cast<Result>(std::invoke(member, object, std::forward<Args>(args)...));
        }
        bool exists() const override { return static_cast<bool>(handle.lock()); }
        // Pointers to virtual members cannot be compared reliably, the address of a variable can.
        const void* operation() const override { return &id; }
        bool equals(const Target& target) const override {
            if (target.operation() != &id) return false;
            const auto& other = static_cast<const Bound&>(target);
            return object == other.object && handle == other.handle;
        }

        static inline char id = 0;
        Owner object;
        Handle handle;
    };

    std::shared_ptr<Target> m_target;
};

} // namespace Base
