// News by name, for whoever observes it.
#pragma once

#include "engine/callback.h"

#include <cstdint>
#include <map>
#include <string>
#include <typeinfo>

// What comes with a notification: nothing, or one value, which is there until the post ends.
class Payload {
public:
    Payload() = default;
    template <class T> Payload(const T& value) : value(&value), type(&typeid(Kind<T>)) {}
    template <std::derived_from<Object> T> Payload(T* object) : object(object) {}
    Payload(const Payload&) = delete;

    // Null when there is no value, or it is of another type: one name may carry two kinds.
    template <class T> const T* as() const {
        return type && *type == typeid(Kind<T>) ? static_cast<const T*>(value) : nullptr;
    }
    template <std::derived_from<Object> T> T* as() const { return dynamic_cast<T*>(object); }

private:
    // Other numbers and texts are refused, or poster and observer would miss each other without a word.
    template <class T> struct Kind {
        static_assert(std::is_class_v<T> || std::is_same_v<T, int> || std::is_same_v<T, bool>,
                      "post a bool, an int, a std::string or another object");
    };

    const void* value = nullptr;
    const std::type_info* type = nullptr;
    Object* object = nullptr;
};

// Calls all who observed the name when the post began and still do, the oldest first.
void post(const std::string& name, const Payload& payload = {});

// Observes from its construction to its destruction: make it a member of the object that listens. A second
// one of the same object and name takes the first one's place: so a panel can change what its base does.
class Observer {
public:
    Observer(const std::string& name, const Object* owner, Callback<const Payload&> call);
    ~Observer();
    Observer(const Observer&) = delete;

    // The method takes nothing; or a pointer to the type that it expects, null when something else has come;
    // or, where a name carries several kinds, the payload itself.
    template <class T, class Class, class Function>
    Observer(const std::string& name, T* owner, Function Class::*method)
        : Observer(name, owner, Callback<const Payload&>(owner, [method](T* owner, const Payload& news) {
                       deliver(owner, method, news);
                   })) {}

    static std::size_t count(); // of all observations, for tests that look for leftovers

protected:
    template <class T, class Class> static void deliver(T* owner, void (Class::*method)(), const Payload&) {
        (owner->*method)();
    }
    template <class T, class Class, class Value>
    static void deliver(T* owner, void (Class::*method)(Value*), const Payload& news) {
        (owner->*method)(news.as<std::remove_const_t<Value>>());
    }
    template <class T, class Class>
    static void deliver(T* owner, void (Class::*method)(const Payload&), const Payload& news) {
        (owner->*method)(news);
    }

private:
    struct Entry;
    friend void post(const std::string& name, const Payload& payload);
    static std::map<std::uint64_t, Entry>& entriesFor(const std::string& name); // by age

    std::map<std::uint64_t, Entry>& entries;
    std::uint64_t age;
};
