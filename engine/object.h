// Counted objects. One that nobody holds is destroyed when the frame ends, never earlier: a raw pointer is
// good until then, and an object may remove itself in the middle of its own work. But once it was held and no
// longer is, it is closed: whoever watches it finds nothing, and it gets no more calls.
#pragma once

#include <memory>
#include <utility>

// Made with new in a create(), and never deleted by hand.
class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    virtual bool isClosed() const { return closed; }
    int holderCount() const { return holders; } // for caches, which drop what only they still hold

protected:
    Object();
    virtual ~Object();

private:
    template <class T> friend class Ref;
    template <class T> friend class Weak;
    template <class T> friend T* forever(T* object);
    friend void endFrame();

    static void hold(Object* object);
    static void drop(Object* object);
    static void keepForever(Object* object);
    void enlist();

    int holders = 0;
    bool closed = false;
    bool listed = false; // for endFrame() to look at
    Object* next = nullptr;
    std::shared_ptr<bool> alive = std::make_shared<bool>(true);
};

// Its contents can be replaced whole, `*a = std::move(*b)`: who holds and who watches it stays as it is.
class Replaceable : public Object {
protected:
    Replaceable() = default;
    Replaceable& operator=(Replaceable&&) noexcept { return *this; }
};

// Destroys what nobody holds, and then what that held: one after the other, never one within the other.
void endFrame();

// The next thread that uses an object becomes the main one.
void leaveMainThread();

// Keeps an object.
template <class T> class Ref {
public:
    Ref(T* object = nullptr) : object(object) { Object::hold(object); }
    Ref(const Ref& other) : Ref(other.object) {}
    Ref(Ref&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    ~Ref() { Object::drop(object); }
    Ref& operator=(Ref other) noexcept {
        std::swap(object, other.object);
        return *this;
    }

    operator T*() const { return object; }
    T* operator->() const { return object; }

private:
    T* object;
};

// Watches an object, also through an interface of it. Null while it is closed, once it is destroyed, and for
// what is no Object at all.
template <class T> class Weak {
public:
    Weak(T* object = nullptr) : object(object), counted(dynamic_cast<Object*>(object)) {
        if (counted) alive = counted->alive;
    }

    operator T*() const { return alive && *alive && !counted->isClosed() ? object : nullptr; }
    T* operator->() const { return *this; }

private:
    T* object;
    Object* counted;
    std::shared_ptr<const bool> alive;
};

// Keeps an object until the program ends, for singletons: static auto* const instance = forever(new T).
template <class T> T* forever(T* object) {
    Object::keepForever(object);
    return object;
}
