/*
 * Finds out which files of the server's list the device still lacks, and checks a publisher's
 * signature over bytes. A file counts as present if the local list records the same digest, or
 * else if its content on the device has that digest.
 */
#include "LoginLayer/UpdateList.h"

#include "Utility/CommonUtility.h"
#include "Utility/Deployment.h"
#include "Utility/Md5.h"
#include "engine/files.h"

#include <openssl/evp.h>

#include <map>
#include <memory>
#include <sstream>

namespace UpdateList {

namespace {

// Two leading words are skipped, then digest and name alternate. A single malformed entry, or a
// name that leads outside the directory, rejects the whole list.
std::optional<std::vector<Entry>> read(const std::string& list) {
    std::istringstream words(list);
    std::string skipped;
    words >> skipped >> skipped;

    std::vector<Entry> entries;
    for (Entry entry; words >> entry.digest; entries.push_back(entry)) {
        if (!(words >> entry.name) || entry.digest.size() != 32) return {};
        if (!entry.name.starts_with('/') || !Files::staysInside(entry.name.substr(1))) return {};
    }
    return entries;
}

bool isOnDevice(const Entry& entry) {
    const auto bytes = Files::read(entry.name.substr(1));
    if (!bytes) return false;
    std::string digest = md5Hex(*bytes);
    // The digests are compared as text, and the list's are expected in capitals.
    for (char& digit : digest) digit = std::toupper(digit);
    return digest == entry.digest;
}

const unsigned char* raw(std::string_view bytes) {
    return reinterpret_cast<const unsigned char*>(bytes.data());
}

} // namespace

// Nothing means that the server's list was unreadable; an empty vector means that all is up to
// date. An unreadable local list only costs time, as every file's content is then read.
std::optional<std::vector<Entry>> outdated(const std::string& serverList, const std::string& localList) {
    std::map<std::string, std::string> recorded;
    for (const Entry& entry : read(localList).value_or(std::vector<Entry>()))
        recorded[entry.name] = entry.digest;

    auto entries = read(serverList);
    if (entries) {
        std::erase_if(*entries, [&](const Entry& entry) {
            // A name without a record yields an empty digest, which never equals one of 32
            // characters. A file that was set aside must prove itself by its content, whatever the
            // record says.
            const bool hasCome =
                recorded[entry.name] == entry.digest && !Files::wasSetAside(entry.name.substr(1));
            return hasCome || isOnDevice(entry);
        });
    }
    return entries;
}

bool isSignedByPublisher(std::string_view bytes, std::string_view signature) {
    const std::string keyBytes = hex2str(Deployment::get("library_public_key"));
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
        EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, raw(keyBytes), keyBytes.size()),
        EVP_PKEY_free);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> check(EVP_MD_CTX_new(), EVP_MD_CTX_free);

    // Ed25519 takes no separate digest, hence the null, and checks the message in one call. Only 1
    // means a match; a malformed key gives a null pointer and so false.
    return key && check && EVP_DigestVerifyInit(check.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
           EVP_DigestVerify(check.get(), raw(signature), signature.size(), raw(bytes), bytes.size()) == 1;
}

} // namespace UpdateList
