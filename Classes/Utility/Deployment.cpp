/*
 * Keeps one map of deployment values behind a mutex. The first get() or set() fills it from the
 * default file, unless load() has filled it before. load() replaces the whole map, so values from
 * set() must come after it to survive.
 */
#include "Utility/Deployment.h"

#include "Utility/ConfigTXT.h"
#include "engine/files.h"

#include <mutex>
#include <optional>

namespace {

constexpr std::size_t saltLength = 32;

std::optional<ConfigTXT::Values> readValues(const std::string& path) {
    auto text = Files::readPath(path);
    if (!text) return std::nullopt;
    std::erase(*text, '\r'); // an editor's line ends must not become part of a secret
    ConfigTXT::Values values = ConfigTXT::parse(*text);
    // A missing salt is inserted here as an empty string and fails the same test.
    if (values["salt"].size() != saltLength) return std::nullopt;
    return values;
}

// Not recursive: code that holds it must use current(), since get() and set() would lock it again.
std::mutex guard;

std::optional<ConfigTXT::Values>& loaded() {
    static auto& values = *new std::optional<ConfigTXT::Values>;
    return values;
}

// For whoever holds the guard.
ConfigTXT::Values& current() {
    // A failed read is stored as an empty map, so the file is not tried again on every call.
    if (!loaded())
        loaded() = readValues(Files::resourceFolder() + "deployment.cfg").value_or(ConfigTXT::Values{});
    return *loaded();
}

} // namespace

std::string Deployment::get(const std::string& key) {
    const std::scoped_lock lock(guard);
    const auto found = current().find(key);
    return found != current().end() ? found->second : "";
}

void Deployment::set(const std::string& key, const std::string& value) {
    const std::scoped_lock lock(guard);
    current()[key] = value;
}

bool Deployment::load(const std::string& path) {
    auto values = readValues(path);
    const std::scoped_lock lock(guard);
    // After a failure with nothing loaded, the empty map also keeps current() from turning to the
    // default file later.
    if (values) loaded() = std::move(*values);
    else if (!loaded()) loaded().emplace();
    return values.has_value();
}

std::string Deployment::configHost(int serverIndex) {
    return get(serverIndex >= 1 && serverIndex <= 3 ? "host_" + std::to_string(serverIndex)
                                                    : "host_development");
}

void Deployment::setHosts(const std::string& host) {
    // Drops all slashes at the end. For a host of nothing but slashes the search gives npos, and
    // adding 1 wraps to 0, which leaves an empty base.
    const std::string base = host.substr(0, host.find_last_not_of('/') + 1);
    for (const char* key : {"host_1", "host_2", "host_3", "host_development", "friends_host", "qzone_host"}) {
        set(key, base);
    }
    set("kit_login_url", base + "/index.php?m=login&c=sdk");
}
