// The file in which the world outlives the server, for its owner's eyes only: a database with a row for each
// account, role and guild, and one for the rest. What becomes of their fields when the records change is told
// at the top of Role.h.
#pragma once

#include "localserver/Packing.h"
#include "localserver/World.h"

#include <functional>
#include <memory>

struct sqlite3;

namespace Server {

class Store {
public:
    // Without a path, nothing is kept. Throws when another server has the file, or when it is none of ours.
    explicit Store(const std::string& path);

    // A new file leaves the world as it is. One that is damaged throws, and is not written over.
    void load(World& world);

    // Writes what was edited, in one transaction that outlives a power cut. A failure is logged.
    bool save(World& world);

private:
    struct Closing {
        void operator()(sqlite3* database) const;
    };

    int open(const std::string& file); // answers SQLite's result
    void convert();                    // from the time before it was a database
    std::string nameOfCopy() const;

    using Use = std::function<void(u32 id, const Bytes& packed)>;
    void run(const std::string& sql, const Bytes& value = {}, const Use& useRow = {});
    void write(const std::string& table, u32 id, const Bytes& packed);
    template <class Row> void writeEdited(const std::string& table, Table<Row>& rows);

    const std::string path;
    std::unique_ptr<sqlite3, Closing> database;
};

} // namespace Server
