/*
 * Makes tables and copies of XML files: each writer reads a whole file, changes the text in memory
 * and hands the result to Files::writeSafely(). encipher() and readEnciphered() are a pair and
 * must agree on the length in front and on the padding. listDir() runs both over a folder, so that
 * its "conf_in" can be compared with the source.
 */
#include "Utility/XmlTools.h"

#include "Utility/BlockCiphers.h"
#include "Utility/Deployment.h"
#include "Utility/XmlTrailer.h"
#include "engine/files.h"

#include <cstdint>
#include <cstdio>
#include <cstring>
#include <filesystem>

namespace fs = std::filesystem;

namespace {

using Length = std::uint32_t;

AES cipher() { return AES(Deployment::get("cipher_key")); }

std::string encipher(std::string text) {
    const Length length = text.size();
    // Rounds up to whole blocks, filled with zeros. With blocks of 16 bytes, a text of 20 grows to
    // 32, and the result with its length has 36.
    text.resize((length + AES::blockSize - 1) / AES::blockSize * AES::blockSize);
    return std::string(reinterpret_cast<const char*>(&length), sizeof length) + cipher().encrypt(text);
}

} // namespace

int XmlEncrypt::md5XmlFile(const std::string& xmlPath) {
    const auto text = Files::readPath(xmlPath);
    if (!text) {
        std::printf("can not open xml file:[%s]\n", xmlPath.c_str());
        return -1;
    }
    return Files::writeSafely(fs::path(xmlPath).replace_extension(".dat"), withTrailer(*text)) ? 1 : -1;
}

std::string XmlEncrypt::Makecode(std::string text) {
    const std::string key = Deployment::get("scramble_key");
    // Without a key the text stays as it is; the remainder below would divide by zero.
    if (key.empty()) return text;
    for (std::size_t i = 0; i < text.size(); ++i) text[i] ^= key[i % key.size()];
    return text;
}

bool XmlEncrypt::encryptXmlFile1(const std::string& path, const std::string& outPath) {
    const auto text = Files::readPath(path);
    return text && Files::writeSafely(outPath, Makecode(*text));
}

bool XmlEncrypt::encryptXmlFile(const std::string& path, const std::string& outPath) {
    const auto text = Files::readPath(path);
    return text && Files::writeSafely(outPath, encipher(*text));
}

bool XmlEncrypt::decryptXmlFile(const std::string& path, const std::string& outPath) {
    const auto text = readEnciphered(path);
    return text && Files::writeSafely(outPath, *text);
}

std::optional<std::string> XmlEncrypt::readEnciphered(const std::string& path) {
    const auto file = Files::readPath(path);
    Length length;
    // Whole blocks behind four bytes of length leave a remainder of four. This also turns away
    // files too short for the copy below: an empty one leaves 0.
    if (!file || file->size() % AES::blockSize != sizeof length) return {};
    std::memcpy(&length, file->data(), sizeof length);
    std::string text = cipher().decrypt(file->substr(sizeof length));
    // The length comes from the file. One beyond the deciphered text would make resize() add zeros
    // instead of cutting the padding off.
    if (length > text.size()) return {};
    text.resize(length);
    return text;
}

bool XmlEncrypt::listDir(const std::string& folder) {
    std::error_code error;
    // The canonical path has no closing slash, with which parent_path() would give the folder
    // itself and not the one around it.
    const fs::path root = fs::canonical(folder, error);
    if (error) return false;
    for (fs::recursive_directory_iterator entry(root, error), end; !error && entry != end;
         entry.increment(error)) {
        if (!entry->is_regular_file(error)) continue;
        const fs::path name = entry->path().lexically_relative(root);
        const fs::path enciphered = root.parent_path() / "conf_out" / name;
        if (!encryptXmlFile(entry->path(), enciphered) ||
            !decryptXmlFile(enciphered, root.parent_path() / "conf_in" / name))
            return false;
    }
    // A walk that breaks off also ends the loop; `error` tells it from a finished one.
    return !error;
}
