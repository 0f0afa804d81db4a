#include "Utility/XmlEncrypt.h"

#include "Utility/BlockCiphers.h"
#include "Utility/Deployment.h"
#include "Utility/LocalLanguage.h"
#include "Utility/Md5.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/log.h"

#include <libxml/parser.h>

#include <cstdint>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <optional>

namespace fs = std::filesystem;

namespace {

constexpr std::size_t digestSize = 32;
constexpr std::size_t trailerSize = digestSize + 1;

bool refused = false;

// A line feed that ends the text is not hashed.
std::string digestOf(std::string_view text) {
    if (text.ends_with('\n')) text.remove_suffix(1);
    return md5Hex(std::string(text) + XmlEncrypt::getMd5keyStr());
}

// Only the end of a path tells what the file is: the game may be installed below any name, such as ".config".
bool isTable(const fs::path& path) { return path.filename().string().find(".dat") != std::string::npos; }

XmlEncrypt::Document parse(std::string_view text, const std::string& path) {
    constexpr int options = XML_PARSE_RECOVER | XML_PARSE_NOBLANKS | XML_PARSE_NONET | XML_PARSE_COMPACT;
    XmlEncrypt::Document document;
    if (const auto last = text.rfind('>'); last != text.npos)
        document.reset(xmlReadMemory(text.data(), static_cast<int>(last + 1), nullptr, "UTF-8", options));
    logLine(document ? "apple.....Success parse %s" : "apple.....Failed parse %s", path.c_str());
    return document;
}

using Length = std::uint32_t;

AES cipher() { return AES(Deployment::get("cipher_key")); }

std::string encipher(std::string text) {
    const Length length = text.size();
    text.resize((length + AES::blockSize - 1) / AES::blockSize * AES::blockSize);
    return std::string(reinterpret_cast<const char*>(&length), sizeof length) + cipher().encrypt(text);
}

std::optional<std::string> readEnciphered(const std::string& path) {
    const auto file = Files::readPath(path);
    Length length;
    if (!file || file->size() % AES::blockSize != sizeof length) return {};
    std::memcpy(&length, file->data(), sizeof length);
    std::string text = cipher().decrypt(file->substr(sizeof length));
    if (length > text.size()) return {};
    text.resize(length);
    return text;
}

} // namespace

void XmlEncrypt::Release::operator()(_xmlDoc* document) const { xmlFreeDoc(document); }

XmlEncrypt::Document XmlEncrypt::getXmlDocPtr(const std::string& path, bool scrambled, const char* outPath) {
    if (outPath && !encryptXmlFile1(path, outPath)) return nullptr;
    if (scrambled) return readEncryptXmlFile1(path);

    const std::string stored = storedName(path);
    const auto file = Files::readPath(stored);
    if (!file || file->empty()) return nullptr;

    std::string_view text = *file;
    if (isTable(stored)) {
        if (md5Verify(text) != 0) return nullptr;
        text.remove_suffix(trailerSize);
    }
    return parse(text, stored);
}

std::string XmlEncrypt::storedName(const std::string& path) {
    fs::path file = path;
    const std::string end = file.parent_path().filename() / file.filename();
    return end.find("config") == end.npos ? path : file.replace_extension(".dat").string();
}

bool XmlEncrypt::isIntact(std::string_view file) {
    if (file.size() <= trailerSize) return false;
    const std::size_t textSize = file.size() - trailerSize;
    return file.substr(textSize, digestSize) == digestOf(file.substr(0, textSize));
}

int XmlEncrypt::md5Verify(std::string_view file) {
    if (refused) return 1;
    if (isIntact(file)) return 0;
    refused = true;
    Device::showMessageBox(LocalLanguage::getLocalString("xmlencrypt_1"),
                           LocalLanguage::getLocalString("xmlencrypt_2"));
    return 1;
}

std::string XmlEncrypt::getMd5keyStr() { return Deployment::salt(); }

std::string XmlEncrypt::withTrailer(std::string_view text) {
    return std::string(text) + digestOf(text) + '\0';
}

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
    if (key.empty()) return text;
    for (std::size_t i = 0; i < text.size(); ++i) text[i] ^= key[i % key.size()];
    return text;
}

bool XmlEncrypt::encryptXmlFile1(const std::string& path, const std::string& outPath) {
    const auto text = Files::readPath(path);
    return text && Files::writeSafely(outPath, Makecode(*text));
}

XmlEncrypt::Document XmlEncrypt::readEncryptXmlFile1(const std::string& path) {
    const auto file = Files::readPath(path);
    return file ? parse(Cutecode(*file), path) : nullptr;
}

bool XmlEncrypt::encryptXmlFile(const std::string& path, const std::string& outPath) {
    const auto text = Files::readPath(path);
    return text && Files::writeSafely(outPath, encipher(*text));
}

bool XmlEncrypt::decryptXmlFile(const std::string& path, const std::string& outPath) {
    const auto text = readEnciphered(path);
    return text && Files::writeSafely(outPath, *text);
}

XmlEncrypt::Document XmlEncrypt::readEncryptXmlFile(const std::string& path) {
    const auto text = readEnciphered(path);
    return text ? parse(*text, path) : nullptr;
}

bool XmlEncrypt::listDir(const std::string& folder) {
    std::error_code error;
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
    return !error;
}
