#include "tests/support/Zips.h"

#include "engine/files.h"

#include <minizip/zip.h>

#include <filesystem>

std::string zipOf(const FileSet& entries) {
    const std::string path = Files::writableFolder() + "made.zip";
    zipFile archive = zipOpen(path.c_str(), APPEND_STATUS_CREATE);
    for (const auto& [name, bytes] : entries) {
        zipOpenNewFileInZip(archive, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, 0, 0);
        zipWriteInFileInZip(archive, bytes.data(), bytes.size());
        zipCloseFileInZip(archive);
    }
    zipClose(archive, nullptr);
    const std::string bytes = *Files::readPath(path);
    std::filesystem::remove(path);
    return bytes;
}
