#include "engine/object.h"

#include <cstdio>
#include <cstdlib>
#include <optional>
#include <thread>
#include <vector>

// A bare pointer is there before the first static is made and after the last one is gone. What statics let go
// at exit is never destroyed, so no destructor runs in a half-dismantled program.
static constinit Object* firstListed = nullptr;

static void refuseIf(bool wrong, const char* why) {
    if (!wrong) return;
    std::fprintf(stderr, "%s\n", why);
    std::abort();
}

static constinit std::optional<std::thread::id> mainThread;

// Counting is not atomic: a worker would spoil it once in a while, so it is refused every time.
static void refuseOtherThreads() {
    if (!mainThread) mainThread = std::this_thread::get_id();
    refuseIf(std::this_thread::get_id() != mainThread,
             "Object used outside the main thread: post the work there");
}

Object::Object() {
    refuseOtherThreads();
    enlist();
}

Object::~Object() {
    refuseIf(holders, "Object destroyed while somebody holds it");
    if (!*alive) return;
    // Not by endFrame(): its constructor threw.
    *alive = false;
    Object** link = &firstListed;
    while (*link != this) link = &(*link)->next;
    *link = next;
}

void Object::hold(Object* object) {
    if (!object) return;
    refuseOtherThreads();
    ++object->holders;
    object->closed = false;
}

void Object::drop(Object* object) {
    if (!object) return;
    refuseOtherThreads();
    if (--object->holders > 0) return;
    object->closed = true;
    if (!object->listed) object->enlist();
}

void Object::keepForever(Object* object) {
    static auto& kept = *new std::vector<Ref<Object>>;
    kept.emplace_back(object);
}

void Object::enlist() {
    listed = true;
    next = std::exchange(firstListed, this);
}

void endFrame() {
    while (Object* object = firstListed) {
        firstListed = object->next;
        if (object->holders) {
            object->listed = false;
            continue;
        }
        *object->alive = false;
        delete object; // still marked as listed, so that nothing in its destructor can bring it back
    }
}

void leaveMainThread() { mainThread.reset(); }
