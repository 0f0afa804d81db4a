/*
 * Keeps named secrets in memory and mirrors them to one enciphered file. The constructor reads and
 * opens that file once into the map; get answers from the map alone, while set changes the map and
 * then writes the whole of it again under a new salt and nonce. Sealing and opening share one
 * cipher function, which makes its key from the owner and the salt in the file's head. An empty
 * path turns saving off.
 */
#include "platform/SealedCredentials.h"

#include "engine/files.h"
#include "engine/log_file.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <unistd.h>

#include <iomanip>
#include <memory>
#include <sstream>
#include <utility>

namespace {

// The file is this head, and then the enciphered names and secrets.
struct Head {
    // With nothing but bytes here there is no padding, so the struct is written and read as it
    // lies: 16 + 12 + 16 = 44 bytes before the text.
    unsigned char salt[16];
    unsigned char nonce[12];
    unsigned char tag[16];
};

// Passed straight to EVP_CipherInit_ex, where 0 deciphers and 1 enciphers, so the order must stay.
enum Direction { opening, sealing };

// In place. Sealing fills in the tag, and opening checks it.
bool cipher(Direction direction, const std::string& owner, Head& head, std::string& text) {
    unsigned char key[32];
    const auto* const material = reinterpret_cast<const unsigned char*>(owner.data());
    // HMAC-SHA256 yields 32 bytes, just the length of an AES-256 key.
    if (!HMAC(EVP_sha256(), head.salt, sizeof head.salt, material, owner.size(), key, nullptr)) return false;

    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> held(EVP_CIPHER_CTX_new(),
                                                                               EVP_CIPHER_CTX_free);
    EVP_CIPHER_CTX* const gcm = held.get();
    const auto exchangeTag = [&](int way) {
        return EVP_CIPHER_CTX_ctrl(gcm, way, sizeof head.tag, head.tag) == 1;
    };
    auto* const bytes = reinterpret_cast<unsigned char*>(text.data());
    int written = 0;

    // The order matters: GCM needs the tag before the final step when opening, and has one to give
    // only after it when sealing. Text is already deciphered before the tag is checked, so callers
    // must drop it on false.
    return gcm && EVP_CipherInit_ex(gcm, EVP_aes_256_gcm(), nullptr, key, head.nonce, direction) == 1 &&
           EVP_CipherUpdate(gcm, bytes, &written, bytes, text.size()) == 1 &&
           (direction == sealing || exchangeTag(EVP_CTRL_GCM_SET_TAG)) &&
           EVP_CipherFinal_ex(gcm, bytes + written, &written) == 1 &&
           (direction == opening || exchangeTag(EVP_CTRL_GCM_GET_TAG));
}

std::optional<std::string> seal(std::string text, const std::string& owner) {
    Head head;
    if (RAND_bytes(head.salt, sizeof head.salt) != 1 || RAND_bytes(head.nonce, sizeof head.nonce) != 1)
        return {};
    if (!cipher(sealing, owner, head, text)) return {};
    return std::string(reinterpret_cast<const char*>(&head), sizeof head) + text;
}

std::optional<std::string> unseal(const std::string& file, const std::string& owner) {
    Head head;
    // A file shorter than the head, or an empty one, ends here, before substr could throw.
    if (file.copy(reinterpret_cast<char*>(&head), sizeof head) != sizeof head) return {};
    std::string text = file.substr(sizeof head);
    if (!cipher(opening, owner, head, text)) return {};
    return text;
}

} // namespace

// Any change to how this string is put together gives another key, and files sealed earlier no
// longer open.
std::string SealedCredentials::thisUser() {
    std::string machine = Files::readPath("/etc/machine-id").value_or("");
    if (machine.empty()) machine = Files::readPath("/var/lib/dbus/machine-id").value_or("");
#ifndef __ANDROID__ // which has none; a phone supplies its own store
    if (machine.empty()) machine = std::to_string(gethostid()); // containers often have no id
#endif
    return machine + ":" + std::to_string(getuid());
}

SealedCredentials::SealedCredentials(const std::string& folder, std::string owner)
    : path(folder.empty() ? "" : folder + fileName), owner(std::move(owner)) {
    const std::optional<std::string> file = Files::readPath(path);
    // The parameter has been moved from by now, so the field is named through this.
    const std::optional<std::string> opened = unseal(file.value_or(""), this->owner);
    isUnreadable = file && !opened;
    if (isUnreadable) logFault("%s is damaged, or another's.", path.c_str());

    std::istringstream text(opened.value_or(""));
    for (std::string name, secret; text >> std::quoted(name) >> std::quoted(secret);) secrets[name] = secret;
}

std::string SealedCredentials::get(const std::string& name) {
    const auto found = secrets.find(name);
    return found == secrets.end() ? "" : found->second;
}

void SealedCredentials::set(const std::string& name, const std::string& secret) {
    secrets[name] = secret;
    if (path.empty()) return;
    // Clearing the flag sets the old file aside once; later calls simply replace the new one.
    if (std::exchange(isUnreadable, false))
        logFault("The earlier credentials are kept as '%s'.", Files::setAside(path).c_str());

    std::ostringstream text;
    for (const auto& [key, value] : secrets) text << std::quoted(key) << std::quoted(value);
    const auto sealed = seal(text.str(), owner);
    if (!sealed || !Files::writeSafely(path, *sealed, true)) logFault("The credentials could not be saved.");
}
