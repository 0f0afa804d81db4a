// The secrets and addresses of one deployment: "deployment.cfg", read on first use from the resource folder,
// never from downloads. Any thread may ask. A tool needs only this source, ConfigTXT.cpp and
// engine/files.cpp.
#pragma once

#include <string>

namespace Deployment {

std::string
get(const std::string& key); // empty when the file lacks it; assets/deployment.cfg explains the keys
void set(const std::string& key, const std::string& value);

// Takes all values from another file. False, and nothing changes, when that cannot be read or its salt is not
// 32 characters long; a program that has no other values then has none.
bool load(const std::string& path);

// Hashed with each table.
inline std::string salt() { return get("salt"); }

// Formats for formatText(); the MD5 of a filled one proves a request to the account service.
inline std::string loginTemplate() { return get("login"); }   // name, MD5 of the password, time
inline std::string selectTemplate() { return get("select"); } // user id, zone id, time
inline std::string createTemplate() { return get("create"); } // user id, zone id, role type, nickname, time
inline std::string sdkTemplate() { return get("sdk"); }       // token, time

// The configuration service that the profile's "ServerIdx" chooses: scheme and host, no slash at the end.
std::string configHost(int serverIndex);

// Points every address at one "http://host:port", for --server and for tests.
void setHosts(const std::string& host);

} // namespace Deployment
