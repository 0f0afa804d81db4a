#include "localserver/Store.h"

#include "Network/Frame.h"
#include "engine/files.h"
#include "engine/log_file.h"

#include <fcntl.h>
#include <fmt/ranges.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace Server {

namespace {

RECORD(OldFile, (Text<16>, signature), (u32, sum), (Bytes, content))
RECORD(RowId, (u32, id), (u32, user_id))

enum WorldRow : u32 { ledger, clock };

constexpr const char* strangersTables =
    "SELECT * FROM sqlite_schema WHERE sql NOT LIKE '%(id INTEGER PRIMARY KEY, packed BLOB)'";

// With this journal, each commit ends in the file itself. Only the last line always writes: so it shows at
// once whether that can be done.
constexpr const char* setup = R"(
    PRAGMA journal_mode = DELETE;
    PRAGMA synchronous = FULL;
    PRAGMA cache_spill = OFF;
    CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY, packed BLOB);
    CREATE TABLE IF NOT EXISTS roles (id INTEGER PRIMARY KEY, packed BLOB);
    CREATE TABLE IF NOT EXISTS guilds (id INTEGER PRIMARY KEY, packed BLOB);
    CREATE TABLE IF NOT EXISTS world (id INTEGER PRIMARY KEY, packed BLOB);
    PRAGMA user_version = 1;
)";

std::runtime_error refusal(const std::string& what) {
    return std::runtime_error(what + "; move it away to begin anew");
}

std::runtime_error cannotWrite(const std::string& path, const char* why) {
    return std::runtime_error(fmt::format("{} cannot be written: {}", path, why));
}

constexpr int longestReading = 5000; // milliseconds for which another program may hold the file up

// What SQLite makes itself, others may read; its journal gets the rights of the file.
int openPrivately(const std::string& path) { return open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600); }

u32 numberAt(std::string_view bytes, std::size_t at) { // as SQLite writes them
    u32 number = 0;
    for (const char byte : bytes.substr(std::min(at, bytes.size()), 4)) number = number << 8 | u8(byte);
    return number;
}

} // namespace

Store::Store(const std::string& where) : path(where.empty() ? where : fs::weakly_canonical(where).string()) {
    if (path.empty()) return;
    claim();
    dropStrangersJournal();
    int result = open(path);
    if (result == SQLITE_NOTADB) {
        convert();
        claim();
        result = open(path);
    }
    if (result == SQLITE_ABORT) throw std::runtime_error(path + " belongs to another program");
    if (result == SQLITE_CORRUPT) throw refusal(path + " is damaged");
    if (result != SQLITE_OK) throw cannotWrite(path, sqlite3_errmsg(database.get()));
}

void Store::Closing::operator()(sqlite3* closed) const { sqlite3_close(closed); }

void Store::claim() {
    const int opened = openPrivately(path);
    if (opened < 0) throw cannotWrite(path, std::strerror(errno));
    file.reset(fdopen(opened, "r+"));
    if (flock(opened, LOCK_EX | LOCK_NB) != 0)
        throw std::runtime_error("another server is running on " + path);
}

// A server that is killed leaves the journal by which SQLite takes back what was being written. But an older
// copy, put in the file's place, has nothing to take back, and would be spoilt. Its number of commits tells.
void Store::dropStrangersJournal() {
    constexpr std::size_t commits = 24, sectorSize = 20, pageSize = 24, aroundPage = 8;
    char head[commits + 4];
    if (pread(fileno(file.get()), head, sizeof head, 0) != sizeof head) return;
    const std::string journal = Files::readPath(path + "-journal").value_or("");
    for (std::size_t page = numberAt(journal, sectorSize); page < journal.size();
         page += numberAt(journal, pageSize) + aroundPage)
        if (numberAt(journal, page) == 1 &&
            numberAt({head, sizeof head}, commits) - numberAt(journal, page + 4 + commits) > 1)
            fs::remove(path + "-journal");
}

int Store::open(const std::string& name) {
    sqlite3* opened = nullptr;
    int result = sqlite3_open(name.c_str(), &opened);
    database.reset(opened);
    sqlite3_busy_timeout(opened, longestReading);
    const auto stop = [](void*, int, char**, char**) { return 1; };
    if (result == SQLITE_OK) result = sqlite3_exec(opened, strangersTables, stop, nullptr, nullptr);
    return result != SQLITE_OK ? result : sqlite3_exec(opened, setup, nullptr, nullptr, nullptr);
}

// It was one record of everything, in which the rows lay as they do now.
void Store::convert() {
    const std::string old = Files::readPath(path).value_or("");
    OldFile file;
    if (!decode(Bytes(old.begin(), old.end()), file) || file.signature != "localserver 1" ||
        file.sum != calc_sum(0, file.content))
        throw refusal(path + " cannot be read as a save file");

    const std::string draft = path + ".new";
    fs::remove(draft);
    close(openPrivately(draft));
    if (open(draft) != SQLITE_OK) throw cannotWrite(draft, sqlite3_errmsg(database.get()));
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
    fs::remove(path + ".lock");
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
            if (id == ledger) unpacker.unpack(packed, static_cast<WorldLedger&>(world), "world");
            else decode(packed, world.clock); // an older one tells the time only
        });
    } catch (const Unpacker::Unreadable& field) {
        throw refusal(fmt::format("the field '{}' of {} cannot be read", field.place, path));
    } catch (const std::runtime_error& damage) {
        throw refusal(fmt::format("{} cannot be read: {}", path, damage.what()));
    }
    if (unpacker.unknownPlaces.empty()) return;

    const std::string copy = nameOfCopy();
    close(openPrivately(copy));
    try {
        run("VACUUM INTO CAST(? AS TEXT)", Bytes(copy.begin(), copy.end()));
    } catch (const std::runtime_error& failure) {
        fs::remove(copy);
        throw cannotWrite(copy, failure.what());
    }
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
            write("world", clock, encoded(world.clock));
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
