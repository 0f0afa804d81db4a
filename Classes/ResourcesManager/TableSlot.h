// A table's place in the registry. As a pointer it is null until a load has begun, but -> is always safe: it
// finds an empty table then.
#pragma once

#include <memory>
#include <string>

template <class Table> class TableSlot {
public:
    const Table* operator->() const {
        static const Table none{};
        return table ? table.get() : &none;
    }
    operator const Table*() const { return table.get(); }

    // Into a new table, beside the one in use.
    bool read(const std::string& path) {
        fresh = std::make_unique<Table>();
        return fresh->loadFromFile(path);
    }

    // Puts it to use. Where there is no other, that is done even if it is not good.
    void settle(bool isGood) {
        if (fresh && (isGood || !table)) table = std::move(fresh);
        fresh.reset();
    }

    bool load(const std::string& path) {
        const bool isWhole = read(path);
        settle(true);
        return isWhole;
    }

private:
    std::unique_ptr<Table> table, fresh;
};
