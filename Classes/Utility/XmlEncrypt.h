// Reads XML documents. A table (".dat") must match its trailer (XmlTrailer.h): after the first that does not,
// all tables are refused. A file that hides another (Files::load) must be whole, and is only no document
// else.
#pragma once

#include <memory>
#include <string>
#include <string_view>

struct _xmlDoc;

namespace XmlEncrypt {

struct Release {
    void operator()(_xmlDoc* document) const;
};
using Document = std::unique_ptr<_xmlDoc, Release>;

// Takes a full path; null when the file is missing, refused or no XML. With `outPath` a scrambled copy is
// written there first.
Document getXmlDocPtr(const std::string& path, bool scrambled = false, const char* outPath = nullptr);

// A file with "config" in its own name or its folder's is read from the ".dat" of that name.
std::string storedName(const std::string& path);

int md5Verify(std::string_view file); // 0 when the trailer matches, 1 when the file is refused

// The copies that XmlTools.h makes: scrambled, and enciphered.
Document readEncryptXmlFile1(const std::string& path);
Document readEncryptXmlFile(const std::string& path);

} // namespace XmlEncrypt
