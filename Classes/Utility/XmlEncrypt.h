// The stored forms of XML documents. A table (".dat") is its text, the MD5 of text and salt in 32 hexadecimal
// digits, and one closing byte. After the first table that does not match its digest, all tables are refused.
#pragma once

#include <memory>
#include <string>
#include <string_view>

struct _xmlDoc;

class XmlEncrypt {
public:
    struct Release {
        void operator()(_xmlDoc* document) const;
    };
    using Document = std::unique_ptr<_xmlDoc, Release>;

    // Takes a full path; null when the file is missing, refused or no XML. With `outPath` a scrambled copy is
    // written there first.
    static Document
    getXmlDocPtr(const std::string& path, bool scrambled = false, const char* outPath = nullptr);

    // A file with "config" in its own name or its folder's is read from the ".dat" of that name.
    static std::string storedName(const std::string& path);

    static bool isIntact(std::string_view file); // whether the trailer matches; refuses nothing
    static int md5Verify(std::string_view file); // 0 when the trailer matches, 1 when the file is refused
    static std::string getMd5keyStr();           // the salt

    // For packers: the bytes of the table that holds this text.
    static std::string withTrailer(std::string_view text);

    // Writes the table beside the XML file, with the ending ".dat". Answers 1, or -1 when it could not.
    static int md5XmlFile(const std::string& xmlPath);

    // For tools: a copy that is XORed with a short key. Scrambling twice gives the text back.
    static std::string Makecode(std::string text);
    static std::string Cutecode(std::string text) { return Makecode(std::move(text)); }
    static bool encryptXmlFile1(const std::string& path, const std::string& outPath);
    static Document readEncryptXmlFile1(const std::string& path);

    // For tools: a copy of four bytes of length and the text in AES-128 blocks.
    static bool encryptXmlFile(const std::string& path, const std::string& outPath);
    static bool decryptXmlFile(const std::string& path, const std::string& outPath);
    static Document readEncryptXmlFile(const std::string& path);

    // Enciphers every file below a folder into its sibling "conf_out", and deciphers that into "conf_in".
    static bool listDir(const std::string& folder);
};
