/*
 * Keeps the world in one file on disk, which one process at a time may hold. The constructor takes
 * the lock, load checks the envelope's signature and sum before it unpacks the content, and save
 * packs the world into the same envelope. Both share the bytes last read or written, by which save
 * tells whether anything has changed. So load has to come before the first save, which would
 * otherwise replace a file that was not read. With an empty path nothing is locked, read or
 * written.
 */
#include "localserver/SaveFile.h"

#include "Network/Frame.h"
#include "engine/files.h"
#include "engine/log.h"
#include "localserver/Packing.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace Server {

namespace {

constexpr std::string_view signature = "localserver 1";

RECORD(Envelope, (Text<16>, signature), (u32, sum), (Bytes, content))

} // namespace

// The lock is on a file beside it, because each save puts another file in its place. It ends with the
// process.
SaveFile::SaveFile(std::string where) : path(std::move(where)) {
    if (path.empty()) return;
    std::error_code ignored;
    fs::create_directories(fs::path(path).parent_path(), ignored);
    lock = open((path + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (lock < 0) throw std::runtime_error("the save file cannot be written");
    // LOCK_NB fails at once instead of waiting. The destructor does not run when the constructor
    // throws, so the file is closed here.
    if (flock(lock, LOCK_EX | LOCK_NB) != 0) {
        close(lock);
        throw std::runtime_error("another server is running on " + path);
    }
    // This waits for the lock, or it could take away a draft that another server is still writing.
    Files::removeDrafts(path);
}

SaveFile::~SaveFile() {
    if (lock >= 0) close(lock);
}

void SaveFile::load(SavedWorld& world) {
    if (path.empty() || !fs::exists(path)) return;
    // A file that cannot be read counts as empty and is refused below, so that no later save
    // replaces it.
    written = Files::readPath(path).value_or("");
    const auto refusal = [&](const std::string& what) {
        return std::runtime_error(what + "; move it away to begin anew");
    };

    Envelope file;
    if (!decode(Bytes(written.begin(), written.end()), file) || file.signature != signature ||
        file.sum != calc_sum(0, file.content))
        throw refusal(path + " cannot be read as a save file");

    Unpacker unpacker;
    try {
        unpacker.unpack(file.content, world, "");
    } catch (const Unpacker::Unreadable& field) {
        throw refusal(fmt::format("the field '{}' of {} cannot be read", field.place, path));
    }
    // The next save writes only what this server knows, so the other fields would be lost without
    // the copy.
    if (!unpacker.unknownPlaces.empty())
        keepCopy(fmt::format("this server does not know {}", fmt::join(unpacker.unknownPlaces, ", ")));
}

void SaveFile::keepCopy(const std::string& because) const {
    std::string copy;
    for (int number = 1; copy.empty() || fs::exists(copy); ++number)
        copy = fmt::format("{}.copy-{}", path, number);
    if (!Files::writeSafely(copy, written, true))
        throw std::runtime_error(fmt::format("{}, and cannot keep a copy of {}", because, path));
    logLine("localserver: %s; the file as it was is kept as %s", because.c_str(), copy.c_str());
}

bool SaveFile::save(SavedWorld& world) {
    if (path.empty()) return true;
    Envelope file = {.signature = signature, .content = pack(world)};
    file.sum = calc_sum(0, file.content);

    const Bytes bytes = encoded(file);
    std::string latest(bytes.begin(), bytes.end());
    if (latest == written) return true;
    // On failure the bytes last written stay as they were, so the next save sees a difference and
    // tries again.
    if (!Files::writeSafely(path, latest, true)) {
        logLine("localserver: cannot write %s", path.c_str());
        return false;
    }
    written = std::move(latest);
    return true;
}

} // namespace Server
