/*
 * Turns a path into a parsed document. getXmlDocPtr() maps the path to its stored name, reads
 * that, cuts off a table's trailer once it matches, and hands the rest to parse(), where the
 * readers of scrambled and enciphered copies end as well. md5Verify() keeps its verdict in
 * `refused`, which all its callers share.
 */
#include "Utility/XmlEncrypt.h"

#include "GameHooks.h"
#include "Utility/XmlTools.h"
#include "Utility/XmlTrailer.h"
#include "engine/files.h"
#include "engine/log.h"

#include <libxml/parser.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace {

bool refused = false;

// Only the end of a path tells what the file is: the game may be installed below any name, such as ".config".
bool isTable(const fs::path& path) { return path.filename().string().find(".dat") != std::string::npos; }

XmlEncrypt::Document parse(std::string_view text, const std::string& path, bool mustBeWhole = false) {
    const int options =
        XML_PARSE_NOBLANKS | XML_PARSE_NONET | XML_PARSE_COMPACT | (mustBeWhole ? 0 : XML_PARSE_RECOVER);
    XmlEncrypt::Document document;
    // The parser gets the text up to its last '>': of "<a/>" and two line feeds, four bytes. A
    // text without one gives no document.
    if (const auto last = text.rfind('>'); last != text.npos)
        document.reset(xmlReadMemory(text.data(), static_cast<int>(last + 1), nullptr, "UTF-8", options));
    logLine(document ? "apple.....Success parse %s" : "apple.....Failed parse %s", path.c_str());
    return document;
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
    const bool hasStandIn = !Files::hiddenBy(stored).empty();
    if (isTable(stored)) {
        // A file that hides another is judged by itself: a mismatch there does not set `refused`,
        // so the other tables stay readable.
        if (hasStandIn ? !isIntact(text) : md5Verify(text) != 0) return nullptr;
        text.remove_suffix(trailerSize);
    }
    return parse(text, stored, hasStandIn);
}

std::string XmlEncrypt::storedName(const std::string& path) {
    fs::path file = path;
    // "/x/config/a.xml" gives "config/a.xml" here, and "/x/config/a.dat" is read.
    const std::string end = file.parent_path().filename() / file.filename();
    return end.find("config") == end.npos ? path : file.replace_extension(".dat").string();
}

int XmlEncrypt::md5Verify(std::string_view file) {
    if (refused) return 1;
    if (isIntact(file)) return 0;
    // Set before the hook runs, so that a table read from inside the hook is refused without
    // calling it again.
    refused = true;
    gameHooks().tellOfDamagedFiles();
    return 1;
}

XmlEncrypt::Document XmlEncrypt::readEncryptXmlFile1(const std::string& path) {
    const auto file = Files::readPath(path);
    return file ? parse(Cutecode(*file), path) : nullptr;
}

XmlEncrypt::Document XmlEncrypt::readEncryptXmlFile(const std::string& path) {
    const auto text = readEnciphered(path);
    return text ? parse(*text, path) : nullptr;
}
