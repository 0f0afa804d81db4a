/*
 * Unpacks an archive entry by entry, in the order of its directory. uncompressZip() opens it and
 * moves from entry to entry; unpackEntry() settles the name and makes the folder; copyEntry()
 * writes the bytes to a draft and renames that. The minizip handle holds the current entry, so
 * name and content must be read before the next step. A false answer from below ends the whole
 * run.
 */
#include "Utility/ZipArchive.h"

#include "engine/files.h"
#include "engine/log.h"

#include <minizip/unzip.h>

#include <filesystem>
#include <fstream>
#include <memory>
#include <optional>

#include <sys/stat.h>

namespace {

constexpr std::size_t longestName = 512;

bool fail(const char* message, const std::string& name) {
    logLine("%s %s", message, name.c_str());
    return false;
}

std::optional<std::string> entryName(unzFile archive) {
    unz_file_info entry;
    char name[longestName];
    // minizip reports the full length even of a name that it had to cut, so a longer one is
    // noticed here. The length is used instead of a closing zero, which a name of exactly 512
    // bytes does not get.
    if (unzGetCurrentFileInfo(archive, &entry, name, sizeof name, nullptr, 0, nullptr, 0) != UNZ_OK ||
        entry.size_filename > sizeof name) {
        return std::nullopt;
    }
    return std::string(name, entry.size_filename);
}

bool copyEntry(unzFile archive, const std::string& name, const std::string& path, std::stop_token stop) {
    if (unzOpenCurrentFile(archive) != UNZ_OK) return fail("can not open file", name);

    // The file that is there goes only for a whole one.
    const std::string draft = path + ".unpacking";
    std::ofstream file(draft, std::ios::binary);
    if (!file) return fail("can not open destination file", path);

    char block[8192];
    int result = 0;
    // A stop or a failed write in mid-file leaves `result` above 0, which is not UNZ_OK, so the
    // draft is dropped below.
    while (file && !stop.stop_requested() &&
           (result = unzReadCurrentFile(archive, block, sizeof block)) > 0) {
        file.write(block, result);
    }
    if (result == 0) result = unzCloseCurrentFile(archive); // compares the checksum
    if (result < 0) logLine("can not read zip file %s, error code is %d", name.c_str(), result);

    // Closing writes out what is still buffered; a failure shows in `file` on the next line. The
    // stop is asked for again there because one that came before the first read leaves `result` at
    // 0.
    file.close();
    if (result == UNZ_OK && file && !stop.stop_requested() && std::rename(draft.c_str(), path.c_str()) == 0)
        return true;
    std::remove(draft.c_str());
    return fail("can not write destination file", path);
}

bool unpackEntry(unzFile archive,
                 const std::string& folder,
                 const EntryRenamer& rename,
                 std::stop_token stop) {
    const auto name = entryName(archive);
    if (!name) {
        logLine("can not read file info");
        return false;
    }
    const std::string newName = rename(*name);
    // An entry left out counts as done, and the run goes on.
    if (newName.empty()) return true;
    if (!Files::staysInside(*name) || !Files::staysInside(newName)) return fail("refused the entry", *name);

    const std::string path = folder + newName;
    // For an entry "a/b/" the parent is "a/b", so the folder itself is made and there is nothing
    // to copy.
    const std::string parent = std::filesystem::path(path).parent_path();
    if (!createDirectory(parent)) return fail("can not create directory", parent);
    return path.ends_with('/') || copyEntry(archive, *name, path, stop);
}

} // namespace

bool createDirectory(const std::string& path) {
    std::filesystem::path folder;
    // The answers of mkdir() are ignored, since it also fails for folders that exist. The check at
    // the end decides.
    for (const auto& step : std::filesystem::path(path)) mkdir((folder /= step).c_str(), 0755);
    std::error_code error;
    return std::filesystem::is_directory(path, error);
}

bool uncompressZip(const std::string& archivePath,
                   const std::string& folder,
                   const EntryRenamer& rename,
                   std::stop_token stop) {
    const std::unique_ptr<void, decltype(&unzClose)> archive(unzOpen(archivePath.c_str()), unzClose);
    if (!archive) return fail("can not open downloaded zip file", archivePath);
    unz_global_info contents;
    if (unzGetGlobalInfo(archive.get(), &contents) != UNZ_OK) {
        return fail("can not read file global info of", archivePath);
    }

    logLine("start uncompressing");
    for (uLong entry = 0; entry < contents.number_entry; ++entry) {
        // After unzOpen() the first entry is already the current one.
        if (entry > 0 && unzGoToNextFile(archive.get()) != UNZ_OK) {
            logLine("can not read next file");
            return false;
        }
        if (!unpackEntry(archive.get(), folder, rename, stop)) return false;
    }
    logLine("end uncompressing");
    return true;
}
