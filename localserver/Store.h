// The file in which the world outlives the server, for its owner's eyes only: a database with a row for each
// account, role and guild, and some for the rest. It alone holds all that was ever saved, so a copy of it is
// one of the world, unless it is taken while something is being written. What becomes of the fields when the
// records change is told at the top of Role.h.
#pragma once

#include "localserver/Packing.h"
#include "localserver/World.h"

#include <cstdio>
#include <functional>
#include <memory>

struct sqlite3;

namespace Server {

class Store {
public:
    // Without a path, nothing is kept. Throws when another server has the file, when it cannot be written,
    // and when it is none of ours.
    explicit Store(const std::string& path);

    // A new file leaves the world as it is. One that is damaged throws, and is not written over.
    void load(World& world);

    // Writes what was edited, in one transaction that outlives a power cut. A failure is logged.
    bool save(World& world);

private:
    struct Closing {
        void operator()(sqlite3* database) const;
    };

    void claim();
    void dropStrangersJournal();
    int open(const std::string& name); // answers SQLite's result
    void convert();                    // from the time before it was a database
    std::string nameOfCopy() const;

    using Use = std::function<void(u32 id, const Bytes& packed)>;
    void run(const std::string& sql, const Bytes& value = {}, const Use& useRow = {});
    void write(const std::string& table, u32 id, const Bytes& packed);
    template <class Row> void writeEdited(const std::string& table, Table<Row>& rows);

    const std::string path;
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> file{nullptr, std::fclose}; // locked
    std::unique_ptr<sqlite3, Closing> database;
};

} // namespace Server
