#include "localserver/Store.h"

#include "Network/Frame.h"
#include "engine/files.h"
#include "engine/log_file.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace Server {

namespace {

RECORD(OldFile, (Text<16>, signature), (u32, sum), (Bytes, content))
RECORD(RowId, (u32, id), (u32, user_id))

enum WorldRow : u32 { ledger, latestTime };

// With this journal a commit is one write and one sync. It is part of the file until the server has ended.
constexpr const char* setup = R"(
    PRAGMA locking_mode = EXCLUSIVE;
    PRAGMA journal_mode = WAL;
    PRAGMA synchronous = FULL;
    CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY, packed BLOB);
    CREATE TABLE IF NOT EXISTS roles (id INTEGER PRIMARY KEY, packed BLOB);
    CREATE TABLE IF NOT EXISTS guilds (id INTEGER PRIMARY KEY, packed BLOB);
    CREATE TABLE IF NOT EXISTS world (id INTEGER PRIMARY KEY, packed BLOB);
)";

std::runtime_error refusal(const std::string& what) {
    return std::runtime_error(what + "; move it away to begin anew");
}

// What SQLite makes itself, others may read; its journal gets the rights of the file.
void createPrivately(const std::string& path) {
    const int made = open(path.c_str(), O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (made >= 0) close(made);
}

std::runtime_error isTaken(const std::string& path) {
    return std::runtime_error("another server is running on " + path);
}

} // namespace

Store::Store(const std::string& where) : path(where.empty() ? where : fs::weakly_canonical(where).string()) {
    if (path.empty()) return;
    std::error_code ignored;
    fs::create_directories(fs::path(path).parent_path(), ignored);

    int result = open(path);
    if (result == SQLITE_NOTADB) {
        convert();
        result = open(path);
    }
    if (result == SQLITE_BUSY) throw isTaken(path);
    if (result != SQLITE_OK) throw refusal(fmt::format("{}: {}", path, sqlite3_errmsg(database.get())));
}

void Store::Closing::operator()(sqlite3* closed) const { sqlite3_close(closed); }

int Store::open(const std::string& file) {
    createPrivately(file);
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.c_str(), &opened);
    database.reset(opened);
    return result != SQLITE_OK ? result : sqlite3_exec(opened, setup, nullptr, nullptr, nullptr);
}

// It was one record of everything, in which the rows lay as they do now.
void Store::convert() {
    const std::string old = Files::readPath(path).value_or("");
    OldFile file;
    if (!decode(Bytes(old.begin(), old.end()), file) || file.signature != "localserver 1" ||
        file.sum != calc_sum(0, file.content))
        throw refusal(path + " cannot be read as a save file");

    // A server of that time may still be running, and would write its world over the new one.
    const std::string lockPath = path + ".lock";
    const int lock = ::open(lockPath.c_str(), O_RDWR | O_CLOEXEC);
    const bool isFree = lock < 0 || flock(lock, LOCK_EX | LOCK_NB) == 0;
    if (lock >= 0) close(lock);
    if (!isFree) throw isTaken(path);

    const std::string draft = path + ".new";
    fs::remove(draft);
    if (open(draft) != SQLITE_OK) throw std::runtime_error(draft + " cannot be written");
    run("BEGIN");
    List<PackedField> rest;
    decode(file.content, rest);
    for (const std::string table : {"accounts", "roles", "guilds"}) {
        List<Bytes> rows;
        if (const auto packed = Unpacker::take(rest, table)) decode(*packed, rows);
        for (const Bytes& row : rows) {
            RowId key;
            Unpacker().unpack(row, key, table);
            write(table, key.id + key.user_id, row);
        }
    }
    write("world", ledger, encoded(rest));
    run("COMMIT");
    database.reset();

    const std::string copy = nameOfCopy();
    if (!Files::writeSafely(copy, old, true)) throw std::runtime_error(copy + " cannot be written");
    fs::rename(draft, path);
    fs::remove(lockPath);
    Files::removeDrafts(path);
    logFault(
        "localserver: %s is a database now; the file as it was is kept as %s", path.c_str(), copy.c_str());
}

