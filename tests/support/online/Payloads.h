// Keeps what comes with a notification: nothing for a post without that kind of value.
#pragma once

#include "engine/notifications.h"

#include <optional>
#include <vector>

template <class T> class Payloads : public Object {
public:
    static Ref<Payloads> of(const char* name) { return new Payloads(name); }

    std::vector<std::optional<T>> values;

private:
    explicit Payloads(const char* name) : observer(name, this, &Payloads::keep) {}
    void keep(const T* value) { values.push_back(value ? std::optional(*value) : std::nullopt); }

    Observer observer;
};
