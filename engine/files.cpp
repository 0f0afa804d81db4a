#include "engine/files.h"

#include "engine/log_file.h"

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <fstream>
#include <unordered_map>

#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

std::string asFolder(const fs::path& path) { return (path / "").lexically_normal(); }

bool isFile(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error);
}

struct Places {
    std::string resources = asFolder(Files::programFolder() + "../res");
    std::string writable;
    std::vector<std::string> searched{resources};
    std::unordered_map<std::string, std::string> found;
};

Places& places() {
    static auto& all = *new Places;
    return all;
}

std::string lookUp(const std::string& name) {
    const auto holds = [&](const std::string& folder) {
        return !folder.empty() && name.starts_with(folder) && Files::staysInside(name.substr(folder.size()));
    };
    if (name.starts_with('/')) {
        const bool inside = holds(places().writable) || std::ranges::any_of(places().searched, holds);
        return inside && isFile(name) ? name : "";
    }
    if (!Files::staysInside(name)) return "";
    for (const std::string& folder : places().searched) {
        if (isFile(folder + name)) return folder + name;
    }
    return "";
}

} // namespace

std::string Files::fullPath(const std::string& name) {
    if (const auto known = places().found.find(name); known != places().found.end()) return known->second;
    std::string path = lookUp(name);
    if (!path.empty() && path != name) places().found.emplace(name, path);
    return path;
}

bool Files::exists(const std::string& name) { return !fullPath(name).empty(); }

std::optional<std::string> Files::read(const std::string& name) { return readPath(fullPath(name)); }

std::string Files::hiddenBy(const std::string& path) {
    const auto& searched = places().searched;
    const auto folder = std::ranges::find_if(searched, [&](auto& each) { return path.starts_with(each); });
    if (folder == searched.end() || path.starts_with(places().resources)) return "";
    const std::string name = path.substr(folder->size());
    const auto next =
        std::find_if(folder + 1, searched.end(), [&](auto& each) { return isFile(each + name); });
    return next == searched.end() ? "" : *next + name;
}

std::string Files::uncover(const std::string& path) {
    std::string hidden = hiddenBy(path);
    logFault("%s is damaged and set aside: %s takes its place", path.c_str(), hidden.c_str());
    setAside(path);
    forgetLookups();
    return hidden;
}

void Files::setSearchPaths(const std::vector<std::string>& paths) {
    std::vector<std::string> folders;
    for (const std::string& path : paths) folders.push_back(asFolder(fs::path(places().resources) / path));
    places().searched = std::move(folders);
    forgetLookups();
}

const std::vector<std::string>& Files::searchPaths() { return places().searched; }

void Files::forgetLookups() { places().found.clear(); }

std::string Files::programFolder() {
    std::error_code error;
    return asFolder(fs::read_symlink("/proc/self/exe", error).parent_path());
}

std::string Files::resourceFolder() { return places().resources; }

std::string Files::writableFolder() { return places().writable; }

void Files::setResourceFolder(const std::string& folder) {
    places().resources = asFolder(fs::absolute(folder));
    setSearchPaths({""});
}

void Files::setWritableFolder(const std::string& folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    places().writable = asFolder(fs::absolute(folder));
}

std::optional<std::string> Files::readPath(const std::string& path) {
    std::error_code error;
    const auto size = fs::file_size(path, error);
    if (error) return std::nullopt;
    std::string bytes(size, '\0');
    if (!std::ifstream(path, std::ios::binary).read(bytes.data(), size)) return std::nullopt;
    return bytes;
}

static const std::string draftMark = ".draft-";

bool Files::writeSafely(const std::string& path, std::string_view bytes, bool secret) {
    std::error_code error;
    fs::create_directories(fs::path(path).parent_path(), error);
    std::string draft = path + draftMark + "XXXXXX";
    const int file = mkstemp(draft.data());
    if (file < 0) return false;

    bool good = secret || fchmod(file, 0644) == 0;
    while (good && !bytes.empty()) {
        const auto written = write(file, bytes.data(), bytes.size());
        if (written >= 0) bytes.remove_prefix(written);
        else good = errno == EINTR;
    }
    good = good && fsync(file) == 0;
    good = close(file) == 0 && good;
    good = good && rename(draft.c_str(), path.c_str()) == 0;
    if (!good) unlink(draft.c_str());
    return good;
}

void Files::removeDrafts(const std::string& path) {
    const fs::path file = fs::absolute(path);
    const std::string start = file.filename().string() + draftMark;
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(file.parent_path(), error))
        if (entry.path().filename().string().starts_with(start)) fs::remove(entry, error);
}

static const std::string damagedMark = ".damaged-";

std::string Files::setAside(const std::string& path) {
    std::error_code error;
    std::string aside;
    for (int number = 1; aside.empty() || fs::exists(aside, error); ++number)
        aside = path + damagedMark + std::to_string(number);
    fs::rename(path, aside, error);
    return error ? "" : aside;
}

bool Files::wasSetAside(const std::string& name) { return exists(name + damagedMark + "1"); }

bool Files::staysInside(std::string_view name) {
    if (name.empty() || name.starts_with('/')) return false;
    if (name.find('\\') != name.npos || name.find('\0') != name.npos) return false;
    const fs::path path(name);
    return std::find(path.begin(), path.end(), "..") == path.end();
}
