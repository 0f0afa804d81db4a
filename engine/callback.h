// A call to an object that does not keep it: once the object is closed, nothing happens.
#pragma once

#include "engine/log.h"
#include "engine/object.h"

#include <functional>

template <class Method, class T, class... Args>
concept CallableOn = std::invocable<Method, T*> || std::invocable<Method, T*, Args...>;

template <class... Args> class Callback {
public:
    Callback() = default;

    // A member of the target, or a function that takes it first. Either may leave out the arguments.
    template <class T, CallableOn<T, Args...> Method>
    Callback(T* target, Method method)
        : call(std::make_shared<Call>([target = Weak<T>(target), method](Args... args) {
              T* const object = target;
              if (!object) return;
              if constexpr (std::invocable<Method, T*, Args...>) std::invoke(method, object, args...);
              else std::invoke(method, object);
          })) {}

    // An exception that escapes is logged, and ends this call only.
    void operator()(Args... args) const {
        const auto current = call; // a copy: the call may replace this very callback
        if (current) contained([&] { (*current)(args...); });
    }

    explicit operator bool() const { return call != nullptr; } // whether it was set; its target may be gone

private:
    using Call = std::function<void(Args...)>;
    std::shared_ptr<const Call> call;
};
