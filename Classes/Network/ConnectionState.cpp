/*
 * Keeps the connection's status behind one mutex and lets a thread make a change only if the
 * status, or the whole look it took earlier, still holds. Each change goes through store, which
 * counts it and wakes the waiters. A thread looks, acts on what it saw, then changes or waits with
 * that same look.
 */
#include "Network/ConnectionState.h"

#include <algorithm>

ConnectionState::Look ConnectionState::look() const {
    const std::scoped_lock lock(guard);
    return current;
}

void ConnectionState::set(ConnectStatus status) {
    const std::scoped_lock lock(guard);
    store(status);
}

bool ConnectionState::change(std::initializer_list<ConnectStatus> from, ConnectStatus to) {
    const std::scoped_lock lock(guard);
    if (std::ranges::find(from, current.status) == from.end()) return false;
    store(to);
    return true;
}

bool ConnectionState::changeSince(const Look& seen, ConnectStatus to) {
    const std::scoped_lock lock(guard);
    if (current != seen) return false;
    store(to);
    return true;
}

void ConnectionState::waitForChange(const Look& seen) const {
    std::unique_lock lock(guard);
    changed.wait(lock, [&] { return current != seen; });
}

// Returns after the limit too, without telling which it was; look again to know.
void ConnectionState::waitForChange(const Look& seen, std::chrono::milliseconds limit) const {
    std::unique_lock lock(guard);
    changed.wait_for(lock, limit, [&] { return current != seen; });
}

// The caller must hold guard. Setting the same status again still raises `changes`, so waiters
// wake.
void ConnectionState::store(ConnectStatus status) {
    current.status = status;
    ++current.changes;
    if (status == ConnectStatus::justConnected) ++current.connections;
    changed.notify_all();
}