std::string Store::nameOfCopy() const {
    for (int number = 1;; ++number)
        if (const std::string copy = fmt::format("{}.copy-{}", path, number); !fs::exists(copy)) return copy;
}

// Reading and writing

void Store::load(World& world) {
    if (!database) return;
    Unpacker unpacker;
    const auto loadRows = [&](const std::string& table, auto& rows) {
        run("SELECT id, packed FROM " + table, {}, [&](u32 id, const Bytes& packed) {
            unpacker.unpack(packed, rows.add(id), table);
        });
    };
    try {
        loadRows("accounts", world.accounts);
        loadRows("roles", world.roles);
        loadRows("guilds", world.guilds);
        run("SELECT id, packed FROM world", {}, [&](u32 id, const Bytes& packed) {
            u32 time = 0;
            if (id == ledger) unpacker.unpack(packed, static_cast<WorldLedger&>(world), "world");
            else if (decode(packed, time)) world.goOnFrom(time);
        });
    } catch (const Unpacker::Unreadable& field) {
        throw refusal(fmt::format("the field '{}' of {} cannot be read", field.place, path));
    } catch (const std::runtime_error& damage) {
        throw refusal(fmt::format("{} cannot be read: {}", path, damage.what()));
    }
    if (unpacker.unknownPlaces.empty()) return;

    const std::string copy = nameOfCopy();
    createPrivately(copy);
    run("VACUUM INTO CAST(? AS TEXT)", Bytes(copy.begin(), copy.end()));
    logFault("localserver: this server does not know %s; the file as it was is kept as %s",
             fmt::format("{}", fmt::join(unpacker.unknownPlaces, ", ")).c_str(),
             copy.c_str());
}

bool Store::save(World& world) {
    if (!database) return true;
    try {
        const int changesBefore = sqlite3_total_changes(database.get());
        run("BEGIN");
        writeEdited("accounts", world.accounts);
        writeEdited("roles", world.roles);
        writeEdited("guilds", world.guilds);
        write("world", ledger, pack(static_cast<WorldLedger&>(world)));
        if (sqlite3_total_changes(database.get()) != changesBefore)
            write("world", latestTime, encoded(world.now()));
        run("COMMIT");
    } catch (const std::runtime_error& failure) {
        sqlite3_exec(database.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        logFault("localserver: cannot write %s: %s", path.c_str(), failure.what());
        return false;
    }
    world.accounts.edited.clear();
    world.roles.edited.clear();
    world.guilds.edited.clear();
    return true;
}

template <class Row> void Store::writeEdited(const std::string& table, Table<Row>& rows) {
    for (const u32 id : rows.edited) {
        if (rows.find(id)) write(table, id, pack(rows.edit(id)));
        else run(fmt::format("DELETE FROM {} WHERE id = {}", table, id));
    }
}

// A row that is the same is left alone; without another, nothing is written at all.
void Store::write(const std::string& table, u32 id, const Bytes& packed) {
    run(fmt::format("INSERT INTO {} VALUES ({}, ?) ON CONFLICT DO UPDATE SET packed = excluded.packed "
                    "WHERE packed IS NOT excluded.packed",
                    table,
                    id),
        packed);
}

void Store::run(const std::string& sql, const Bytes& value, const Use& useRow) {
    sqlite3_stmt* statement = nullptr;
    int result = sqlite3_prepare_v2(database.get(), sql.c_str(), -1, &statement, nullptr);
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> finalizing(statement, sqlite3_finalize);
    if (result == SQLITE_OK && sqlite3_bind_parameter_count(statement) > 0)
        result = sqlite3_bind_blob(statement, 1, value.data(), int(value.size()), SQLITE_STATIC);
    if (result == SQLITE_OK)
        while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
            const auto* const packed = static_cast<const u8*>(sqlite3_column_blob(statement, 1));
            if (useRow)
                useRow(u32(sqlite3_column_int64(statement, 0)),
                       {packed, packed + sqlite3_column_bytes(statement, 1)});
        }
    if (result != SQLITE_DONE) throw std::runtime_error(sqlite3_errmsg(database.get()));
}

} // namespace Server
