// What the structs are made of through which a room calls those above it.
#pragma once

#include <functional>

// A function that, until it is given another, does nothing and answers zero, false or nothing.
template <class Signature> struct Hook;
template <class Result, class... Args> struct Hook<Result(Args...)> : std::function<Result(Args...)> {
    Hook() : std::function<Result(Args...)>([](Args...) { return Result(); }) {}
    using std::function<Result(Args...)>::operator=;
};
